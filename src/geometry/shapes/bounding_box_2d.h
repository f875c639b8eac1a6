/*
 * Classifies points and other boxes against a flat box by comparing coordinates axis by axis.
 * Contains separates outside, inside and on or across the border, while Intersects between boxes
 * gives only yes or no. The overloads with a result argument forward to those that return a value,
 * so a rule needs changing in one place.
 */
#pragma once

#include "geometry/shapes/bounding_box.h"

namespace QuarnCore::Geometry {

// The axis-aligned box of the ground plane, by the rules of BoundingBox.
struct BoundingBox2D {
  Vector2 Min;
  Vector2 Max;

  static constexpr int32_t CornerCount = 8;  // the four corners, twice
  static constexpr Vector2 MaxVector2{std::numeric_limits<float>::max()};
  static constexpr Vector2 MinVector2{std::numeric_limits<float>::lowest()};

  constexpr BoundingBox2D() = default;
  constexpr BoundingBox2D(const Vector2& min, const Vector2& max) : Min(min), Max(max) {}

  constexpr ContainmentType Contains(const BoundingBox2D& box) const {
    // Strict comparisons keep touching boxes out of Disjoint: (0,0)-(1,1) and (1,0)-(2,1) share an
    // edge and give Intersects.
    if (box.Max.X < Min.X || box.Min.X > Max.X || box.Max.Y < Min.Y || box.Min.Y > Max.Y) {
      return ContainmentType::Disjoint;
    }
    const bool inside = box.Min.X >= Min.X && box.Max.X <= Max.X && box.Min.Y >= Min.Y && box.Max.Y <= Max.Y;
    return inside ? ContainmentType::Contains : ContainmentType::Intersects;
  }
  constexpr ContainmentType Contains(const Vector2& point) const {
    if (point.X < Min.X || point.X > Max.X || point.Y < Min.Y || point.Y > Max.Y) return ContainmentType::Disjoint;
    // Outside points are gone by now, so one equal coordinate is enough to be on the border. In
    // (0,0)-(2,2) the point (2,1) gives Intersects and (1,1) gives Contains.
    const bool onEdge = point.X == Min.X || point.X == Max.X || point.Y == Min.Y || point.Y == Max.Y;
    return onEdge ? ContainmentType::Intersects : ContainmentType::Contains;
  }
  constexpr bool Intersects(const BoundingBox2D& box) const {
    return Max.X >= box.Min.X && Min.X <= box.Max.X && Max.Y >= box.Min.Y && Min.Y <= box.Max.Y;
  }
  void Contains(const BoundingBox2D& box, ContainmentType& result) const { result = Contains(box); }
  void Contains(const Vector2& point, ContainmentType& result) const { result = Contains(point); }
  void Intersects(const BoundingBox2D& box, bool& result) const { result = Intersects(box); }

  template <class Points>
  static BoundingBox2D CreateFromPoints(const Points& points) {
    // The start values are deliberately reversed, largest as minimum and lowest as maximum, so
    // that the first point replaces both.
    return BoxAround<BoundingBox2D>(points, MaxVector2, MinVector2);
  }
  static BoundingBox2D CreateMerged(const BoundingBox2D& original, const BoundingBox2D& additional);
  static void CreateMerged(const BoundingBox2D& original, const BoundingBox2D& additional, BoundingBox2D& result) {
    result = CreateMerged(original, additional);
  }
  std::array<Vector2, CornerCount> GetCorners() const;
  void GetCorners(const Ref<Array<Vector2>>& corners) const;

  friend constexpr bool operator==(const BoundingBox2D& a, const BoundingBox2D& b) {
    return a.Min == b.Min && a.Max == b.Max;
  }
  constexpr bool Equals(const BoundingBox2D& other) const { return *this == other; }
  template <std::same_as<Any> Value>
  bool Equals(const Value& obj) const {
    BoundingBox2D other;
    return obj.TryGet(other) && *this == other;
  }
  template <class D>
  static void Describe(D& d) {
    d.Struct("QuarnCore.Geometry.BoundingBox2D");
    d.Field("Min", &BoundingBox2D::Min);
    d.Field("Max", &BoundingBox2D::Max);
  }
  // Equal boxes need equal hashes, so this must use the same two fields as operator==. The sum
  // ignores their order.
  int32_t GetHashCode() const { return Min.GetHashCode() + Max.GetHashCode(); }
  std::string ToString() const;
  std::string DebugDisplayString() const;
};

}  // namespace QuarnCore::Geometry
