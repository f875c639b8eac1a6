/*
 * Tests turned boxes and capsules against each other and against rays. Points are brought into a
 * solid's own frame, where its box is upright around the origin and clamping a point gives the
 * nearest one of the box. Two solids pass cheap sphere checks before the exact test for their
 * shapes. Rays at solids with a radius are solved by repeated halving, which relies on the solids
 * being convex.
 */
#include "engine/physics/solid.h"

#include <array>
#include <cmath>

namespace QuarnCore::Engine {
namespace {

using Axes = std::array<Vector3, 3>;

Axes AxesOf(const Quaternion& rotation) {
  return {Vector3::Transform(Vector3::UnitX, rotation), Vector3::Transform(Vector3::UnitY, rotation),
          Vector3::Transform(Vector3::UnitZ, rotation)};
}

// Half the length of the box's projection on a direction. The direction needn't have length 1 as
// long as both sides of a comparison use the same one.
float HalfShadow(const Axes& axes, const Vector3& halfSize, const Vector3& on) {
  return halfSize.X * std::abs(Vector3::Dot(axes[0], on)) + halfSize.Y * std::abs(Vector3::Dot(axes[1], on)) +
         halfSize.Z * std::abs(Vector3::Dot(axes[2], on));
}

constexpr int kHalvings = 24;  // the precision of a float

}  // namespace

Vector3 Solid::ToLocal(const Vector3& point) const {
  return Vector3::Transform(point - center_, Quaternion::Conjugate(rotation_));
}

// From the surface; 0 or less inside.
float Solid::DistanceTo(const Vector3& local) const {
  return Vector3::Distance(local, Vector3::Clamp(local, -halfSize_, halfSize_)) - radius_;
}

// The share of a local segment at which it comes nearest. Along a line, the distance to a convex solid falls and then
// rises, so its slope tells which half to keep.
float Solid::NearestAlong(const Vector3& from, const Vector3& to) const {
  float low = 0, high = 1;
  for (int i = 0; i < kHalvings; ++i) {
    const float middle = (low + high) / 2;
    const Vector3 point = Vector3::Lerp(from, to, middle);
    // Negative while the segment still approaches the box. It is 0 inside the box and for a
    // segment without length, and the search ends there.
    const float slope = Vector3::Dot(point - Vector3::Clamp(point, -halfSize_, halfSize_), to - from);
    if (slope == 0) return middle;
    (slope < 0 ? low : high) = middle;
  }
  return (low + high) / 2;
}

bool Solid::Overlaps(const Solid& other) const {
  const float apart = Vector3::DistanceSquared(center_, other.center_);
  const float reach = reach_ + other.reach_, core = core_ + other.core_;
  // Negated so that a NaN counts as apart.
  if (!(apart <= reach * reach)) return false;
  if (apart < core * core) return true;
  if (other.radius_ > 0) return TouchesCapsule(other);
  return radius_ > 0 ? other.TouchesCapsule(*this) : TouchesBox(other);
}

bool Solid::TouchesCapsule(const Solid& capsule) const {
  const Vector3 halfAxis = Vector3::Transform(capsule.halfSize_, capsule.rotation_);
  const Vector3 from = ToLocal(capsule.center_ - halfAxis), to = ToLocal(capsule.center_ + halfAxis);
  // DistanceTo has already taken off this solid's own radius, so only the capsule's is left to
  // compare.
  return DistanceTo(Vector3::Lerp(from, to, NearestAlong(from, to))) <= capsule.radius_;
}

// Two boxes are apart when their shadows are, on a face's normal or across two edges.
bool Solid::TouchesBox(const Solid& box) const {
  const Axes own = AxesOf(rotation_), others = AxesOf(box.rotation_);
  const auto apartOn = [&](const Vector3& axis) {
    const float gap = std::abs(Vector3::Dot(box.center_ - center_, axis));
    return gap > HalfShadow(own, halfSize_, axis) + HalfShadow(others, box.halfSize_, axis);
  };
  for (size_t i = 0; i < 3; ++i) {
    if (apartOn(own[i]) || apartOn(others[i])) return false;
    for (const Vector3& other : others) {
      // Parallel edges give a zero axis, where 0 > 0 fails, so it can't part the boxes.
      if (apartOn(Vector3::Cross(own[i], other))) return false;
    }
  }
  return true;
}

std::optional<float> Solid::HitBy(const Geometry::Ray& ray) const {
  const Vector3 start = ToLocal(ray.Position);
  const Vector3 direction = Vector3::Transform(ray.Direction, Quaternion::Conjugate(rotation_));
  if (DistanceTo(start) <= 0) return std::nullopt;
  if (radius_ == 0) return Geometry::Ray(start, direction).Intersects(Geometry::BoundingBox(-halfSize_, halfSize_));

  // With a direction of length 1, what lies farther along is past the solid's outer sphere.
  const float length = start.Length() + reach_;
  float outside = 0, inside = length * NearestAlong(start, start + direction * length);
  if (!(DistanceTo(start + direction * inside) <= 0)) return std::nullopt;
  // The start is outside and the nearest point is not, so the surface is crossed once between
  // them.
  for (int i = 0; i < kHalvings; ++i) {
    const float middle = (outside + inside) / 2;
    (DistanceTo(start + direction * middle) > 0 ? outside : inside) = middle;
  }
  return inside;
}

}  // namespace QuarnCore::Engine
