#include "zone/host/unit/state_machine.h"

#include "zone/host/states/life_states.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

namespace {
bool IsOfDying(const State& state) {
  return state.Is(StateKind::Dead) || state.Is(StateKind::Damage) || state.Is(StateKind::Rebirth);
}
}  // namespace

bool StateMachine::IsStateDead() const {
  return (current_state && IsOfDying(*current_state)) || (next_state && IsOfDying(*next_state));
}

bool StateMachine::changeState(Ref<State> state, bool force) {
  if (&state->unit != &unit_) throw ArgumentError("State is not Owner unit : " + std::string(state->ClassName()));
  if (state == current_state || state == next_state) return true;
  if (unit_.IsDead() && !IsOfDying(*state)) return false;
  const bool isOrder = state->Is(StateKind::Forced);
  // Held, because an answer may run handlers that offer other states.
  const auto givesWay = [&](const Ref<State> present) {
    return !present || present->onBlock(*state) || isOrder || (force && !present->Is(StateKind::Forced));
  };
  if (!givesWay(current_state) || !givesWay(next_state)) return false;
  if ((!isOrder || state->Is(StateKind::SkillOrder)) && FallsIntoStun(*state)) return false;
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

bool StateMachine::orderState(Ref<State> state) {
  if (unit_.IsDead() || !IsHeld()) return changeState(std::move(state), false);
  queueState(std::move(state));
  return true;
}

// The spawn begins with the first step, which a sleeper has yet to make.
bool StateMachine::IsHeld() const {
  if (unit_.IsStun()) return true;
  return unit_.Info()->SpawnTimeMS > 0 &&
         (!current_state || current_state->Is(StateKind::Spawn) || current_state->Is(StateKind::Rebirth));
}

void StateMachine::queueCurrentState(Ref<State> order) {
  if (!IsCutFor(*order) && changeState(order, false)) return;
  if (unit_.IsDead()) {
    order->PassOver();
  } else {
    queueState(std::move(order));
  }
}

// The next order of a row is given while the one before is being stopped. What has cut that comes first.
bool StateMachine::IsCutFor(State& order) const {
  if (!current_state || current_state->IsStarted() || !next_state) return false;
  return next_state->Is(StateKind::Forced) || !current_state->onBlock(order);
}

void StateMachine::ClearQueue() {
  for (const Ref<State>& state : std::exchange(next_state_queue, {})) {
    if (state->Is(StateKind::Forced)) state->PassOver();
  }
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
  const Ref<State>& coming = next_state ? next_state : current_state;
  if (!unit_.IsDead() || (coming && IsOfDying(*coming))) return false;
  return changeState(New<StateDead>(unit_, unit_, false), true);
}

// A forced order that had to wait overrules nothing any more.
bool StateMachine::IsItsTurn(State& order) const {
  return (!current_state || current_state->onBlock(order)) && (!next_state || next_state->onBlock(order));
}

void StateMachine::OfferQueued() {
  while (next_state_queue.Count() > 0) {
    const Ref<State> head = next_state_queue[0];
    if ((head->Is(StateKind::Forced) && !IsItsTurn(*head)) || !changeState(head, false)) return;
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
  next_state_queue.Clear();
}

}  // namespace QuarnCore::Game3D::Host
