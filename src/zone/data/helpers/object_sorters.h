#pragma once

#include <cmath>

#include "geometry/shapes/bounding_box.h"

// Orders for pointers or Refs to objects. A key that is no number equals every other, which is no strict order: use
// them with StableSort, never with std::sort.
namespace QuarnCore::GameData::Helper {

// Nearest first with a sign of 1, farthest first with -1. Made as ObjectSorterNearest{{pos}}.
template <class Key, int32_t kSign>
struct ObjectSorter : Key {
  // -1, 0 or 1.
  int32_t Compare(const auto& x, const auto& y) const {
    const float first = this->Of(*x), second = this->Of(*y);
    return kSign * ((first > second) - (first < second));
  }
  int32_t operator()(const auto& x, const auto& y) const { return Compare(x, y); }
};

// The squared distance from a point.
struct CentreDistance {
  Geometry::Vector3 pos;
  float Of(const auto& object) const { return Geometry::Vector3::DistanceSquared(pos, object.Position()); }
};

// The squared distance from a sphere's centre, less the square of the two radii together.
struct SphereGap {
  Geometry::BoundingSphere pos;
  float Of(const auto& object) const {
    const float reach = object.BodySize() + pos.Radius;
    return Geometry::Vector3::DistanceSquared(pos.Center, object.Position()) - reach * reach;
  }
};

// How far the squared distance from a point is from the squares of R and of the object's own radius. `kRadius` is the
// member that gives that one.
template <auto kRadius>
struct BodyDistance {
  Geometry::Vector3 pos;
  float R = 0;
  float Of(const auto& object) const {
    const float radius = (object.*kRadius)();
    return std::abs(Geometry::Vector3::DistanceSquared(pos, object.Position()) - (R * R + radius * radius));
  }
};

using ObjectSorterNearest = ObjectSorter<CentreDistance, 1>;
using ObjectSorterFarthest = ObjectSorter<CentreDistance, -1>;
using ObjectBodySorterNearest = ObjectSorter<SphereGap, 1>;
using ObjectBodySorterFarthest = ObjectSorter<SphereGap, -1>;

}  // namespace QuarnCore::GameData::Helper
