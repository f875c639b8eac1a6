#include "support/zone_host/zone_test.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/kinds/guard/instance_guard.h"
#include "zone/host/kinds/instance_manual.h"

namespace QuarnCore::Game3D::Host {
namespace {

using GameData::Instance::ForcedIdle;
using GameData::Instance::ForcedMove;

// Monsters and puppets that something reaches before they can act.
class WakingTest : public ZoneTest {
 protected:
  static constexpr int32_t kMonster = 1, kLate = 2, kPuppet = 3, kBlow = 10;

  WakingTest() {
    for (const int32_t id : {kMonster, kLate}) {
      UnitInfo& info = Unit(id, UnitType::TYPE_MONSTER);
      info.GuardRange = 2.5f;
      info.DamageTimeMS = 200;
      info.RebirthTimeMS = 300;
      info.BaseSkillID = MeleeSkill(kBlow, 25);
    }
    Unit(kLate).SpawnTimeMS = 500;
    Unit(kPuppet).BaseSkillID = MeleeSkill(kBlow, 25);
  }
  void Stagger(InstanceUnit& unit) {
    AttackSource blow(*unit.Skills().DefaultSkillState(), Attack(1));
    blow.Attack->MaskDamage = true;
    blow.Attack->Weight = 5;
    unit.doHitAttack(unit, blow);
  }
};

TEST_F(WakingTest, AMonsterWakesOnceAndSetsOutWhateverReachesItFirst) {
  const std::pair<std::string, std::function<void(InstanceUnit&)>> cases[] = {
      {"nothing", [](InstanceUnit&) {}},
      {"an order", [](InstanceUnit& unit) { unit.QueueUnitAction(ForcedIdle{0.3f}, nullptr); }},
      {"a stagger", [&](InstanceUnit& unit) { Stagger(unit); }},
      {"a stun", [](InstanceUnit& unit) { unit.TimeLines().SetStunTimeMS(300); }},
      {"death", [](InstanceUnit& unit) { unit.Kill(); }},
  };
  struct Row {
    std::string name;
    InstanceUnit* monster;
    InstanceUnit* enemy;
    int32_t activations = 0;
  };
  std::vector<Row> rows;
  float y = 3;
  for (const int32_t id : {kMonster, kLate}) {
    for (const auto& [name, reach] : cases) {
      const std::string row = name + " first, template " + std::to_string(id);
      Point(row, {20, y, 0});
      SceneUnit(row, id, 1, {10, y, 0}).StartPointName = row;
      rows.push_back({row, nullptr, nullptr});
      y += 6;
    }
  }
  for (size_t index = 0; index < rows.size(); ++index) {
    Row& row = rows[index];
    row.monster = zone().Objects().GetUnitByName(row.name);
    row.enemy = &Add(kPuppet, 2, {22, row.monster->Y(), 0});
    row.monster->OnActivated.Subscribe([&row](InstanceUnit&) { ++row.activations; });
    cases[index % std::size(cases)].second(*row.monster);
  }
  RunFor(8000);
  for (const Row& row : rows) {
    EXPECT_TRUE(row.enemy->IsDead()) << row.name;
    EXPECT_EQ(row.activations, 1) << row.name;
    row.monster->Kill();
  }
  RunFor(2000);
  for (const Row& row : rows) {
    EXPECT_FALSE(row.monster->IsDead()) << row.name;
    EXPECT_EQ(row.activations, 1) << row.name << ", and once more";
  }
}

TEST_F(WakingTest, APuppetPlaysWhatItWasToldBeforeItCould) {
  Unit(kPuppet).RebirthTimeMS = 200;
  for (const int32_t spawnTimeMS : {0, 300}) {
    Unit(kPuppet).SpawnTimeMS = spawnTimeMS;
    auto& puppet = dynamic_cast<InstanceManual&>(Add(kPuppet, 1, {10, 10, 0}));
    std::string done;
    const auto tell = [&](char letter) { puppet.QueueIdle(0.1f, [&done, letter] { done += letter; }); };
    tell('a');
    tell('b');
    RunFor(1000);
    EXPECT_EQ(done, "ab");
    puppet.Kill();
    tell('c');
    RunFor(1500);
    EXPECT_EQ(done, "abc");
  }
}

TEST_F(WakingTest, WhoeverIsStunnedDoesNothingWhateverHasRefusedTheStun) {
  Item(1).UseInProgressTimeMS = 300;
  Unit(kMonster).InventorySize = 1;
  const auto stun = [&](InstanceUnit& unit) {
    Step();
    unit.TimeLines().SetStunTimeMS(3000);
    Step();
  };
  const struct {
    std::string_view refusing;
    int32_t templateID;
    std::function<void(InstanceUnit&)> begin;
  } cases[] = {
      {"StateSpawn", kLate, stun},
      {"StateBackToPosition", kMonster,
       [&](InstanceUnit& unit) {
         Step();
         unit.Transport({13, 10, 0});
         unit.AsKind<InstanceGuard>()->backToOrgin();
         stun(unit);
       }},
      {"StateEscape", kMonster,
       [&](InstanceUnit& unit) {
         unit.StartEscape(300, 1);
         stun(unit);
       }},
      {"ForceStateMoveTo", kMonster,
       [&](InstanceUnit& unit) {
         stun(unit);
         unit.QueueUnitAction(ForcedMove{{9, 10, 0}}, nullptr);
       }},
      {"StatePickObject", kMonster,
       [&](InstanceUnit& unit) {
         unit.AddItemToEmptyInventory(zone().Templates()->GetItem(1), 1);
         stun(unit);
         unit.UseInventoryItemByType(1, 1);
       }},
  };
  for (const auto& [refusing, templateID, begin] : cases) {
    InstanceUnit& unit = Add(templateID, 1, {10, 10, 0});
    begin(unit);
    Step();
    ASSERT_EQ(unit.States().CurrentState()->ClassName(), refusing);
    const InstanceUnit& enemy = Add(kPuppet, 2, {10, 11.5f, 0});
    RunFor(2500);
    EXPECT_EQ(unit.States().CurrentState()->ClassName(), "StateStun") << refusing;
    EXPECT_EQ(unit.CurrentActionStatus(), UnitActionStatus::Stun) << refusing;
    EXPECT_EQ(enemy.CurrentHP(), 100) << refusing;
    EXPECT_TRUE(RunUntil([&] { return enemy.IsDead(); }, 5000)) << refusing;
    unit.RemoveFromParent();
  }
}

TEST_F(WakingTest, ASleeperOfTheSceneDiesLikeAnyOther) {
  Unit(kLate).RebirthTimeMS = 0;
  Unit(kLate).DeadTimeMS = 500;
  SceneUnit("sleeper", kLate, 1, {10, 10, 0}).Enable = false;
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
