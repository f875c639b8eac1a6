/*
 * Each benchmark builds the same seeded crowd and passes Run two callbacks: one walks all units
 * and brings the index up to date, the other counts the neighbours of a single unit. Run executes
 * a whole step as one move followed by a count for every unit, so no unit is counted against
 * half-moved neighbours. An index only proposes candidates, and Crowd::Reaches decides in each
 * variant, which makes the contact sums comparable.
 */
#include <boost/geometry.hpp>
#include <boost/geometry/index/rtree.hpp>
#include <random>

#include "allocations.h"
#include "geometry/shapes/cmath_shapes.h"
#include "geometry/space/space_division.h"
#include "geometry/vectors/vector_helper.h"

// A step of a crowded battle: 2000 units on 200 x 200 each walk on and count who stands within reach. The space grid,
// a plain scan of all units, and an R-tree that is updated move by move or packed anew each step. All count the same.
namespace QuarnCore {
namespace {

using Geometry::Vector2;

constexpr float kWorld = 200;
constexpr float kReach = 5;
constexpr int kUnits = 2000;

struct Unit {
  Vector2 at;
  float facing = 0;
  std::unique_ptr<Space::SpaceUserTag<Unit>> tag;
};

struct Crowd {
  // Sized once and never resized, because the grid's tags are created from references to these
  // elements.
  std::vector<Unit> units = std::vector<Unit>(kUnits);

  Crowd() {
    // The fixed seed gives each benchmark the same places and directions, without which the
    // contact counters could not be compared.
    std::mt19937 random(1);
    // Yields 0 up to just below range in 100000 steps: a remainder of 25000 with a range of 200
    // gives 50.
    const auto draw = [&](float range) { return static_cast<float>(random() % 100000) * range / 100000; };
    for (Unit& unit : units) {
      unit.at = {draw(kWorld), draw(kWorld)};
      unit.facing = draw(CMath::PI_MUL_2);
    }
  }
  // Straight on at 5 a second, from edge to edge.
  static void Walk(Unit& unit) {
    Geometry::VectorHelper::MovePolar(unit.at, unit.facing, 5, 33);
    for (float* value : {&unit.at.X, &unit.at.Y}) {
      // The shift is 199, not 200: -0.5 becomes 198.5 and 200.5 becomes 1.5. Adding the full 200
      // to a tiny negative float would round to exactly 200, which lies outside the world.
      if (*value < 0) *value += kWorld - 1;
      if (*value >= kWorld) *value -= kWorld - 1;
    }
  }
  static bool Reaches(const Unit& a, const Unit& b) {
    return CMath::IncludeRoundPoint(a.at.X, a.at.Y, kReach, b.at.X, b.at.Y);
  }
};

template <class Move, class CountNear>
void Run(benchmark::State& state, const Crowd& crowd, Move move, CountNear countNear) {
  const auto step = [&] {
    int64_t contacts = 0;
    move();
    for (const Unit& unit : crowd.units) contacts += countNear(unit);
    return contacts;
  };
  // An untimed first step. The counter holds the contacts of this step alone, so it does not
  // depend on how many rounds the library chooses.
  state.counters["contacts"] = static_cast<double>(step());
  // Created after the first step, so that one-time growth of the containers stays out of the
  // count.
  const CountAllocations allocations(state);
  for (auto _ : state) benchmark::DoNotOptimize(step());
}

void BM_SpaceDivision(benchmark::State& state) {
  const auto cell = static_cast<float>(state.range(0));
  Crowd crowd;
  Space::SpaceDivision<Unit> grid(kWorld, kWorld, cell, cell);
  grid.Init();
  for (Unit& unit : crowd.units) {
    unit.tag = grid.CreateUserTag(unit);
    grid.SwapSpace(*unit.tag, unit.at.X, unit.at.Y, true);
  }
  Run(
      state, crowd,
      [&] {
        for (Unit& unit : crowd.units) {
          Crowd::Walk(unit);
          // Walk comes first, since the grid files the tag under the position passed here.
          grid.SwapSpace(*unit.tag, unit.at.X, unit.at.Y, true);
        }
        grid.ClearPosDirty();
      },
      [&](const Unit& unit) {
        int count = 0;
        // The visited units are candidates, and Reaches adds 1 or 0 for each.
        grid.ForEachNearObjects(unit.at.X, unit.at.Y, kReach,
                                [&](Unit& near, bool&) { count += Crowd::Reaches(unit, near); });
        return count;
      });
}
BENCHMARK(BM_SpaceDivision)->Arg(6)->Arg(10)->Arg(20)->Unit(benchmark::kMicrosecond);

void BM_PlainScan(benchmark::State& state) {
  Crowd crowd;
  Run(
      state, crowd, [&] { std::for_each(crowd.units.begin(), crowd.units.end(), Crowd::Walk); },
      [&](const Unit& unit) {
        int count = 0;
        // No index to maintain, but 2000 x 2000 = 4 million tests a step. The unit itself is not
        // skipped.
        for (const Unit& near : crowd.units) count += Crowd::Reaches(unit, near);
        return count;
      });
}
BENCHMARK(BM_PlainScan)->Unit(benchmark::kMicrosecond);

using Point = boost::geometry::model::point<float, 2, boost::geometry::cs::cartesian>;
using Entry = std::pair<Point, int>;
using Tree = boost::geometry::index::rtree<Entry, boost::geometry::index::quadratic<16>>;

int CountInTree(const Tree& tree, const Crowd& crowd, const Unit& unit) {
  // The square encloses the circle of reach: for a unit at (50, 50) it runs from 45 to 55 on both
  // axes. Its corners are about 7.07 away, so hits still need the round test.
  const boost::geometry::model::box<Point> square({unit.at.X - kReach, unit.at.Y - kReach},
                                                  {unit.at.X + kReach, unit.at.Y + kReach});
  int count = 0;
  for (auto it = tree.qbegin(boost::geometry::index::intersects(square)); it != tree.qend(); ++it) {
    count += Crowd::Reaches(unit, crowd.units[static_cast<size_t>(it->second)]);
  }
  return count;
}

void BM_RTreeUpdated(benchmark::State& state) {
  Crowd crowd;
  Tree tree;
  for (int i = 0; i < kUnits; ++i) tree.insert({{crowd.units[i].at.X, crowd.units[i].at.Y}, i});
  Run(
      state, crowd,
      [&] {
        for (int i = 0; i < kUnits; ++i) {
          Vector2& at = crowd.units[i].at;
          // The tree finds an entry by its value, so it must be removed under the old position.
          // After Walk, at already holds the new one and the old entry would stay behind.
          tree.remove(Entry{{at.X, at.Y}, i});
          Crowd::Walk(crowd.units[i]);
          tree.insert({{at.X, at.Y}, i});
        }
      },
      [&](const Unit& unit) { return CountInTree(tree, crowd, unit); });
}
BENCHMARK(BM_RTreeUpdated)->Unit(benchmark::kMicrosecond);

void BM_RTreePacked(benchmark::State& state) {
  Crowd crowd;
  std::vector<Entry> entries(kUnits);
  Tree tree;
  Run(
      state, crowd,
      [&] {
        for (int i = 0; i < kUnits; ++i) {
          Crowd::Walk(crowd.units[i]);
          entries[i] = {{crowd.units[i].at.X, crowd.units[i].at.Y}, i};
        }
        // Building from a whole range uses the packing algorithm instead of single inserts. The
        // tree is empty until the first move, so counting depends on Run moving first.
        tree = Tree(entries);
      },
      [&](const Unit& unit) { return CountInTree(tree, crowd, unit); });
}
BENCHMARK(BM_RTreePacked)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace QuarnCore
