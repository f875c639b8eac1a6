/*
 * Pins down the geometry of zone shapes: which kinds touch, where a moving point is stopped, and
 * which grid cells a shape covers. Shape fills the fields by reflection, so a row of numbers is
 * enough to describe any case in the tables. Several expected values are deliberate oddities that
 * a tidier formula would change. The last test follows the level counters that stop a spell from
 * launching itself without end.
 */
#include <gtest/gtest.h>

#include "zone/data/records/launches.h"
#include "zone/data/shapes/grid_terrain.h"
#include "zone/data/state/spell_chain.h"

namespace QuarnCore::GameData::Data {

namespace {

// The numbers are the shape's fields in their order.
template <class S>
Ref<IZoneShape> Shape(std::initializer_list<float> numbers) {
  const auto shape = New<S>();
  const float* number = numbers.begin();
  // One number is consumed per field with no check of the list's length, so a call must give at
  // least as many numbers as the shape has fields.
  for (const FieldInfo& field : TypeOf<S>().OwnFields()) field.SetValue(shape.get(), *number++);
  return shape;
}

// The shapes all pass through (1, 1), yet some pairs report no touch. Row and column follow the
// order of the array, and the table is symmetric: ellipses meet just points and rectangles, and a
// strip meets neither a line nor another strip.
TEST(ZoneShapes, WhichKindsTouchWhenTheyAllMeetInOnePoint) {
  const Ref<IZoneShape> shapes[] = {Shape<ShapePoint>({1, 1}),        Shape<ShapeRect>({0, 0, 2, 2}),
                                    Shape<ShapeRound>({1, 1, 1}),     Shape<ShapeEllipse>({1, 1, 2, 1}),
                                    Shape<ShapeLine>({-2, -2, 4, 4}), Shape<ShapeStripWidth>({-2, 4, 4, -2, 0.5f})};
  const std::string rows[] = {"yyyyyy", "yyyyyy", "yyy-yy", "yy----", "yyy-y-", "yyy---"};
  const Ref<IZoneShape> far[] = {Shape<ShapePoint>({50, 9}),       Shape<ShapeRect>({50, 9, 1, 1}),
                                 Shape<ShapeRound>({50, 9, 1}),    Shape<ShapeEllipse>({50, 9, 1, 2}),
                                 Shape<ShapeLine>({50, 9, 51, 9}), Shape<ShapeStripWidth>({50, 9, 51, 10, 1})};
  for (int row = 0; row < 6; ++row) {
    std::string touched;
    for (const auto& other : shapes) touched += shapes[row]->Touch(other.get()) ? 'y' : '-';
    EXPECT_EQ(touched, rows[row]);
    for (const auto& other : far) EXPECT_FALSE(shapes[row]->Touch(other.get()));
    EXPECT_FALSE(shapes[row]->Touch(nullptr));
  }
}

TEST(ZoneShapes, TheOddRulesStay) {
  // Despite its width of 3, a level strip does not include a point 1 beside its axis.
  const auto level = Shape<ShapeStripWidth>({0, 0, 10, 0, 3});
  EXPECT_TRUE(level->Include(5, 0));
  EXPECT_FALSE(level->Include(5, 1));
  // The point lies before the line's start: Include accepts the continuation beyond the ends.
  EXPECT_TRUE(Shape<ShapeLine>({0, 0, 2, 0})->Include(-1, 0));
  const auto room = Shape<ShapeRect>({-20, -20, 40, 40});
  EXPECT_TRUE(room->Include(20, 0));
  // The strip and the line lie wholly inside the rectangle without crossing its sides, and that is
  // not counted as touching.
  EXPECT_FALSE(room->Touch(level.get()) || room->Touch(Shape<ShapeLine>({0, 0, 1, 2}).get()));
}

TEST(ZoneShapes, MovesToTheBorder) {
  using Geometry::Vector2;
  const auto rect = Shape<ShapeRect>({0, 0, 4, 4});
  // From inside, the point is put on the border that lies against its step: (1, 2) moving right
  // ends at x 0. From outside it takes the step and is then held 0.5 off a rectangle, so (1, 5)
  // with step (1, -2) ends at (2, 4.5). Lines and strips hold it without that gap. A zero step
  // finds nothing, while a line out of reach reports true and leaves the point in place.
  const struct {
    Ref<IZoneShape> shape;
    Vector2 from, step;
    bool found;
    Vector2 to;
  } cases[] = {
      {rect, {1, 2}, {1, 0}, true, {0, 2}},
      {rect, {1, 2}, {0, 0}, false, {1, 2}},
      {rect, {-1, 1}, {2, 1}, true, {-0.5f, 2}},
      {rect, {1, 5}, {1, -2}, true, {2, 4.5f}},
      {Shape<ShapeRound>({1, 1, 2}), {1, 5}, {0, -3}, true, {1, 3.5f}},
      {Shape<ShapeEllipse>({0, 0, 4, 2}), {5, 0}, {-2, 0}, true, {4, 0}},
      {Shape<ShapeEllipse>({0, 0, 2, 2}), {5, 0}, {-4, 0}, true, {2.5f, 0}},
      {Shape<ShapeLine>({0, 0, 9, 0}), {2, 0.5f}, {1, -1}, true, {3, 0}},
      {Shape<ShapeLine>({0, 0, 9, 0}), {2, 5}, {1, -1}, true, {2, 5}},
      {Shape<ShapeStripWidth>({0, 0, 9, 0, 1}), {4, 1.5f}, {1, -1}, true, {5, 1}},
      {Shape<ShapeStripWidth>({0, 0, 9, 0, 1}), {4, 0}, {0, 0.25f}, true, {4, -1}},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    Vector2 pos = each.from;
    EXPECT_EQ(each.shape->MoveToBorder(pos, each.step.X, each.step.Y, 0.5f), each.found);
    EXPECT_LT(Vector2::Distance(pos, each.to), 1e-4f);
  }
}

// The grid has 3 by 3 cells of size 2, each noted as column and row. Indices are cut toward zero,
// so x -1 still falls into column 0 while -3 falls outside.
TEST(GridTerrainTest, VisitsTheCellsOfEachShapeInOrder) {
  const GridTerrain grid{3, 3, 2};
  // The flag asks for cells wholly inside the shape. A rectangle from (3, 2) then loses column 1,
  // which starts at 2, but keeps row 1, which starts at 2 as well: 21 and 22 remain.
  const std::tuple<Ref<IZoneShape>, bool, const char*> cases[] = {
      {Shape<ShapePoint>({-1, 1}), false, "00 "},
      {Shape<ShapePoint>({-3, 1}), false, ""},
      {Shape<ShapePoint>({7, 1}), false, ""},
      {Shape<ShapePoint>({1, 1}), true, ""},
      {Shape<ShapeRect>({3, 3, 90, 90}), false, "11 12 21 22 "},
      {Shape<ShapeRect>({3, 2, 90, 90}), true, "21 22 "},
      {Shape<ShapeRound>({3, 3, 1.2f}), false, "01 10 11 12 21 "},
      {Shape<ShapeRound>({3, 3, 2}), true, "11 "},
      {Shape<ShapeEllipse>({3, 3, 2, 0.5f}), false, "01 11 21 "},
      {Shape<ShapeStripWidth>({1, 3, 5, 3, 9}), false, "01 11 21 "},
      {Shape<ShapeStripWidth>({0.5f, 0.5f, 3.5f, 3.5f, 1}), false, "00 10 01 11 "},
      {Shape<ShapeLine>({1, 1, 3, 3}), false, "00 11 01 10 "},
      {Shape<ShapeLine>({1.9f, 1, 2.5f, 1}), false, "00 "},
  };
  for (const auto& [shape, include, expected] : cases) {
    std::string visited;
    const auto note = [&](int32_t i, int32_t j) {
      // The comma yields false after the note is taken, and false lets the walk go on.
      return visited += std::to_string(i) + std::to_string(j) + " ", false;
    };
    EXPECT_FALSE(grid.ForEachByShape(shape.get(), include, note));
    EXPECT_EQ(visited, expected) << shape->RuntimeType().Name();
    int32_t calls = 0;
    // A callback that returns true must end the walk at the first cell and become the result.
    EXPECT_EQ(grid.ForEachByShape(shape.get(), include, [&](int32_t, int32_t) { return ++calls > 0; }),
              !visited.empty());
    EXPECT_LE(calls, 1);
  }
}

// The first argument is the spell to launch, the second the one launching it. Flashes and sparks
// are launched 15 times each without cost because neither is its own ancestor there. A bolt from a
// bolt uses up a level, so strikes 0 and 1 succeed and strike 2 fails.
TEST(SpellChain, TakesALevelOfWhatComesAgainInItsOwnLine) {
  Zone::LaunchSpell launch;
  launch.SpellID = 1;
  launch.ChainLevel = 2;
  SpellChainLevelInfo chain(launch);
  constexpr int32_t kBolt = 1, kFlash = 2, kSpark = 3;
  for (int32_t strike = 0; strike < 3; ++strike) {
    for (int32_t victim = 0; victim < 5; ++victim) {
      EXPECT_TRUE(chain.TryLaunch(kFlash, kBolt));
      EXPECT_TRUE(chain.TryLaunch(kSpark, kFlash));
    }
    EXPECT_EQ(chain.TryLaunch(kBolt, kBolt), strike < 2);
  }
  // The bolt's two levels are spent whoever launches it. A flash from a spark repeats an ancestor
  // too, but draws on two levels of its own.
  EXPECT_FALSE(chain.TryLaunch(kBolt, kSpark));
  for (const bool goes_on : {true, true, false}) EXPECT_EQ(chain.TryLaunch(kFlash, kSpark), goes_on);
}

}  // namespace

}  // namespace QuarnCore::GameData::Data
