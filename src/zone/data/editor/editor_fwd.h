#pragma once

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "io/serializable.h"

// The records that the editor's messages carry.
namespace QuarnCore::GameData::Zone {

struct ItemTemplate;
struct UnitInfo;
struct ZoneInfo;

}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::GameData::Zone::ZoneEditor {

struct AreaData;
struct DecorationData;
struct ItemData;
struct PointData;
struct RegionData;
struct SceneObjectData;
struct UnitData;

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
