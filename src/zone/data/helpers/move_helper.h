#pragma once

#include "geometry/motion_helper.h"
#include "geometry/vectors/vector3.h"

// One step of moving and turning. Times are whole milliseconds, speeds per second, directions radians.
namespace QuarnCore::Game3D::Helper::MoveHelper {

using Geometry::MotionHelper::GetDistance;
using Geometry::MotionHelper::UpdateSpeed;

// The largest turn of one step.
constexpr float GetTurnSpeed(float turnSpeedSEC, int32_t intervalMS) {
  return GetDistance(intervalMS, turnSpeedSEC);
}

// From `curD` toward `dstD` the short way, by at most `delta`; at once unless that is above 0. Not normalised.
float DirectionChange(float curD, float dstD, float delta);
inline float DirectionChange(float curD, float dstD, float turnSpeedSEC, int32_t intervalMS) {
  return DirectionChange(curD, dstD, GetTurnSpeed(turnSpeedSEC, intervalMS));
}
// Toward the target; no turn when it stands on it.
float DirectionChange(const Geometry::Vector2& src, float curD, const Geometry::Vector2& target, float turnSpeedSEC,
                      int32_t intervalMS);

// Turns toward the target, then moves a whole step along the new heading while the height eases toward the target's.
void MoveToTargetTunning(Geometry::Vector3& pos, float& direction, const Geometry::Vector3& target, float speedSEC,
                         float turnSpeedSEC, int32_t intervalMS);

}  // namespace QuarnCore::Game3D::Helper::MoveHelper
