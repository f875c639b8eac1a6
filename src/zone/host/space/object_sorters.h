#pragma once

#include "zone/data/helpers/object_sorters.h"
#include "zone/host/objects/instance_zone_position.h"

namespace QuarnCore::Game3D::Host {

using ObjectBodyDistance = GameData::Helper::BodyDistance<&InstanceZonePosition::BodySize>;

using GameData::Helper::ObjectSorterFarthest, GameData::Helper::ObjectSorterNearest;
using ObjectBodySorterNearest = GameData::Helper::ObjectSorter<ObjectBodyDistance, 1>;
using ObjectBodySorterFarthest = GameData::Helper::ObjectSorter<ObjectBodyDistance, -1>;

}  // namespace QuarnCore::Game3D::Host
