#pragma once

#include <limits>

#include "core/function_ref.h"
#include "core/values.h"
#include "geometry/vectors/vector2.h"
#include "geometry/vectors/vector3.h"
#include "zone/data/state/unit_action_status.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {}

// The mirror is a client's copy of one zone, kept from the zone's messages. All of it belongs to the thread that steps
// it, unless an operation says otherwise.
//
// Its objects are counted, and disposed is not freed: a view or a spell may go on reading one that has left. They keep
// their zone, and the zone keeps them until it is disposed, which its owner must therefore do.
namespace QuarnCore::Game3D::Slave {

namespace Zone = GameData::Zone;
namespace Editor = GameData::Zone::ZoneEditor;
using GameData::Data::StateHelper;
using GameData::Data::UnitActionStatus;
using Geometry::Vector2;
using Geometry::Vector3;

class LayerEditorArea;
class LayerEditorDecoration;
class LayerFlag;
class LayerItem;
class LayerPlayer;
class LayerSpell;
class LayerUnit;
class LayerZone;
class LayerZoneObject;

// A number that was not given.
inline constexpr float kUnset = std::numeric_limits<float>::quiet_NaN();

// How much of a time has passed. Of no time, all has.
constexpr float ShareOf(int32_t passed, int32_t total) {
  return total == 0 ? 1 : static_cast<float>(passed) / static_cast<float>(total);
}

}  // namespace QuarnCore::Game3D::Slave
