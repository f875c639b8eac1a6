#pragma once

#include "core/numbers/trigonometry.h"
#include "geometry/shapes/bounding_box.h"

namespace QuarnCore::Geometry {

// A ray with a length, and where rays meet planes and boxes. The tests themselves do not look at the length.
struct RayCast {
  struct Plane {
    Vector3 point;
    Vector3 normal;

    constexpr Plane() = default;
    constexpr Plane(const Vector3& p, const Vector3& n) : point(p), normal(n) {}
  };

  Vector3 center;
  Vector3 normal;  // the direction, of any length
  float distance = 0;

  constexpr RayCast() = default;
  constexpr RayCast(const Vector3& c, const Vector3& t, float len) : center(c), normal(t), distance(len) {}

  // Where the ray's infinite line meets the plane, also behind the start.
  static constexpr Vector3 RayPlaneIntersection(const Vector3& ray_center, const Vector3& ray_normal,
                                                const Vector3& plane_point, const Vector3& plane_normal) {
    const float gap = Vector3::Dot(plane_normal, plane_point) - Vector3::Dot(plane_normal, ray_center);
    const float t = gap / Vector3::Dot(plane_normal, ray_normal);
    return ray_center + ray_normal * t;
  }
  static constexpr Vector3 RayPlaneIntersection(const RayCast& ray, const Plane& plane) {
    return RayPlaneIntersection(ray.center, ray.normal, plane.point, plane.normal);
  }

  // The first point of the box on the ray: its start when that lies inside. None when the ray misses, and for a
  // direction without length.
  static std::optional<Vector3> RayBoundingBoxIntersection(const Vector3& ray_center, const Vector3& ray_normal,
                                                           const Vector3& box_min, const Vector3& box_max) {
    const std::optional<float> t = Ray(ray_center, ray_normal).Intersects(BoundingBox(box_min, box_max));
    if (!t) return std::nullopt;
    return *t == 0 ? ray_center : ray_center + ray_normal * *t;
  }
  static std::optional<Vector3> RayBoundingBoxIntersection(const RayCast& ray, const BoundingBox& box) {
    return RayBoundingBoxIntersection(ray.center, ray.normal, box.Min, box.Max);
  }

  // In radians, in [0, pi].
  static float CalculateAngle(const Vector3& first, const Vector3& second) {
    return Acos(MathHelper::Clamp(Vector3::Dot(first, second) / (first.Length() * second.Length()), -1, 1));
  }
  static void CalculateAngle(const Vector3& first, const Vector3& second, float& result) {
    result = CalculateAngle(first, second);
  }
};

}  // namespace QuarnCore::Geometry
