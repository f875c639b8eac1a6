#pragma once

#include <functional>
#include <string>
#include <vector>

#include "voxel/world/drawn_worlds.h"

// Small worlds for tests and benchmarks.
namespace QuarnCore::Voxel::TestWorlds {

using namespace DrawnWorlds;

// One walkable floor to a cell, above -1.
Ref<Data::VoxelWorld> FromHeights(int32_t xCount, int32_t yCount,
                                  const std::function<float(int32_t x, int32_t y)>& height,
                                  const Options& options = {});
// Open ground at altitude 0.
Ref<Data::VoxelWorld> Flat(int32_t xCount, int32_t yCount, const Options& options = {});
// Ground with scattered walls, the same for the same seed.
Ref<Data::VoxelWorld> Scattered(int32_t size, uint64_t seed, double wallShare, const Options& options = {});

// Writes the world file, and the folders that lead to it. The world manager keeps what it has loaded under a path.
void Save(const Ref<Data::VoxelWorld>& world, const std::string& path);

// The positions of a path, in order; none for none.
std::vector<Geometry::Vector3> Positions(const Ref<Data::IVoxelWayPoint>& path);

}  // namespace QuarnCore::Voxel::TestWorlds
