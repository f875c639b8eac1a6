#pragma once

#include "geometry/vectors/quaternion.h"

namespace QuarnCore::Engine {

using Geometry::Quaternion;
using Geometry::Vector2;
using Geometry::Vector3;

// Rotations in the engine's frame: x is right, y up, z forward. (Vector3::Forward is another frame's.) Angles are
// degrees, applied about z, then x, then y.
struct Rotations {
  static constexpr float DegreesPerRadian = 57.29578f;

  static Quaternion FromAngles(const Vector3& degrees);
  // Each from 0 up to 360.
  static Vector3 ToAngles(const Quaternion& rotation);
  static Quaternion About(const Vector3& axis, float degrees);
  // Turns z to `forward`, and y as near to `up` as can be. No rotation for a direction without length.
  static Quaternion Looking(const Vector3& forward, const Vector3& up = Vector3::UnitY);
  // Along the shorter way.
  static float DegreesBetween(const Quaternion& a, const Quaternion& b);
};

// Of length 1; the zero vector for a length of at most 0.00001.
Vector3 DirectionOf(const Vector3& vector);

}  // namespace QuarnCore::Engine
