#include "zone/host/unit/state_machine.h"

#include "zone/host/states/life_states.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

namespace {
bool IsOfDying(const Ref<State>& state) {
  return state && (state->Is(StateKind::Dead) || state->Is(StateKind::Damage) || state->Is(StateKind::Rebirth));
}
}  // namespace

bool StateMachine::IsStateDead() const {
  return IsOfDying(current_state) || IsOfDying(next_state);
}

bool StateMachine::changeState(Ref<State> state, bool force) {
  if (&state->unit != &unit_) throw ArgumentError("State is not Owner unit : " + std::string(state->ClassName()));
  if (state == current_state || state == next_state) return true;
  const bool forced = force || state->Is(StateKind::Forced);
  // Held, because an answer may run handlers that offer other states.
  if (const Ref<State> running = current_state; running && !running->onBlock(*state) && !forced) return false;
  if (const Ref<State> waiting = next_state; waiting && !waiting->onBlock(*state) && !forced) return false;
  if (!forced && FallsIntoStun(*state)) return false;
  const Ref<State> offered = state;
  unit_.onNewStateBeginChange(CurrentState(), state);
  const Ref<State> replaced = std::exchange(next_state, std::move(state));
  if (replaced && replaced != next_state) replaced->PassOver();
  if (offered != next_state) offered->PassOver();
  return true;
}

// A stun that the running state has refused begins as soon as that lets anything else follow.
bool StateMachine::FallsIntoStun(State& offered) {
  if (!unit_.IsStun() || unit_.IsDead() || offered.Is(StateKind::Stun)) return false;
  const auto stun = New<StateStun>(unit_);
  if (stun->onBlock(offered)) return false;
  changeState(stun, false);
  return true;
}

void StateMachine::queueState(Ref<State> state) {
  next_state_queue.Add(std::move(state));
}

void StateMachine::queueCurrentState(Ref<State> state) {
  if (changeState(state, false) || !current_state) return;
  current_state->AddStopOnce([state](InstanceUnit& unit, State&) { unit.changeState(state); });
}

void StateMachine::updateState() {
  if (!CheckDeath() && !next_state) OfferQueued();
  if (next_state && next_state != current_state) {
    SwitchToNext();
  } else if (current_state) {
    current_state->update();
  }
}

// Catches the deaths that no hit has caused, and those whose state was refused. True when it forced the dead state.
bool StateMachine::CheckDeath() {
  if (!unit_.IsDead()) return false;
  unit_.Health().BookDeath(unit_, false);
  if (!unit_.IsDead() || IsStateDead()) return false;
  return changeState(New<StateDead>(unit_, unit_, false), true);
}

void StateMachine::OfferQueued() {
  while (next_state_queue.Count() > 0) {
    const Ref<State> head = next_state_queue[0];
    if (!changeState(head, false)) return;
    next_state_queue.Remove(head);
  }
}

// The state that stops may still replace the one that is to follow.
void StateMachine::SwitchToNext() {
  const Ref<State> old = current_state;
  if (old) old->stop();
  unit_.doActivated();
  if (!next_state) return;
  const Ref<State> now = current_state = std::exchange(next_state, nullptr);
  now->start();
  unit_.onStateChanged(old.get(), *now);
  unit_.OnStateChanged(unit_, old.get(), *now);
}

void StateMachine::ReleaseReferences() {
  for (const Ref<State>& state : {std::exchange(current_state, nullptr), std::exchange(next_state, nullptr)}) {
    if (state) state->Dispose();
  }
  ClearQueue();
}

}  // namespace QuarnCore::Game3D::Host
