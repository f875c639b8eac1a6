/*
 * Runs a zone in simulated time and checks what the abilities of its regions do: spawning units
 * and items in waves, and transporting units within the scene or out of it. A test first completes
 * its records and then asks for the zone, so the running region sees the finished settings. Time
 * adds up over the calls of one test, and the expected counts follow from the interval, the wave
 * size and the limits. Events are counted by subscribers to catch one that fires twice or too
 * early.
 */
#include "support/zone_host/zone_test.h"
#include "zone/data/scene/scene_abilities.h"
#include "zone/data/scene/scene_objects.h"
#include "zone/host/abilities/abstract_spawn_ability.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/objects/instance_item.h"

namespace QuarnCore::Game3D::Host {
namespace {

// The constructor provides unit template 1, which the spawners use unless told otherwise.
class AbilityTest : public ZoneTest {
 protected:
  AbilityTest() { Unit(1); }

  // Creates a region with one ability and returns the very record the region holds, so tests can
  // go on setting its fields.
  template <class Record>
  Record& RegionWith(const std::string& name = "nest", const Vector3& pos = {20, 20, 0}, float radius = 8) {
    const auto record = New<Record>();
    Region(name, pos, radius).Abilities->Add(record);
    return *record;
  }
  // Five units a second.
  Editor::SpawnUnitAbilityData& Spawner(int32_t templateID = 1) {
    auto& record = RegionWith<Editor::SpawnUnitAbilityData>();
    record.UnitTemplatesID->Add(templateID);
    record.IntervalMS = 1000;
    return record;
  }
  // Dereferences the lookup directly, so the test must have made a region called "nest" before.
  ZoneRegion& Nest() { return *zone().Flags().getFlagAs<ZoneRegion>("nest"); }
  // Runs on from the current time and counts the units of the whole zone, including those a test
  // added by hand.
  int32_t UnitsAfter(int32_t timeMS) {
    RunFor(timeMS);
    return zone().Objects().AllUnitsCount();
  }
  // Takes the units out of the zone while they are alive, which is a different path from killing
  // them.
  void RemoveUnits() {
    for (InstanceUnit* unit : zone().Objects().AllUnits()) unit->RemoveFromParent();
  }
};

// After 950 ms nothing is due. Each further second brings one wave: 5, 10, then just 2 more to
// reach the limit of 12. The spawner is over at that moment, the region not until its last unit is
// gone.
TEST_F(AbilityTest, WavesEndAtTheTotalAndTheRegionIsOverWithItsLastUnit) {
  Spawner().TotalLimit = 12;
  int32_t spawner_over = 0, region_over = 0;
  Nest().GetSpawnTriggers()[0]->OnSpawnOver.Subscribe([&](ZoneRegion&, AbstractSpawnAbility&) { ++spawner_over; });
  Nest().OnSpawnOver.Subscribe([&](ZoneRegion&) { ++region_over; });
  EXPECT_EQ(UnitsAfter(950), 0);
  for (const int32_t expected : {5, 10, 12, 12}) EXPECT_EQ(UnitsAfter(1000), expected);
  EXPECT_EQ(std::pair(spawner_over, region_over), std::pair(1, 0));
  RemoveUnits();
  EXPECT_EQ(region_over, 1);
  EXPECT_TRUE(Nest().IsSpawnNoneAlive()) << "units that were removed alive don't count, whatever their kind";
}

// Four spawners of one unit or item each share a region: two units of force 2, after one and two
// seconds, one unit of force 0 and an item. The region must be over exactly once, as soon as force
// 2 has nobody left and nobody to come.
TEST_F(AbilityTest, ARegionIsOverOnceWhenTheLastUnitOfASideIsGone) {
  Item(3);
  auto& spawners = *Region("nest", {20, 20, 0}, 8).Abilities;
  // Generic because unit and item records are different types. It returns the record so the caller
  // can still add what is to be spawned.
  const auto set = [&](auto record, uint8_t force, int32_t intervalMS) {
    record->Force = force, record->IntervalMS = intervalMS;
    record->OnceCount = record->TotalLimit = 1;
    spawners.Add(record);
    return record;
  };
  for (const auto& [force, intervalMS] : {std::pair(2, 1000), {2, 2000}, {0, 1000}}) {  // archers, mages, a merchant
    set(New<Editor::SpawnUnitAbilityData>(), static_cast<uint8_t>(force), intervalMS)->UnitTemplatesID->Add(1);
  }
  const auto potion = New<Editor::SpawnItemAbilityData::SpawnItem>();
  potion->ItemTemplateID = 3;
  set(New<Editor::SpawnItemAbilityData>(), 2, 1000)->ItemTemplates->Add(potion);

  int32_t over = 0;
  Nest().OnSpawnOver.Subscribe([&](ZoneRegion&) { ++over; });
  const auto removeMonsters = [&] {
    // The force's units are collected in a separate list before the first is removed.
    UnitList units;
    zone().Objects().GetForceUnits(2, units);
    for (InstanceUnit* unit : units) unit->RemoveFromParent();
  };
  RunFor(1000);
  removeMonsters();
  EXPECT_EQ(over, 0) << "the mages are still to come";
  RunFor(1000);
  removeMonsters();
  EXPECT_EQ(over, 1) << "neither the merchant nor the potion is waited for";
  for (InstanceItem* item : zone().Objects().AllItems()) zone().Objects().RemoveObject(*item);
  EXPECT_EQ(over, 1) << "a potion ends nothing where units come";
}

TEST_F(AbilityTest, AWaveThatHasBegunComesWholeAndTheNextWaitsForTheRegion) {
  Spawner().TotalLimit = 5;
  auto& spawners = *(*Scene->Regions)[0]->Abilities;
  // The same record is listed twice, so the region runs two triggers of five units each, due at
  // the same time.
  spawners.Add(Ref(spawners[0]));
  // Switches the region off at the first unit of the first wave. The other four still come, and
  // the second trigger must hold back.
  Nest().GetSpawnTriggers()[0]->OnSpawnUnit.Subscribe(
      [&](ZoneRegion& region, AbstractSpawnAbility&, InstanceZoneObject&) { region.SetEnable(false); });
  EXPECT_EQ(UnitsAfter(3000), 5);
  Nest().SetEnable(true);
  // The second wave was already due, so 50 ms are enough once the region is enabled.
  EXPECT_EQ(UnitsAfter(50), 10);
}

TEST_F(AbilityTest, CountsThoseWhoLive) {
  // The long dead time keeps the body in the zone, so a count of zero alive cannot come from the
  // unit having been removed.
  Unit(1).DeadTimeMS = 60'000;
  auto& record = Spawner();
  record.OnceCount = record.TotalLimit = 1;
  ASSERT_EQ(UnitsAfter(1000), 1);
  InstanceUnit& unit = **zone().Objects().AllUnits().begin();
  unit.Kill();
  EXPECT_TRUE(Nest().IsSpawnNoneAlive());
  // A unit that rises again counts as alive for its spawner once more.
  unit.StartRebirth(100, 0);
  RunFor(100);
  EXPECT_FALSE(Nest().IsSpawnNoneAlive());
  EXPECT_EQ(Nest().SpawnAliveCount(), 1);
}

// A wave of five is cut to the alive limit of 3, and no further one comes while those live.
// Removing them is not enough while the region is disabled.
TEST_F(AbilityTest, AWaveWaitsForTheRegionAndForTheLastOneToBeGone) {
  auto& record = Spawner();
  record.WithoutAlive = record.ResetOnWithoutAlive = true;
  record.AliveLimit = 3;
  EXPECT_EQ(UnitsAfter(3000), 3);
  Nest().SetEnable(false);
  RemoveUnits();
  EXPECT_EQ(UnitsAfter(3000), 0);
  Nest().SetEnable(true);
  EXPECT_EQ(UnitsAfter(1000), 3);
}

// With an interval of 0 there is one wave after the delay and no repetition by time. Each removal
// starts the 500 ms anew, so 450 ms later the zone is still empty.
TEST_F(AbilityTest, ASingleWaveComesAgainWhenTheLastOneIsGone) {
  auto& record = Spawner();
  record.IntervalMS = 0, record.StartTimeDelayMS = 500;
  record.ResetOnWithoutAlive = true;
  for (int32_t wave = 0; wave < 3; ++wave) {
    EXPECT_EQ(UnitsAfter(450), 0);
    EXPECT_EQ(UnitsAfter(2000), 5);
    RemoveUnits();
  }
}

// Two units added by hand fill the zone, so the single wave brings nobody at first. A failed
// attempt must not use it up: it succeeds when there is room, and then does not repeat.
TEST_F(AbilityTest, ASingleWaveThatBringsNobodyIsTriedAgain) {
  Scene->MaxUnit = 2;
  auto& record = Spawner();
  record.IntervalMS = 0, record.StartTimeDelayMS = 500, record.OnceCount = 1;
  Add(1, 1, {40, 40, 0}), Add(1, 1, {42, 40, 0});
  EXPECT_EQ(UnitsAfter(2000), 2);
  RemoveUnits();
  EXPECT_EQ(UnitsAfter(500), 1);
  EXPECT_EQ(UnitsAfter(2000), 1);
}

// The two templates take turns. Draws 0, 2 and 4 bring a unit, draws 1 and 3 fail at 0 percent. In
// the second wave draw 6 brings the fourth unit and draw 8 meets a full zone. Failed draws advance
// the index too, hence 10.
TEST_F(AbilityTest, AFullZoneAndAnUnluckyDrawOnlyFailTheAttempt) {
  Scene->MaxUnit = 4;
  const auto never = New<Editor::SpawnUnitAbilityData::SpawnUnit>();
  never->UnitTemplateID = 1, never->Percent = 0;
  Spawner().UnitTemplates->Add(never);
  EXPECT_EQ(UnitsAfter(1000), 3);
  EXPECT_EQ(UnitsAfter(1000), 4);
  EXPECT_EQ(Nest().GetSpawnTriggers()[0]->SpawnIndexer(), 10);
}

TEST_F(AbilityTest, AUnitThatIsRemovedAsItIsAddedIsNotWaitedFor) {
  Spawner().WithoutAlive = true;
  // Removes each unit while it is still being announced. A spawner that noted it as alive
  // afterwards would wait forever, and the second wave would not come.
  const EventToken cull =
      zone().OnUnitAdded.Subscribe([](InstanceZone&, InstanceUnit& unit) { unit.RemoveFromParent(); });
  EXPECT_EQ(UnitsAfter(1000), 0);
  zone().OnUnitAdded.Unsubscribe(cull);
  EXPECT_EQ(UnitsAfter(1000), 5);
}

// Four units in a square stand 5 apart around the region's centre at (20, 20), so each is 2.5 away
// on both axes.
TEST_F(AbilityTest, AWaveStandsInItsFormation) {
  auto& record = Spawner();
  record.OnceCount = 4, record.StartDirection = 1, record.UnitTag = "wave";
  record.TFormation = New<Zone::TeamFormation>();
  record.TFormation->TFormation = Zone::TeamFormation::Formation::Square;
  ASSERT_EQ(UnitsAfter(1000), 4);
  for (const InstanceUnit* unit : zone().Objects().AllUnits()) {
    EXPECT_EQ(std::pair(std::abs(unit->X() - 20), std::abs(unit->Y() - 20)), std::pair(2.5f, 2.5f));
    EXPECT_EQ(unit->Direction(), 1);
    EXPECT_EQ(unit->UnitTag, "wave");
  }
}

// The region reaches no further than x 28, so a guard beyond 42 must have walked toward the point.
TEST_F(AbilityTest, ASpawnedGuardMarchesAlongItsPath) {
  Unit(2, UnitType::TYPE_MONSTER);
  Point("goal", {45, 20, 0});
  auto& record = Spawner(2);
  record.TotalLimit = 1, record.StartPointName = "goal";
  ASSERT_EQ(UnitsAfter(1000), 1);
  const InstanceUnit* guard = *zone().Objects().AllUnits().begin();
  EXPECT_TRUE(RunUntil([&] { return guard->X() > 42; }));
}

// Items use the same wave size of five and must carry the record's force and lie within the
// region.
TEST_F(AbilityTest, SpawnsItems) {
  Item(3);
  auto& record = RegionWith<Editor::SpawnItemAbilityData>();
  record.ItemTemplates->Add(New<Editor::SpawnItemAbilityData::SpawnItem>());
  (*record.ItemTemplates)[0]->ItemTemplateID = 3;
  record.StartTimeDelayMS = 100, record.Force = 4;
  RunFor(100);
  ASSERT_EQ(zone().Objects().AllItemsCount(), 5);
  for (const InstanceItem* item : zone().Objects().AllItems()) {
    EXPECT_TRUE(item->Force() == 4 && Nest().IsInRegion(item->Position()));
  }
}

// Each portal's target lies inside the other one. Arriving there must not trigger the way back,
// even after three seconds. The stranger has another force and stays at 11.
TEST_F(AbilityTest, TransportsThatLeadToEachOtherDoNotBounce) {
  for (const auto& [name, next, x] : {std::tuple("a", "b", 10.0f), std::tuple("b", "a", 40.0f)}) {
    auto& portal = RegionWith<Editor::UnitTransportAbilityData>(name, {x, 10, 0}, 3);
    portal.NextPosition = next, portal.AcceptUnitTypeForAll = true, portal.AcceptForce = 1;
  }
  int32_t transports = 0;
  zone().OnUnitTransport.Subscribe([&](InstanceZone&, InstanceUnit&, Vector3) { ++transports; });
  InstanceUnit &traveller = Add(1, 1, {9, 10, 0}), &stranger = Add(1, 2, {11, 10, 0});
  RunFor(3000);
  EXPECT_EQ(std::tuple(transports, traveller.X(), stranger.X()), std::tuple(1, 40.0f, 11.0f));
}

TEST_F(AbilityTest, ATransportLeadsToTheFloorStraightAbove) {
  World = Voxel::DrawnWorlds::Draw(std::vector<std::string>(8, "========"));
  auto& ladder = RegionWith<Editor::UnitTransportAbilityData>("foot", {4.5f, 4.5f, 0}, 1);
  ladder.NextPosition = "head", ladder.AcceptUnitTypeForAll = ladder.AcceptForceForAll = true;
  // Start and target differ in height alone, so a transport that compared just X and Y would see
  // no distance to cover.
  Point("head", {4.5f, 4.5f, 4});
  const InstanceUnit& climber = Add(1, 1, {4.5f, 4.5f, 0});
  RunFor(3000);
  EXPECT_EQ(climber.Z(), 4);
}

// Two units stand within the gate from the start, one of them of the player type, but neither was
// added through AddPlayer with readiness. The real player begins outside and is moved in after a
// step.
TEST_F(AbilityTest, AGateToAnotherSceneTakesOnlyPlayersThatAreReady) {
  Unit(2, UnitType::TYPE_PLAYER);
  auto& gate = RegionWith<Editor::SceneTransportAbilityData>();
  gate.NextSceneID = 9, gate.AcceptForceForAll = true;
  std::vector<std::pair<uint32_t, int32_t>> gone;
  zone().OnPlayerTransportScene.Subscribe([&](InstancePlayer& player, InstanceFlag&, int32_t scene, const Text&) {
    gone.emplace_back(player.ID(), scene);
  });
  Add(1, 1, {18, 20, 0});
  Add(2, 1, {22, 20, 0}, "not ready");
  InstancePlayer& player = AddPlayer(2, 1, {50, 50, 0});
  Step();
  player.Transport({20, 20, 0});
  RunFor(1100);
  // One entry shows both that the others were ignored and that the player was not sent twice
  // during the 1100 ms.
  EXPECT_EQ(gone, (decltype(gone){{player.ID(), 9}}));
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
