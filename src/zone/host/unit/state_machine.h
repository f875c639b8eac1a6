#pragma once

#include "core/collections/array_list.h"
#include "zone/host/states/state.h"

namespace QuarnCore::Game3D::Host {

// The state that a unit runs, the one that is to follow, and those that wait to be offered.
//
// The dead accept only what belongs to dying: death, a hit, the return. The stunned accept only what a stun allows, and
// forced orders. What a unit is told, but can't do yet, waits in its queue.
class StateMachine {
 public:
  explicit StateMachine(InstanceUnit& unit) : unit_(unit) {}

  // Either may be none.
  State* CurrentState() const { return current_state.get(); }
  State* NextState() const { return next_state.get(); }
  bool CurrentIs(StateKind kind) const { return current_state && current_state->Is(kind); }
  template <class T>
  T* CurrentAs() const {
    return CastByKind<T>(CurrentState());
  }
  int32_t NextStateQueueCount() const { return next_state_queue.Count(); }
  // Whether the current or the next state is that of dying, being hit or being reborn.
  bool IsStateDead() const;

  // True when it was accepted; it then starts at the next `updateState`. With `force` it overrules whatever refuses it
  // but a forced order.
  bool changeState(Ref<State> state, bool force);
  // It is offered when no other state waits.
  void queueState(Ref<State> state);
  // For a script's plain order: offers it, or queues it while the unit is stunned or has yet to spawn.
  bool orderState(Ref<State> state);
  // For a forced order: offers it, or queues it. A dead unit has done with it at once.
  void queueCurrentState(Ref<State> order);
  // Forced orders among them tell their end; the others go without a word.
  void ClearQueue();

  void updateState();
  void ReleaseReferences();

 private:
  bool FallsIntoStun(State& offered);
  bool IsHeld() const;
  bool IsCutFor(State& order) const;
  bool IsItsTurn(State& order) const;
  bool CheckDeath();
  void OfferQueued();
  void SwitchToNext();

  InstanceUnit& unit_;
  Ref<State> current_state;
  Ref<State> next_state;
  ArrayList<Ref<State>> next_state_queue;
};

}  // namespace QuarnCore::Game3D::Host
