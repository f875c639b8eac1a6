#pragma once

#include <optional>

#include "voxel/bodies/voxel_object.h"
#include "zone/host/unit/movement/hit_move_speed.h"
#include "zone/host/unit/movement/move_result.h"

namespace QuarnCore::Game3D::Host {

class ZeroGravityFlyComponent;

using Voxel::Data::KeepOffLedges;

// How a unit's body moves over the terrain and among other bodies. Speeds are per second. With `land`, a body on the
// floor stays on it when it steps down.
class UnitMovement {
 public:
  explicit UnitMovement(InstanceUnit& unit) : unit_(unit) {}

  // ---- Walks, which walls and other bodies block; it slides along what it does not meet head-on (walks.cpp) ----

  MoveBlockResult MoveBlock(Vector2 offset, bool land);
  MoveBlockResult MoveBlockTo(float angle, float speed, int32_t intervalMS, bool land);
  MoveBlockResult MoveBlockTo(Vector2 target, float step, bool land);
  MoveBlockResult MoveBlockTo(Vector2 target, float speed, int32_t intervalMS, bool land);
  // Advances `path` as its points are reached, and drops it when the way is blocked.
  MoveBlockResult MoveBlockTo(Ref<IVoxelWayPoint>& path, float speed, int32_t intervalMS, bool land);
  // Puts it beside the body that blocks that step; false when there is no place.
  bool TryMoveToObjectBorder(const InstanceZonePosition& touched, Vector2 offset);

  // ---- Moves that push lighter units, which push others in turn (pushes.cpp) ----

  MoveImpactResult MoveImpactDistance(float angle, float distance, bool land);
  MoveImpactResult MoveImpact(float angle, float speed, int32_t intervalMS, bool land);
  MoveImpactResult MoveImpactTo(Vector2 target, float speed, int32_t intervalMS, bool land);
  // Parts two bodies that overlap, or this one from all. True when it was this one that had to give way.
  bool ElasticOtherObject(InstanceUnit& other);
  bool ElasticOtherObjects();

  // ---- Straight moves in no time (dashes.cpp) ----

  // True when the terrain let it through.
  bool MoveLinearMap(float distance, float angle);
  // The spared unit, which may be none, is not in the way.
  MoveBlockResult MoveLinear(float distance, float angle, float z, bool ignoreMap, bool ignoreObjects,
                             const InstanceUnit* spared = nullptr);
  // False when its target is missing or too far.
  bool MoveBlink(const Zone::BlinkMove& blink, const std::optional<Vector3>& targetPos, const InstanceUnit* targetUnit);

  // ---- Through the air, past other units ----
  // What is not given is the template's jump speed, and the zone's gravity.

  // True when it was blocked; the second also when it has arrived.
  bool MoveAirTo(float direction, float speed, int32_t intervalMS);
  bool MoveAirToTarget(Vector2 target, float speed, int32_t intervalMS);
  // These offer the jump state; the second keeps the unit's direction and speed.
  bool StartJumpState(float direction, float moveSpeed, std::optional<float> speedZ, std::optional<float> gravity);
  bool StartJumpState(std::optional<float> speedZ, std::optional<float> gravity);
  const Ref<FallingDown>& CurrentFallingDown() const { return mCurrentFallingDown; }

  // Whether it is carried along.
  bool IsPhysicalMove() const { return mCurrentStartMove && !mCurrentStartMove->IsEnd(); }
  bool IsDamageFallingDown() const;
  // Whether it is carried along, jumps or falls, which all end by themselves.
  bool IsUnderWay() const;

  // ---- Flight ----

  // None unless the unit has the component.
  ZeroGravityFlyComponent* ZeroGravityFly() const;
  bool IsZeroGravityFlyStarted() const;
  // False when the unit is not flying, or the input is not for flight.
  bool PreAxisZeroGravity(const Zone::UnitAxisAction* axis, int32_t intervalMS);

  // One step of gravity, of the fall and of the move that carries it.
  void Update();
  void ReleaseReferences();

 private:
  // What the unit lets its kinds replace.
  friend class InstanceUnit;
  Ref<FallingDown> StartJump(float speedZ, std::optional<float> gravity);
  Ref<HitMoveSpeed> StartHitMove(const HitMoveSpeed::Course& course);
  Ref<HitMoveSpeed> StartHitMove(const Zone::StartMove& move);

  // Where the body is, to be put back there.
  struct Spot {
    Vector3 pos;
    const VoxelLayer* layer;
  };
  enum class Ground { Free, Slid, Blocked };

  Spot Here() const;
  void PutBack(const Spot& spot);
  Ground StepOverGround(Vector2 offset, bool land);
  InstanceZonePosition* ObstacleHere(const Spot& start) const;
  InstanceZonePosition* GateHere(const Spot& start) const;
  InstanceZonePosition* KeepOut(const Spot& start);
  bool StandAt(Vector2 place);
  MoveBlockResult Walk(const Spot& start, Vector2 offset, bool land);
  void BumpIntoUnits(const Spot& start, Vector2 offset, bool land, MoveBlockResult& outcome);
  // Pushed, or to make room.
  MoveImpactResult MoveAside(float angle, float distance, uint32_t depth, bool land);
  MoveImpactResult MoveImpactInner(float angle, float distance, uint32_t depth, bool land);
  MoveImpactResult Push(const Spot& start, Vector2 offset, uint32_t depth, bool land);
  uint8_t PushUnits(const Spot& start, uint32_t depth, bool land);
  float OverlapWith(const InstanceUnit& other) const;
  float AngleTo(const InstanceZonePosition& other) const;
  InstanceZoneEntity* FirstBodyOnWay(Vector2 target, bool onlyObstacles, const InstanceUnit* spared) const;
  // True when it was blocked.
  bool FlyBy(Vector2 offset);

  InstanceUnit& unit_;
  Ref<FallingDown> mCurrentFallingDown;
  Ref<HitMoveSpeed> mCurrentStartMove;
  mutable Ref<ZeroGravityFlyComponent> mZeroGravityFly;  // as it was last found
};

}  // namespace QuarnCore::Game3D::Host
