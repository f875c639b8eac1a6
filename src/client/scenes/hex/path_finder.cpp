/*
 * Searches a way over the grid with A*. The map keeps its cells in one vector, and the search
 * works with indices into it, noting state, cost and parent for each cell. The open set yields the
 * cell with the smallest sum of cost and estimate; that cell is closed for good and its neighbours
 * are opened or improved. Once the end is open, the parents lead back from it to the start.
 */
#include "client/scenes/hex/path_finder.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <string>

#include "core/errors.h"

namespace QuarnCore::Client::PathFind {
namespace {

constexpr int32_t kStepCost = 10;

// In an odd row (2, 1) touches (2, 0) and (3, 0) above it; in an even row (2, 2) touches (1, 1)
// and (2, 1). The order of the six matters: it decides which slots new cells get, and so which of
// several equal paths is found.
std::array<Coordinate, 6> NeighboursOf(Coordinate point) {
  const auto [x, y] = point;
  const int32_t left = y % 2 == 1 ? x : x - 1;
  return {{{left, y - 1}, {left + 1, y - 1}, {x - 1, y}, {x + 1, y}, {left, y + 1}, {left + 1, y + 1}}};
}

// The root is cut to a whole number before it is scaled. The estimate can exceed the true cost:
// from (0, 0) to (5, 10) it is 110, while ten steps cost 100.
int32_t Heuristic(Coordinate from, Coordinate to) {
  const double dx = from.x - to.x;
  const double dy = from.y - to.y;
  return kStepCost * static_cast<int32_t>(std::sqrt(dx * dx + dy * dy));
}

// The open cells, in numbered slots, which decide among equal sums: the lowest wins. A new cell takes the slot that was
// freed last, and an empty set begins anew.
class OpenSet {
 public:
  bool IsEmpty() const { return cells_.empty(); }

  // The caller sets the sum afterwards with SetSumm, except for the first cell, which is alone in
  // the set.
  size_t Add(size_t cell) {
    if (freed_.empty()) {
      freed_.push_back(cells_.size());
      cells_.emplace_back();
      sums_.emplace_back();
    }
    const size_t slot = freed_.back();
    freed_.pop_back();
    cells_[slot] = cell;
    return slot;
  }

  void SetSumm(size_t slot, int32_t sum) { sums_[slot] = sum; }

  size_t TakeBest() {
    const size_t slot = std::ranges::find(sums_, std::ranges::min(sums_)) - sums_.begin();
    const size_t cell = cells_[slot];
    // The highest value keeps a freed slot from being picked while a real sum is open.
    sums_[slot] = std::numeric_limits<int32_t>::max();
    freed_.push_back(slot);
    // IsEmpty looks at the cells, so it turns true only through this clearing.
    if (freed_.size() == cells_.size()) cells_.clear(), sums_.clear(), freed_.clear();
    return cell;
  }

 private:
  std::vector<size_t> cells_;
  std::vector<int32_t> sums_;
  std::vector<size_t> freed_;
};

// What one search knows of a cell.
struct Visit {
  enum class State : uint8_t { New, Open, Closed };

  State state = State::New;
  int32_t Distance = 0;
  size_t Parent = 0;
  size_t slot = 0;
};

}  // namespace

Map::Map(Coordinate size) : _mapSize(size) {
  for (int32_t y = 0; size.x > 0 && y < size.y; ++y) {
    for (int32_t x = 0; x < size.x; ++x) _cells.push_back({{x, y}});
  }
}

// The check must come before the index: in a map 5 wide, (5, 0) would get the index of (0, 1).
Cell& Map::GetCell(Coordinate point) {
  if (!Contains(point)) {
    throw KeyNotFoundError("The map has no cell (" + std::to_string(point.x) + ", " + std::to_string(point.y) + ")");
  }
  return _cells[IndexOf(point)];
}

// Both points must lie on the map, as their indices are used unchecked.
std::vector<Coordinate> PathFinder::FindPathOnMap(const Cell& start, const Cell& end, const Map& map) {
  const std::vector<Cell>& cells = map.GetCells();
  const size_t first = map.IndexOf(start.Point);
  const size_t last = map.IndexOf(end.Point);
  std::vector<Visit> visits(cells.size());
  OpenSet open;
  open.Add(first);

  // It ends as soon as the end is seen.
  while (visits[last].state != Visit::State::Open) {
    // If start and end are one cell, it goes from New to Closed without being Open, so the search
    // runs dry and ends here as well.
    if (open.IsEmpty()) return {};
    const size_t current = open.TakeBest();
    visits[current].state = Visit::State::Closed;
    const int32_t distance = visits[current].Distance + kStepCost;

    for (const Coordinate point : NeighboursOf(cells[current].Point)) {
      if (!map.Contains(point)) continue;
      const size_t index = map.IndexOf(point);
      Visit& visit = visits[index];
      if (cells[index].IsWall || visit.state == Visit::State::Closed) continue;
      if (visit.state == Visit::State::Open && visit.Distance <= distance) continue;
      // An open cell reached more cheaply keeps its slot; a second Add would put it in the set
      // twice.
      visit = {Visit::State::Open, distance, current, visit.state == Visit::State::New ? open.Add(index) : visit.slot};
      open.SetSumm(visit.slot, distance + Heuristic(point, end.Point));
    }
  }

  std::vector<Coordinate> path{end.Point};
  for (size_t at = last; at != first;) path.push_back(cells[at = visits[at].Parent].Point);
  return path;
}

}  // namespace QuarnCore::Client::PathFind
