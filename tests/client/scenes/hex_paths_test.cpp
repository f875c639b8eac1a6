/*
 * Compares the hex path finder with a plain search on random maps and then drives the path manager
 * from a script. Cells are numbered row by row as y * width + x, and paths run from the end back
 * to the start. The two searches must agree cell for cell, so they also have to break ties between
 * equal sums alike.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "client/scenes/hex/path_mgr.h"
#include "core/numbers/random.h"
#include "support/client/stage_world.h"

namespace QuarnCore::Client::PathFind {
namespace {

// The search as plainly as it can be written: the open set is a HashMap, whose order is that of the slots.
std::vector<int32_t> PlainSearch(const Map& map, int32_t start, int32_t end) {
  const int32_t width = map.GetMapSize().x;
  HashMap<int32_t, int32_t> open{{start, 0}}, distance{{start, 0}}, parent, closed;
  // Ends as soon as the end has a parent, not when it is taken from the open set.
  while (open.Count() > 0 && !parent.ContainsKey(end)) {
    std::vector<std::pair<int32_t, int32_t>> sorted;
    for (const auto& [cell, sum] : open) sorted.emplace_back(cell, sum);
    std::ranges::stable_sort(sorted, {}, &std::pair<int32_t, int32_t>::second);
    const int32_t current = sorted[0].first, x = current % width, y = current / width;
    open.Remove(current);
    // A new map drops the freed slots, which would otherwise decide the order of the cells added
    // next.
    if (open.Count() == 0) open = {};
    closed.Add(current, 0);
    // Odd rows are shifted to the right, so (1,1) touches (1,0) and (2,0) above it. The order of
    // the neighbours fixes the order of insertion and with it the ties.
    const std::vector<Coordinate> odd{{x, y - 1}, {x + 1, y - 1}, {x - 1, y}, {x + 1, y}, {x, y + 1}, {x + 1, y + 1}};
    const std::vector<Coordinate> even{{x - 1, y - 1}, {x, y - 1}, {x - 1, y}, {x + 1, y}, {x - 1, y + 1}, {x, y + 1}};
    for (const Coordinate next : y % 2 ? odd : even) {
      const int32_t cell = next.y * width + next.x;
      // The bounds come first: at width 12, (-1,1) would give 11, a cell of row 0.
      if (!map.Contains(next) || closed.ContainsKey(cell) || map.GetCells()[cell].IsWall) continue;
      if (open.ContainsKey(cell) && distance.At(cell) <= distance.At(current) + 10) continue;
      distance.Put(cell, distance.At(current) + 10);
      parent.Put(cell, current);
      open.Put(cell,
               distance.At(cell) + 10 * static_cast<int32_t>(std::hypot(next.x - end % width, next.y - end / width)));
    }
  }
  std::vector<int32_t> path;
  // A start that is also the end is closed before it could get a parent, so the path is empty.
  if (parent.ContainsKey(end)) path.push_back(end);
  while (!path.empty() && path.back() != start) path.push_back(parent.At(path.back()));
  return path;
}

TEST(HexPaths, AreThoseOfAStableSortOfTheOpenSet) {
  PseudoRandom dice(3);
  int found = 0;
  for (int round = 0; round < 200; ++round) {
    Map map({12, 9});
    for (int wall = 0; wall < 35; ++wall) map.GetCell({dice.Next(12), dice.Next(9)}).IsWall = true;
    const int32_t start = dice.Next(108), end = dice.Next(108);
    std::vector<int32_t> path;
    for (const Coordinate cell : PathFinder::FindPathOnMap(map.GetCells()[start], map.GetCells()[end], map)) {
      path.push_back(cell.y * 12 + cell.x);
    }
    ASSERT_EQ(path, PlainSearch(map, start, end)) << "in round " << round;
    found += !path.empty();
  }
  // Guards against a run in which mostly empty paths were compared.
  EXPECT_GT(found, 100);
}

TEST(HexPaths, ScriptsWalkAroundWallsAndBadCoordinatesAreTheirErrors) {
  Support::StageWorld world;
  // Before Init, or with 3 cells for a 3 by 3 map, the call is an error. Fractions are cut towards
  // zero, so -0.5 is column 0 and (1.7, 0.2) makes a wall of (1,0). GetPath then goes around it,
  // while GetEventPath may end on it and leaves out its start.
  world.Run(R"lua(local paths = PathMgr.Instance
    local function show(find, ...)
      local ok, path = pcall(find, paths, ...)
      local text = ok and "" or "error"
      for i = 0, ok and path.Length - 1 or -1 do text = text .. ("(%d,%d)"):format(path[i].X, path[i].Y) end
      note(text)
    end
    show(paths.GetPath, V2(0, 0), V2(1, 0))
    show(paths.Init, 3, 3, {0, 0, 0})
    paths:Init(3, 2, {0, 0, 0, 0, 0, 0})
    show(paths.GetPath, V2(2, 0), V2(-0.5, 0))
    paths:UpdateCellState(V2(1.7, 0.2), 1)
    show(paths.GetPath, V2(2, 0), V2(0, 0))
    show(paths.GetEventPath, V2(2, 1), V2(1, 0))
    show(paths.GetEventPath, V2(9, 9), V2(1, 0))
    show(paths.GetPath, V2(1, 0), V2(0, 0))
    show(paths.GetPath, V2(0, 0), V2(0, 0))
    show(paths.GetPath, V2(0 / 0, 0), V2(2, 0)))lua");
  EXPECT_EQ(world.TakeNotes(), "error; error; (0,0)(1,0)(2,0); (0,0)(0,1)(1,1)(2,0); (1,0)(2,0); error; ; ; error");
}

}  // namespace
}  // namespace QuarnCore::Client::PathFind
