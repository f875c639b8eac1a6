#pragma once

#include <cstdint>

#include "geometry/cmath.h"
#include "geometry/vectors/vector2.h"

// One simulation tick of motion. Times are whole milliseconds, speeds per second, angles radians.
namespace QuarnCore::Geometry::MotionHelper {

// addSec is added per second, accSec is the part of the speed gained per second.
void UpdateSpeed(int32_t intervalMS, float& speedSec, float addSec, float accSec);
// The same, then clamped; the minimum wins when the bounds are crossed.
void UpdateSpeed(int32_t intervalMS, float& speedSec, float addSec, float accSec, float speedMin, float speedMax);

constexpr float GetDistance(int32_t timeMS, float speedSEC) {
  return CMath::GetSpeedDistance(timeMS, speedSEC);
}

// The facing after turning from curD toward dstD the short way; at once without a turn speed. Not normalised.
float DirectionChange(float dstD, float curD, float turnSpeedSEC, int32_t intervalMS);
// The same by at most `step`.
float TurnToward(float curD, float dstD, float step);

// Turns toward the target and moves along the new facing by the whole distance of the tick.
void MoveToTargetTunning(Vector2& src, float& direction, const Vector2& target, float speedSEC, float turnSpeedSEC,
                         int32_t intervalMS);

// How many milliseconds a body at height z, rising at z_speed, flies until it is down at height 0. Above z_limit it
// stops rising, unless that is 0. The count ends early when the body can no longer come down, and after an hour.
int32_t CalculateFlyTimeMS(float z, float z_speed, float z_limit, float gravity, int32_t intervalMS);

// The height on a half-sine arc: 0 at both ends, maxHeight in the middle, negative past the end.
float CalulateParabolicHeight(float maxHeight, int32_t totalTimeMS, int32_t currentTimeMS);

}  // namespace QuarnCore::Geometry::MotionHelper
