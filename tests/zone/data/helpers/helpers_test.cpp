/*
 * Tests the small helpers of the zone data one by one, each with its own objects and no shared
 * fixture. They cover attribute strings, steering, sorting, lists that drop finished entries,
 * timed key frames, item drops, cells under shapes and routes over way points. Random drops are
 * checked against a second generator with the same seed, and visited cells and routes are joined
 * into strings so that their order is checked too.
 */
#include <gtest/gtest.h>

#include "core/algorithms/sort.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/helpers/attributes_object.h"
#include "zone/data/helpers/drop_item_generator.h"
#include "zone/data/helpers/move_helper.h"
#include "zone/data/helpers/object_sorters.h"
#include "zone/data/helpers/once_invoke_list.h"
#include "zone/data/helpers/popup_key_frames.h"
#include "zone/data/helpers/terrain_helper.h"
#include "zone/data/helpers/way_point_astar.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Helper {
namespace {

namespace MoveHelper = Game3D::Helper::MoveHelper;

TEST(AttributesObject, SplitsAtTheFirstEqualsSign) {
  struct : Game3D::Helper::AttributesObject {
  } object;
  // Names and values are trimmed and a later entry replaces an earlier one, so k ends up as "v"
  // and not "old". An entry without an equals sign is present with a null value, and a null entry
  // is passed over.
  object.BindAttributes(New<Array<Text>>(Array<Text>{"a=b=c", "k=old", " k = v ", "flag", "=x", std::nullopt}));
  EXPECT_EQ(object.GetAttributeAs<Text>("a"), "b=c");
  EXPECT_EQ(object.GetAttributeAs<Text>(""), "x");
  EXPECT_TRUE(object.IsAttribute("flag") && !object.GetAttribute("flag"));
  EXPECT_THROW(object.GetAttributeAs<int32_t>("k"), InvalidCastError);
  EXPECT_EQ(object.RemoveAttribute("k"), Any("v"));
  object.Dispose();
  EXPECT_FALSE(object.IsAttribute("a"));
}

TEST(MoveHelper, TurnsTheShortWayAndHomesAlongItsHeading) {
  // From 0.1 up to 6 is 5.9, but backwards past zero it is just 0.38, so the turn goes down by the
  // full 0.2 to -0.1.
  EXPECT_FLOAT_EQ(MoveHelper::DirectionChange(0.1f, 6, 0.2f), -0.1f);
  // A delta of 0.5 covers the remaining 0.38 and stops exactly at the target. Zero and kNotSet
  // turn to it at once.
  for (const float delta : {0.5f, 0.0f, Zone::kNotSet}) EXPECT_EQ(MoveHelper::DirectionChange(0.1f, 6, delta), 6);
  // Equal points give no heading to turn to, so the direction stays as it is.
  EXPECT_EQ(MoveHelper::DirectionChange({1, 1}, 2, {1, 1}, 5, 100), 2);

  Geometry::Vector3 pos;
  float direction = 0;
  // In 100 ms the turn is 1 * 0.1 = 0.1 and the way is 10 * 0.1 = 1. The turn comes first and the
  // move follows the new heading, not the straight line to the target.
  MoveHelper::MoveToTargetTunning(pos, direction, {0, 50, 5}, 10, 1, 100);
  EXPECT_FLOAT_EQ(direction, 0.1f);
  EXPECT_NEAR(pos.Length(), 1, 1e-6);
  EXPECT_NEAR(pos.Y / pos.X, std::tan(0.1), 1e-6);
  EXPECT_GT(pos.Z, 0);
}

struct SortedBody {
  float distance;
  float size;
  Geometry::Vector3 Position() const { return {distance, 0, 0}; }
  float BodySize() const { return size; }
};

TEST(ObjectSorters, OrderByDistanceOrByBody) {
  const SortedBody large{5, 4}, small{4, 0.5f}, lost{Zone::kNotSet, 1};
  std::vector bodies{&large, &small};
  // The sorters work on the same vector one after the other. The expected first body changes with
  // each call, so a sorter that moved nothing would fail.
  const auto firstBy = [&](const auto& sorter) { return StableSort(bodies, sorter), bodies[0]; };
  EXPECT_EQ(firstBy(ObjectSorterNearest({})), &small);
  EXPECT_EQ(firstBy(ObjectSorterFarthest({})), &large);
  // Less its size, large is just 1 away and small 3.5, which reverses the order that the centres
  // give.
  EXPECT_EQ(firstBy(ObjectBodySorterFarthest({})), &small);
  EXPECT_EQ(firstBy(ObjectBodySorterNearest({})), &large);
  // A position that is not set compares as equal instead of ending up at one end.
  EXPECT_EQ(ObjectSorterNearest({}).Compare(&lost, &small), 0);
}

TEST(OnceInvokeList, DropsWhatIsDoneAndLeavesNewEntriesForTheNextPass) {
  struct Entry {
    int callsLeft;
    bool IsDone() const { return callsLeft == 0; }
  };
  SingleThreadCollectionPool pool;
  OnceInvokeList<Entry> list(pool);
  list.Add(Entry{1});
  list.Add(Entry{2});
  list.Invoke([&](Entry& entry) {
    // Adding is allowed during a pass. The entry is used again afterwards, so its reference must
    // stay valid when the list grows.
    list.Add(Entry{1});
    --entry.callsLeft;
  });
  // The first entry is done and dropped, the second has one call left, and the two new ones have
  // not been called yet.
  EXPECT_EQ(list.Count(), 3);
  list.Invoke([](Entry& entry) { --entry.callsLeft; });
  EXPECT_EQ(list.Count(), 0);
}

TEST(PopupKeyFrames, ReleasesEachOnceByTime) {
  using Frame = Zone::BuffTemplate::KeyFrame;
  ArrayList<Ref<Frame>> frames, popped;
  for (const int32_t time : {100, 150, 50, 100}) {
    frames.Add(New<Frame>());
    frames.end()[-1]->FrameMS = time;
  }
  PopupKeyFrames<Frame> waiting;
  waiting.AddRange(frames);
  EXPECT_EQ(waiting.PopKeyFrames(100, popped), 3);
  // Frames come out by time, and those with equal times in the order they were added.
  EXPECT_EQ(popped, (ArrayList<Ref<Frame>>{frames[2], frames[0], frames[3]}));
  EXPECT_EQ(waiting.PopKeyFrames(120, popped), 0);
  // The output list may be null when just the count is wanted.
  EXPECT_EQ(waiting.PopKeyFrames(150, nullptr), 1);
}

TEST(DropItemGenerator, DropsByPercentWhatIsKnown) {
  Zone::TemplateManager templates;
  templates.AddTemplateData(New<Zone::ItemTemplate>(1));
  const auto list = New<Zone::DropItemList>();
  *list->DropItems = {New<Zone::DropItem>(1, 30.0f), New<Zone::DropItem>(2, 20.0f)};
  (*list->DropItems)[0]->DropCount = 3;
  const Zone::UnitInfo unit;
  unit.DropItemsSet->Add(list);
  DropItemGenerator generator(unit.DropItemsSet);
  PseudoRandom random(1), twin(1);
  int drops = 0;
  for (int roll = 0; roll < 1000; ++roll) {
    drops += generator.Drop(templates, random).Count();
    // Keeps the twin in step with two entries and the extra draw, so the next numbers agree just
    // if Drop uses the same number each time.
    for (int draw = 0; draw < 3; ++draw) twin.NextDouble();
  }
  EXPECT_NEAR(drops, 900, 150);
  EXPECT_EQ(random.NextDouble(), twin.NextDouble()) << "a draw for each entry, and one more";
}

TEST(TerrainHelper, VisitsTheCellsUnderAShape) {
  Zone::ZoneInfo terrain(4, 4, 2, 2);
  std::string cells;
  const auto note = [&](Zone::ZoneInfo&, int32_t x, int32_t y) {
    cells += std::to_string(x) + std::to_string(y) + " ";
  };
  // Cell centres lie at 1, 3, 5 and 7. A centre exactly 2 away is still inside, while the diagonal
  // ones at 2.8 are not. The returned rectangle spans the full 3 by 3 block, including the corners
  // that were not visited.
  EXPECT_EQ(TerrainHelper::ForEachTerrainCenterRound(terrain, 3, 3, 2, note), Geometry::Rectangle(0, 0, 3, 3));
  EXPECT_EQ(std::exchange(cells, ""), "01 10 11 12 21 ");
  TerrainHelper::ForEachTerrainCenterRect(terrain, 7, 1, 4, 1, note);
  // A circle off the map gives a width of zero or less and visits no cell.
  EXPECT_LE(TerrainHelper::ForEachTerrainCenterRound(terrain, -10, -10, 1, note).Width, 0);
  EXPECT_EQ(cells, "20 30 ");
}

TEST(WayPointAstar, WalksOnlyLinksThatBothEndsName) {
  const auto scene = New<Zone::ZoneEditor::SceneData>();
  const auto point = [&](const char* name, float x, float y, ArrayList<Text> nexts) {
    auto made = New<Zone::ZoneEditor::PointData>();
    made->Name = name;
    made->SetPosition({x, y, 0});
    *made->NextNames = std::move(nexts);
    scene->Points->Add(made);
    return made;
  };
  const auto route = [&](const char* from, const char* to) {
    // Made anew for each route, so changes to the scene between two calls take effect.
    const auto finder = ZoneDataFactory::Factory().CreateWayPointAstar(scene);
    std::string names;
    for (auto step = finder->FindPath(from, to); step; step = step->Next()) names += *step->Data->Name;
    finder->Dispose();
    return names;
  };
  point("A", 0, 0, {"B", "B", "C", "unknown"});
  point("B", 1, 5, {"A", "C"});
  const auto last = point("C", 2, 0, {"B"});
  // A names C, but C doesn't name A yet, so the way leads through B. Repeated and unknown names do
  // no harm.
  EXPECT_EQ(route("A", "C"), "ABC");
  last->NextNames->Add("A");
  EXPECT_EQ(route("A", "C"), "AC");
  EXPECT_EQ(route("A", "A"), "A");
  EXPECT_EQ(route("A", "unknown"), "");
  // A second point with the same name makes the scene unusable for the finder, whichever route is
  // asked for.
  point("A", 9, 9, {});
  EXPECT_THROW(route("A", "C"), ArgumentError);
}

}  // namespace
}  // namespace QuarnCore::GameData::Helper
