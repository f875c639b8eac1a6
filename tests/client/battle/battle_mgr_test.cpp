/*
 * Plays whole battles through BattleMgr the way scripts do: a test fires events to enter, start,
 * pause or leave a battle, steps frames, and then looks at the simulation, the views and the
 * events it heard. The manager holds one battle at a time and falls back to an idle battle after a
 * stage. Requests made during a step wait until it has ended. Most tests use the BattleTest
 * fixture, while the others build a BattleWorld of their own to change its data or to run the same
 * fight twice.
 */
#include <numeric>

#include "battle_test.h"
#include "client/battle/guaji_scene.h"
#include "client/battle/sample_battle.h"
#include "client/battle/view/object_kinds.h"
#include "client/events/event_manager.h"
#include "core/time/clock.h"
#include "engine/pictures/capture.h"
#include "engine/platform/application.h"
#include "engine/view/camera.h"
#include "files/join_inside.h"
#include "lua/callback.h"
#include "lua/script_error.h"
#include "support/core/log_recorder.h"
#include "voxel/world/voxel_world_manager.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/host/kinds/player/instance_player.h"

namespace QuarnCore::Client::Battles {
namespace {

TEST_F(BattleTest, ScriptsEnterAStagePauseItGetTheResultAndFallBackToTheIdleBattle) {
  Hear("Event.Battle.battleResult");
  // The script leaves the battle from within the result event, while the battle's own step is
  // still running.
  Run(R"(EventManager.Subscribe("Event.Battle.battleResult", function() fire("Event.Battle.ExitBattle") end))");
  EXPECT_FALSE(Manager->CameraRoot->Active());
  // The fight type is kept in eight bits: 257 is reported as 1 in the result below.
  Enter(1, 257);
  EXPECT_TRUE(Manager->CameraRoot->Active());
  EXPECT_EQ(Manager->CurBattle->FileName, "meadow");
  EXPECT_EQ(Manager->UnitRoot->GetTransform()->LocalPosition(), Vector3(-32, 28.5f, 0));
  ASSERT_TRUE(FramesUntil([&] { return View("2")->ZoneUnit()->HP() < 100; }));

  Run("fire('Event.Battle.SetPauseBattle', {isPause = true})");
  const auto wolf = View("2")->ZoneUnit();
  const int32_t hp = wolf->HP();
  // Frames go by, but the simulation and the animations stand still. The numbers already on the
  // screen are kept as well.
  Frames(60);
  EXPECT_EQ(wolf->HP(), hp);
  EXPECT_EQ(View("1")->Anim->TimeScale, 0);
  EXPECT_FALSE(Manager->Num->Nums.empty());

  Run("fire('Event.Battle.SetPauseBattle', {isPause = false})");
  ASSERT_TRUE(FramesUntil([&] { return wolf->HP() == 0; }));
  // A weak reference, so that the test does not itself keep the battle alive and can see that it
  // is released.
  const WeakRef<AbstractBattle> fought = Manager->CurBattle->Battle;
  Simulation().GameOver(1, "");
  Frames(2);
  EXPECT_EQ(TakeHeard(), Texts{"battleResult winForce=1 fightType=1"});
  EXPECT_TRUE(fought.expired());
  EXPECT_TRUE(As<GuaJiZone>(Manager->CurZone));
  EXPECT_EQ(Manager->BattleSceneId, 12);
  EXPECT_EQ(View("1")->Transform()->Parent()->Name(), "Idle");
  EXPECT_EQ(View("1")->ZoneUnit()->TemplateID(), kNpc) << "the idle formation is not placed";
}

TEST_F(BattleTest, WhatIsAskedDuringAStepIsDoneAfterItInOrder) {
  Run(R"(EventManager.Subscribe("Event.Battle.battleResult", function()
    fire("Event.Battle.ExitBattle")
    fire("Event.Battle.EnterBattle", {id = 1.9, fightType = 3})
    fire("Event.Battle.StartBattle")
    fire("Event.Battle.SetPauseBattle", {isPause = true})
    note(BattleUtil.GetAllUnits().Count)
  end))");
  Enter();
  Simulation().GameOver(2, "");
  Frames();
  // The four requests were made inside the old battle's step. They are carried out after it in the
  // order they were fired, so the pause applies to the new battle.
  EXPECT_EQ(TakeNotes(), "1") << "the old battle stands until its step has ended";
  EXPECT_EQ(Manager->CurBattle->BattleType, 3);
  EXPECT_EQ(Manager->BattleSceneId, 11);
  EXPECT_TRUE(Manager->Num->isPause);
  Frames();
  EXPECT_TRUE(View("1")) << "a battle that is paused from its beginning shows who will fight";
}

TEST_F(BattleTest, AScriptMayDestroyTheManagerInAStep) {
  Enter();
  const WeakRef<AbstractBattle> battle = Manager->CurBattle->Battle;
  // Destroys the object whose step is running. What remains of that step has to manage without it,
  // and the battle must still be released.
  const BusSubscription onResult("Event.Battle.battleResult", [&](const Any&) { DestroyNow(Manager->Owner()); });
  Simulation().GameOver(1, "");
  Frames();
  EXPECT_TRUE(battle.expired());
  EXPECT_FALSE(BattleMgr::Instance());
}

TEST_F(BattleTest, AUnitCastsInAPauseWhileTheOthersStand) {
  // Set before Enter, which reads the slots when the battle is built.
  Run("heroes = {{1, 60001}}");
  Enter();
  // Waits until the wolf is on its way, so that standing still in the pause means something.
  ASSERT_TRUE(FramesUntil([&] { return Unit("2").X() < 36.5f; }));
  Run("fire('Event.Battle.SetPauseBattle', {isPause = true})");
  const Vector3 wolfsPlace = Unit("2").Position();

  // An unknown unit is ignored. The throw that follows costs the wolf health while its position
  // stays the same, so the world moves for the caster alone.
  Manager->DoPauseSkill(9999, kThrow);
  Manager->DoPauseSkill(Unit("1").ID(), kThrow);
  Frames(20);
  EXPECT_EQ(View("2")->ZoneUnit()->HP(), 90);
  EXPECT_EQ(Unit("2").Position(), wolfsPlace);

  // The second throw is begun but gets no frame before the pause ends. It must be dropped with
  // that pause, or the wolf would fall below 90 in the next one.
  Manager->DoPauseSkill(Unit("1").ID(), kThrow);
  Run("fire('Event.Battle.SetPauseBattle', {isPause = false})");
  Run("fire('Event.Battle.SetPauseBattle', {isPause = true})");
  Frames(20);
  EXPECT_EQ(View("2")->ZoneUnit()->HP(), 90) << "a skill of the pause before went on in the next";
}

// One wolf sleeps, and another comes after a second.
void AddWolves(Game3D::Host::TestZone& data) {
  constexpr int32_t kWolf = Support::BattleWorld::kWolf;
  // Placed in the scene but disabled, so it has to stay paused whatever the pauses do to the
  // others.
  data.SceneUnit("sleeper", kWolf, 2, {29, 31, 0}).Enable = false;
  const auto wave = New<Editor::SpawnUnitAbilityData>();
  wave->UnitTemplates->Add(New<Editor::SpawnUnitAbilityData::SpawnUnit>());
  (*wave->UnitTemplates)[0]->UnitTemplateID = kWolf;
  wave->StartTimeDelayMS = 1000;
  // One wolf at a time and one in all, so the wave brings a single latecomer.
  wave->OnceCount = wave->TotalLimit = 1;
  wave->Force = 2;
  data.Region("gate", {31, 28, 0}, 1).Abilities->Add(wave);
}

TEST(PausedBattle, AFightGoesAsItWouldWithoutItsPauses) {
  const auto fight = [](int pauseFrames) {
    // Starts both fights at the same moment, so that nothing taken from the clock can make them
    // differ.
    const ManualClock seed(Clock::UnixEpochTicks);
    Support::BattleWorld world(AddWolves);
    world.Hear("Event.Battle.UnitHitEvent");
    world.Enter();
    for (int frame = 0; frame < 100; ++frame) {
      // Both runs fire the same pause events; they differ only in the frames spent paused. The
      // second run has twelve pauses of seven frames, 84 more than the first, and one live frame
      // follows in each round of either run.
      if (frame % 9 == 0) world.Run("fire('Event.Battle.SetPauseBattle', {isPause = true})");
      world.Frames(frame % 9 == 0 ? pauseFrames : 0);
      world.Run("fire('Event.Battle.SetPauseBattle', {isPause = false})");
      world.Frames();
    }
    return world.TakeHeard();
  };
  const auto hits = fight(0);
  // Guards against two empty lists comparing as equal.
  EXPECT_GT(hits.size(), 5u);
  EXPECT_EQ(fight(7), hits);
}

TEST(PausedBattle, OnlyAPauseSkillActsAndTheSleepersSleepOn) {
  Support::BattleWorld world(AddWolves);
  const auto pause = [&](const std::string& isPause) {
    world.Run("fire('Event.Battle.SetPauseBattle', {isPause = " + isPause + "})");
  };
  // Tells how many milliseconds the simulation advances over some frames, whatever the frames
  // themselves last.
  const auto passes = [&](int frames) {
    const int64_t before = world.Simulation().PassTimeMS();
    world.Frames(frames);
    return world.Simulation().PassTimeMS() - before;
  };
  world.Run("heroes, monsters = {{1, 60001}}, {{2, 60001}}");
  world.Enter();
  pause("true");
  EXPECT_EQ(passes(60), 0);

  world.Manager->DoPauseSkill(world.Unit("1").ID(), Support::BattleWorld::kThrow);
  const int64_t played = passes(20);
  EXPECT_GT(played, 0);
  // A frame is worth 50 ms, so 20 of them would make 1000. Less than 900 shows that time stops
  // again when the skill ends, not when the frames do.
  EXPECT_LT(played, 900);
  EXPECT_EQ(passes(20), 0) << "the skill has ended";
  EXPECT_EQ(world.View("1")->Anim->TimeScale, 0);
  EXPECT_EQ(world.Unit("sleeper").CurrentHP(), 90);

  pause("false");
  EXPECT_EQ(passes(1), 50);
  // Ending the pause wakes only those whom the pause had stopped; the sleeper was paused before
  // and remains so.
  EXPECT_TRUE(world.Unit("sleeper").IsPaused());
  EXPECT_FALSE(world.Unit("1").IsPaused() || world.Unit("2").IsPaused());
  // The wave's delay counts in simulation time, so its wolf still arrives after the pause and
  // attacks.
  EXPECT_TRUE(world.StepUntil([&] { return world.Unit("1").CurrentHP() < 100; }, 0.05f)) << "the late one bites";
  EXPECT_EQ(world.TakeFailures(), std::vector<std::string>());
}

TEST_F(BattleTest, ABattleCarriesTheRestOfAFrameOverToItsNextAlone) {
  // Returns the simulated milliseconds of each frame separately, so that a carried rest shows up
  // in the frame where it falls due.
  const auto steps = [&](int frames, float seconds) {
    std::vector<int64_t> lengths;
    for (int frame = 0; frame < frames; ++frame) {
      const int64_t before = Simulation().PassTimeMS();
      Step(1, seconds);
      lengths.push_back(Simulation().PassTimeMS() - before);
    }
    return lengths;
  };
  const auto pause = [](const std::string& isPause) {
    Run("fire('Event.Battle.SetPauseBattle', {isPause = " + isPause + "})");
  };
  using Lengths = std::vector<int64_t>;
  EnterPeace();
  const Lengths odd = steps(60, 0.01667f);
  // Sixty frames of 16.67 ms make 1000.2. Cutting each one to 16 would lose 40 ms over the second.
  EXPECT_EQ(std::accumulate(odd.begin(), odd.end(), int64_t{0}), 1000);
  Run("fire('Event.Battle.StartBattle')");
  EXPECT_EQ(steps(20, 0.05f), Lengths(20, 50));

  // 16 of the 16.8 ms are played and 0.8 is carried. The paused frames play nothing and add
  // nothing to the rest, so the next frame has 0.8 + 16.3 = 17.1 and plays 17. Then 0.1 + 16.8
  // gives 16 and leaves 0.9.
  EXPECT_EQ(steps(1, 0.0168f), Lengths{16});
  pause("true");
  EXPECT_EQ(steps(3, 0.0168f), Lengths(3, 0));
  pause("false");
  EXPECT_EQ(steps(1, 0.0163f), Lengths{17});
  EXPECT_EQ(steps(1, 0.0168f), Lengths{16});
  // The new battle starts without the rest of 0.9; with it, the next frame would reach 17.2 and
  // play 17.
  Run("fire('Event.Battle.StartBattle')");
  EXPECT_EQ(steps(1, 0.0163f), Lengths{16});
}

TEST_F(BattleTest, ACaptureShowsUnitsWhereTheyWereAStepBeforeWithBarsAndNumbers) {
  // Lists what the screen would draw now and keeps the items wanted; colours serve to tell the
  // knight and the health bars apart.
  const auto drawn = [](const std::function<bool(const Engine::DrawItem&)>& wanted) {
    Engine::DrawList items = Engine::Capture::ListScreen();
    std::erase_if(items, std::not_fn(wanted));
    return items;
  };
  const auto painted = [&](Engine::Color color) { return drawn([=](auto& item) { return item.Paint == color; }); };
  Enter();
  ASSERT_TRUE(FramesUntil([&] { return Unit("1").X() > 28.5f; }));
  const Vector3 before = Unit("1").Position();
  Frames();
  // The last step must move the knight by more than 0.05 units, or 2.4 pixels. Otherwise the
  // tolerance of one pixel below could not tell the place before the step from the place after it.
  ASSERT_GT(Unit("1").X(), before.X + 0.05f);

  constexpr float kPixelsAUnit = 48;
  // 32 and 28.5 are the offsets of UnitRoot. A unit at x = 29 is drawn at 540 - 3 × 48 = 396.
  // Height is subtracted from z because the simulation's y runs down the screen, as pixels do.
  const Vector2 expected(540 + (before.X - 32) * kPixelsAUnit, 960 - (before.Z - before.Y + 2 + 28.5f) * kPixelsAUnit);
  const Engine::DrawList knights = painted({0, 0, 1, 1});
  ASSERT_EQ(knights.size(), 1u);
  EXPECT_NEAR(knights[0].Box.X + knights[0].Box.Width / 2, expected.X, 1);
  EXPECT_NEAR(knights[0].Box.Y + knights[0].Box.Height / 2, expected.Y, 1);
  const auto id = static_cast<int32_t>(Unit("1").ID());
  EXPECT_NEAR(Manager->GetUnitPos(id).Y, expected.Y, 1);
  // The head is taken 1.8 units above the feet, which is 86.4 pixels nearer the top. An unknown
  // unit yields the zero vector.
  EXPECT_NEAR(Manager->GetUnitHeadPos(id).Y, expected.Y - 1.8f * kPixelsAUnit, 1);
  EXPECT_EQ(Manager->GetUnitPos(9999), Vector3());

  ASSERT_TRUE(FramesUntil([&] { return View("2")->ZoneUnit()->HP() == 65; }));
  // The picture lags the simulation by a step, so the bar needs one more frame to show the 65.
  Frames();
  EXPECT_EQ(painted({0, 1, 0, 1}).size(), 1u);
  ASSERT_EQ(painted({1, 0, 0, 1}).size(), 1u);
  // The red bar is the wolf's; a full one would be one unit wide, so 65 of 100 makes 31.2 pixels.
  EXPECT_NEAR(painted({1, 0, 0, 1})[0].Box.Width, 0.65f * kPixelsAUnit, 0.1);
  EXPECT_FALSE(drawn([](auto& item) { return item.Runs.size() >= 3 && item.Runs[2].Picture.Source; }).empty());
}

TEST_F(BattleTest, SlotsFillTheNumberedPlacesOfACopyOfTheScene) {
  Run("heroes, monsters = {{2, 2}, {2, 3}}, {}");
  Enter();
  // A numbered place that no slot fills is emptied by setting its template to 0, and so no unit
  // appears there.
  EXPECT_EQ((*Manager->CurSceneData->Units)[0]->UnitTemplateID, 0);
  EXPECT_FALSE(View("1"));
  EXPECT_EQ(View("2")->ZoneUnit()->TemplateID(), kWolf);

  // Without any slots the scene's own units stand in their places. That "1" is an NPC again shows
  // that the 0 above was written to a copy and not to the loaded scene.
  Run("heroes = {}");
  Enter();
  EXPECT_EQ(View("1")->ZoneUnit()->TemplateID(), kNpc);
  EXPECT_EQ(Manager->GetAllUnits()->Count(), 1);
  EXPECT_EQ(Manager->GetAllUnits()->At(static_cast<int32_t>(Unit("1").ID())), kNpc);
  EXPECT_FALSE(Manager->CurBattle->GetUnit(static_cast<int32_t>(Manager->CurBattle->Actor->ZoneObject->ObjectID())));
  TakeFailures();  // of the place without a template
}

TEST_F(BattleTest, TheIdleBattleSpawnsAsManyKindsAsItsGroupHasUpToThree) {
  const auto spawned = [&](int32_t stage) {
    // A fight type of 0 enters the idle battle of the stage.
    Enter(stage, 0);
    std::vector<int32_t> ids;
    const auto spawner = (*Manager->CurSceneData->Regions)[1]->GetAbilityOf<Editor::SpawnUnitAbilityData>();
    for (const auto& entry : *spawner->UnitTemplates) ids.push_back(entry->UnitTemplateID);
    return ids;
  };
  // The first three entries are filled from the group of the stage. With two kinds the third is
  // set to 0; with three it is filled too. The wolf in the fourth entry is left alone.
  EXPECT_EQ(spawned(7), (std::vector{kNpc, kNpc, 0, kWolf}));
  EXPECT_EQ(spawned(8), (std::vector{kNpc, kNpc, kNpc, kWolf}));

  // The idle battle shows no numbers. Leaving the main interface ends it, after which the script
  // gets nil instead of a list of units.
  Manager->PlayNum(5, {});
  EXPECT_TRUE(Manager->Num->Nums.empty());
  Run("fire('Event.View.MainInterfaceView', {IsEnter = false}) note(BattleUtil.GetAllUnits())");
  EXPECT_EQ(TakeNotes(), "nil");
}

TEST_F(BattleTest, AHitAfterWhichAScriptChangesTheFieldShowsNoNumberInTheNewOne) {
  Ref<Engine::SceneObject> next;
  const BusSubscription atAHit("Event.Battle.UnitHitEvent", [&](const Any&) {
    // Copies the manager's object in the middle of a hit, so another manager with a field of its
    // own exists before the hit's number is shown. The check on `next` keeps later hits from
    // copying again.
    if (!next) next = Manager->Owner()->Copy();
  });
  LogRecorder log;
  Enter();
  EXPECT_TRUE(FramesUntil([&] { return next != nullptr; }));
  EXPECT_EQ(log.TakeErrors(), Texts());
  EXPECT_TRUE(next->Get<BattleMgr>()->Num->Nums.empty());
}

TEST_F(BattleTest, AStageWithoutASceneLeavesNoBattleAndABadPayloadIsTheScriptsError) {
  // The fields are stage, fight type and the scene id that remains set after the failure.
  for (const auto& [stage, fightType, scene] : {std::tuple(1203, 1, 666666), {1203, 0, 90002}, {2, 1, 0}}) {
    // Enters a good battle first, so that the failure has one to clear away.
    Enter();
    EXPECT_THROW(Enter(stage, fightType), Lua::ScriptError);
    EXPECT_EQ(Manager->BattleSceneId, scene);
    EXPECT_FALSE(Manager->CurBattle);
  }
  // The error passes through the event to the script that fired it, where pcall can catch it and
  // read its message.
  Run(R"(note(select(2, pcall(fire, "Event.Battle.EnterBattle", {id = 1203, fightType = 1})):match("no row 1203")))");
  EXPECT_EQ(TakeNotes(), "no row 1203");
  Run(R"(note(select(2, pcall(fire, "Event.Battle.StartBattle")):match("No battle has been entered")))");
  EXPECT_EQ(TakeNotes(), "No battle has been entered");
  // The inner parentheses cut the results of pcall down to its first. A text as id and a missing
  // payload are errors, but a pause event without a payload is accepted.
  Run(R"(note((pcall(fire, "Event.Battle.EnterBattle", {id = "1"})), (pcall(fire, "Event.View.MainInterfaceView")),
              (pcall(fire, "Event.Battle.SetPauseBattle"))))");
  EXPECT_EQ(TakeNotes(), "false false true");
}

TEST_F(BattleTest, AScriptLearnsThatItsBattleCannotStartAndMayTryAgain) {
  // Keeps the working slots in `good` and makes functions that return a given value, so that the
  // script's source of slots can be broken and then restored.
  Run("function slotsOf(made) return function() return made end end good = battleCtrl.GetHeroesByArrangement()");
  Run("battleCtrl.GetHeroesByArrangement = slotsOf({7})");
  EXPECT_THROW(Enter(), Lua::ScriptError);
  Run("battleCtrl.GetHeroesByArrangement = slotsOf(good)");

  // This must be the same object that the next Enter reads, or changing the terrain's name here
  // would have no effect on it.
  const auto scene = Manager->Templates->LoadScene(11, true, false, false);
  const Text terrain = std::exchange(scene->VoxelFileName, "/none.voxw");
  EXPECT_THROW(Enter(), Lua::ScriptError);
  // A frame without a battle has to pass quietly after the failure, before the restored scene is
  // tried.
  Frames();
  scene->VoxelFileName = terrain;
  Enter();
  EXPECT_TRUE(View("1"));
}

TEST_F(BattleTest, TheIdleSceneScrollsAtTheZonesWordAndAgainAfterABattle) {
  const auto idle = Manager->SceneRoot->Get<GuaJiScene>();
  const auto places = [&] {
    std::vector<float> all;
    for (const auto& piece : *idle->Scenes) all.push_back(piece->GetTransform()->LocalPosition().X);
    return all;
  };
  // The second round shows that entering anew puts the pieces back to their first places and that
  // scrolling can start again.
  for (int round = 0; round < 2; ++round) {
    Enter(7, 0);
    EXPECT_EQ(places(), (std::vector<float>{0, -6, -12}));
    // The word alone is not enough; the command needs its "guaji" in front.
    Send(New<Zone::ScriptCommandEvent>("run"));
    EXPECT_FALSE(idle->IsRun);
    Send(New<Zone::ScriptCommandEvent>("guaji run"));
    Frames(4);
    // The pieces move 2 units a frame, so -6 and -12 become 2 and -4 after four frames. The first
    // would be at 8 and has been set back by the 18 units that the three pieces cover.
    EXPECT_EQ(places(), (std::vector<float>{-10, 2, -4}));
    Run("fire('Event.Battle.SetPauseBattle', {isPause = true})");
    Frames();
    EXPECT_EQ(places(), (std::vector<float>{-10, 2, -4}));
    Run("fire('Event.Battle.SetPauseBattle', {isPause = false})");
    // This longer command stops the scrolling, so the places hold although the pause is over.
    Send(New<Zone::ScriptCommandEvent>("guaji run battle"));
    Frames();
    EXPECT_EQ(places(), (std::vector<float>{-10, 2, -4}));
  }
}

TEST(TestBattles, TheProgramsArgumentNamesTheScene) {
  Ref<Voxel::Data::VoxelWorld> ground;
  Ref<Editor::SceneData> scene;
  // Keeps the generated terrain and scene, so that the terrain can later be cached under the name
  // by which the battle asks for it.
  Support::BattleWorld world([&](auto& data) { data.Unit(200), ground = data.World, scene = data.Scene; });
  const auto start = [&] {
    const auto object =
        world.Make(R"(<object name="Test"><component class="Code.BattleView.SampleBattle" UnitRoot="."/></object>)");
    world.Frames(2);
    return object->Get<SampleBattle>()->Battle;
  };
  // Without the program's argument no battle is made, and one failure is reported.
  EXPECT_FALSE(start());
  EXPECT_EQ(world.TakeFailures().size(), 1u);

  // The terrain is put into the cache under its full path, so no file has to exist. The first
  // character of the stored name is dropped before the two parts are joined.
  const std::string terrain = IO::JoinInside("file://" + world.Data.Root() + "/..", scene->VoxelFileName->substr(1));
  Voxel::Data::VoxelWorldManager::Instance().CacheAll({{terrain, ground}});
  Engine::ApplicationSettings settings = Engine::Application::Settings();
  settings.Arguments = {"client", "-CustomArgs:ResPath=" + world.Data.Root() + ";MapID=11"};
  Engine::Application::Open(settings);
  const Ref<HollenBattle> battle = start();
  ASSERT_TRUE(battle);
  EXPECT_EQ(battle->Actor->ZoneObject->TemplateID(), 200);
  EXPECT_EQ(battle->GetAllUnits()->Count(), 1);
}

TEST_F(BattleTest, TheActorIsReadyAndScriptsCanReadSkillsAndBuffs) {
  Enter();
  // The actor is not ready right after entering; some frames must pass first.
  EXPECT_TRUE(FramesUntil([&] { return Simulation().Objects().GetPlayerByUUID("ACTOR")->IsReady(); }));

  LayerUnit& knight = *View("1")->ZoneUnit();
  const auto buff = New<Game3D::Slave::BuffState>(New<Zone::BuffTemplate>(), knight, 7, false);
  // Of 1000 ms, 250 have gone by, so the script reads 750 as the time left.
  buff->Sync(2, 3, 1000, 250);
  Lua::Machine& scripts = Scripts();
  const auto read = scripts.Load(
      "return function(s, b) s.CurrentActionID = 3 note(s.IsActive, s:NextAction(), b.SenderID, b.LeftTimeMS) end",
      "read");
  // The loaded script returns a function, which is wrapped so that C++ objects can be passed to
  // it. The 3 it writes is then read back from the skill itself.
  Lua::Callback<void(Ref<Game3D::Slave::SkillState>, Ref<Game3D::Slave::BuffState>)>(
      read->Call({})[0].As<Ref<Lua::Function>>())(knight.GetSkillState(kSlash), buff);
  EXPECT_EQ(TakeNotes(), "true 0 7 750");
  EXPECT_EQ(knight.GetSkillState(kSlash)->CurrentActionID, 3);
}

}  // namespace
}  // namespace QuarnCore::Client::Battles
