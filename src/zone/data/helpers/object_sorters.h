#pragma once

#include "geometry/shapes/bounding_box.h"

// Orders for pointers or Refs to objects with a Position() and a BodySize(). A distance that is no number equals every
// other, which is no strict order: use them with StableSort, never with std::sort.
namespace QuarnCore::GameData::Helper {

namespace Detail {

template <int32_t kSign, class Place>
struct ObjectSorter {
  Place pos;

  explicit ObjectSorter(const Place& place) : pos(place) {}

  // -1, 0 or 1.
  int32_t Compare(const auto& x, const auto& y) const {
    const float first = Key(*x), second = Key(*y);
    return kSign * ((first > second) - (first < second));
  }
  int32_t operator()(const auto& x, const auto& y) const { return Compare(x, y); }

 private:
  float Key(const auto& object) const {
    if constexpr (std::is_same_v<Place, Geometry::BoundingSphere>) {
      const float reach = object.BodySize() + pos.Radius;
      return Geometry::Vector3::DistanceSquared(object.Position(), pos.Center) - reach * reach;
    } else {
      return Geometry::Vector3::DistanceSquared(object.Position(), pos);
    }
  }
};

}  // namespace Detail

// By the distance from a point.
using ObjectSorterNearest = Detail::ObjectSorter<1, Geometry::Vector3>;
using ObjectSorterFarthest = Detail::ObjectSorter<-1, Geometry::Vector3>;
// By the squared distance from a sphere's centre, less the square of the two radii together.
using ObjectBodySorterNearest = Detail::ObjectSorter<1, Geometry::BoundingSphere>;
using ObjectBodySorterFarthest = Detail::ObjectSorter<-1, Geometry::BoundingSphere>;

}  // namespace QuarnCore::GameData::Helper
