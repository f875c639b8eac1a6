/*
 * Drives two kinds of scrolling view over a one-row map and checks which cells enter, leave and
 * stay held as the window moves. One helper records the cells announced during an action, another
 * asks the view afterwards what it holds. Each test builds its own map and view, but moves within
 * a test add up, so an expected list depends on the steps before it.
 */
#include "geometry/space/carmack_scroll.h"
#include "geometry/space/look_range_scroll.h"

#include <gtest/gtest.h>

namespace QuarnCore::Space {
namespace {

// Each cell's data is its x index, so that a view shows whether it holds the right cells.
struct RowMap : IScrollMap<int> {
  explicit RowMap(int32_t length, bool wraps = false) : length(length), wraps(wraps) {}
  bool IsInfinity() const override { return wraps; }
  bool IsSycMap() const override { return wraps; }
  // Cells are 5 wide, so cell x spans 5x to 5x + 5 and a row of 20 cells makes a world 100 wide.
  Vector3 GridSize() const override { return {5, 5, 5}; }
  Size3D Length() const override { return {length, 1, 1}; }
  int GetMetaData(int32_t x, int32_t, int32_t) override { return x; }

  int32_t length;
  bool wraps;
};

// The map cells that entered during an action, in order.
template <class View, class Action>
std::vector<int> Entered(View& view, Action action) {
  std::vector<int> cells;
  // Listening must end with this call, because the callback writes to the local vector and later
  // moves would write to a dead one.
  const auto listening =
      view.OnEnterView.Listen([&](IScrollView<int>*, int data, const Location3D&) { cells.push_back(data); });
  action();
  return cells;
}

template <class View>
std::vector<int> Held(View& view) {
  std::vector<int> cells;
  for (int x = -5; x < 40; ++x) {
    int data;
    if (!view.TryGetMapBuff(x, 0, 0, data)) continue;
    EXPECT_EQ(data, x);
    cells.push_back(x);
  }
  return cells;
}

TEST(ScrollView, LookRangeRefillsWhenTheWindowLeavesIt) {
  RowMap map(20);
  // The left edge of the window goes 10, 20, 10, 5, 20, 30. At 20 it touches cells 4 to 6, still
  // within the held 2 to 6, but at 5 it needs cell 1, so the buffer becomes 1 to 5.
  LookRangeScroll<int> view(map, {10, 5, 5}, 0);
  const auto move = [&](float x) { return Entered(view, [&] { view.MoveViewPos({x, 0, 0}); }); };
  EXPECT_FALSE(view.IsInView(0, 0, 0));
  EXPECT_EQ(move(10), (std::vector{2, 3, 4, 5, 6}));  // the window touches three cells, two more are kept
  EXPECT_TRUE(move(10).empty());
  EXPECT_TRUE(move(-10).empty());
  EXPECT_EQ(move(-5), (std::vector{1}));
  EXPECT_EQ(move(15), (std::vector{6}));
  EXPECT_EQ(move(10), (std::vector{8, 7}));
  EXPECT_EQ(Held(view), (std::vector{4, 5, 6, 7, 8}));
  EXPECT_EQ(move(-1000), (std::vector{0, 1, 2, 3, 4}));  // a step of a whole buffer; held at the world's edge
  // The position is the window's centre: a left edge held at 0 gives 5. At the far end the window
  // covers 90 to 100 and starts in cell 18.
  EXPECT_EQ(view.ViewPosition().X, 5);
  view.SetViewPos({1000, 0, 0});
  EXPECT_EQ(view.ViewBounds().Max.X, 100);
  EXPECT_EQ(view.CurrentViewLocatoin(), Location3D(18, 0, 0));
}

TEST(ScrollView, CarmackRefillsAtEveryCellStep) {
  RowMap map(20);
  // Four cells are held here, starting at the one under the left edge: edges 4, 5, 15 and 10 give
  // 0-3, 1-4, 3-6 and 2-5.
  CarmackScroll<int> view(map, {10, 5, 5});
  const auto move = [&](float x) { return Entered(view, [&] { view.MoveViewPos({x, 0, 0}); }); };
  EXPECT_EQ(move(4), (std::vector{0, 1, 2, 3}));
  EXPECT_EQ(move(1), (std::vector{4}));
  EXPECT_EQ(move(10), (std::vector{6, 5}));
  EXPECT_EQ(move(-5), (std::vector{2}));
  EXPECT_EQ(Held(view), (std::vector{2, 3, 4, 5}));
}

TEST(ScrollView, CarmackHoldsTheRightCellsOfASmallMap) {
  RowMap map(3);
  CarmackScroll<int> view(map, {10, 5, 5});
  view.MoveViewPos({0, 0, 0});
  view.MoveViewPos({5, 0, 0});
  EXPECT_EQ(Held(view), (std::vector{1, 2, 3}));
}

TEST(ScrollView, WrappingWorldsAskForWrappedCells) {
  RowMap map(6, true);
  LookRangeScroll<int> look(map, {10, 5, 5}, 0);
  // A left edge of -10 is cell -2, and -2 + 6 = 4 is the first cell asked for.
  EXPECT_EQ(Entered(look, [&] { look.MoveViewPos({-10, 0, 0}); }), (std::vector{4, 5, 0, 1, 2}));
  EXPECT_EQ(look.CurrentViewLocatoin().X, -2);
  CarmackScroll<int> carmack(map, {10, 5, 5});
  EXPECT_EQ(Entered(carmack, [&] { carmack.MoveViewPos({-10, 0, 0}); }), (std::vector{4, 5, 0, 1}));
  // This view reports the wrapped index, while the other keeps -2.
  EXPECT_EQ(carmack.CurrentViewLocatoin().X, 4);
}

TEST(ScrollView, VisitsFillFirstAndDisposalTellsOfEveryCell) {
  RowMap map(20);
  LookRangeScroll<int> view(map, {10, 5, 5}, 0);
  std::vector<int> left;
  view.OnLeaveView.Subscribe([&](IScrollView<int>*, int data, const Location3D&) { left.push_back(data); });
  std::vector<float> corners;
  view.Visit([&](int, const Vector3& corner) { return corners.push_back(corner.X), false; });
  EXPECT_EQ(corners, (std::vector<float>{0, 5, 10, 15, 20}));
  EXPECT_EQ(left, std::vector<int>(5));  // first fills replace nothing
  const float huge = 1e30f;
  int seen = 0;
  view.ForEachWorldBuffer({Vector3(-huge), Vector3(huge)}, [&](int, int, int, int) { return ++seen, false; });
  EXPECT_EQ(seen, 5);
  int touch;
  // The ray runs from x = 1 to 21 and so crosses cell 3, which spans 15 to 20.
  EXPECT_TRUE(view.TryRayCastMap(
      CollectionPool::Shared(), {{1, 1, 1}, {1, 0, 0}, 20}, [](int data, auto&&...) { return data == 3; }, touch));
  left.clear();
  view.Dispose();
  // A second disposal must not report the cells again.
  view.Dispose();
  EXPECT_EQ(left, (std::vector{0, 1, 2, 3, 4}));
}

TEST(ScrollView, HoldsEachCellThatEntersInTheFirstFill) {
  RowMap map(20);
  LookRangeScroll<int> view(map, {10, 5, 5}, 0);
  std::vector<bool> held;
  // The view is asked from inside the callback, so a cell must count as held before its entry is
  // announced.
  view.OnEnterView.Subscribe([&](IScrollView<int>*, int, const Location3D& at) { held.push_back(view.IsInView(at)); });
  view.MoveViewPos({10, 0, 0});
  EXPECT_EQ(held, std::vector<bool>(5, true));
}

}  // namespace
}  // namespace QuarnCore::Space
