#pragma once

#include "core/function_ref.h"
#include "geometry/shapes/rectangle.h"
#include "zone/data/scene/zone_info.h"

// Walks over the cells of a grid, column by column. Each gives the range that it looked at, which has no size outside
// the grid.
namespace QuarnCore::GameData::Helper::TerrainHelper {

using TerrainMapBlockAction = FunctionRef<void(Zone::ZoneInfo& terrain, int32_t bx, int32_t by)>;

// The cells whose centre lies in the circle.
Geometry::Rectangle ForEachTerrainCenterRound(Zone::ZoneInfo& terrain, float wx, float wy, float radius,
                                              TerrainMapBlockAction action);
// Every cell that the rectangle around (wx, wy) reaches into.
Geometry::Rectangle ForEachTerrainCenterRect(Zone::ZoneInfo& terrain, float wx, float wy, float width, float height,
                                             TerrainMapBlockAction action);

}  // namespace QuarnCore::GameData::Helper::TerrainHelper
