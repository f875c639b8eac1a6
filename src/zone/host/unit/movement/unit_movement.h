#pragma once

#include <optional>

#include "zone/host/unit/movement/falling_down.h"
#include "zone/host/unit/movement/move_result.h"

namespace QuarnCore::Game3D::Host {

class ZeroGravityFlyComponent;

// How a unit's body moves over the terrain and among other bodies. Speeds are per second. With `land`, a body on the
// floor stays on it when it steps down.
class UnitMovement {
 public:
  explicit UnitMovement(InstanceUnit& unit) : unit_(unit) {}

  // ---- Walks, which walls and other bodies block

  MoveBlockResult MoveBlock(Vector2 offset, bool land);
  MoveBlockResult MoveBlockTo(float angle, float speed, int32_t intervalMS, bool land);
  MoveBlockResult MoveBlockTo(Vector2 target, float speed, int32_t intervalMS, bool land);
  // Advances `path` as its points are reached, and drops it when the way is blocked.
  MoveBlockResult MoveBlockTo(Ref<IVoxelWayPoint>& path, float speed, int32_t intervalMS, bool land);

  // ---- Moves that push lighter units

  MoveImpactResult MoveImpactTo(Vector2 target, float speed, int32_t intervalMS, bool land);

  // ---- Through the air. What is not given is the template's jump speed, and the zone's gravity.

  // True when it was blocked.
  bool MoveAirTo(float direction, float speed, int32_t intervalMS);
  Ref<FallingDown> StartJump(float speedZ, std::optional<float> gravity = std::nullopt);
  // These offer the jump state; the second keeps the unit's direction and speed.
  bool StartJumpState(float direction, float moveSpeed, std::optional<float> speedZ, std::optional<float> gravity);
  bool StartJumpState(std::optional<float> speedZ, std::optional<float> gravity);

  // None unless the unit has the component.
  ZeroGravityFlyComponent* ZeroGravityFly();
  bool IsZeroGravityFlyStarted();
  // False when the unit is not flying, or the input is not for flight.
  bool PreAxisZeroGravity(const Zone::UnitAxisAction* axis, int32_t intervalMS);

 private:
  InstanceUnit& unit_;
};

}  // namespace QuarnCore::Game3D::Host
