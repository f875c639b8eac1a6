#pragma once

#include <optional>

#include "core/time/time_expire.h"
#include "core/time/time_interval.h"
#include "zone/host/states/state.h"
#include "zone/host/unit/movement/move_ai.h"

namespace QuarnCore::Game3D::Host {

// Walks from place to place; when there is none left, the unit decides.
// Only one can stand on a place. So a unit that runs into others, and finds no room anywhere on the straight way there,
// has come there, too. At the last place it stands behind them until they leave it room.
class StateAttackTo : public State {
 public:
  MoveBlockResult LastMovingResult;

  bool onBlock(State&) override { return true; }
  InstanceZonePosition* Target() const { return target.get(); }
  MoveAI* UnitMoveAI() { return moveAI ? &*moveAI : nullptr; }
  virtual bool HasNextPos() const = 0;
  virtual bool IsDone() const;
  // To the last place, behind others. A fight may have led it away since.
  bool HasCome() const { return has_come_; }

 protected:
  // A negative hold time is the zone's.
  explicit StateAttackTo(InstanceUnit& owner, int32_t holdMS = -1) : State(owner), holdTimeMS(holdMS) {}

  virtual InstanceZonePosition* PopNextPos() = 0;
  // Whether the target counts as reached.
  virtual bool TestPopNext() const;
  bool IsAtTarget(float range) const;

  void onStart() override;
  void onUpdate() override;

 private:
  bool IsHeldOffLong();
  void SetOut();
  bool Stands();
  bool HasRoomAhead() const;
  bool IsTaken(const Vector3& place) const;
  bool TakesRoom(const InstanceZonePosition& body) const;

  Ref<InstanceZonePosition> target;
  bool has_come_ = false;
  std::optional<Vector3> stand_;  // where it stands behind others
  // For so long in all it looks for a nearer place among them. Much larger, and large crowds never rest; smaller, and
  // they stay strung out as they came.
  TimeExpire patience_{1000};
  TimeInterval look_{1000};
  // So near to a place on its way, and for so long in all, it looks for a way in among those who stand there. Much
  // farther off or shorter, and it passes places that it could get to.
  static constexpr float kAround = 5;
  TimeExpire detour_{8000};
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
