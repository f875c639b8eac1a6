#pragma once

#include <optional>

#include "core/time/time_expire.h"
#include "zone/host/states/state.h"
#include "zone/host/unit/movement/move_ai.h"

namespace QuarnCore::Game3D::Host {

// Walks from place to place; when there is none left, the unit decides.
class StateAttackTo : public State {
 public:
  MoveBlockResult LastMovingResult;

  bool onBlock(State&) override { return true; }
  InstanceZonePosition* Target() const { return target.get(); }
  MoveAI* UnitMoveAI() { return moveAI ? &*moveAI : nullptr; }
  virtual bool HasNextPos() const = 0;
  virtual bool IsDone() const;

 protected:
  // A negative hold time is the zone's.
  explicit StateAttackTo(InstanceUnit& owner, int32_t holdMS = -1) : State(owner), holdTimeMS(holdMS) {}

  virtual InstanceZonePosition* PopNextPos() = 0;
  // Whether the target counts as reached.
  virtual bool TestPopNext() const;
  // Also when a body that covers it blocks the way.
  bool IsAtTarget(float range) const;
  // Whether its last step has touched anybody but others who march, and who will make room.
  bool IsCrowded() const { return is_crowded_; }
  // Not while it pauses.
  virtual bool IsUnderWay() const { return true; }

  void onStart() override;
  void onUpdate() override;

 private:
  void SetOut();
  static bool Marches(const InstanceZonePosition& body);

  Ref<InstanceZonePosition> target;
  // As of the last step: the body that it has touched may be gone.
  bool is_covered_ = false;
  bool is_crowded_ = false;
  std::optional<MoveAI> moveAI;
  const int32_t holdTimeMS;
};

// Along the scene's way points, choosing at random where they branch.
class StateAttackToZoneWayPoint : public StateAttackTo {
 public:
  StateAttackToZoneWayPoint(InstanceUnit& owner, ZoneWayPoint* first) : StateAttackTo(owner), paths(first) {}

  std::string_view ClassName() const override { return "StateAttackToZoneWayPoint"; }
  ZoneWayPoint* Paths() const { return paths; }
  bool HasNextPos() const override { return paths != nullptr; }

 protected:
  InstanceZonePosition* PopNextPos() override;
  bool TestPopNext() const override;

 private:
  ZoneWayPoint* paths;
  ZoneWayPoint* prev = nullptr;
};

// The same, with a pause before it sets out for each.
class StatePatrolWayPoint : public StateAttackToZoneWayPoint {
 public:
  StatePatrolWayPoint(InstanceUnit& owner, ZoneWayPoint* first, int32_t maxHoldMS, int32_t minHoldMS);

  std::string_view ClassName() const override { return "StatePatrolWayPoint"; }

 protected:
  InstanceZonePosition* PopNextPos() override;
  bool IsUnderWay() const override { return !hold_time; }
  void onStart() override;
  void onUpdate() override;

 private:
  std::optional<TimeExpire> hold_time;
  const int32_t hold_max_time_ms;
  const int32_t hold_min_time_ms;
};

// The base of the two states that lead to one point.
class StateGoToPosition : public State {
 public:
  MoveBlockResult LastMovingResult;

  const Vector3& Target() const { return target; }
  // Bodies bar the way.
  bool IsShutIn() const { return moveAI.IsShutIn(); }

 protected:
  StateGoToPosition(InstanceUnit& owner, const Vector3& point) : State(owner), target(point), moveAI(owner, true) {}

  // For one whose way a body blocks. Behind a wall near is not enough: the way there may be long.
  bool IsNearEnough() const;
  // It is there, or no way leads nearer.
  bool IsAtEndOfWay() const;
  void onStart() override;

  const Vector3 target;
  MoveAI moveAI;
};

// Goes there, or as near as it gets, and stays; it never ends by itself. Where bodies bar the way, it tries again.
class StateGuardInPosition : public StateGoToPosition {
 public:
  StateGuardInPosition(InstanceUnit& owner, const Vector3& point) : StateGoToPosition(owner, point) {}

  std::string_view ClassName() const override { return "StateGuardInPosition"; }
  bool onBlock(State&) override { return true; }

 protected:
  void onUpdate() override;
};

// Only a hit or death stops it before it is there, or has found that it can't get there.
class StateBackToPosition : public StateGoToPosition {
 public:
  StateBackToPosition(InstanceUnit& owner, const Vector3& point) : StateGoToPosition(owner, point) {}

  std::string_view ClassName() const override { return "StateBackToPosition"; }
  bool onBlock(State& newState) override {
    return isDone || newState.Is(StateKind::Damage) || newState.Is(StateKind::Dead);
  }
  bool IsDone() const { return isDone; }

 protected:
  void onUpdate() override;

 private:
  bool isDone = false;
};

}  // namespace QuarnCore::Game3D::Host
