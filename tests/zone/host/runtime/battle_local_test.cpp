/*
 * Runs a battle with the zone and its mirror in one process, and checks that what one side does
 * arrives at the other. A test first sets up templates, start regions and scene units, because
 * Start builds the battle from them and plays the first frame. After that each Frame announces the
 * elapsed time and then updates. The last test needs no battle and looks at the factories and the
 * root path they share.
 */
#include <filesystem>

#include "support/zone_host/zone_test.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/host/runtime/battle_local.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/unit/movement/zero_gravity_fly.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/slave_factory.h"

namespace QuarnCore::Game3D::Host {

namespace {

class LocalBattleTest : public ZoneTest {
 protected:
  void Start(int32_t force, int32_t actorTemplate) {
    Prepare();
    battle = std::make_unique<BattleLocalPlaySingle>(DataRoot, Scene, force, actorTemplate);
    Frame(30);
  }
  void Frame(int32_t intervalMS) {
    battle->BeginUpdate(intervalMS);
    battle->Update();
  }
  // Null when the battle has no actor, as in a scene without a start region.
  InstancePlayer* Actor() { return battle->Zone().Objects().GetPlayerByUUID("ACTOR"); }
  void TearDown() override {
    // Watches the zone without owning it. It must be gone once the battle is, so an owner left
    // behind, such as a cycle of references, fails the test.
    const WeakRef<EditorScene> ended = Hold(battle->Zone());
    battle->Dispose();
    battle = nullptr;
    EXPECT_TRUE(ended.expired());
    ZoneTest::TearDown();
  }

  std::unique_ptr<BattleLocalPlaySingle> battle;
};

TEST_F(LocalBattleTest, TheMirrorsActorWalksWhereItsActionsSendTheZones) {
  Unit(1, UnitType::TYPE_MONSTER);
  StartRegion("red", {10, 10, 0}, 1);
  StartRegion("blue", {30, 30, 0}, 2);
  Start(2, 1);
  ASSERT_TRUE(Actor() && battle->Actor());
  EXPECT_EQ(battle->Actor()->ObjectID(), Actor()->ID());
  // The actor is a player although its template is a monster, and the shared template must not be
  // altered for that.
  EXPECT_EQ(Unit(1).UType, UnitType::TYPE_MONSTER);
  EXPECT_EQ(Actor()->Force(), 2);

  battle->SendAction(New<Zone::UnitAttackToAction>(0, 36.0f, 30.0f, 0.0f, false));
  // Every other frame passes 0, which still counts as 30 ms. With the frame in Start that makes 61
  // * 30 = 1830 ms.
  for (int32_t i = 0; i < 60; ++i) Frame(i % 2 == 0 ? 0 : 30);
  EXPECT_EQ(battle->Zone().PassTimeMS(), 61 * 30);
  EXPECT_GT(Actor()->X(), 33);
  EXPECT_NEAR(battle->Actor()->Position().X, Actor()->X(), 0.1);
  EXPECT_GT(battle->RecvPackages(), 0);
}

TEST_F(LocalBattleTest, AnActorThatTheClientMovesIsWhereItReports) {
  std::vector<std::string> rows(40, std::string(40, '.'));
  // Marks the spot where the transports below set the actor down at heights 0 and 4.
  rows[30][30] = '=';
  World = Voxel::DrawnWorlds::Draw(rows);
  Unit(1);
  StartRegion("red", {10, 10, 0}, 1);
  Start(1, 1);
  battle->Layer().ActorSyncMode = Zone::SyncMode::MoveByClient_PreSkillByClient;
  Slave::LayerPlayer& mirrored = *battle->Actor();
  mirrored.SendReady();
  Frame(30);
  for (int32_t i = 0; i < 30; ++i) {
    mirrored.SendUnitAxisAngle(0, 1, 0);
    Frame(30);
  }
  EXPECT_GT(mirrored.X(), 13);
  mirrored.SendUnitAxisAngle(0, 0, 0);
  // Gives the last report time to reach the zone, which then has exactly the client's position and
  // not one of its own reckoning.
  for (int32_t i = 0; i < 2; ++i) Frame(30);
  EXPECT_EQ(Actor()->Position(), mirrored.Position());
  EXPECT_EQ(Actor()->CurrentActionStatus(), UnitActionStatus::Idle);

  // Here the zone moves the actor, and the client has to accept it instead of reporting its old
  // place back. The second and third rounds change only the height.
  for (const float floor : {0, 4, 0}) {
    Actor()->Transport({30, 30, floor});
    for (int32_t i = 0; i < 3; ++i) Frame(30);
    EXPECT_EQ(mirrored.Position(), Vector3(30, 30, floor));
    EXPECT_EQ(Actor()->Position(), Vector3(30, 30, floor));
  }
}

TEST_F(LocalBattleTest, WithoutARegionOfItsForceTheActorStartsAtTheFirstThatHasATemplate) {
  Unit(7);
  StartRegion("unknown actor", {10, 10, 0}, 1);
  const auto start = StartRegion("sky", {30, 30, 0}, 3).GetAbilityOf<Editor::PlayerStartAbilityData>();
  start->TestActorTemplateID = 7;
  start->FlyOpt = New<Zone::ZeroGravityFlyOpt>();
  // No region has force 2. The first names no template and is passed over, so the actor takes
  // template 7, force 3 and the flight options from the second.
  Start(2, 0);
  ASSERT_TRUE(Actor());
  EXPECT_EQ(Actor()->Force(), 3);
  EXPECT_TRUE(Actor()->Movement().IsZeroGravityFlyStarted());
}

TEST_F(LocalBattleTest, TheMirrorGetsACopyOfAUnitsRecord) {
  Unit(2);
  SceneUnit("statue", 2, 1, {5, 5, 0});
  Start(1, 1);
  EXPECT_FALSE(Actor());
  const auto own = battle->Zone().Objects().GetUnitByName("statue")->GenSyncUnitInfo(true);
  const auto add = New<Zone::AddUnitEvent>(own);
  // Both sides share memory, so the handler swaps the record in the event for a copy, fields
  // included. Otherwise changes in the mirror would reach the zone's own data.
  battle->OnEventHandler({add});
  EXPECT_NE(add->Sync, own);
  EXPECT_NE(add->Sync->fields, own->fields);
  EXPECT_EQ(add->Sync->Name, own->Name);
}

TEST(HostFactory, TheDefaultKeepsTheRootThatIsSetAndTheLastOneMadeWins) {
  // The root is global, so it is put back at the end for the sake of other tests.
  const std::string before = ZoneHostFactory::GameEditorRoot();
  Slave::ZoneSlaveFactory::SetGameEditorRoot("/data");
  ZoneHostFactory& plain = ZoneHostFactory::Factory();
  EXPECT_EQ(ZoneHostFactory::GameEditorRoot(), "/data");
  {
    // Takes over as the factory while it lives, and the earlier one returns when the block ends.
    const InForce<SimpleZoneHostFactory> own("/other");
    EXPECT_EQ(&ZoneHostFactory::Factory(), &own);
    EXPECT_EQ(Slave::ZoneSlaveFactory::GameEditorRoot(), "/other");
  }
  EXPECT_EQ(&ZoneHostFactory::Factory(), &plain);
  ZoneHostFactory::SetGameEditorRoot(before);
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
