#pragma once

#include <functional>
#include <string>
#include <vector>

#include "voxel/world/voxel_world.h"

// Worlds made from a plain description, without a model to scan.
namespace QuarnCore::Voxel::DrawnWorlds {

inline constexpr uint32_t kWalkable = 0xFF00FF00;
inline constexpr uint32_t kUnwalkable = 0xFF808080;

enum class Finder { Regions, Layers, None };

struct Options {
  Finder finder = Finder::Regions;
  float cellSize = 1;
  float step = 1;
};

struct Span {
  float bottom;
  float floor;
  uint32_t color = kWalkable;
};

// The spans of each cell, taken as they are; none make a hole.
Ref<Data::VoxelWorld> FromSpans(int32_t xCount, int32_t yCount,
                                const std::function<std::vector<Span>(int32_t x, int32_t y)>& spans,
                                const Options& options = {});
// The first row is y = 0, its first letter x = 0:
//   .    a floor at 0                 1-9  a floor at that altitude
//   #    a wall, 20 high              ~    a floor at 0 that no path is searched over, but a straight walk crosses it
//   =    a floor at 0 under a bridge from 3 to 4
// A space is a hole, and so is what a short row leaves out.
Ref<Data::VoxelWorld> Draw(const std::vector<std::string>& rows, const Options& options = {});

}  // namespace QuarnCore::Voxel::DrawnWorlds
