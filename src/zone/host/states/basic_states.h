/*
 * Declares the basic states of a unit and when each gives way. onBlock() answers whether a new
 * state may replace the present one: idling and walking always agree, spawning and riding wait for
 * their own end, and a jump looks at the kind of the newcomer.
 */
#pragma once

#include <functional>

#include "core/time/time_expire.h"
#include "zone/host/states/state.h"
#include "zone/host/unit/movement/falling_down.h"
#include "zone/host/unit/movement/move_result.h"

namespace QuarnCore::Game3D::Host {

// Nothing replaces it before its time is over. The unit sleeps meanwhile.
class StateSpawn : public State {
 public:
  StateSpawn(InstanceUnit& owner, int32_t timeMS) : State(owner), timer(timeMS) { MarkKind(StateKind::Spawn); }

  std::string_view ClassName() const override { return "StateSpawn"; }
  bool onBlock(State&) override { return timer.IsEnd(); }

 protected:
  void onStart() override;
  void onUpdate() override;

 private:
  TimeExpire timer;
};

class StateIdle : public State {
 public:
  static constexpr KindOf<StateIdle, StateKind> kKind{StateKind::Idle};

  explicit StateIdle(InstanceUnit& owner) : State(owner) { MarkKind(StateKind::Idle); }

  std::string_view ClassName() const override { return "StateIdle"; }
  bool onBlock(State&) override { return true; }

 protected:
  // Sets the status at once, without waiting for the first update.
  void onStart() override { onUpdate(); }
  void onUpdate() override;
};

// Walks straight at a point, until it arrives, is blocked or gets nowhere.
class StateMove : public State {
 public:
  StateMove(InstanceUnit& owner, const Vector3& point) : State(owner), target(point) {}

  // How many steps in a row may be too short.
  int32_t MinStepCheckCount = 10;
  // When set, touching the map ends the walk, and the unit's current layer is passed to
  // KeepOffLedges.
  bool StopOnTouchMap = false;
  // True when it has chosen what the unit does next.
  std::function<bool(StateMove&)> EndMoveAction;

  std::string_view ClassName() const override { return "StateMove"; }
  bool onBlock(State&) override { return true; }
  bool IsMoveEnd() const { return moveEnd; }
  const MoveBlockResult& LastMoveResult() const { return mLastMoveResult; }

 protected:
  void onStart() override {}
  void onUpdate() override;
  void Disposing() override;

 private:
  void End();

  // Fixed for the life of the state, so another destination needs a new StateMove.
  const Vector3 target;
  int32_t minStepTime = 0;
  // Already set by the first step that is too short, so true doesn't prove that the walk is over.
  bool moveEnd = false;
  MoveBlockResult mLastMoveResult;
};

// Heading and speed in the plane stay as given, while the FallingDown from StartJump() tells when
// the jump is over. Without one, it counts as landed.
class StateJump : public State {
 public:
  StateJump(InstanceUnit& owner, float heading, float speed, float speedZ, float pull)
      : State(owner), direction(heading), moveSpeed(speed), speedz(speedZ), gravity(pull) {}

  std::string_view ClassName() const override { return "StateJump"; }
  bool onBlock(State& newState) override;

 protected:
  void onStart() override;
  void onUpdate() override;

 private:
  const float direction;
  const float moveSpeed;
  const float speedz;
  const float gravity;
  Ref<FallingDown> falldown;
};

// Lasts until it is cancelled.
class StateRide : public State {
 public:
  explicit StateRide(InstanceUnit& owner) : State(owner) {}

  std::string_view ClassName() const override { return "StateRide"; }
  bool onBlock(State&) override { return isCancel; }
  void Cancel();

 protected:
  void onStart() override { onUpdate(); }
  void onUpdate() override;

 private:
  // Only Cancel() sets it, and until then every other state is refused.
  bool isCancel = false;
};

}  // namespace QuarnCore::Game3D::Host
