#pragma once

#include <cmath>

#include "zone/host/objects/instance_zone_position.h"

namespace QuarnCore::Game3D::Host {

// Comparisons for StableSort over pointers to objects.

struct CentreDistance {
  Vector3 pos;
  float operator()(const InstanceZonePosition& o) const { return Vector3::DistanceSquared(pos, o.Position()); }
};
// How far the squared distance is from that of the two radii.
struct BodyDistance {
  Vector3 pos;
  float R = 0;
  float operator()(const InstanceZonePosition& o) const {
    return std::abs(Vector3::DistanceSquared(pos, o.Position()) - (R * R + o.BodySize() * o.BodySize()));
  }
};

template <class Key, int32_t kSign>
struct ObjectSorter {
  Key key;

  int32_t Compare(const InstanceZonePosition& x, const InstanceZonePosition& y) const {
    const float a = key(x), b = key(y);
    return a < b ? -kSign : a > b ? kSign : 0;
  }
  int32_t operator()(const InstanceZonePosition* x, const InstanceZonePosition* y) const { return Compare(*x, *y); }
};

// Made as ObjectSorterNearest{{pos}} and ObjectBodySorterNearest{{pos, radius}}.
using ObjectSorterNearest = ObjectSorter<CentreDistance, 1>;
using ObjectSorterFarthest = ObjectSorter<CentreDistance, -1>;
using ObjectBodySorterNearest = ObjectSorter<BodyDistance, 1>;
using ObjectBodySorterFarthest = ObjectSorter<BodyDistance, -1>;

}  // namespace QuarnCore::Game3D::Host
