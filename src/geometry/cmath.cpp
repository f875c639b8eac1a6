#include "geometry/cmath.h"

namespace QuarnCore::CMath {
namespace {

constexpr double kPi = 3.141592653589793;

// One rounded addition per turn: that is what both sides of a battle compute. Far out, where the steps would take
// long or no longer change the value, the exact remainder comes first.
float IntoOneTurn(float value, float turn) {
  constexpr float kSteps = 4096;
  if (!(std::fabs(value) <= kSteps * turn)) value = std::fmod(value, turn);
  while (value > turn) value += -turn;
  while (value < 0) value += turn;
  return value;
}

}  // namespace

float OpitimizeRadians(float radians) {
  return IntoOneTurn(radians, PI_MUL_2);
}
float OpitimizeAngles(float angles) {
  return IntoOneTurn(angles, ANGLES_360);
}

float GetMinRadians(float srcRadian, float dstRadian) {
  const float d = std::fabs(OpitimizeRadians(srcRadian) - OpitimizeRadians(dstRadian));
  return d > PI_F ? PI_MUL_2 - d : d;
}

bool RadiansInRange(float radians, float startRadians, float lengthRadians) {
  const float start = OpitimizeRadians(startRadians) + PI_MUL_2;
  const float angle = OpitimizeRadians(radians) + PI_MUL_2;
  const float end = start + lengthRadians;
  return IsIncludeEqual(angle, start, end) || IsIncludeEqual(angle + PI_MUL_2, start, end);
}

float RadiansDistance(float radians, float startRadians) {
  const float start = OpitimizeRadians(startRadians) + PI_MUL_2;
  const float angle = OpitimizeRadians(radians) + PI_MUL_2;
  return angle < start ? angle + PI_MUL_2 - start : angle - start;
}

float GetIncludedAngle(const Vector3& posCenter, const Vector3& posA, const Vector3& posB) {
  const Vector2 a = posA - posCenter;
  const Vector2 b = posB - posCenter;
  const double dot = Vector2::Dot(a, b);
  double cosine = dot / (std::sqrt(double{a.LengthSquared()}) * std::sqrt(double{b.LengthSquared()}));
  // Rounding carries the cosine of parallel directions past one, where it has no angle.
  if (cosine > 1) cosine = 1;
  if (cosine < -1) cosine = -1;
  return static_cast<float>(Acos(cosine) * 180.0 / kPi);
}

float GetIncludedAngle(const Vector3& posA, float directA, const Vector3& posB) {
  float d = std::fabs(directA - GetDirection(posA, posB));
  if (d > PI_F) d = PI_MUL_2 - d;
  return d / PI_F * 180;
}

float GetVerticalLength(const Vector3& posCenter, const Vector3& posA, const Vector3& posB) {
  const double angle = GetIncludedAngle(posA, posCenter, posB);
  const double length = std::sqrt(double{Vector2::DistanceSquared(posA, posCenter)});
  return static_cast<float>(Sin(angle * kPi / 180.0) * length);
}

}  // namespace QuarnCore::CMath
