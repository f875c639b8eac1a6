#pragma once

#include <cmath>

#include "zone/mirror/objects/layer_entity.h"

namespace QuarnCore::Game3D::Slave {

// Orders for pointers or Refs to entities, as -1, 0 or 1. Use them with StableSort: NaN equals every distance.
template <int32_t kSign, bool kByBody>
struct EntitySorter {
  Vector3 pos;
  float R = 0;

  int32_t operator()(const auto& x, const auto& y) const {
    const float first = Key(*x), second = Key(*y);
    return kSign * ((first > second) - (first < second));
  }
  float Key(const ILayerZoneEntity& entity) const {
    const float squared = Vector3::DistanceSquared(pos, entity.Position());
    return kByBody ? std::fabs(squared - (R * R + entity.RadiusSize() * entity.RadiusSize())) : squared;
  }
};

using ObjectSorterNearest = EntitySorter<1, false>;
using ObjectSorterFarthest = EntitySorter<-1, false>;
using ObjectBodySorterNearest = EntitySorter<1, true>;
using ObjectBodySorterFarthest = EntitySorter<-1, true>;

}  // namespace QuarnCore::Game3D::Slave
