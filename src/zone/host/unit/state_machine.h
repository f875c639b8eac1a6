#pragma once

#include "core/collections/array_list.h"
#include "zone/host/states/state.h"

namespace QuarnCore::Game3D::Host {

// The state that a unit runs, the one that is to follow, and those that wait to be offered.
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

  // True when it was accepted; it then starts at the next `updateState`. Who is stunned begins only what a stun allows.
  bool changeState(Ref<State> state, bool force);
  // It is offered when no other state waits.
  void queueState(Ref<State> state);
  // Offers it now, and if that is refused, once more when the running state stops.
  void queueCurrentState(Ref<State> state);
  void ClearQueue() { next_state_queue.Clear(); }

  void updateState();
  void ReleaseReferences();

 private:
  bool FallsIntoStun(State& offered);
  bool CheckDeath();
  void OfferQueued();
  void SwitchToNext();

  InstanceUnit& unit_;
  Ref<State> current_state;
  Ref<State> next_state;
  ArrayList<Ref<State>> next_state_queue;
};

}  // namespace QuarnCore::Game3D::Host
