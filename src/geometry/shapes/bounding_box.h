#pragma once

#include <array>
#include <optional>

#include "core/collections/support/present.h"
#include "core/errors.h"
#include "geometry/vectors/matrix.h"

namespace QuarnCore::Geometry {

class BoundingFrustum;
struct BoundingBox;

enum class ContainmentType : int32_t { Disjoint = 0, Contains = 1, Intersects = 2 };
enum class PlaneIntersectionType : int32_t { Front = 0, Back = 1, Intersecting = 2 };

struct BoundingSphere {
  Vector3 Center;
  float Radius = 0;

  constexpr BoundingSphere() = default;
  constexpr BoundingSphere(const Vector3& center, float radius) : Center(center), Radius(radius) {}

  // Intersects for a point exactly on the surface.
  constexpr ContainmentType Contains(const Vector3& point) const {
    const float distanceSquared = Vector3::DistanceSquared(point, Center);
    const float radiusSquared = Radius * Radius;
    if (distanceSquared > radiusSquared) return ContainmentType::Disjoint;
    return distanceSquared < radiusSquared ? ContainmentType::Contains : ContainmentType::Intersects;
  }
  constexpr bool Intersects(const BoundingSphere& sphere) const {
    return Vector3::DistanceSquared(sphere.Center, Center) <= (sphere.Radius + Radius) * (sphere.Radius + Radius);
  }
};

// A half-line. The direction need not have length 1; distances count in its lengths.
struct Ray {
  Vector3 Direction;
  Vector3 Position;

  constexpr Ray() = default;
  constexpr Ray(const Vector3& position, const Vector3& direction) : Direction(direction), Position(position) {}

  // Where the ray enters the box, 0 from inside. None when it misses, and for a direction without length.
  std::optional<float> Intersects(const BoundingBox& box) const;
  void Intersects(const BoundingBox& box, std::optional<float>& result) const { result = Intersects(box); }
};

// The smallest box around the points of any sequence, or of a reference to one.
template <class Box, class V, class Points>
Box BoxAround(const Points& points, V min, V max) {
  if constexpr (kIsRef<Points>) {
    if (!points) throw ArgumentNullError("points");
    return BoxAround<Box>(*points, min, max);
  } else {
    bool any = false;
    for (const V& point : points) {
      min = V::Min(min, point);
      max = V::Max(max, point);
      any = true;
    }
    if (!any) throw ArgumentError("points");
    return {min, max};
  }
}

// Axis-aligned, faces included. Corners in the wrong order are not rejected; every test applies its comparisons.
struct BoundingBox {
  Vector3 Min;
  Vector3 Max;

  static constexpr int32_t CornerCount = 8;
  static constexpr Vector3 MaxVector3{std::numeric_limits<float>::max()};
  static constexpr Vector3 MinVector3{std::numeric_limits<float>::lowest()};

  constexpr BoundingBox() = default;
  constexpr BoundingBox(const Vector3& min, const Vector3& max) : Min(min), Max(max) {}

  constexpr Vector3 Size() const { return Max - Min; }

  constexpr ContainmentType Contains(const BoundingBox& box) const {
    if (box.Max.X < Min.X || box.Min.X > Max.X || box.Max.Y < Min.Y || box.Min.Y > Max.Y || box.Max.Z < Min.Z ||
        box.Min.Z > Max.Z) {
      return ContainmentType::Disjoint;
    }
    const bool inside = box.Min.X >= Min.X && box.Max.X <= Max.X && box.Min.Y >= Min.Y && box.Max.Y <= Max.Y &&
                        box.Min.Z >= Min.Z && box.Max.Z <= Max.Z;
    return inside ? ContainmentType::Contains : ContainmentType::Intersects;
  }
  // Intersects for a point on a face.
  constexpr ContainmentType Contains(const Vector3& point) const {
    if (point.X < Min.X || point.X > Max.X || point.Y < Min.Y || point.Y > Max.Y || point.Z < Min.Z ||
        point.Z > Max.Z) {
      return ContainmentType::Disjoint;
    }
    const bool onFace = point.X == Min.X || point.X == Max.X || point.Y == Min.Y || point.Y == Max.Y ||
                        point.Z == Min.Z || point.Z == Max.Z;
    return onFace ? ContainmentType::Intersects : ContainmentType::Contains;
  }
  ContainmentType Contains(const BoundingSphere& sphere) const;
  // Never Disjoint.
  ContainmentType Contains(const BoundingFrustum& frustum) const;

  constexpr bool Intersects(const BoundingBox& box) const {
    return Max.X >= box.Min.X && Min.X <= box.Max.X && Max.Y >= box.Min.Y && Min.Y <= box.Max.Y && Max.Z >= box.Min.Z &&
           Min.Z <= box.Max.Z;
  }
  bool Intersects(const BoundingSphere& sphere) const;
  PlaneIntersectionType Intersects(const Plane& plane) const;
  bool Intersects(const BoundingFrustum& frustum) const;
  std::optional<float> Intersects(const Ray& ray) const { return ray.Intersects(*this); }

  // The same with the result written to the last argument.
  void Contains(const BoundingBox& box, ContainmentType& result) const { result = Contains(box); }
  void Contains(const Vector3& point, ContainmentType& result) const { result = Contains(point); }
  void Contains(const BoundingSphere& sphere, ContainmentType& result) const { result = Contains(sphere); }
  void Intersects(const BoundingBox& box, bool& result) const { result = Intersects(box); }
  void Intersects(const BoundingSphere& sphere, bool& result) const { result = Intersects(sphere); }
  void Intersects(const Plane& plane, PlaneIntersectionType& result) const { result = Intersects(plane); }
  void Intersects(const Ray& ray, std::optional<float>& result) const { result = Intersects(ray); }

  // Of any sequence, or a reference to one. Without a sequence or a point it is an ArgumentError.
  template <class Points>
  static BoundingBox CreateFromPoints(const Points& points) {
    return BoxAround<BoundingBox>(points, MaxVector3, MinVector3);
  }
  static constexpr BoundingBox CreateFromSphere(const BoundingSphere& sphere) {
    const Vector3 radius(sphere.Radius);
    return {sphere.Center - radius, sphere.Center + radius};
  }
  static void CreateFromSphere(const BoundingSphere& sphere, BoundingBox& result) { result = CreateFromSphere(sphere); }
  // A NaN on either side stays.
  static BoundingBox CreateMerged(const BoundingBox& original, const BoundingBox& additional);
  static void CreateMerged(const BoundingBox& original, const BoundingBox& additional, BoundingBox& result) {
    result = CreateMerged(original, additional);
  }
  // The cube from the smallest to the largest coordinate of the box.
  static BoundingBox ExpandCube(const BoundingBox& box);

  // The four corners of the upper face, then those below them.
  std::array<Vector3, CornerCount> GetCorners() const;
  // Writes the first eight elements; an ArgumentError when there are fewer.
  void GetCorners(const Ref<Array<Vector3>>& corners) const;

  friend constexpr bool operator==(const BoundingBox& a, const BoundingBox& b) {
    return a.Min == b.Min && a.Max == b.Max;
  }
  constexpr bool Equals(const BoundingBox& other) const { return *this == other; }
  template <std::same_as<Any> Value>
  bool Equals(const Value& obj) const {
    BoundingBox other;
    return obj.TryGet(other) && *this == other;
  }
  template <class D>
  static void Describe(D& d) {
    d.Struct("QuarnCore.Geometry.BoundingBox");
    d.Field("Min", &BoundingBox::Min);
    d.Field("Max", &BoundingBox::Max);
  }
  int32_t GetHashCode() const { return Min.GetHashCode() + Max.GetHashCode(); }
  std::string ToString() const;
  std::string DebugDisplayString() const;
};

// Six planes that face outward, and the eight corners between them.
class BoundingFrustum {
 public:
  static constexpr int32_t PlaneCount = 6;
  static constexpr int32_t CornerCount = 8;

  BoundingFrustum(const Matrix& matrix, const std::array<Vector3, CornerCount>& corners,
                  const std::array<Plane, PlaneCount>& planes)
      : matrix_(matrix), corners_(corners), planes_(planes) {}

  const Matrix& GetMatrix() const { return matrix_; }
  std::array<Vector3, CornerCount> GetCorners() const { return corners_; }
  void Contains(const BoundingBox& box, ContainmentType& result) const;

 private:
  Matrix matrix_;
  std::array<Vector3, CornerCount> corners_;
  std::array<Plane, PlaneCount> planes_;
};

}  // namespace QuarnCore::Geometry
