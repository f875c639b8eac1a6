/*
 * Exercises a grid that sorts things into cells and finds those near a point. The fixture owns the
 * things and their handles, puts each pair on the grid through one helper and records the swaps
 * that the grid announces. The tests then move, end or visit handles and compare ids, which count
 * up from 1 in the order of placing.
 */
#include "geometry/space/space_division.h"

#include <gtest/gtest.h>

#include <deque>

namespace QuarnCore::Space {
namespace {

struct Thing {
  // The virtual destructor lets a Player be deleted through the Thing pointer that owns it.
  virtual ~Thing() = default;
  int id = 0;
};
struct Player : Thing {};

using Grid = SpaceDivision<Thing>;

// Things on a grid of 10 x 10 cells of 10.
struct SpaceDivisionTest : testing::Test {
  SpaceDivisionTest() {
    grid.Init();
    grid.OnObjectSwapped.Subscribe([this](Grid::SpaceUserTag* tag, Grid::SpaceCellNode* to, Grid::SpaceCellNode* from) {
      swaps.push_back({tag, to, from});
    });
  }
  ~SpaceDivisionTest() override { grid.Dispose(); }

  template <class T = Thing>
  Grid::SpaceUserTag& Put(float x, float y) {
    auto& thing = things.emplace_back(std::make_unique<T>());
    thing->id = static_cast<int>(things.size());
    auto& tag = tags.emplace_back(grid.CreateUserTag(*thing));
    grid.SwapSpace(*tag, x, y, true);
    return *tag;
  }
  std::vector<int> Near(float x, float y, float r) {
    std::vector<int> ids;
    grid.ForEachNearObjects(x, y, r, [&](Thing& thing, bool&) { ids.push_back(thing.id); });
    return ids;
  }

  // Members end in reverse order, so the handles go first, then the things they stand for, and the
  // grid last.
  Grid grid{100, 95, 10, 10};
  std::deque<std::unique_ptr<Thing>> things;
  std::deque<std::unique_ptr<Grid::SpaceUserTag>> tags;
  struct Swap {
    Grid::SpaceUserTag* tag;
    Grid::SpaceCellNode *to, *from;
  };
  std::vector<Swap> swaps;
};

TEST_F(SpaceDivisionTest, CellsCoverTheTotalAndPositionsTruncate) {
  EXPECT_EQ(grid.SpaceXCount, 10);
  // 95 / 10 = 9.5 rounds up to a tenth row, yet a total of 0.5 in the next check gives no column
  // at all.
  EXPECT_EQ(grid.SpaceYCount, 10);
  EXPECT_EQ(Grid(0.5f, 0.5f, 1, 1).SpaceXCount, 0);
  const float inf = std::numeric_limits<float>::infinity();
  // The quotient drops its fraction towards zero: -5 / 10 = -0.5 lands in column 0, while -10
  // gives -1 and is off the grid.
  const struct {
    float x;
    int column;  // -1: off the grid
  } cases[] = {{-5, 0}, {-10, -1}, {99.9f, 9}, {100, -1}, {NAN, 0}, {1e30f, -1}, {-1e30f, -1}, {inf, -1}, {-inf, -1}};
  for (const auto& c : cases) {
    const auto* cell = grid.GetSpaceCellNode(c.x, 5);
    EXPECT_EQ(cell ? cell->BX() : -1, c.column) << c.x;
  }
}

TEST_F(SpaceDivisionTest, RangesOfHugePositionsReachTheEdges) {
  int x1, y1, x2, y2;
  grid.ClampNear(50.0f, 50.0f, 1e30f, x1, y1, x2, y2);
  EXPECT_EQ((std::vector{x1, y1, x2, y2}), (std::vector{0, 0, 9, 9}));
  // Two corners, the larger first: x from 20 to 50 is cells 2 to 5, y from 10 to 30 is 1 to 3, and
  // both ranges grow by one cell each way.
  grid.ClampNear(50.0f, 30.0f, 20.0f, 10.0f, x1, y1, x2, y2);
  EXPECT_EQ((std::vector{x1, y1, x2, y2}), (std::vector{1, 0, 6, 4}));
  // 5 + INT32_MAX doesn't fit in 32 bits, so the sum must not wrap.
  grid.Clamp(5, 5, INT32_MAX, x1, y1, x2, y2);
  EXPECT_EQ((std::vector{x1, y1, x2, y2}), (std::vector{0, 0, 9, 9}));
}

TEST_F(SpaceDivisionTest, NeighboursAreWalkedLastToFirst) {
  std::vector<std::pair<int, int>> cells;
  const auto note = [&](Grid::SpaceCellNode& cell) { cells.emplace_back(cell.BX() - 5, cell.BY() - 5); };
  EXPECT_EQ(grid.ForEachNearSpaceCellNodes(55, 55, note), nullptr);
  const std::vector<std::pair<int, int>> expected = {{0, 0},  {1, 1},  {0, 1},  {-1, 1}, {1, 0},
                                                     {-1, 0}, {1, -1}, {0, -1}, {-1, -1}};
  EXPECT_EQ(cells, expected);
  cells.clear();
  grid.ForEachNearSpaceCellNodes(5, 5, note);
  EXPECT_EQ(cells.size(), 4u);
}

TEST_F(SpaceDivisionTest, MovesRelinkMarkAndTell) {
  auto& a = Put(5, 5);
  auto& b = Put(6, 6);
  Put(5, 15);
  grid.ClearPosDirty();
  swaps.clear();

  EXPECT_FALSE(grid.SwapSpace(a, 7, 7, false));
  EXPECT_TRUE(swaps.empty());
  EXPECT_FALSE(grid.IsNearPosDirty());

  auto* const from = a.SpaceCell();
  EXPECT_TRUE(grid.SwapSpace(a, 5, 15, true));
  ASSERT_EQ(swaps.size(), 1u);
  EXPECT_EQ(swaps[0].from, from);
  EXPECT_EQ(swaps[0].to, a.SpaceCell());
  EXPECT_TRUE(from->IsPosDirty());
  // Cell 1, 2 borders on a's new cell 0, 1. From cell 4, 4 the plain check ends at cell 3, but a
  // radius of 30 reaches it.
  EXPECT_TRUE(grid.IsNearPosDirty(15, 25));
  EXPECT_FALSE(grid.IsNearPosDirty(45, 45));
  EXPECT_TRUE(grid.IsNearPosDirty(45, 45, 30));
  EXPECT_EQ(Near(5, 5, 1), (std::vector{2, 3, 1}));  // at the end of its new cell

  EXPECT_TRUE(grid.SwapSpace(b, -20, 0, false));
  EXPECT_EQ(swaps.back().to, nullptr);
  EXPECT_EQ(from->Count(), 0);
  grid.ClearPosDirty();
  const size_t told = swaps.size();
  // b is in no cell by now, so no swap is announced, yet the grid is marked all the same.
  grid.ClearSpace(b);
  EXPECT_EQ(swaps.size(), told);
  EXPECT_TRUE(grid.IsNearPosDirty());
}

TEST_F(SpaceDivisionTest, VisitsNarrowByKindAndStop) {
  Put(5, 5);
  Put<Player>(6, 5);
  Put(15, 5);
  Put<Player>(35, 5);
  // Nearness goes by cell, not by distance: the thing at 15 is 10 away and is still found with
  // 9.9.
  EXPECT_EQ(Near(5, 5, 9.9f).size(), 3u);
  EXPECT_EQ(Near(5, 5, 20).size(), 4u);  // a radius of a cell or more widens its square by one cell
  Player* player = grid.ForEachNearObjects<Player>(5, 5, [](Player&) { return true; });
  ASSERT_NE(player, nullptr);
  EXPECT_EQ(player->id, 2);
  int seen = 0;
  const bool cancelled =
      grid.ForEachNearObjectsRect(0, 0, 100, 100, [&](Thing&, bool& cancel) { cancel = ++seen == 3; });
  EXPECT_TRUE(cancelled);
  EXPECT_EQ(seen, 3);
  EXPECT_FALSE(grid.ForEachNearObjects(-50, 0, [&](Thing&, bool& cancel) { cancel = true; }));
  EXPECT_EQ(grid.GetSpaceCell(0, 0)->AsChildList<Player>()->Count(), 1);
  for (int i = 0; i < 12; ++i) Put(5, 5);
  // 14 things share the first cell and one is next to it. Where nothing is near, the answer is
  // still 10.
  EXPECT_EQ(grid.GetNearObjectsCapacity(5, 5), 15);
  EXPECT_EQ(grid.GetNearObjectsCapacity(95, 5), 10);
}

TEST_F(SpaceDivisionTest, HandlesCannotBeLinkedTwiceNorOutliveTheirCell) {
  auto& a = Put(5, 5);
  auto& other = *grid.GetSpaceCell(3, 3);
  const auto messageOf = [](auto action) -> std::string {
    try {
      action();
    } catch (const Exception& error) {
      return error.Message();
    }
    return "";
  };
  EXPECT_EQ(messageOf([&] { other.Add(a, true); }), "SpaceUserTag cell already exist");
  EXPECT_EQ(messageOf([&] { other.Remove(a, true); }), "SpaceUserTag cell not exist");
  // Both calls fail before they mark the cell.
  EXPECT_FALSE(other.IsPosDirty());

  Put(5, 5);
  Put(5, 5);
  // Erasing shifts the owning pointers, not the handles they point to, so the reference a stays
  // valid.
  tags.erase(tags.begin() + 1);  // the object ends
  EXPECT_EQ(Near(5, 5, 1), (std::vector{1, 3}));
  // The fixture's destructor disposes the grid once more, so a repeated call must do no harm.
  grid.Dispose();
  EXPECT_EQ(a.SpaceCell(), nullptr);
  EXPECT_TRUE(grid.OnObjectSwapped.Empty());
}

TEST_F(SpaceDivisionTest, AWalkSurvivesTheEndOfAnyHandle) {
  for (int i = 0; i < 5; ++i) Put(5, 5);
  std::vector<int> offered;
  grid.ForEachNearObjects(5, 5, 1, [&](Thing& thing, bool&) {
    offered.push_back(thing.id);
    if (thing.id != 1) return;
    // Handles 1 to 3 end, the one being visited among them. Setting null keeps the indexes steady,
    // and the things live on in their own list.
    for (const int index : {0, 1, 2}) tags[index] = nullptr;
  });
  EXPECT_EQ(offered, (std::vector{1, 4, 5}));
}

}  // namespace
}  // namespace QuarnCore::Space
