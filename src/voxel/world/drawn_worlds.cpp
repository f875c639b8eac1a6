/*
 * Builds small voxel worlds from rows of letters or from a function that gives each cell's spans.
 * Draw turns each letter into spans and hands over to FromSpans, which fills a terrain grid,
 * builds the 3D terrain from it and then the chosen path finder on that terrain.
 */
#include "voxel/world/drawn_worlds.h"

#include <algorithm>

#include "voxel/finders/space_astar.h"
#include "voxel/finders/voxel_astar.h"
#include "voxel/terrain/voxel_terrain_data.h"

namespace QuarnCore::Voxel::DrawnWorlds {
namespace {

std::vector<Span> SpansOf(char letter) {
  // A digit is its own altitude: '3' gives one span from -1 up to 3.
  if (letter >= '1' && letter <= '9') return {{-1, static_cast<float>(letter - '0')}};
  switch (letter) {
    case '.':
      return {{-1, 0}};
    case '#':
      return {{-1, 20, kUnwalkable}};
    case '~':
      return {{-1, 0, kUnwalkable}};
    // Two spans leave a gap of 3 between the floor at 0 and the underside of the bridge.
    case '=':
      return {{-1, 0}, {3, 4}};
    case ' ':
      return {};
    default:
      throw ArgumentError(std::string("No such ground : ") + letter);
  }
}

Ref<Data::VoxelBuildConfig> SettingsThatChangeNothing(float step) {
  auto config = New<Data::VoxelBuildConfig>();
  config->StepIntercept = step;
  config->FlipY = false;
  config->VoxelMinHeight = 0;
  config->CombineDir = Data::VoxelCombineDirection::NA;
  config->ColorIgnore = New<Data::VoxelBuildConfig::ColorFlags>();
  return config;
}

}  // namespace

Ref<Data::VoxelWorld> FromSpans(int32_t xCount, int32_t yCount,
                                const std::function<std::vector<Span>(int32_t, int32_t)>& spans,
                                const Options& options) {
  Data::VoxelTerrainData data;
  data.GridSize = options.cellSize;
  data.Grids = New<Data::VoxelTerrainData::Columns>(xCount, yCount);
  for (int32_t x = 0; x < xCount; ++x) {
    for (int32_t y = 0; y < yCount; ++y) {
      std::vector<Ref<Data::VoxelNodeData>> column;
      // An empty list still stores a column, one without spans, which counts as a hole. The node
      // takes the top before the bottom, the reverse of Span's order.
      for (const Span& span : spans(x, y))
        column.push_back(New<Data::VoxelNodeData>(span.color, span.floor, span.bottom));
      (*data.Grids)(x, y) = New<Data::VoxelTerrainData::Column>(column);
    }
  }
  const auto terrain = New<Data::VoxelTerrain3D>(data, SettingsThatChangeNothing(options.step));
  // Stays null for Finder::None, giving a world without a path finder.
  Ref<Data::IVoxelAstar> finder;
  if (options.finder == Finder::Regions) finder = New<Data::PathFinder::SpaceAstar>(terrain);
  if (options.finder == Finder::Layers) finder = New<Data::PathFinder::VoxelAstar>(terrain);
  return New<Data::VoxelWorld>("drawn.voxw", terrain, finder);
}

Ref<Data::VoxelWorld> Draw(const std::vector<std::string>& rows, const Options& options) {
  size_t width = 0;
  for (const std::string& row : rows) width = std::max(width, row.size());
  // The grid is as wide as the longest row, so shorter rows are padded with holes: for "..." above
  // "." the cells (1, 1) and (2, 1) are holes.
  const auto spans = [&](size_t x, size_t y) { return SpansOf(x < rows[y].size() ? rows[y][x] : ' '); };
  return FromSpans(static_cast<int32_t>(width), static_cast<int32_t>(rows.size()), spans, options);
}

}  // namespace QuarnCore::Voxel::DrawnWorlds
