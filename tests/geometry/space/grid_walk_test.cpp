/*
 * Checks walks over flat grids, casts through unit cells, and the arithmetic that maps positions
 * to chunks. Walks and casts hand cells to a callback until it accepts one, so the helpers record
 * each offer and the tests compare the order as well as the result. The recordings only grow,
 * which is why a reused list is cleared between calls. Conversions and errors of the small
 * location and triangle types follow at the end.
 */
#include <gtest/gtest.h>

#include "geometry/shapes/triangle.h"
#include "geometry/space/grid_matrix.h"
#include "geometry/vectors/data_util.h"

namespace QuarnCore::Space {
namespace {

using namespace Geometry;

using Cells = std::vector<std::pair<int, int>>;

// A filled grid, and the cells that a walk offers, until one is accepted.
struct Walk {
  // The cells point at this object's own member, so a copied Walk would still refer to the
  // original.
  Walk(int width, int height) : grid(width, height) {
    for (int*& item : grid) item = &filling;
  }
  // The callback notes the cell before it answers, so the accepted one is recorded too. The
  // default (-1, -1) matches no cell and lets the walk run to its end. It holds this object by
  // pointer and must not outlive it.
  auto Note(std::pair<int, int> accepted = {-1, -1}) {
    return [this, accepted](int*, int x, int y, auto...) {
      offered.emplace_back(x, y);
      return std::pair(x, y) == accepted;
    };
  }

  int filling = 0;
  Array2D<int*> grid;
  Cells offered;
};

TEST(GridMatrix, OffersTheCellsAroundEachCrossing) {
  // Read as groups, these are columns 0 to 3, each with its neighbours and cut off at the grid's
  // edge: 0 1, 0 1 2, 1 2 3, 2 3. Cells repeat, so a callback has to cope with seeing one again.
  const Cells expected = {{0, 0}, {1, 0}, {0, 0}, {1, 0}, {2, 0}, {1, 0}, {2, 0}, {3, 0}, {2, 0}, {3, 0}};
  Walk walk(4, 4);
  EXPECT_EQ(GridMatrix::ForEachCellsRayStepPloar(walk.grid, 1, {0.5f, 0.5f}, {3.5f, 0.5f}, walk.Note(), false),
            nullptr);
  EXPECT_EQ(walk.offered, expected);
  walk.offered.clear();
  // The same walk given as start, angle 0 and length 3 must offer the same cells as the one given
  // by two points.
  GridMatrix::ForEachCellsRayStepPloar(walk.grid, 0.5f, 0.5f, 0, 3, 1, walk.Note(), false);
  EXPECT_EQ(walk.offered, expected);

  Walk narrow(4, 1);  // as many steps as cells, whatever the length
  GridMatrix::ForEachCellsRayStepPloar(narrow.grid, 1, {0.5f, 0.5f}, {3.5f, 0.5f}, narrow.Note(), false);
  EXPECT_EQ(narrow.offered.back(), std::pair(2, 0));

  // Cell (0, 1) lies beside the diagonal and is still offered, so accepting it returns its item.
  Walk diagonal(4, 4);
  EXPECT_NE(
      GridMatrix::ForEachCellsRayStepPloar(diagonal.grid, 1, {0.5f, 0.5f}, {2.5f, 2.5f}, diagonal.Note({0, 1}), false),
      nullptr);
}

// The last argument decides whether a start outside the grid ends the walk at once. Without it the
// walk enters at (0, 0), and a length of 100 still ends with column 3.
TEST(GridMatrix, WalksFromOutsideMayEnterOnce) {
  Walk walk(4, 4);
  GridMatrix::ForEachCellsRayStepPloar(walk.grid, -0.5f, 0.5f, 0, 100, 1, walk.Note(), true);
  EXPECT_TRUE(walk.offered.empty());
  GridMatrix::ForEachCellsRayStepPloar(walk.grid, -0.5f, 0.5f, 0, 100, 1, walk.Note(), false);
  EXPECT_EQ(walk.offered.front(), std::pair(0, 0));
  EXPECT_EQ(walk.offered.back(), std::pair(3, 0));
}

struct Cast {
  Location3D accepted;
  std::vector<std::pair<Location3D, Vector3>> offered;
  int touch = 0;

  // Each cell counts as filled and carries x + 1, so the touch value shows which cell was accepted
  // and differs from its initial 0.
  bool Run(const RayCast& ray) {
    const auto all = [](int x, int, int, int& data) {
      data = x + 1;
      return true;
    };
    const auto note = [&](int, const Location3D& loc, const Vector3& position) {
      offered.emplace_back(loc, position);
      return loc == accepted;
    };
    return GridMatrix::TryRayCast3D(CollectionPool::Shared(), all, {1, 1, 1}, ray, note, touch);
  }
};

TEST(GridMatrix, CastsOfferNearestFirst) {
  Cast cast{{2, 0, 0}, {}};
  EXPECT_TRUE(cast.Run({{0.5f, 0.5f, 0.5f}, {2, 0, 0}, 3}));
  EXPECT_EQ(cast.touch, 3);
  // The first cell comes twice, at the start and where the ray leaves it; the others come at the
  // point of entry. Accepting cell 2 ends the cast with 2 + 1 = 3 as its data.
  const std::vector<std::pair<Location3D, Vector3>> expected = {{{0, 0, 0}, {0.5f, 0.5f, 0.5f}},
                                                                {{0, 0, 0}, {1, 0.5f, 0.5f}},
                                                                {{1, 0, 0}, {1, 0.5f, 0.5f}},
                                                                {{2, 0, 0}, {2, 0.5f, 0.5f}}};
  EXPECT_EQ(cast.offered, expected);

  // The ray leaves exactly through the corner (1, 1, 1), about 0.69 away, where eight cells meet.
  // No cell matches -1, so each is offered and the cast fails.
  Cast corner{{-1, -1, -1}, {}};
  EXPECT_FALSE(corner.Run({{0.6f, 0.6f, 0.6f}, {1, 1, 1}, 1}));
  EXPECT_EQ(corner.offered.size(), 8u);  // the start, then the seven around the corner
  EXPECT_EQ(corner.offered.back().first, Location3D(1, 1, 1));
}

// With an infinite or huge length the cast cannot end by distance; it has to notice that its
// position no longer advances, or this test would hang.
TEST(GridMatrix, EndlessCastsEndWhereStepsNoLongerCount) {
  const float inf = std::numeric_limits<float>::infinity();
  const float far = 8388600;  // from 8388608 on half a cell is lost in rounding
  int touch = 0;
  int offered = 0;
  // The comma stores x first and then returns the comparison, so only the cell three steps from
  // the start is solid.
  const auto wall = [](int x, int, int, int& data) { return data = x, x == 8388603; };
  // The count is positive after the increment, so this never accepts and each offer is tallied.
  const auto refuse = [&](int, const Location3D&, const Vector3&) { return ++offered < 0; };
  for (const RayCast& ray : {RayCast({far, 0, 0}, {1, 0, 0}, inf), RayCast({far, 0, 0}, {1, 0, 0}, 3e38f),
                             RayCast({far, 0, 0}, {0, 0, 0}, inf), RayCast({NAN, 0, 0}, {1, 0, 0}, inf)}) {
    EXPECT_FALSE(GridMatrix::TryRayCast3D(CollectionPool::Shared(), wall, {1, 1, 1}, ray, refuse, touch));
  }
  // One offer for each of the first two casts; standing still or starting at NaN never reaches the
  // wall.
  EXPECT_EQ(offered, 2);
}

TEST(DataUtil, ChunksAreCountedByFloor) {
  // Rounding goes down, not toward zero: -1 belongs to the chunk at -16, whose index is -1. The
  // two calls take size and location in opposite order.
  EXPECT_EQ(DataUtil::AligningChunkLocation({16, 16, 16}, {-1, 17, 0}), Location3D(-16, 16, 0));
  EXPECT_EQ(DataUtil::CycDivChunkLocation({-1, 17, 0}, {16, 16, 16}), Location3D(-1, 1, 0));
  std::vector<Location3D> chunks;
  const BoundingBox box({-1, -1, 0}, {1, 1, 1});
  const auto note = [&](const Location3D& chunk) { chunks.push_back(chunk); };
  DataUtil::FoeEachChunkLocation(Size3D(16, 16, 16), box, note);
  // The box spans zero on x and y, giving two chunks on each, with y changing faster than x.
  EXPECT_EQ(chunks, (std::vector<Location3D>{{-16, -16, 0}, {-16, 0, 0}, {0, -16, 0}, {0, 0, 0}}));
  // A callback that returns bool turns the loop into a search, and its success becomes the result.
  EXPECT_TRUE(DataUtil::FoeEachChunkLocation(Size3D(16, 16, 16), box, [](const Location3D& c) { return c.X == 0; }));
  chunks.clear();
  // Both ends are included, so 32 in steps of 16 gives three places, and an axis of 0 still gives
  // one.
  DataUtil::FoeEachSlice({32, 0, 0}, 16, note);
  EXPECT_EQ(chunks, (std::vector<Location3D>{{0, 0, 0}, {16, 0, 0}, {32, 0, 0}}));
}

TEST(Location3D, ConvertsHashesAndPrints) {
  EXPECT_EQ(Location3D(1, 2, 3).GetHashCode(), 52);
  EXPECT_EQ(Location3D(1, -2, 3).ToString(), "[1 -2 3]");
  EXPECT_EQ(Size3D::Maximums({3, 9, 4}), Size3D(9, 9, 9));
  // Values after the third are ignored, while fewer than three, or a null array, raise an error.
  EXPECT_EQ(Location3D(New<Array<int32_t>>(Array<int32_t>{1, 2, 3, 4})), Location3D(1, 2, 3));
  EXPECT_THROW(Location3D(New<Array<int32_t>>(Array<int32_t>{1, 2})), ArgumentOutOfRangeError);
  EXPECT_THROW(Location3D(Ref<Array<int32_t>>()), NullReferenceError);
  Triangles mesh;
  // A default mesh holds no data, so even asking for its count throws instead of giving 0.
  EXPECT_THROW(mesh.Count(), NullReferenceError);
  // Each limit is taken per axis and may come from a different vertex: the minimum joins 0, -1 and
  // -2 from all three.
  EXPECT_EQ((Triangle{{0, 0, 0}, {2, -1, 5}, {1, 3, -2}}.AABB()), BoundingBox({0, -1, -2}, {2, 3, 5}));
}

}  // namespace
}  // namespace QuarnCore::Space
