#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// A* on hexagons that lie in rows, every odd row half a cell to the right.
namespace QuarnCore::Client::PathFind {

struct Coordinate {
  int32_t x = 0;  // the column
  int32_t y = 0;  // the row
};

struct Cell {
  Coordinate Point;
  bool IsWall = false;
};

class Map {
 public:
  // Without walls.
  explicit Map(Coordinate size);

  Coordinate GetMapSize() const { return _mapSize; }
  bool Contains(Coordinate point) const {
    return point.x >= 0 && point.x < _mapSize.x && point.y >= 0 && point.y < _mapSize.y;
  }
  // Row by row.
  size_t IndexOf(Coordinate point) const { return static_cast<size_t>(point.y) * _mapSize.x + point.x; }
  const std::vector<Cell>& GetCells() const { return _cells; }
  // A KeyNotFoundError outside the grid.
  Cell& GetCell(Coordinate point);

 private:
  Coordinate _mapSize;
  std::vector<Cell> _cells;
};

struct PathFinder {
  // From the end back to the start, both included; empty when there is no way, or they are the same cell. The start may
  // be a wall. Scripts rely on which of several paths this is: it need not be the shortest.
  static std::vector<Coordinate> FindPathOnMap(const Cell& start, const Cell& end, const Map& map);
};

}  // namespace QuarnCore::Client::PathFind
