#include "support/zone_host/zone_test.h"

namespace QuarnCore::Game3D::Host {
namespace {

using WakingTest = ZoneTest;

TEST_F(WakingTest, ASleeperOfTheSceneDiesLikeAnyOther) {
  Unit(1, UnitType::TYPE_MONSTER).SpawnTimeMS = 500;
  Unit(1).DeadTimeMS = 500;
  SceneUnit("sleeper", 1, 1, {10, 10, 0}).Enable = false;
  InstanceUnit& sleeper = *zone().Objects().GetUnitByName("sleeper");
  RunFor(1000);
  EXPECT_EQ(sleeper.PassTimeMS(), 0);
  sleeper.Kill();
  RunFor(200);
  EXPECT_EQ(sleeper.CurrentActionStatus(), UnitActionStatus::Dead);
  EXPECT_TRUE(RunUntil([&] { return !zone().Objects().GetUnitByName("sleeper"); }, 1000));
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
