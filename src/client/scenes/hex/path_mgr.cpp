/*
 * Keeps one grid for the scripts and finds paths on it. Init builds the map and its walls, and
 * later calls reach single cells through one lookup that checks the map and the coordinates. The
 * finder lists cells from its end to its start, so one path call reverses the list and the other
 * swaps the two ends.
 */
#include "client/scenes/hex/path_mgr.h"

#include <algorithm>
#include <cmath>

#include "core/errors.h"
#include "core/numbers/numbers.h"
#include "engine/frame/per_engine.h"

namespace QuarnCore::Client {
namespace {

PathMgr::Path ToPath(const std::vector<PathFind::Coordinate>& cells) {
  const auto path = New<Array<PathMgr::Vector2>>(static_cast<int32_t>(cells.size()));
  std::ranges::transform(cells, path->begin(), [](PathFind::Coordinate cell) {
    return PathMgr::Vector2(static_cast<float>(cell.x), static_cast<float>(cell.y));
  });
  return path;
}

}  // namespace

const Ref<PathMgr>& PathMgr::Instance() {
  struct Slot {
    Ref<PathMgr> instance = New<PathMgr>();
  };
  return Engine::PerEngine<Slot>().instance;
}

void PathMgr::Init(int32_t width, int32_t height, const Ref<Array<int32_t>>& data) {
  // The product is taken in 64 bits, since 65536 by 65536 would overflow 32.
  if (width > 0 && int64_t{width} * height > data->Length())
    throw ArgumentError("The wall data is shorter than the grid");
  _map.emplace(PathFind::Coordinate{width, height});
  // The cells lie in the same order as the data, so a running index fits: in a map 4 wide, entry 6
  // is the cell (2, 1).
  for (int32_t index = 0; const PathFind::Cell& cell : _map->GetCells()) {
    _map->GetCell(cell.Point).IsWall = (*data)[index++] != 0;
  }
}

PathFind::Cell& PathMgr::CellAt(Vector2 pos) {
  if (!_map) throw InvalidOperationError("The path finder has no map");
  if (!std::isfinite(pos.X) || !std::isfinite(pos.Y)) throw ArgumentError("A coordinate is not finite");
  // 2.9 becomes 2, and -0.5 becomes 0, which is still on the map.
  return _map->GetCell({TruncateToInt(pos.X), TruncateToInt(pos.Y)});
}

PathMgr::Path PathMgr::GetPath(Vector2 endIndex, Vector2 startIndex) {
  const PathFind::Cell& start = CellAt(startIndex);
  auto cells = PathFind::PathFinder::FindPathOnMap(start, CellAt(endIndex), *_map);
  std::ranges::reverse(cells);
  return ToPath(cells);
}

// It is searched from the end. Both cells are looked up before the start's wall is lifted, since that may fail.
PathMgr::Path PathMgr::GetEventPath(Vector2 endIndex, Vector2 startIndex) {
  const PathFind::Cell& end = CellAt(endIndex);
  PathFind::Cell& start = CellAt(startIndex);
  // The finder enters no wall but accepts one as its start. The event's cell is that start here,
  // so only the walker's own cell has to be opened.
  const bool wasWall = std::exchange(start.IsWall, false);
  auto cells = PathFind::PathFinder::FindPathOnMap(end, start, *_map);
  start.IsWall = wasWall;
  // The last entry is the event's cell, where the search began. The rest is in walking order
  // already.
  if (!cells.empty()) cells.pop_back();
  return ToPath(cells);
}

}  // namespace QuarnCore::Client
