#pragma once

#include <functional>

#include "zone/host/unit/movement/move_result.h"

namespace QuarnCore::Game3D::Host {

// Leads a unit to a target, one step an update: straight while nothing is in the way, along a path around walls, around
// other bodies, and with pauses when it is stuck. Its owner reads from the results when the move is over.
class MoveAI {
 public:
  // With `overrideActionStatus` it shows Idle, Move and Jump on the unit. A negative hold time is the zone's.
  MoveAI(InstanceUnit& unit, bool overrideActionStatus, int32_t holdTimeMS = -1);

  bool IsNoWayAutoFindNear = true;
  bool IsLandMove = true;
  // Asked when a wall blocks a unit that has no way: true holds it, else it jumps.
  std::function<bool(MoveAI&)> OnFindPathNoWayAction;

  // These set the target; a way is searched only when one is needed. No layer, and a point without one, change nothing.
  void FindPath(InstanceZonePosition& target);
  void FindPath(const Vector3& pos);
  void FindPath(const VoxelLayer* layer);
  // A fixed point, also one without ground under it.
  void FindPathToPoint(const Vector3& pos);
  bool HasTarget() const;
  const Ref<IVoxelWayPoint>& NextPath() const;
  bool IsNoWay() const;

  MoveBlockResult Update();
  void Pause();
  // For a random time when it is below 1.
  void Hold(int32_t timeMS);
  bool IsInRange(const Vector3& pos, float range) const;

  // Where a hit throws the unit.
  static float CalculateHitMoveDirection(const InstanceUnit& hit, const InstanceZonePosition& source,
                                         Zone::AttackProp::HitMoveType type);
};

}  // namespace QuarnCore::Game3D::Host
