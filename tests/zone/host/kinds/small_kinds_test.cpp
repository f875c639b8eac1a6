/*
 * Plays small scenes in a simulated zone to pin down how special kinds of units behave, and closes
 * with battle statistics and a unit's own template copies. A scene sets up templates first, with
 * calls such as Unit, Skill and Buff, then places units with Add and lets time pass with Step,
 * RunFor or RunUntil before it looks at the outcome. The order matters, because a unit is made
 * from the template its id names and by the factory in force at that moment. Tests that need
 * another kind of unit therefore put their own factory in force just before the Add it is meant
 * for.
 */
#include "data/functions/func_data_manager.h"
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/actions/requests.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/sync/forced_sync.h"
#include "zone/data/messages/sync/position_sync.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/host/combat/collider.h"
#include "zone/host/kinds/instance_building.h"
#include "zone/host/kinds/instance_manual.h"
#include "zone/host/kinds/instance_vehicle.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/unit/unit_cartridge.h"
#include "zone/host/unit/unit_statistic.h"

namespace QuarnCore::Game3D::Host {
namespace {

class PetTest : public ZoneTest {
 protected:
  // Summons through the zone instead of using Add, which is what ties the pet to its master.
  // Template 5 has to exist before the summon looks it up. Asking for it again must keep what a
  // test has already set on it, such as the base skill in FightsForItselfAndIsNoTarget.
  InstanceUnit& AddPet(InstanceUnit& master, const Vector3& pos) {
    Unit(5, UnitType::TYPE_PET);
    return Required(zone().Summons().summonUnit(master, zone().Templates()->GetUnit(5), "", 1, pos, 0));
  }
  // The comma makes sure that template 1 exists before Add uses it.
  InstanceUnit& AddMaster(const Vector3& pos) { return Unit(1), Add(1, 1, pos); }
};

TEST_F(PetTest, StaysWalksOrIsPutNearItsMaster) {
  InstanceUnit& master = AddMaster({30, 30, 0});
  // The pets start 4, 6 and 16 from the master. At 4 a pet stays, at 6 it walks, and at 16 it is
  // put near the master at once instead of walking.
  const InstanceUnit& near = AddPet(master, {34, 30, 0});
  const InstanceUnit& behind = AddPet(master, {36, 30, 0});
  const InstanceUnit& lost = AddPet(master, {46, 30, 0});
  Step();
  // After a single step this pet is still exactly where it was summoned, so it is not put
  // anywhere: it has to walk.
  EXPECT_EQ(behind.X(), 36);
  EXPECT_LE(Collider::Distance(lost, master), 5);
  RunFor(2000);
  EXPECT_EQ(near.X(), 34);
  // Having set out at a distance of 6, it doesn't stop as soon as it is within 4, but goes on
  // until about 2 are left: 32 - 30.
  EXPECT_NEAR(behind.X(), 32, 0.35);

  // The pet ends with its master, so it is held here to be still readable after the zone has let
  // go of it.
  const auto kept = Hold(near);
  master.RemoveFromParent();
  Step();
  EXPECT_TRUE(kept->IsDead());
}

TEST_F(PetTest, IsPutNearItsMasterWhenThereIsNoWay) {
  // The wall is 20 high and fills x = 10 over the whole depth, so no path leads from the pet at
  // 8.5 to the master at 18.5. They are only 10 apart, and after a second the pet is still on its
  // own side: it is moved across only later, when walking has got it nowhere.
  World = Voxel::TestWorlds::FromHeights(40, 24, [](int32_t x, int32_t) { return x == 10 ? 20.f : 0.f; });
  InstanceUnit& pet = AddPet(AddMaster({18.5f, 10.5f, 0}), {8.5f, 10.5f, 0});
  RunFor(1000);
  EXPECT_LT(pet.X(), 10);
  EXPECT_TRUE(RunUntil([&] { return pet.X() > 11; }, 1000));
}

TEST_F(PetTest, CarriesOutAForcedMoveFarFromItsMasterAndReturns) {
  InstanceUnit& master = AddMaster({10, 10, 0});
  InstanceUnit& pet = AddPet(master, {12, 10, 0});
  Step();
  int done = 0;
  // The goal is 30 from the master, farther than the 16 at which an idle pet is fetched back at
  // once. The forced move has to win until its callback has run, and only then may the pet return.
  pet.QueueUnitAction(GameData::Instance::ForcedMove{{40, 10, 0}}, [&] { ++done; });
  EXPECT_TRUE(RunUntil([&] { return done == 1; }));
  EXPECT_NEAR(pet.X(), 40, 1);
  EXPECT_TRUE(RunUntil([&] { return Collider::Distance(pet, master) < 6; }));
}

TEST_F(PetTest, FightsForItselfAndIsNoTarget) {
  Unit(5, UnitType::TYPE_PET).BaseSkillID = Unit(2, UnitType::TYPE_MONSTER).BaseSkillID = MeleeSkill(10, 10);
  // The enemy at 15 has the pet at 13 within its guard range of 3, but not the master at 10. The
  // pet's untouched health thus shows that it isn't chosen as a target, not that it was too far
  // away.
  Unit(2).GuardRange = 3;
  InstanceUnit& master = AddMaster({10, 10, 0});
  const InstanceUnit& pet = AddPet(master, {13, 10, 0});
  const InstanceUnit& enemy = Add(2, 2, {15, 10, 0});
  ASSERT_TRUE(RunUntil([&] { return enemy.IsDead(); }));
  EXPECT_EQ(pet.CurrentHP(), 100);
  // The 100 taken from the enemy is credited to the pet alone, and nothing of it to the master.
  EXPECT_EQ(pet.Statistic().TotalDamage(), 100);
  EXPECT_EQ(master.Statistic().TotalDamage(), 0);
}

class ManualTest : public ZoneTest {
 protected:
  ManualTest() { Unit(1).BaseSkillID = MeleeSkill(10, 10); }
  InstanceManual& AddManual() {
    // A cast to a reference throws if the factory made another kind, so a wrong kind fails the
    // test right here.
    auto& unit = dynamic_cast<InstanceManual&>(Add(1, 1, {10, 10, 0}));
    Step();
    return unit;
  }
  // Appends the letter when the order is done, so the log shows the sequence in which orders
  // ended.
  OrderDone Note(char letter) {
    return [this, letter] { log += letter; };
  }
  std::string log;
};

TEST_F(ManualTest, IsAnnouncedWithThePlayerThatItHasBecomeMeanwhile) {
  // The player is set after Add but before the first step, and the event must still carry it.
  // AddManual would be of no use here, as it has already stepped when it returns.
  dynamic_cast<InstanceManual&>(Add(1, 1, {10, 10, 0})).SetPlayerUUID("player");
  Step();
  EXPECT_EQ(Posted<Zone::AddUnitEvent>().at(0)->Sync->PlayerUUID, "player");
}

TEST_F(ManualTest, CarriesOutItsOrdersInTurn) {
  InstanceManual& unit = AddManual();
  // An idle time of 0 still takes its place in the queue and reports first.
  unit.QueueIdle(0, Note('0'));
  unit.QueueIdle(0.5f, Note('i'));
  unit.QueueMoveTo({20, 10, 0}, Note('m'));
  unit.QueueLaunchSkill(10, false, Note('s'));
  unit.QueueDoAction(0.2f, "wave", Note('a'));
  // The half second of idling uses up these 500 ms, so the move that is queued behind it must not
  // have begun to show.
  RunFor(500);
  EXPECT_EQ(unit.X(), 10);
  RunFor(4000);
  EXPECT_EQ(log, "0imsa");
  EXPECT_NEAR(unit.X(), 20, 0.5);
}

TEST_F(ManualTest, ASecondWaitEndsTheFirstAndACallbackMayWaitAgain) {
  InstanceManual& unit = AddManual();
  unit.Wait(10, Note('1'));
  // Starting this wait ends the one of 10 seconds and calls its callback at once, before any time
  // passes. The new callback waits again from inside itself: it comes after 0.1 s, and '2' follows
  // after 0.1 s more, so nothing new is logged at 150 ms.
  unit.Wait(0.1f, [&] { unit.Wait(0.1f, Note('2')); });
  EXPECT_EQ(log, "1");
  RunFor(150);
  EXPECT_EQ(log, "1");
  // Runs past the 10 seconds of the first wait, to show that its callback isn't called a second
  // time.
  RunFor(11'000, 500);
  EXPECT_EQ(log, "12");
}

TEST_F(ManualTest, RowsOfWaitsAllGoOnEachInItsTime) {
  InstanceManual& unit = AddManual();
  // It needs a name to call itself, hence the std::function. The callbacks refer to it rather than
  // copy it, so it has to outlive the time that is run below.
  const std::function<void(char)> wait = [&](char letter) {
    log += letter;
    unit.Wait(0.1f, [&wait, letter] { wait(letter); });
  };
  const std::string rows = "abcdefgh";
  for (const char row : rows) wait(row);
  // Drops the letters logged while the rows were being started. From here each row logs once per
  // 0.1 s, which makes 10 in 1000 ms.
  log.clear();
  RunFor(1000);
  for (const char row : rows) EXPECT_EQ(std::ranges::count(log, row), 10);
}

using FixedUnitTest = ZoneTest;

TEST_F(FixedUnitTest, ABuildingKeepsItsTargetWhileThatIsInRangeAndLooksAgainAfterAReset) {
  Unit(1, UnitType::TYPE_BUILDING).BaseSkillID = MeleeSkill(10, 1);
  Skill(10).AttackRange = 6;
  Unit(2);
  auto& tower = dynamic_cast<InstanceBuilding&>(Add(1, 1, {20, 20, 0}));
  InstanceUnit& first = Add(2, 2, {24, 20, 0});
  RunFor(200);
  // The newcomer is nearer, 2 against 4, but comes when the tower already has a target, and so
  // stays unharmed.
  const InstanceUnit& second = Add(2, 2, {18, 20, 0});
  RunFor(2000);
  EXPECT_LT(first.CurrentHP(), 100);
  EXPECT_EQ(second.CurrentHP(), 100);

  // Now 20 away, far outside the range of 6.
  first.Transport({40, 20, 0});
  EXPECT_TRUE(RunUntil([&] { return tower.TracingTarget() == &second; }));
  tower.ResetAI();
  // Checked before any time passes: the reset drops the target at once, and the search for a new
  // one needs further updates.
  EXPECT_FALSE(tower.TracingTarget());
  EXPECT_TRUE(RunUntil([&] { return tower.TracingTarget() == &second; }));
}

TEST_F(FixedUnitTest, ABuildingShootsOnlyAtWhomItCanHurt) {
  Unit(1, UnitType::TYPE_BUILDING).BaseSkillID = MeleeSkill(10, 1);
  Unit(1).DeadTimeMS = 60'000;
  Unit(1).Skills->Add(MeleeSkill(11, 1));
  Skill(11).AttackRange = 6;
  Unit(2);
  Buff(1).IsInvincible = true;
  auto& tower = dynamic_cast<InstanceBuilding&>(Add(1, 1, {20, 20, 0}));
  // At 4.5, tooFar would be within the 6 of skill 11. As that skill is switched off it must not
  // count for the choice of target, or the tower would stick to someone its base skill can't
  // reach.
  tower.Skills().SetSkillActive(11, false, false);
  const InstanceUnit& tooFar = Add(2, 2, {24.5f, 20, 0});
  RunFor(200);
  InstanceUnit& near = Add(2, 2, {18, 20, 0});
  const InstanceUnit& other = Add(2, 2, {20, 22, 0});
  EXPECT_TRUE(RunUntil([&] { return near.CurrentHP() < 100; }));
  EXPECT_EQ(tooFar.CurrentHP(), 100);
  // An invincible unit is no longer worth shooting at, even though it still stands in reach.
  near.AddBuff(1, 1);
  EXPECT_TRUE(RunUntil([&] { return other.CurrentHP() < 100; }));

  tower.Kill();
  RunFor(200);
  // Taken when the death has had time to take effect. The dead time of 60 seconds keeps the tower
  // in the zone, so an enemy on yet another side could make it turn if death didn't stop it.
  const float heading = tower.Direction();
  Add(2, 2, {20, 18, 0});
  RunFor(3000);
  EXPECT_EQ(tower.Direction(), heading);
}

TEST_F(FixedUnitTest, ABuildingTurnsToWhoStandsAtItsFootWhileItsFarSkillCannotBeUsed) {
  // Enough health for the far enemy to live through what the tower does to it.
  Unit(2).HealthPoint = 1000;
  // The far skill fails in two ways: it costs more mana than the tower has, or it has gone into a
  // cooldown of 60 s after use. The id serves for both the tower and its skill, and sets the
  // scenes apart: 3 gives y = 20 and 4 gives y = 40.
  for (const bool isTooDear : {true, false}) {
    const int32_t id = isTooDear ? 3 : 4;
    Unit(id, UnitType::TYPE_BUILDING).BaseSkillID = MeleeSkill(10, 1);
    Unit(id).Skills->Add(MeleeSkill(id, 1));
    Skill(id).AttackRange = 6;
    Skill(id).CostMP = isTooDear ? 1'000'000 : 0;
    Skill(id).CoolDownMS = isTooDear ? 0 : 60'000;
    const Vector3 at{20, 20.f * static_cast<float>(id - 2), 0};
    Add(id, 1, at);
    Add(2, 2, at + Vector3(4.5f, 0, 0));
    RunFor(2000);
    const InstanceUnit& near = Add(2, 2, at + Vector3(0, 2, 0));
    // The limit of 5000 ms is far below the cooldown, so it has to be the base skill that hurts
    // the unit at the foot.
    EXPECT_TRUE(RunUntil([&] { return near.CurrentHP() < 1000; }, 5000)) << isTooDear;
  }
}

TEST_F(FixedUnitTest, ATriggerUnitAimsOnlyWithinItsGuardRange) {
  Unit(1, UnitType::TYPE_TRIGGER).BaseSkillID = Unit(2, UnitType::TYPE_TRIGGER).BaseSkillID = MeleeSkill(10, 10);
  // Both triggers have an enemy 2 away and the same skill, so the guard range alone makes the
  // difference. The one with 0 keeps launching, as the count shows, but hits nobody.
  Unit(2).GuardRange = 0;
  Unit(3);
  const InstanceUnit& aiming = Add(1, 1, {10, 10, 0});
  InstanceUnit& blind = Add(2, 1, {30, 10, 0});
  const InstanceUnit& hit = Add(3, 2, {12, 10, 0});
  const InstanceUnit& spared = Add(3, 2, {32, 10, 0});
  int launches = 0;
  const Subscription watch = blind.OnLaunchSkill.Listen([&](InstanceUnit&, SkillState&) { ++launches; });
  RunFor(2000);
  EXPECT_LT(hit.CurrentHP(), 100);
  EXPECT_EQ(spared.CurrentHP(), 100);
  EXPECT_GT(launches, 1);
  EXPECT_FALSE(zone().IsAttackable(hit, aiming, CastTarget::Enemy, AttackReason::Attack, nullptr));
}

// As a game makes them that has vehicles.
struct VehicleFactory : SimpleZoneHostFactory {
  // Ignores the type in the template: whatever is added while this is in force becomes a vehicle.
  Ref<InstanceUnit> CreateUnit(InstanceZone& zone, const AddUnit& add) override {
    return New<InstanceVehicle>(zone, add);
  }
};

TEST_F(FixedUnitTest, AVehicleStandsAndTakesWhatComes) {
  for (const int32_t id : {1, 2}) Unit(id, UnitType::TYPE_MONSTER).BaseSkillID = MeleeSkill(10, 10);
  Unit(1).GuardRange = Unit(2).GuardRange = 5;
  Add(1, 1, {12, 10, 0});
  // Comes after the attacker has been added, so that one is still of the usual kind. Both
  // templates are alike, and only the kind explains why the second unit never strikes back.
  const InForce<VehicleFactory> factory;
  const InstanceUnit& vehicle = Add(2, 2, {10, 10, 0});
  RunFor(2000);
  EXPECT_LT(vehicle.CurrentHP(), 100);
  EXPECT_EQ(vehicle.Statistic().TotalDamage(), 0);
}

// Says itself what it is called and does, and how much health it has room for.
struct Rider final : InstanceManual {
  using InstanceManual::InstanceManual;
  using InstanceManual::updatePos;
  UnitActionStatus CurrentActionStatus() const override { return status; }
  const Text& CurrentActionSubstate() const override { return pose; }
  int32_t MaxHP() const override { return 40; }
  const Text& Name() const override { return pose; }

  UnitActionStatus status = UnitActionStatus::Ride;
  // Returned by reference as both name and substate, so it has to live as long as the rider.
  const Text pose = "sits";
};
struct RiderFactory : SimpleZoneHostFactory {
  Ref<InstanceUnit> CreateUnit(InstanceZone& zone, const AddUnit& add) override { return New<Rider>(zone, add); }
};

TEST_F(FixedUnitTest, ClientsAndRulesBothGoByWhatAGamesOwnKindSays) {
  Unit(1).DeadTimeMS = 1000;
  const InForce<RiderFactory> factory;
  auto& rider = dynamic_cast<Rider&>(Add(1, 1, {10, 10, 0}));
  // The messages hold the status in different types, so it is taken as auto and cast back before
  // comparing.
  const auto expectRiding = [](auto status, const Text& pose) {
    EXPECT_EQ(static_cast<UnitActionStatus>(status), UnitActionStatus::Ride);
    EXPECT_EQ(pose, "sits");
  };
  Zone::UnitSyncPos step;
  rider.updatePos(step);
  expectRiding(step.UnitMainState(), step.UnitSubState());
  const auto record = rider.GenSyncUnitInfo(false);
  expectRiding(record->status, record->sub_status);
  EXPECT_EQ(record->Name, "sits");
  rider.SendForceSync();
  rider.SendForceSyncState();
  // Forced syncs are read from what has been posted, which takes a step.
  Step();
  const auto place = Posted<Zone::UnitForceSyncPosEvent>().at(0);
  expectRiding(place->UnitMainState, place->UnitSubState);
  const auto state = Posted<Zone::UnitForceSyncStateEvent>().at(0);
  expectRiding(state->UnitMainState, state->UnitSubState);

  EXPECT_TRUE(rider.IsControllable());
  rider.status = UnitActionStatus::Damage;
  EXPECT_FALSE(rider.IsControllable());

  rider.Kill();
  RunFor(100);
  EXPECT_TRUE(rider.StartRebirth(0, 0));
  RunFor(200);
  // Health comes back to the 40 of the overridden MaxHP, and the percentage is measured against
  // the same 40.
  EXPECT_EQ(rider.CurrentHP(), 40);
  EXPECT_EQ(rider.CurrentHP_Pct(), 100);
}

using UnitStatisticTest = ZoneTest;

TEST_F(UnitStatisticTest, CountsBothSidesOfHealingDamageAndDeath) {
  Unit(1);
  InstanceUnit& hero = Add(1, 1, {10, 10, 0});
  InstanceUnit& monster = Add(1, 2, {20, 10, 0});
  InstancePlayer& player = AddPlayer(2, 2, {30, 10, 0});
  // The player goes from 100 to 40, is healed by 50 to 90, and the kill takes those 90: 60 + 90 =
  // 150 damage. The monster's 100 bring the hero's total to 250. Healing is a negative reduction
  // and is counted apart, and a killed player counts as a killed unit too.
  player.Health().ReduceHP(60, &hero, false);
  player.Health().ReduceHP(-50, &hero, false);
  player.Health().Kill(&hero, false);
  monster.Health().Kill(&hero, false);

  const Ref<Zone::UnitStatisticData> data = hero.BattleStatistic().ToUnitStatisticData();
  EXPECT_EQ(std::tie(data->KillUnitCount, data->KillPlayerCount, data->DeadCount), std::tuple(2, 1, 0));
  EXPECT_EQ(std::tie(data->TotalDamage, data->PlayerDamage), std::tuple(250, 150));
  EXPECT_EQ(std::tie(data->TotalHealing, data->PlayerHealing), std::tuple(50, 50));
  EXPECT_EQ(hero.Statistic().GetKillUnitCount(UnitType::TYPE_PLAYER), 1);
  EXPECT_EQ(hero.Statistic().GetKillUnitCount(UnitType::TYPE_PET), 0);
  EXPECT_EQ(player.Statistic().SelfDamage(), 150);
  EXPECT_EQ(player.Statistic().DeadCount(), 1);
}

// Prepares a copy of the skill whose id is the level of the function "boost".
class BoostingFunctions : public FuncData::FuncDataManager {
 public:
  BoostingFunctions() : FuncDataManager(nullptr) {}
  void FillTemplates(const OwnerFuncs& funcs, const Templates&, TemplatesByType& cartridges) override {
    HashMap<std::string, Ref<FuncData::IFuncTemplateData>> copies;
    // The key is arbitrary, because the cartridge finds the copy by the ID inside it, which here
    // is the level of "boost".
    copies.Put("any key", New<SkillTemplate>(funcs.Get("boost")));
    cartridges.Put(&TypeOf<SkillTemplate>(), copies);
  }
  bool ForEachFuncCellData(const FuncData::FuncFieldCellData&, FunctionRef<void(int32_t, const Any&)>) override {
    return false;
  }

 private:
  using Field = Reflection::IDynamicFieldInfo;
  void LoadTemplatesInternal(const std::string&, OnLoadRow) override {}
  void FillDataFieldInternal(const Any&, const Field&, const FuncData::FuncFieldCellData&, const FuncFields*) override {
  }
  void FillFromFuncInternal(const Any&, const Field&, const FuncData::FuncFieldCellData&, const FuncFields*) override {}
};

using UnitCartridgeTest = ZoneTest;

TEST_F(UnitCartridgeTest, LaysItsOwnCopiesOverTheZonesTemplates) {
  Unit(1), Skill(10), Skill(11), UnitEvent(7);
  UnitCartridge& cartridge = Add(1, 1, {10, 10, 0}).Cartridge();
  const InForce<BoostingFunctions> functions;
  const auto levels = New<HashMap<Text, int32_t>>();
  // Level 10 yields a copy of skill 10. Skill 11 has none, so the cartridge falls back on the
  // zone's template.
  levels->Put("boost", 10);
  cartridge.RefreshFuncTables(levels);
  EXPECT_NE(cartridge.GetSkill(10).get(), &Skill(10));
  EXPECT_EQ(cartridge.GetSkill(10)->ID, 10);
  EXPECT_EQ(cartridge.GetSkill(11).get(), &Skill(11));
  // Copies are kept by type: one of a skill doesn't answer for a spell with the same id.
  EXPECT_FALSE(cartridge.GetSpell(10));
  // Two calls give two objects, so a unit event isn't shared between callers.
  EXPECT_NE(cartridge.GetUnitEvent(7), cartridge.GetUnitEvent(7));

  // Without levels the copies are dropped and the zone's template shows through again.
  cartridge.RefreshFuncTables(nullptr);
  EXPECT_EQ(cartridge.GetSkill(10).get(), &Skill(10));
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
