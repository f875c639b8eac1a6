#pragma once

#include "zone/host/objects/instance_zone_position.h"

namespace QuarnCore::Game3D::Host {

// Whether an object touches a shape: with its waist, with the body that blocks, or with the one that is hit. The tests
// are what ZoneSpace::GetObjectsIn takes; being objects of classes of their own, they are compiled into the query.
namespace Collider {

using Body = const InstanceZonePosition&;

inline BoundingSphere BlockSphere(Body o) {
  return {o.WaistPosition(), o.BodyBlockSize()};
}
inline BoundingSphere HitSphere(Body o) {
  return {o.WaistPosition(), o.BodyHitSize()};
}

// Of a sphere or a box; its surface counts.
template <class Shape>
bool Holds(const Shape& shape, const Vector3& point) {
  return shape.Contains(point) != Geometry::ContainmentType::Disjoint;
}

// clang-format off
inline constexpr auto Cylinder_Touch_Position = [](Body o, const VoxelCylinder& s) { return s.Intersects(o.WaistPosition()); };
inline constexpr auto Cylinder_Touch_BlockBody = [](Body o, const VoxelCylinder& s) { return o.VoxelBody().Intersects(s); };
inline constexpr auto Cylinder_Touch_HitBody = [](Body o, const VoxelCylinder& s) { return o.VoxelBodyHit().Intersects(s); };
// Of the feet, unlike the other tests of a position.
inline constexpr auto Fan_Touch_Position = [](Body o, const VoxelFan& s) { return s.Intersects(o.Position()); };
inline constexpr auto Fan_Touch_BlockBody = [](Body o, const VoxelFan& s) { return s.Intersects(o.VoxelBody()); };
inline constexpr auto Fan_Touch_HitBody = [](Body o, const VoxelFan& s) { return s.Intersects(o.VoxelBodyHit()); };
inline constexpr auto Stripe_Touch_BlockBody = [](Body o, const VoxelStripe& s) { return s.Intersects(o.VoxelBody()); };
inline constexpr auto Stripe_Touch_HitBody = [](Body o, const VoxelStripe& s) { return s.Intersects(o.VoxelBodyHit()); };
inline constexpr auto RectStripe_Touch_BlockBodye = [](Body o, const VoxelRectStripe& s) { return s.Intersects(o.VoxelBody()); };
inline constexpr auto RectStripe_Touch_HitBody = [](Body o, const VoxelRectStripe& s) { return s.Intersects(o.VoxelBodyHit()); };
inline constexpr auto Sphere_Touch_Position = [](Body o, const BoundingSphere& s) { return Holds(s, o.WaistPosition()); };
inline constexpr auto Sphere_Touch_BlockBody = [](Body o, const BoundingSphere& s) { return s.Intersects(BlockSphere(o)); };
inline constexpr auto Sphere_Touch_HitBody = [](Body o, const BoundingSphere& s) { return s.Intersects(HitSphere(o)); };
inline constexpr auto Box_Touch_Position = [](Body o, const BoundingBox& s) { return Holds(s, o.WaistPosition()); };
inline constexpr auto Box_Touch_BlockBody = [](Body o, const BoundingBox& s) { return s.Intersects(BlockSphere(o)); };
inline constexpr auto Box_Touch_HitBody = [](Body o, const BoundingBox& s) { return s.Intersects(HitSphere(o)); };
// clang-format on

inline bool PositionObjectTouch(Body a, Body b) {
  return a.VoxelBody().Intersects(b.VoxelBody());
}

// Distances are in space, and their ends count.
inline float DistanceSquared(Body a, Body b) {
  return Vector3::DistanceSquared(a.Position(), b.Position());
}
inline float Distance(Body a, Body b) {
  return Vector3::Distance(a.Position(), b.Position());
}
inline bool Intersects(const Vector3& a, const Vector3& b, float distance) {
  return Vector3::DistanceSquared(a, b) <= distance * distance;
}
inline bool Intersects(Body a, Body b, float distance) {
  return Intersects(a.Position(), b.Position(), distance);
}
inline bool Intersects(const Vector3& a, float radiusA, const Vector3& b, float radiusB) {
  return Intersects(a, b, radiusA + radiusB);
}

}  // namespace Collider

}  // namespace QuarnCore::Game3D::Host
