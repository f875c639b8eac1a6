#pragma once

#include "zone/data/helpers/object_sorters.h"
#include "zone/mirror/objects/layer_entity.h"

namespace QuarnCore::Game3D::Slave {

using EntityBodyDistance = GameData::Helper::BodyDistance<&ILayerZoneEntity::RadiusSize>;

using GameData::Helper::ObjectSorterFarthest, GameData::Helper::ObjectSorterNearest;
using ObjectBodySorterNearest = GameData::Helper::ObjectSorter<EntityBodyDistance, 1>;
using ObjectBodySorterFarthest = GameData::Helper::ObjectSorter<EntityBodyDistance, -1>;

}  // namespace QuarnCore::Game3D::Slave
