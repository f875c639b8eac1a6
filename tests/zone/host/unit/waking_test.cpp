/*
 * Takes units that the scene places asleep through death, rebirth and waking, once with a spawn
 * time and once without.
 */
#include "support/zone_host/zone_test.h"

namespace QuarnCore::Game3D::Host {
namespace {

using WakingTest = ZoneTest;

TEST_F(WakingTest, ASleeperOfTheSceneDiesAndReturnsLikeAnyOtherAndIsActivatedOnceAwake) {
  for (const int32_t id : {1, 2}) {
    Unit(id, UnitType::TYPE_MONSTER).SpawnTimeMS = id == 1 ? 500 : 0;
    Unit(id).DeadTimeMS = 500;
    SceneUnit(std::to_string(id), id, 1, {10, 10, 0}).Enable = false;
  }
  for (const char* name : {"1", "2"}) {
    SCOPED_TRACE(name);
    InstanceUnit& sleeper = *zone().Objects().GetUnitByName(name);
    int32_t activations = 0;
    sleeper.OnActivated.Subscribe([&](InstanceUnit&) { ++activations; });
    RunFor(1000);
    EXPECT_EQ(sleeper.PassTimeMS(), 0);
    sleeper.Kill();
    RunFor(200);
    EXPECT_EQ(sleeper.CurrentActionStatus(), UnitActionStatus::Dead);
    sleeper.Rebirth(100, 100);
    RunFor(200);
    EXPECT_EQ(sleeper.CurrentActionStatus(), UnitActionStatus::Idle);
    // Rebirth does not wake the sleeper; activation waits for the Pause(false) below.
    EXPECT_EQ(activations, 0);
    sleeper.Pause(false, 0);
    RunFor(1000);
    EXPECT_EQ(activations, 1);
    sleeper.Pause(true, 0);
    sleeper.Kill();
    // Even when paused again, the dead unit leaves the zone: its DeadTimeMS of 500 fits into the
    // 1000 ms allowed.
    EXPECT_TRUE(RunUntil([&] { return !zone().Objects().GetUnitByName(name); }, 1000));
  }
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
