/*
 * Turns a world position and its extents into a range of grid cells and calls an action on them.
 * Both public walks go through ForEachCellAround, which clips the range to the grid; the round one
 * wraps the action in a test of each cell's centre.
 */
#include "zone/data/helpers/terrain_helper.h"

#include <algorithm>

namespace QuarnCore::GameData::Helper::TerrainHelper {

static Geometry::Rectangle ForEachCellAround(Zone::ZoneInfo& terrain, float wx, float wy, float halfW, float halfH,
                                             TerrainMapBlockAction action) {
  const auto cw = static_cast<float>(terrain.GridCellW());
  const auto ch = static_cast<float>(terrain.GridCellH());
  // With cells 2 wide, wx 5 and halfW 2, the columns run from 3 / 2 = 1 to 7 / 2 = 3. A range
  // wholly past the last column has x0 above x1, so the loops don't run.
  const int32_t x0 = std::max(TruncateToInt((wx - halfW) / cw), 0);
  const int32_t y0 = std::max(TruncateToInt((wy - halfH) / ch), 0);
  const int32_t x1 = std::min(TruncateToInt((wx + halfW) / cw), terrain.XCount() - 1);
  const int32_t y1 = std::min(TruncateToInt((wy + halfH) / ch), terrain.YCount() - 1);
  for (int32_t bx = x0; bx <= x1; ++bx) {
    for (int32_t by = y0; by <= y1; ++by) action(terrain, bx, by);
  }
  // Both ends count, hence the + 1; 64 bits keep extreme bounds from overflowing before the clamp.
  return {x0, y0, ClampToInt(int64_t{x1} - x0 + 1), ClampToInt(int64_t{y1} - y0 + 1)};
}

Geometry::Rectangle ForEachTerrainCenterRound(Zone::ZoneInfo& terrain, float wx, float wy, float radius,
                                              TerrainMapBlockAction action) {
  const auto cw = static_cast<float>(terrain.GridCellW());
  const auto ch = static_cast<float>(terrain.GridCellH());
  // The result is the range of the enclosing square, including cells that the centre test turns
  // down.
  return ForEachCellAround(terrain, wx, wy, radius, radius, [&](Zone::ZoneInfo&, int32_t bx, int32_t by) {
    const Geometry::Vector2 centre(cw / 2 + cw * static_cast<float>(bx), ch / 2 + ch * static_cast<float>(by));
    // Column 3 of cells 2 wide has its centre at 1 + 2 * 3 = 7. A centre exactly on the circle
    // counts.
    if (Geometry::Vector2::DistanceSquared(centre, {wx, wy}) <= radius * radius) action(terrain, bx, by);
  });
}

Geometry::Rectangle ForEachTerrainCenterRect(Zone::ZoneInfo& terrain, float wx, float wy, float width, float height,
                                             TerrainMapBlockAction action) {
  return ForEachCellAround(terrain, wx, wy, width / 2, height / 2, action);
}

}  // namespace QuarnCore::GameData::Helper::TerrainHelper
