/*
 * Checks that a unit dies once whatever kills it, what its corpse may still do, and how it returns
 * or leaves the zone. Template 1 is the killer and template 2 the victim. A test changes the
 * templates first and then calls Place, which adds both units and counts the deaths and
 * activations of the victim. Hit then strikes directly, without a skill being cast, and RunFor
 * carries the unit through its states.
 */
#include <map>

#include "support/zone_host/zone_test.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/unit_field_events.h"
#include "zone/host/combat/attack_source.h"

namespace QuarnCore::Game3D::Host {

namespace {

class UnitLifeTest : public ZoneTest {
 protected:
  UnitLifeTest() {
    Unit(1).BaseSkillID = MeleeSkill(1, 10);
    Unit(2).DeadTimeMS = 2000;
    Unit(2).DamageTimeMS = 500;
    Unit(2).DropMoney = 7;
  }
  // To be called after the templates are changed, and before Hit, which uses both pointers.
  void Place() {
    killer = &Add(1, 1, {5, 5, 0});
    victim = &Add(2, 2, {7, 5, 0});
    victim->OnDead.Subscribe([&](auto&&...) { ++deaths; });
    victim->OnActivated.Subscribe([&](auto&&...) { ++activations; });
    Step();
  }
  // The blow borrows the killer's default skill as its source. Negative damage heals, and staggers
  // makes the victim reel.
  void Hit(int32_t damage, bool staggers = false) {
    AttackSource blow(*killer->Skills().DefaultSkillState(), Attack(damage));
    blow.Attack->MaskDamage = staggers;
    blow.Attack->Weight = 5;
    victim->doHitAttack(*killer, blow);
  }

  InstanceUnit* killer = nullptr;
  InstanceUnit* victim = nullptr;
  int32_t deaths = 0, activations = 0;
};

// The blow falls within the 500 ms of spawning, so the spawn must not finish and activate a
// corpse. After 1000 ms it is still dead, and 1200 more take it past its dead time of 2000.
TEST_F(UnitLifeTest, AUnitKilledWhileItSpawnsDiesOnceAndIsNeverActivated) {
  Unit(2).SpawnTimeMS = 500;
  Place();
  Hit(1000);
  RunFor(1000);
  EXPECT_EQ(deaths, 1);
  EXPECT_EQ(activations, 0);
  EXPECT_EQ(killer->CurrentMoney(), 7);
  EXPECT_EQ(Posted<Zone::UnitDeadEvent>().size(), 1u);
  EXPECT_EQ(victim->CurrentActionStatus(), UnitActionStatus::Dead);
  EXPECT_TRUE(RunUntil([&] { return !victim->Enable(); }, 1200));
}

// No blow causes this death, so the event names the victim as its own attacker. The end of
// reeling, 500 ms on, must not bring it back to life.
TEST_F(UnitLifeTest, HealthSetToNothingWhileReelingIsADeath) {
  Place();
  Hit(1, true);
  Step();
  ASSERT_EQ(victim->CurrentActionStatus(), UnitActionStatus::Damage);
  victim->SetCurrentHP(0);
  RunFor(1000);
  EXPECT_EQ(deaths, 1);
  EXPECT_EQ(Posted<Zone::UnitDeadEvent>().at(0)->attacker_id, victim->ID());
  EXPECT_EQ(victim->CurrentActionStatus(), UnitActionStatus::Dead);
}

// Rebirth on the living is refused, and raising a corpse's health doesn't wake it. The 50 is a
// percentage of the new maximum: half of 1000 is 500, which a hit of -100 lifts to 600.
TEST_F(UnitLifeTest, OnlyARebirthRevivesACorpseWhichMayThenDieAgain) {
  Place();
  EXPECT_FALSE(victim->StartRebirth(0, 0));
  Hit(1000);
  RunFor(100);
  victim->SetMaxHP(1000);
  victim->SetCurrentHP(5);
  EXPECT_TRUE(victim->IsDead());
  victim->Rebirth(50, 0);
  RunFor(200);
  EXPECT_EQ(victim->CurrentHP(), 500);
  EXPECT_EQ(victim->CurrentMP(), 100);
  Hit(-100);
  EXPECT_EQ(victim->CurrentHP(), 600);
  Hit(1000);
  EXPECT_EQ(deaths, 2);
}

TEST_F(UnitLifeTest, EachDeathLaunchesItsSpellOnceWhateverTheCorpseIsTold) {
  Unit(2).DeadLaunchSpell = Launch(Spell(1).ID);
  Place();
  int32_t spells = 0;
  zone().OnObjectAdded.Subscribe(
      [&](InstanceZone&, InstanceZoneObject& added) { spells += added.Is(ObjectKind::Spell); });
  for (const int32_t lives : {1, 2}) {
    Hit(1000);
    RunFor(100);
    // An order given to a corpse must not lead it out of its dead state and in again, which would
    // launch a second spell for the same life.
    victim->QueueUnitAction(GameData::Instance::ForcedIdle{0.1f}, nullptr);
    RunFor(500);
    EXPECT_EQ(victim->CurrentActionStatus(), UnitActionStatus::Dead);
    EXPECT_EQ(spells, lives);
    victim->Rebirth(100, 100);
    RunFor(100);
  }
}

// The rebirth after 500 ms wins over the dead time of 100, which would otherwise remove the
// corpse. The listener starts after the first spawn, so the states are those of the death alone,
// without reeling although the blow staggers. The one activation is that first spawn's.
TEST_F(UnitLifeTest, ARebirthTimeKeepsTheCorpseAndLeadsThroughTheSpawn) {
  Unit(2).DeadTimeMS = 100;
  Unit(2).RebirthTimeMS = 500;
  Unit(2).SpawnTimeMS = 100;
  Place();
  RunFor(300);
  std::string states;
  victim->OnStateChanged.Subscribe([&](InstanceUnit&, State*, State& now) { states += now.ClassName(); });
  Hit(1000, true);
  RunFor(2000);
  EXPECT_EQ(states, "StateDeadStateRebirthStateSpawnStateIdle");
  EXPECT_EQ(activations, 1);
}

TEST_F(UnitLifeTest, WhoseTimeIsOverDiesOnceAndIsRemoved) {
  std::map<std::string, int32_t> times;
  const Subscription watch =
      zone().OnUnitDead.Listen([&](InstanceZone&, InstanceUnit& dead, InstanceUnit&) { ++times[*dead.Name()]; });
  const std::pair<std::string, UnitInfo::UnitType> kinds[] = {
      {"summon", UnitType::TYPE_SUMMON}, {"monster", UnitType::TYPE_MONSTER}, {"pet", UnitType::TYPE_PET}};
  InstanceUnit& master = Add(1, 1, {20, 20, 0});
  int32_t id = 10;
  for (const auto& [name, type] : kinds) {
    UnitInfo& info = Unit(++id, type);
    // A pet has no time limit here and goes because its master is removed; the others run out
    // after 300 ms. Their rebirth time must not bring any of the three back.
    info.LifeTimeMS = type == UnitType::TYPE_PET ? 0 : 300;
    info.RebirthTimeMS = 200;
    info.DeadTimeMS = 400;
    zone().Summons().summonUnit(master, zone().Templates()->GetUnit(id), name, 1, {20, 22, 0}, 0);
  }
  RunFor(100);
  master.RemoveFromParent();
  RunFor(2000);
  EXPECT_EQ(times, (std::map<std::string, int32_t>{{"summon", 1}, {"monster", 1}, {"pet", 1}}));
  EXPECT_EQ(zone().Objects().AllUnitsCount(), 0);
}

// Once removed from its parent, the unit is no longer the zone's to report, so Kill tells nobody.
TEST_F(UnitLifeTest, WhoHasLeftTheZoneDoesNotDie) {
  int32_t deaths = 0;
  const Subscription watch = zone().OnUnitDead.Listen([&](InstanceZone&, InstanceUnit&, InstanceUnit&) { ++deaths; });
  InstanceUnit& unit = Add(1, 1, {20, 20, 0});
  Step();
  unit.RemoveFromParent();
  unit.Kill();
  EXPECT_EQ(deaths, 0);
}

// The pet dies with its master, and its own rebirth time of 200 ms must not bring it back alone.
// At 900 ms the master is still dead, and by 1900 both have returned.
TEST_F(UnitLifeTest, APetReturnsWithItsMasterAndNotBefore) {
  Unit(3, UnitType::TYPE_PET).RebirthTimeMS = 200;
  Unit(2).RebirthTimeMS = 1000;
  Place();
  InstanceUnit& pet =
      Required(zone().Summons().summonUnit(*victim, zone().Templates()->GetUnit(3), "", 1, {9, 5, 0}, 0));
  int32_t ends = 0;
  pet.OnDead.Subscribe([&](auto&&...) { ++ends; });
  Hit(1000);
  RunFor(900);
  EXPECT_TRUE(pet.IsDead());
  RunFor(1000);
  EXPECT_FALSE(pet.IsDead());
  EXPECT_EQ(ends, 1);
}

// A plain 32-bit sum of two such values would wrap to a negative number. Money stays at the
// maximum, and the cooldown counts as done.
TEST_F(UnitLifeTest, SumsStopAtTheBoundsOfThirtyTwoBits) {
  Place();
  for (int32_t i = 0; i < 2; ++i) killer->AddMoney(INT32_MAX);
  EXPECT_EQ(killer->CurrentMoney(), INT32_MAX);
  SkillState& skill = *killer->Skills().DefaultSkillState();
  skill.StartCD(1000);
  for (int32_t i = 0; i < 2; ++i) skill.DecreaseSkillCD(INT32_MAX);
  Step();
  EXPECT_TRUE(skill.IsDone());
}

// The mask has two bits: both speed changes share one and mana is the other. A maximum health of
// 100 is what the unit has already, so it isn't reported.
TEST_F(UnitLifeTest, ChangedValuesGoOutInOneEventAStep) {
  Place();
  Events.clear();
  victim->SetMaxHP(100);
  victim->AddMoveSpeedPct(50);
  victim->AddMoveSpeedPct(50);
  victim->SetCurrentMP(40);
  RunFor(100);
  const auto changes = Posted<Zone::UnitFieldChangedEvent>();
  ASSERT_EQ(changes.size(), 1u);
  EXPECT_EQ(std::popcount(changes[0]->mask), 2);
  EXPECT_EQ(changes[0]->currentSpeed, 9);
  EXPECT_EQ(changes[0]->currentMP, 40);
}

TEST_F(UnitLifeTest, ItsFirstReportHasAllValuesAndALaterOneThoseThatChanged) {
  using Fields = Zone::UnitFieldChangedEvent;
  Unit(1);
  // Added without Place, so that no second unit's reports mix with these.
  InstanceUnit& unit = Add(1, 1, {5, 5, 0});
  Step();
  unit.SetLevel(3);
  for (const size_t spare : {0, 7}) unit.SetDummy(spare, 9);
  Step();
  const auto reports = Posted<Fields>();
  ASSERT_EQ(reports.size(), 2u);
  EXPECT_EQ(reports[0]->mask, Fields::MASK_ALL);
  EXPECT_EQ(reports[1]->mask, Fields::MASK_LEVEL | Fields::MASK_DUMMY_0 | Fields::MASK_DUMMY_7);
  EXPECT_EQ(reports[1]->dummy_7, 9);
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
