/*
 * Checks that a zone built from an editor scene holds what the scene describes, and that a faulty
 * scene throws instead of giving a zone. The tests describe units, items, regions and points first
 * and look at the zone afterwards. One shares a scene between zones on several threads, another
 * follows the links between way points.
 */
#include <thread>

#include "support/zone_host/zone_test.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/flags/zone_way_point.h"
#include "zone/host/objects/instance_item.h"

namespace QuarnCore::Game3D::Host {

namespace {

using EditorSceneTest = ZoneTest;

TEST_F(EditorSceneTest, ItHoldsWhatTheSceneDescribes) {
  Unit(1);
  Item(1);
  Scene->DefaultUnitLevel = 30;
  SceneUnit("balanced", 1, 1, {5, 5, 0});
  SceneUnit("own", 1, 1, {8, 5, 0}).UnitLevel = 5;
  SceneUnit("off", 1, 1, {11, 5, 0}).Enable = false;
  SceneUnit("unknown", 99, 1, {14, 5, 0});
  SceneItem("chest", 1, {20, 20, 0});
  StartRegion("early", {5, 30, 0}, 2);
  StartRegion("late", {15, 30, 0}, 2).Enable = false;

  const ObjectRegistry& objects = zone().Objects();
  // Four units are described but three count: no template 99 was defined, so "unknown" gives none,
  // while "off" counts although it is paused.
  EXPECT_EQ(objects.AllUnitsCount(), 3);
  EXPECT_EQ(objects.GetUnitByName("balanced")->Level(), 30);
  EXPECT_EQ(objects.GetUnitByName("own")->Level(), 5);
  EXPECT_TRUE(objects.GetUnitByName("off")->IsPaused());
  EXPECT_TRUE(objects.GetItemByName("chest"));
  EXPECT_EQ(zone().GetEditStartRegion(2)->Name(), "late");
  zone().ForEachEditStartRegions([](int32_t, ZoneRegion&) { ADD_FAILURE(); });
}

TEST_F(EditorSceneTest, ZonesOnSeveralThreadsBalanceOneScene) {
  Unit(1);
  Scene->DefaultUnitLevel = 30;
  SceneUnit("balanced", 1, 1, {5, 5, 0});
  Prepare();
  std::vector<std::jthread> threads;
  for (int32_t seed = 0; seed < 3; ++seed) {
    // The seed is copied because the loop variable changes while the thread runs. The rest may go
    // by reference, as the jthreads join when the vector dies at the end of the test.
    threads.emplace_back([&, seed] {
      const auto own = InstanceZone::Create<EditorScene>(DataRoot, Scene, seed);
      EXPECT_EQ(own->Objects().GetUnitByName("balanced")->Level(), 30);
      own->Dispose();
    });
  }
}

TEST(EditorSceneFailure, AFaultySceneMakesNoZoneAndLeavesNothing) {
  const struct {
    std::function<void(TestZone&)> spoil;
    std::string message;
  } faults[] = {
      {[](TestZone& t) {
         t.Point("twice", {5, 5, 0}), t.Region("twice", {9, 9, 0}, 1);
       },
       "Already Have Flag : twice"},
      {[](TestZone& t) {
         t.Point("start", {5, 5, 0}, {"missing"});
       },
       "can not find next point : start -> missing"},
      {[](TestZone& t) {
         t.Scene->MaxUnit = 1, t.SceneUnit("second", 1, 1, {9, 9, 0});
       },
       "Zone Unit is full, MaxUnit=1"},
      {[](TestZone& t) {
         t.Region("sunk", {5, 5, -100}, 1);
       },
       "RegionData sunk is in blackhole"},
      {[](TestZone& t) { t.Scene->VoxelFileName = "/../outside.voxw"; }, "Path leaves its root : "},
      {[](TestZone& t) { t.Scene->VoxelFileName = "missing.voxw"; }, "Error Load Voxel File : "},
  };
  for (const auto& [spoil, message] : faults) {
    TestZone t;
    t.Unit(1);
    t.SceneUnit("first", 1, 1, {5, 5, 0});
    t.Prepare();
    spoil(t);
    // Counted after the spoiling, so that an equal count later means that the failed creation has
    // let go of the scene.
    const auto holders = t.Scene.use_count();
    try {
      InstanceZone::Create<EditorScene>(t.DataRoot, t.Scene, 1);
      ADD_FAILURE() << message;
    } catch (const Exception& error) {
      EXPECT_TRUE(error.Message().starts_with(message)) << error.Message();
    }
    EXPECT_EQ(t.Scene.use_count(), holders);
  }
}

TEST_F(EditorSceneTest, AWayAvoidsTurningBackAndARingHasATail) {
  Point("a", {5, 5, 0}, {"b"});
  Point("b", {9, 5, 0}, {"a", "c"});
  Point("c", {9, 9, 0});
  const auto point = [&](const char* name) { return zone().Flags().getFlagAs<ZoneWayPoint>(name); };
  // From "b" the way leads to "a" or "c", and coming from "a" leaves "c". A fair draw between both
  // would pass ten times by chance once in 1024.
  for (int32_t i = 0; i < 10; ++i) EXPECT_EQ(point("b")->GetRandomNext(point("a")), point("c"));
  // "a" and "b" point at each other, so the search for a tail has to end although the links do
  // not.
  EXPECT_NE(&point("a")->GetTail(), point("c"));
  EXPECT_EQ(&point("c")->GetTail(), point("c"));
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
