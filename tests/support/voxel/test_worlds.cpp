#include "support/voxel/test_worlds.h"

#include <algorithm>
#include <filesystem>

#include "core/numbers/random.h"
#include "voxel/finders/space_astar.h"
#include "voxel/finders/voxel_astar.h"
#include "voxel/terrain/voxel_terrain_data.h"

namespace QuarnCore::Voxel::TestWorlds {
namespace {

std::vector<Span> SpansOf(char letter) {
  if (letter >= '1' && letter <= '9') return {{-1, static_cast<float>(letter - '0')}};
  switch (letter) {
    case '.':
      return {{-1, 0}};
    case '#':
      return {{-1, 20, kUnwalkable}};
    case '~':
      return {{-1, 0, kUnwalkable}};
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
      for (const Span& span : spans(x, y))
        column.push_back(New<Data::VoxelNodeData>(span.color, span.floor, span.bottom));
      (*data.Grids)(x, y) = New<Data::VoxelTerrainData::Column>(column);
    }
  }
  const auto terrain = New<Data::VoxelTerrain3D>(data, SettingsThatChangeNothing(options.step));
  Ref<Data::IVoxelAstar> finder;
  if (options.finder == Finder::Regions) finder = New<Data::PathFinder::SpaceAstar>(terrain);
  if (options.finder == Finder::Layers) finder = New<Data::PathFinder::VoxelAstar>(terrain);
  return New<Data::VoxelWorld>("test.voxw", terrain, finder);
}

Ref<Data::VoxelWorld> FromHeights(int32_t xCount, int32_t yCount, const std::function<float(int32_t, int32_t)>& height,
                                  const Options& options) {
  const auto spans = [&](int32_t x, int32_t y) { return std::vector<Span>{{-1, height(x, y)}}; };
  return FromSpans(xCount, yCount, spans, options);
}

Ref<Data::VoxelWorld> Flat(int32_t xCount, int32_t yCount, const Options& options) {
  return Draw(std::vector<std::string>(yCount, std::string(xCount, '.')), options);
}

Ref<Data::VoxelWorld> Draw(const std::vector<std::string>& rows, const Options& options) {
  size_t width = 0;
  for (const std::string& row : rows) width = std::max(width, row.size());
  const auto spans = [&](size_t x, size_t y) { return SpansOf(x < rows[y].size() ? rows[y][x] : ' '); };
  return FromSpans(static_cast<int32_t>(width), static_cast<int32_t>(rows.size()), spans, options);
}

Ref<Data::VoxelWorld> Scattered(int32_t size, uint64_t seed, double wallShare, const Options& options) {
  PseudoRandom random(seed);
  std::vector<std::string> rows(size, std::string(size, '.'));
  const int32_t longest = std::max(size / 12, 3);
  for (double cells = wallShare * size * size; cells > 0;) {
    const bool alongX = random.Next(2) == 0;
    int32_t x = random.Next(size);
    int32_t y = random.Next(size);
    for (int32_t left = random.Next(1, longest + 1); left > 0 && x < size && y < size; --left, --cells) {
      rows[y][x] = '#';
      ++(alongX ? x : y);
    }
  }
  return Draw(rows, options);
}

void Save(const Ref<Data::VoxelWorld>& world, const std::string& path) {
  std::filesystem::create_directories(std::filesystem::absolute(path).parent_path());
  Data::VoxelWorld::SaveToFile(*world, path);
}

std::vector<Geometry::Vector3> Positions(const Ref<Data::IVoxelWayPoint>& path) {
  std::vector<Geometry::Vector3> positions;
  for (Data::IVoxelWayPoint* point = path.get(); point; point = point->Next().get())
    positions.push_back(point->Position());
  return positions;
}

}  // namespace QuarnCore::Voxel::TestWorlds
