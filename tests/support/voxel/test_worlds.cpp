/*
 * Makes small voxel worlds from a height function or from rows of characters, saves them, and
 * flattens paths into lists of positions. The builders end in FromSpans or Draw, which get the
 * options unchanged.
 */
#include "support/voxel/test_worlds.h"

#include <algorithm>
#include <filesystem>

#include "core/numbers/random.h"

namespace QuarnCore::Voxel::TestWorlds {

Ref<Data::VoxelWorld> FromHeights(int32_t xCount, int32_t yCount, const std::function<float(int32_t, int32_t)>& height,
                                  const Options& options) {
  const auto spans = [&](int32_t x, int32_t y) { return std::vector<Span>{{-1, height(x, y)}}; };
  return FromSpans(xCount, yCount, spans, options);
}

Ref<Data::VoxelWorld> Flat(int32_t xCount, int32_t yCount, const Options& options) {
  return Draw(std::vector<std::string>(yCount, std::string(xCount, '.')), options);
}

Ref<Data::VoxelWorld> Scattered(int32_t size, uint64_t seed, double wallShare, const Options& options) {
  PseudoRandom random(seed);
  std::vector<std::string> rows(size, std::string(size, '.'));
  const int32_t longest = std::max(size / 12, 3);
  // Walls are straight runs, laid until the budget of cells is spent. A cell that is hit twice is
  // paid for twice and the last run may overdraw, so the share is approximate. Size 60 and share
  // 0.1 give a budget of 360 and a longest run of 5.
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
  // A bare file name has no parent folder until the path is made absolute.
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
