#pragma once

#include <array>

#include "geometry/shapes/cmath_shapes.h"

namespace QuarnCore::Geometry {

// Bodies and attack areas with a height: each stands on its base and reaches up by its height. Boundaries count, in
// height as on the ground. Both sides of a battle run these tests and must agree.

struct VoxelFan;
struct VoxelStripe;
struct VoxelRectStripe;

struct VoxelCylinder {
  Vector3 Center;  // of the base
  float Radius = 0;
  float Height = 0;

  constexpr VoxelCylinder() = default;
  constexpr VoxelCylinder(const Vector3& center, float radius, float height)
      : Center(center), Radius(radius), Height(height) {}

  constexpr bool Intersects(const Vector3& point) const {
    return Center.Z <= point.Z && point.Z <= Center.Z + Height &&
           Vector2::DistanceSquared(Center, point) <= Radius * Radius;
  }
  constexpr bool Intersects(const VoxelCylinder& other) const {
    return Overlaps(other.Center.Z, other.Height) &&
           Vector2::DistanceSquared(Center, other.Center) <= (Radius + other.Radius) * (Radius + other.Radius);
  }
  // Only the direction from the fan's centre to the axis counts: one that merely reaches over a straight edge of the
  // fan does not meet it.
  bool Intersects(const VoxelFan& fan) const;
  bool Intersects(const VoxelStripe& stripe) const;
  bool Intersects(const VoxelRectStripe& stripe) const;

  // Whether another body's span of heights touches this one's.
  constexpr bool Overlaps(float z, float height) const { return !(Center.Z + Height < z || Center.Z > z + height); }

  friend constexpr bool operator==(const VoxelCylinder&, const VoxelCylinder&) = default;
  constexpr bool Equals(const VoxelCylinder& other) const { return *this == other; }
};

// A sector from the start angle toward rising angles up to the end angle.
struct VoxelFan {
  Vector3 Center;
  float Radius = 0;
  float Height = 0;
  float StartAngle = 0;
  float EndAngle = 0;

  constexpr VoxelFan() = default;
  constexpr VoxelFan(const Vector3& center, float radius, float height, float startAngle, float stopAngle)
      : Center(center), Radius(radius), Height(height), StartAngle(startAngle), EndAngle(stopAngle) {}

  bool Intersects(const Vector3& point) const;
  bool Intersects(const VoxelCylinder& cylinder) const { return cylinder.Intersects(*this); }

  friend constexpr bool operator==(const VoxelFan&, const VoxelFan&) = default;
  constexpr bool Equals(const VoxelFan& other) const { return *this == other; }
};

// A capsule: every point within LineRaidus of the segment.
struct VoxelStripe {
  Vector2 LineP;
  Vector2 LineQ;
  float LineRaidus = 0;
  float Z = 0;
  float Height = 0;

  // Centred, along the direction.
  static VoxelStripe InitFromCenter(const Vector3& center, float direction, float wide, float distance, float height);
  // Centred, across the direction; the distance has no effect.
  static VoxelStripe InitFromWideCenter(const Vector3& center, float direction, float wide, float distance,
                                        float height);
  // From the centre forward.
  static VoxelStripe InitFromRay(const Vector3& center, float direction, float wide, float distance, float height);
  static constexpr VoxelStripe InitFromPoint(const Vector3& lineP, const Vector2& lineQ, float lineRadius,
                                             float height) {
    return {lineP, lineQ, lineRadius, lineP.Z, height};
  }

  bool Intersects(const VoxelCylinder& cylinder) const;
};

// A rectangle: the segment widened by LineRaidus on both sides. Without a length it meets nothing.
struct VoxelRectStripe {
  Vector2 LineP;
  Vector2 LineQ;
  float LineRaidus = 0;
  float Z = 0;
  float Height = 0;
  std::array<Vector2, 4> Polygon;  // its corners, in order

  static VoxelRectStripe InitFromCenter(const Vector3& center, float direction, float wide, float distance,
                                        float height);
  static VoxelRectStripe InitFromRay(const Vector3& center, float direction, float wide, float distance, float height);

  bool Intersects(const VoxelCylinder& cylinder) const;
};

inline bool VoxelCylinder::Intersects(const VoxelStripe& stripe) const {
  return stripe.Intersects(*this);
}
inline bool VoxelCylinder::Intersects(const VoxelRectStripe& stripe) const {
  return stripe.Intersects(*this);
}

}  // namespace QuarnCore::Geometry

namespace QuarnCore::CMath {

constexpr bool Include3D(const Geometry::VoxelCylinder& shape, const Vector3& o) {
  return shape.Intersects(o);
}
inline bool Include3D(const Geometry::VoxelFan& shape, const Vector3& o) {
  return shape.Intersects(o);
}

}  // namespace QuarnCore::CMath
