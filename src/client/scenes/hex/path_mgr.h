#pragma once

#include <optional>

#include "client/scenes/hex/path_finder.h"
#include "core/collections/array.h"
#include "geometry/vectors/vector2.h"

namespace QuarnCore::Client {

// The scripts' one map of hexagons. Coordinates are cut toward zero. One that is outside the map or not finite, and any
// use without a map, is an error.
class PathMgr {
 public:
  using Vector2 = Geometry::Vector2;
  using Path = Ref<Array<Vector2>>;

  static const Ref<PathMgr>& Instance();

  // Row by row, what is not 0 is a wall. An ArgumentError for too few; the earlier map then stays.
  void Init(int32_t width, int32_t height, const Ref<Array<int32_t>>& data);
  void UpdateCellState(Vector2 pos, int32_t state) { CellAt(pos).IsWall = state != 0; }
  void CloseAll() { _map.reset(); }

  // In walking order, with both ends; empty when there is none.
  Path GetPath(Vector2 endIndex, Vector2 startIndex);
  // Up to the cell before the end. Either end may be a wall.
  Path GetEventPath(Vector2 endIndex, Vector2 startIndex);

 private:
  PathFind::Cell& CellAt(Vector2 pos);

  std::optional<PathFind::Map> _map;
};

}  // namespace QuarnCore::Client
