#pragma once

#include <functional>
#include <optional>

#include "core/time/time_expire.h"
#include "core/time/time_interval.h"
#include "zone/host/unit/movement/detours.h"
#include "zone/host/unit/movement/walkers_patience.h"

namespace QuarnCore::Game3D::Host {

// Where a walk leads: to an object wherever it goes, or to a fixed point.
class MoveTarget {
 public:
  explicit MoveTarget(InstanceZonePosition& object);
  MoveTarget(const Vector3& pos, const VoxelLayer* layer) : pos_(pos), layer_(layer) {}

  Vector3 Pos() const;
  // Either may be none.
  InstanceZonePosition* TargetObject() const { return object_.get(); }
  const VoxelLayer* TargetLayer() const;

 private:
  Ref<InstanceZonePosition> object_;
  Vector3 pos_;
  const VoxelLayer* layer_ = nullptr;
};

// Leads a unit to a target, one step an update: straight while nothing is in the way, along a path around walls, around
// other bodies, and with pauses when it is stuck. Its owner reads from the results when the move is over.
// A path is searched anew when its target has left its end, or something else has moved the unit.
class MoveAI {
 public:
  // With `overrideActionStatus` it shows Idle, Move and Jump on the unit. A negative hold time is the zone's.
  MoveAI(InstanceUnit& unit, bool overrideActionStatus, int32_t holdTimeMS = -1);

  bool IsNoWayAutoFindNear = true;
  bool IsLandMove = true;
  // Asked when a wall blocks a unit that has no way: true holds it, else it jumps.
  std::function<bool(MoveAI&)> OnFindPathNoWayAction;

  // These set the target; a way is searched only when one is needed. No layer, a point without one, and a target at
  // which the unit stands already, leave the old target.
  void FindPath(InstanceZonePosition& target) { SetTarget(MoveTarget(target)); }
  void FindPath(const Vector3& pos);
  void FindPath(const VoxelLayer* layer);
  // A fixed point, also one without ground under it.
  void FindPathToPoint(const Vector3& pos) { SetTarget(PointAt(pos)); }
  // Where the unit gets to when it walks there: a point may have been given above or below the ground.
  Vector3 OnGround(const Vector3& pos) const { return PointAt(pos).Pos(); }
  const std::optional<MoveTarget>& Target() const { return target_; }
  bool HasTarget() const { return target_.has_value(); }
  const Ref<IVoxelWayPoint>& NextPath() const { return next_path; }
  bool IsNoWay() const { return no_way_; }
  // There is one, but bodies have closed it. It tries again after a while.
  bool IsShutIn() const { return no_way_ && shut_in_; }
  // Move when the last update followed a way, else Idle.
  UnitActionStatus CurrentStatus() const { return status_; }

  // NO_WAY without a target, HOLD while it pauses or holds. A way that bodies have closed counts as none at last.
  MoveBlockResult Update();
  // Until it gets a target.
  void Pause();
  // For a random time when it is below 1.
  void Hold(int32_t timeMS = 0);
  bool IsInRange(const Vector3& pos, float range) const;
  // Whether a body has blocked the step, and the unit or that body covers the target.
  bool IsAsNearAsItGets(const MoveBlockResult& step) const;

  // Where a hit throws the unit.
  static float CalculateHitMoveDirection(const InstanceUnit& hit, const InstanceZonePosition& source,
                                         Zone::AttackProp::HitMoveType type);

 private:
  MoveTarget PointAt(Vector3 pos) const;
  void SetTarget(MoveTarget target);
  void FindPathInternal();
  bool FindPathAnew();
  bool HasTargetLeftPath() const;
  // Above or below the unit, where a straight walk ends under it or over it.
  bool IsTargetOnOtherFloor() const;
  bool IsDirectLookTarget() const;
  void SetUnitActionStatus(UnitActionStatus status);

  void GoOnFromHere();
  MoveBlockResult Walk();
  MoveBlockResult GiveUp();
  MoveBlockResult Fly();
  MoveBlockResult WalkWithoutWay();
  MoveBlockResult WalkBypass();
  MoveBlockResult CutPathShort();
  MoveBlockResult WalkPath();
  MoveBlockResult WalkStraight();
  MoveBlockResult StepAtTarget();
  bool IsCovered(const Vector3& pos, const MoveBlockResult& step, float room) const;
  bool PassCoveredPoints(const MoveBlockResult& step);
  void HoldOrBypass(Vector2 toward, InstanceZonePosition* touched);

  InstanceUnit& unit;
  InstanceZone& zone_;
  MoveTurnPosObject turnLR;
  MoveTurnPosMapBlock turnMap;
  std::optional<MoveTarget> target_;
  Ref<IVoxelWayPoint> next_path;
  Vector3 path_end_;  // where its target was when it was searched
  Vector3 place_;     // where its last step has led
  TimeExpire holdTime{0};
  WalkersPatience patience_;
  TimeInterval lookInterval;
  const int32_t hold_time;
  const bool mOverrideActionStatus;
  bool mPause = true;
  bool no_way_ = false;
  bool shut_in_ = false;
  UnitActionStatus status_ = UnitActionStatus::Move;
};

}  // namespace QuarnCore::Game3D::Host
