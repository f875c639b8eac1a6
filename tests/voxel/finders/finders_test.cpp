/*
 * Searches paths over small drawn maps with two finders, one that walks from cell to cell and one
 * that first joins cells into rectangular regions and then smooths the way through them. Expected
 * paths are written as text of x and y, so a wrong turn shows up as a differing string. Other
 * tests cover the node weights, set by the surroundings or by a mesh laid over the map, and the
 * locking between a running search and new weights. The region generator is also run by itself.
 */
#include <gtest/gtest.h>

#include <future>

#include "core/text/text_arg.h"
#include "core/threading/atomic_range_value.h"
#include "geometry/shapes/triangle.h"
#include "support/voxel/test_worlds.h"
#include "voxel/finders/space_astar.h"
#include "voxel/finders/space_astar_generator.h"
#include "voxel/finders/voxel_astar.h"

namespace QuarnCore::Voxel::Data::PathFinder {
namespace {

using TestWorlds::Draw;
using TestWorlds::Finder;

// Leaves out z and puts a space after each point, so the expected strings end in a space and a way
// over a bridge reads like one below it.
std::string PathText(const Ref<IVoxelWayPoint>& path) {
  std::string text;
  for (const Vector3& point : TestWorlds::Positions(path)) text += FormatText("{0},{1} ", point.X, point.Y);
  return text;
}

Geometry::Triangles MeshOf(const Geometry::Triangle& triangle) {
  return {New<Array<Geometry::Triangle>>(Array<Geometry::Triangle>{triangle})};
}

TEST(VoxelAstarTest, RunsFromCentreToCentreInsideAnArea) {
  const auto world = Draw({"....#.", "##=.#.", "....#."}, {.finder = Finder::Layers});
  const auto& terrain = *world->Terrain;
  auto& finder = dynamic_cast<VoxelAstar&>(*world->PathFinder);
  // The callback refuses whatever node it is asked about. With it and a limit of 0, the
  // neighbouring cell is still reached, while a goal two cells away gives a path that ends at the
  // start.
  const FindPathParams refusing{0, [](auto&, auto&) { return false; }};
  const Vector3 start(0.1f, 0.1f, 0);

  const auto path = finder.FindPathByLayerPos(nullptr, start, {0.9f, 2.9f, 0}, nullptr);
  EXPECT_EQ(PathText(path), "0.5,0.5 1.5,0.5 2.5,1.5 1.5,2.5 0.5,2.5 ");
  EXPECT_FLOAT_EQ(path->TotalDistance(), 2 + 2 * std::sqrt(2.f));
  EXPECT_EQ(PathText(finder.FindPathByPos(start, start, nullptr)), "0.5,0.5 ");
  EXPECT_EQ(PathText(finder.FindPathByPos(start, {1, 0, 0}, &refusing)), "0.5,0.5 1.5,0.5 ");
  EXPECT_EQ(PathText(finder.FindPathByPos(start, {2, 0, 0}, &refusing)), "0.5,0.5 ");
  // In turn: beyond the wall, inside the wall, off the map, and on top of the bridge, which has no
  // ramp.
  for (const Vector3& unreachable : {Vector3(5, 0, 0), Vector3(4, 0, 0), Vector3(9, 0, 0), Vector3(2, 1, 4)}) {
    EXPECT_FALSE(finder.FindPathByPos(start, unreachable, nullptr));
  }
  EXPECT_EQ(finder.CloseAreaCount(), 2);
  // Column 5 is cut off by the wall in column 4, so its area holds just its three cells.
  EXPECT_EQ(finder.GetCloseAreaCount(finder.GetMapNode(terrain.GetVoxelLayer(5, 0, 0))->CloseAreaIndex()), 3);
}

TEST(VoxelAstarTest, LeadsOntoABridgeOnlyByItsRamp) {
  const auto world = Draw({".==321", "......"}, {.finder = Finder::Layers});
  EXPECT_EQ(PathText(world->PathFinder->FindPathByPos({0, 0, 0}, {1, 0, 4}, nullptr)),
            "0.5,0.5 1.5,1.5 2.5,1.5 3.5,1.5 4.5,1.5 5.5,0.5 4.5,0.5 3.5,0.5 2.5,0.5 1.5,0.5 ");
}

TEST(VoxelAstarTest, WeighsOpenGroundHighest) {
  const auto world = TestWorlds::Flat(5, 5, {.finder = Finder::Layers});
  EXPECT_EQ(world->PathFinder->GetMapNode(world->Terrain->GetVoxelLayer(2, 2, 0))->Weight(), 64);
  EXPECT_EQ(world->PathFinder->GetMapNode(world->Terrain->GetVoxelLayer(0, 0, 0))->Weight(), 3 + 4 + 4 + 7);
}

TEST(SpaceAstarGeneratorTest, GrowsNearlySquareRegions) {
  // A region may be one cell wider than high but not higher than wide: 4 x 2 cells give 3 x 2, and
  // the column left over splits into two of 1 x 1. Each layer of a bridge gets regions of its own.
  // In the last map the cells of height 0 and 2 cannot be linked, which rules out 2 x 2.
  const std::pair<std::vector<std::string>, const char*> cases[] = {
      {{"...", "...", "..."}, "0,0:3x3 "},     {{"....", "...."}, "0,0:3x2 3,0:1x1 3,1:1x1 "},
      {{"....."}, "0,0:2x1 2,0:2x1 4,0:1x1 "}, {{".", "."}, "0,0:1x1 0,1:1x1 "},
      {{".~.."}, "0,0:1x1 2,0:2x1 "},          {{"==", "=="}, "0,0:2x2 0,0:2x2 "},
      {{".1", "12"}, "0,0:2x1 0,1:2x1 "},  // a diagonal link is missing
  };
  for (const auto& [map, expected] : cases) {
    const auto terrain = Draw(map, {.finder = Finder::None})->Terrain;
    Concurrent::AtomicRangeValue progress(0, 0, 0);
    SpaceAstarGenerator generator(*terrain);
    std::string regions;
    for (const auto* space : generator.RunToArray(&progress)) {
      const auto [x, y, width, height] = space->Range();
      regions += FormatText("{0},{1}:{2}x{3} ", x, y, width, height);
    }
    EXPECT_EQ(regions, expected);
    // Progress counts layers that end up in no region too, such as the ~ above; otherwise it would
    // stop short of the total.
    EXPECT_EQ(progress.Value(), terrain->TotalLayerCount);
  }
}

// Regions of 3 x 2 at (0, 0), (3, 0) and (0, 3), and smaller ones between them.
const std::vector<std::string> kBend = {"......", "......", "#####.", "......", "......"};

TEST(SpaceAstarTest, SmoothsAChainOfRegions) {
  const auto world = Draw(kBend);
  const struct {
    Vector2 from, to;
    // With 0 the search gives up early and returns the way to the best region so far. That path
    // ends at the region's centre: 3 x 2 cells from (3, 0) give 4.5, 1.
    int32_t limit;
    const char* path;
  } cases[] = {
      {{0.25f, 0.25f}, {2.75f, 1.75f}, 99, "0.25,0.25 2.75,1.75 "},
      {{1.25f, 0.25f}, {5.25f, 1.75f}, 99, "1.25,0.25 5.25,1.75 "},
      {{0.25f, 0.25f}, {5.75f, 0.25f}, 99, "0.25,0.25 2.5,0.5 3.5,0.5 5.75,0.25 "},
      {{3.25f, 1.25f}, {5.25f, 2.25f}, 99, "3.25,1.25 5.5,1.5 5.25,2.25 "},
      {{5.25f, 2.25f}, {3.25f, 1.25f}, 99, "5.25,2.25 5.5,1.5 3.25,1.25 "},
      {{0.25f, 0.25f},
       {0.25f, 4.25f},
       99,
       "0.25,0.25 2.5,0.5 3.5,0.5 5.5,1.5 5.5,2.5 5.5,2.5 5.5,3.5 3.5,3.5 2.5,3.5 0.25,4.25 "},
      {{0.25f, 0.25f}, {0.25f, 4.25f}, 0, "0.25,0.25 2.5,0.5 4.5,1 "},
      {{0.25f, 0.25f}, {0.25f, 2.25f}, 99, ""},
  };
  for (const auto& each : cases) {
    const FindPathParams args{each.limit, {}};
    EXPECT_EQ(PathText(world->PathFinder->FindPathByPos(each.from, each.to, &args)), each.path);
  }
}

// The line between the ends is short enough for no search, but a hole, only a span above it, or a ditch lies under it.
TEST(SpaceAstarTest, GoesRoundWhatAStraightWalkCantCross) {
  using TestWorlds::Span;
  for (const std::vector<Span>& gap : {std::vector<Span>{}, std::vector<Span>{{3, 4}}, std::vector<Span>{{-9, -4}}}) {
    // Ground from -1 to 0 everywhere but in column 3, where rows 0 to 2 hold the gap. Row 3 is the
    // only crossing, and a straight walk along it needs no points in between.
    const auto river = [&](int32_t x, int32_t y) { return x == 3 && y < 3 ? gap : std::vector<Span>{{-1, 0}}; };
    const auto world = TestWorlds::FromSpans(7, 4, river);
    EXPECT_EQ(PathText(world->PathFinder->FindPathByPos({2.25f, 0.5f, 0}, {4.25f, 0.5f, 0}, nullptr)),
              "2.25,0.5 2.5,2.5 2.5,3.5 3.5,3.5 4.5,3.5 5.5,3.5 5.5,2.5 4.25,0.5 ");
    EXPECT_EQ(PathText(world->PathFinder->FindPathByPos({2.25f, 3.5f, 0}, {4.25f, 3.5f, 0}, nullptr)),
              "2.25,3.5 4.25,3.5 ");
  }
}

TEST(SpaceAstarTest, LeavesABridgeByItsRampToGetBelowIt) {
  const auto world = Draw({"1234==", "......"});
  EXPECT_EQ(PathText(world->PathFinder->FindPathByPos({5.5f, 0.5f, 4}, {4.5f, 0.5f, 0}, nullptr)),
            "5.5,0.5 4.5,0.5 3.5,0.5 2.5,0.5 1.5,0.5 0.5,0.5 0.5,1.5 1.5,1.5 2.5,1.5 3.5,1.5 4.5,1.5 4.5,0.5 ");
}

TEST(SpaceAstarTest, WeighsTheRegionsUnderAMesh) {
  const auto world = Draw(kBend);
  const auto weightAt = [&](int x, int y) {
    return world->PathFinder->GetMapNode(world->Terrain->GetVoxelLayer(x, y, 0))->Weight();
  };
  world->PathFinder->CombineMesh(MeshOf({{0.1f, 0.1f, 0}, {5.5f, 0.1f, 0}, {0.1f, 3.9f, 0}}), 4);
  // A mesh weighs whole regions, not cells: the triangle does not cover (5, 1) or (2, 4), but it
  // touches their regions. It misses the region of (3, 3), which keeps 1.
  EXPECT_EQ((std::vector{weightAt(0, 0), weightAt(5, 1), weightAt(2, 4), weightAt(3, 3)}),
            (std::vector{4.f, 4.f, 4.f, 1.f}));
  // A new mesh replaces the weights of the last one, so (0, 0) is back at 1. Weight 0 closes cell
  // (5, 2), the only opening in the wall, and the search ends in the region before it.
  world->PathFinder->CombineMesh(MeshOf({{5.1f, 2.1f, 0}, {5.9f, 2.1f, 0}, {5.5f, 2.9f, 0}}), 0);
  EXPECT_EQ(weightAt(0, 0), 1);
  EXPECT_EQ(PathText(world->PathFinder->FindPathByPos({1, 0, 0}, {1, 4, 0}, nullptr)), "1,0 2.5,0.5 4.5,1 ");
}

TEST(SpaceAstarTest, NewWeightsWaitForARunningSearch) {
  const auto world = Draw(kBend);
  std::future<void> weighing;
  const auto watch = [&](const QuarnCore::Astar::IMapNode& candidate, const QuarnCore::Astar::IMapNode&) {
    // Starts the second thread once, at the first candidate, when the search is certainly under
    // way.
    if (!weighing.valid()) {
      weighing = std::async(std::launch::async, [&] {
        world->PathFinder->CombineMesh(MeshOf({{-1, -1, 0}, {20, -1, 0}, {-1, 20, 0}}), 4);
      });
      // Gives the other thread time to try. Waiting without a limit would hang, since it cannot
      // finish before this search does.
      weighing.wait_for(std::chrono::milliseconds(30));
    }
    // Refuses nodes that already have a weight, so the goal is reached only if none appeared
    // during the search.
    return !static_cast<const IVoxelMapNode&>(candidate).HasWeight();
  };
  const FindPathParams args{99, watch};
  const auto path = world->PathFinder->FindPathByPos({1, 0, 0}, {1, 4, 0}, &args);
  weighing.get();
  EXPECT_EQ(path->Tail().Position(), Vector3(1, 4, 0));
  EXPECT_TRUE(path->MapNode()->HasWeight());
}

}  // namespace
}  // namespace QuarnCore::Voxel::Data::PathFinder
