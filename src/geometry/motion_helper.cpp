/*
 * Advances speed, facing and position by one tick and estimates flight times and heights.
 * MoveToTargetTunning takes the direction to the target, turns through DirectionChange and
 * TurnToward, then moves along the new facing.
 */
#include "geometry/motion_helper.h"

#include "geometry/cmath.h"
#include "geometry/vectors/vector_helper.h"

namespace QuarnCore::Geometry::MotionHelper {

void UpdateSpeed(int32_t intervalMS, float& speedSec, float addSec, float accSec) {
  // Both gains use the speed from before the tick: speed 10, addSec 2 and accSec 0.5 over 500 ms
  // add 1 and 2.5, giving 13.5.
  const float t = static_cast<float>(intervalMS);
  const float add = addSec != 0 ? t * addSec / 1000 : 0;
  const float acc = accSec != 0 ? speedSec * accSec * t / 1000 : 0;
  speedSec += add + acc;
}

void UpdateSpeed(int32_t intervalMS, float& speedSec, float addSec, float accSec, float speedMin, float speedMax) {
  UpdateSpeed(intervalMS, speedSec, addSec, accSec);
  speedSec = MathHelper::Clamp(speedSec, speedMin, speedMax);
}

float DirectionChange(float dstD, float curD, float turnSpeedSEC, int32_t intervalMS) {
  return turnSpeedSEC > 0 ? TurnToward(curD, dstD, GetDistance(intervalMS, turnSpeedSEC)) : dstD;
}

float TurnToward(float curD, float dstD, float step) {
  const float wanted = CMath::OpitimizeRadians(dstD) + CMath::PI_MUL_2;
  const float current = CMath::OpitimizeRadians(curD) + CMath::PI_MUL_2;
  const float direct = std::fabs(wanted - current);
  const float around = CMath::PI_MUL_2 - direct;
  // The short way crosses zero, so the turn runs against the plain comparison. From 0.1 to 6.2 the
  // way around is about 0.18: a step of 0.1 gives 0.0, a step of 0.2 arrives and returns dstD
  // unchanged.
  if (direct > around) {
    if (around <= step) return dstD;
    return wanted > current ? curD - step : curD + step;
  }
  if (direct <= step) return dstD;
  return wanted > current ? curD + step : curD - step;
}

void MoveToTargetTunning(Vector2& src, float& direction, const Vector2& target, float speedSEC, float turnSpeedSEC,
                         int32_t intervalMS) {
  const float wanted = VectorHelper::GetDegree(src, target);
  direction = DirectionChange(wanted, direction, turnSpeedSEC, intervalMS);
  VectorHelper::MovePolar(src, direction, speedSEC, static_cast<float>(intervalMS));
}

int32_t CalculateFlyTimeMS(float z, float z_speed, float z_limit, float gravity, int32_t intervalMS) {
  // Bounds the loop when a landing is very far off.
  constexpr int32_t kLongest = 3'600'000;
  if (intervalMS <= 0) return 0;
  const float t = static_cast<float>(intervalMS);
  const float fall = t * gravity / 1000;
  int32_t total = 0;
  bool lands;
  // At least one tick is counted. From height 1 at speed -15 without gravity, a tick of 100 ms
  // ends at -0.5; a third of it lay below ground, so 100 - 33 = 67.
  do {
    const float step = z_speed * t / 1000;
    z += step;
    total += intervalMS;
    // The part of this tick that was spent below the ground.
    if (z < 0) total -= step != 0 ? TruncateToInt(std::fabs(z / step * t)) : intervalMS;
    if (z > z_limit && z_speed > 0 && z_limit != 0) z_speed = 0;
    z_speed -= fall;
    // The body comes down if gravity pulls it or it already sinks; otherwise the loop would run on
    // to the cap.
    lands = fall > 0 || z_speed < 0;
  } while (z > 0 && lands && total < kLongest);
  return total;
}

float CalulateParabolicHeight(float maxHeight, int32_t totalTimeMS, int32_t currentTimeMS) {
  // totalTimeMS must not be 0. A quarter of the time with maxHeight 10 gives about 7.07.
  const float rate = static_cast<float>(currentTimeMS) / static_cast<float>(totalTimeMS);
  return static_cast<float>(Sin(double{rate * CMath::PI_F}) * maxHeight);
}

}  // namespace QuarnCore::Geometry::MotionHelper
