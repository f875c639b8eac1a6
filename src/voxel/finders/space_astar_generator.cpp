/*
 * Merges walkable layers greedily into rectangles. Each walkable layer starts as a space of its
 * own, and `matrix` tells which space a layer belongs to at the moment. The seeds then grow in
 * turn, row by row over the terrain, by eating whole rows or columns of layers that are still
 * single. Eaten seeds stay in the list but are no longer found through `matrix`, which is how the
 * run skips them.
 */
#include "voxel/finders/space_astar_generator.h"

#include <algorithm>

#include "core/text/text_arg.h"
#include "voxel/terrain/progress.h"

namespace QuarnCore::Voxel::Data::PathFinder {
namespace {

void VisitRowByRow(const VoxelTerrain3D& terrain, FunctionRef<void(const VoxelCell&)> visit) {
  for (int32_t y = 0; y < terrain.YCount; ++y) {
    for (int32_t x = 0; x < terrain.XCount; ++x) {
      if (const VoxelCell* cell = terrain.GetVoxelCell(x, y)) visit(*cell);
    }
  }
}

}  // namespace

std::string SpaceAstarGenerator::SpaceInfo::ToString() const {
  return FormatText("Space:{0},{1}", Root().X(), Root().Y());
}

// Layers that are not walkable keep a null entry, which stops a growing space. `matrix` points at
// the seeds, so they must not move in memory.
SpaceAstarGenerator::SpaceAstarGenerator(const VoxelTerrain3D& ground)
    : terrain(ground), matrix(ground.TotalLayerCount) {
  VisitRowByRow(terrain, [&](const VoxelCell& cell) {
    for (const VoxelLayer* layer = cell.TopLayer(); layer; layer = layer->DownLayer()) {
      if (terrain.IsWalkable(*layer)) matrix[terrain.IndexOf(*layer)] = &seeds_.emplace_back(*layer);
    }
  });
}

auto SpaceAstarGenerator::RunToMatrix(Concurrent::IRangeValue* progress) -> const std::vector<SpaceInfo*>& {
  const Progress report(progress, terrain.TotalLayerCount);
  for (SpaceInfo& space : seeds_) {
    if (SpaceOf(&space.Root()) != &space) continue;  // eaten
    while (Eat(space, report)) {
    }
    space.layers.TrimExcess();
    // Counts the root; EatSide counts each eaten layer, so a walkable layer is reported once.
    report.Step();
  }
  report.Finish();
  return matrix;
}

auto SpaceAstarGenerator::RunToArray(Concurrent::IRangeValue* progress) -> std::vector<const SpaceInfo*> {
  RunToMatrix(progress);
  std::vector<const SpaceInfo*> spaces;
  VisitRowByRow(terrain, [&](const VoxelCell& cell) {
    for (const VoxelLayer& layer : cell.Layers()) {
      const SpaceInfo* space = SpaceOf(&layer);
      // Only the root layer adds its space, so each appears once, in the order of the roots'
      // cells.
      if (space && &space->Root() == &layer) spaces.push_back(space);
    }
  });
  return spaces;
}

auto SpaceAstarGenerator::GetSpaceInfo(int32_t x, int32_t y, int32_t layer) const -> const SpaceInfo* {
  return SpaceOf(terrain.FindLayer(x, y, layer));
}

// The shorter way first. When that is barred the region is finished, however much room there is the other way.
bool SpaceAstarGenerator::Eat(SpaceInfo& hunter, const Progress& progress) {
  // A single layer tries right, then down. If right succeeds and down is barred it is 2 by 1; the
  // next turn tries down first, fails, and the space is finished.
  const bool wide = hunter.layers.YCount() < hunter.layers.XCount();
  if (!EatSide(hunter, wide ? Side::Bottom : Side::Right, progress)) return false;
  EatSide(hunter, wide ? Side::Right : Side::Bottom, progress);
  return true;
}

// Rows and columns are the same with the axes exchanged: `along` counts on the edge, `outward` away from it.
bool SpaceAstarGenerator::EatSide(SpaceInfo& hunter, Side side, const Progress& progress) {
  auto& grid = hunter.layers;
  const bool row = side == Side::Bottom;
  // For a space 3 wide and 2 high that grows downward, `length` is 3, `edge` is 1 and the new row
  // gets index 2.
  const int32_t length = row ? grid.XCount() : grid.YCount();
  const int32_t edge = (row ? grid.YCount() : grid.XCount()) - 1;
  const auto at = [&](int32_t along, int32_t outward) -> const VoxelLayer*& {
    return row ? grid(along, outward) : grid(outward, along);
  };
  const auto next = [&](const VoxelLayer* layer, int32_t along, int32_t outward) {
    return row ? layer->GetNextNode(along, outward) : layer->GetNextNode(outward, along);
  };

  // The whole strip is collected and checked before anything is written, so a refusal leaves the
  // space as it was.
  templist.clear();
  for (int32_t i = 0; i < length; ++i) {
    const VoxelLayer* food = next(at(i, edge), 0, 1);
    const SpaceInfo* space = SpaceOf(food);
    // Only a layer that is still alone may be eaten; taking one from a larger space would break
    // that rectangle.
    if (!space || space->Count() > 1) return false;
    // Neighbours within the strip must be linked to each other too, not just to the edge.
    if (i > 0 && next(templist.back(), 1, 0) != food) return false;
    // Each new layer must lead back to the edge, straight and diagonally. With length 3, the first
    // checks 0 and 1, the second 0 to 2. A strip of one layer skips this.
    for (int32_t back = std::max(i - 1, 0); length > 1 && back <= std::min(i + 1, length - 1); ++back) {
      if (next(food, back - i, -1) != at(back, edge)) return false;
    }
    templist.push_back(food);
  }

  // The grid must grow before index `edge + 1` can be written.
  row ? grid.AppendY() : grid.AppendX();
  for (int32_t i = 0; i < length; ++i) {
    at(i, edge + 1) = templist[i];
    matrix[terrain.IndexOf(*templist[i])] = &hunter;
    progress.Step();
  }
  return true;
}

}  // namespace QuarnCore::Voxel::Data::PathFinder
