/*
 * Converts between quaternions, angles in degrees and directions. Directions are brought to length
 * 1 first, and an axis or forward vector too short for that gives the identity rotation.
 */
#include "engine/scene/rotation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/numbers/trigonometry.h"

namespace QuarnCore::Engine {
namespace {

float ToRadians(float degrees) {
  return static_cast<float>(degrees * std::numbers::pi / 180);
}

// From 0 up to 360; what is only rounding below 0 is 0.
float ToTurnDegrees(double radians) {
  // -90 becomes 270, while -0.00001 becomes 0 instead of nearly 360.
  const double degrees = radians * 180 / std::numbers::pi;
  if (degrees < -1e-4) return static_cast<float>(degrees + 360);
  return degrees > 0 ? static_cast<float>(degrees) : 0;
}

}  // namespace

Vector3 DirectionOf(const Vector3& vector) {
  const float length = vector.Length();
  return length > 0.00001f ? vector / length : Vector3::Zero;
}

Quaternion Rotations::FromAngles(const Vector3& degrees) {
  return Quaternion::CreateFromYawPitchRoll(ToRadians(degrees.Y), ToRadians(degrees.X), ToRadians(degrees.Z));
}

Vector3 Rotations::ToAngles(const Quaternion& rotation) {
  const double x = rotation.X, y = rotation.Y, z = rotation.Z, w = rotation.W;
  const double sinPitch = 2 * (w * x - y * z);
  const double sinYaw = 2 * (w * y + x * z), cosYaw = w * w - x * x - y * y + z * z;  // times the pitch's cosine
  // The hypotenuse removes the yaw and is never negative, so the pitch stays within 90 degrees of
  // level: 0 to 90, or 270 to 360 after wrapping.
  const double cosPitch = std::hypot(sinYaw, cosYaw);
  const float pitch = ToTurnDegrees(Atan2(sinPitch, cosPitch));
  if (cosPitch < 1e-5) {  // straight up or down, where yaw and roll are one
    // For x = w = 0.7071 the pitch is 90 and both yaw terms above are 0; this pair is (0, 1), so
    // the yaw is 0.
    return {pitch, ToTurnDegrees(Atan2(2 * (w * y - x * z), w * w + x * x - y * y - z * z)), 0};
  }
  const double roll = Atan2(2 * (w * z + x * y), w * w - x * x + y * y - z * z);
  return {pitch, ToTurnDegrees(Atan2(sinYaw, cosYaw)), ToTurnDegrees(roll)};
}

Quaternion Rotations::About(const Vector3& axis, float degrees) {
  const Vector3 direction = DirectionOf(axis);
  if (direction == Vector3::Zero) return Quaternion::Identity;
  return Quaternion::CreateFromAxisAngle(direction, ToRadians(degrees));
}

Quaternion Rotations::Looking(const Vector3& forward, const Vector3& up) {
  const Vector3 z = DirectionOf(forward);
  if (z == Vector3::Zero) return Quaternion::Identity;
  Vector3 x = DirectionOf(Vector3::Cross(DirectionOf(up), z));
  // Takes from the x axis its part along z. Nothing is left when z itself lies along x, hence the
  // next line.
  if (x == Vector3::Zero) x = DirectionOf(Vector3::UnitX - z * z.X);  // looking along `up`
  if (x == Vector3::Zero) x = Vector3::UnitZ;
  const Vector3 y = Vector3::Cross(z, x);
  return Quaternion::CreateFromRotationMatrix({x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1});
}

float Rotations::DegreesBetween(const Quaternion& a, const Quaternion& b) {
  const Quaternion turn = Quaternion::Conjugate(a) * b;
  // A quaternion and its negative are the same rotation, so the sign of W is dropped: W = -0.7071
  // with a length of 0.7071 gives 90, not 270.
  return 2 * Atan2(turn.Xyz().Length(), std::abs(turn.W)) * DegreesPerRadian;
}

}  // namespace QuarnCore::Engine
