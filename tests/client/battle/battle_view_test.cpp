/*
 * Plays battles in a test world and checks what the player would see: clips, effects, flying
 * numbers and head bars. Most cases enter a battle, let it run or push simulation messages into
 * its layer, step some frames and then read the scene objects and widgets. EnterPeace is for cases
 * that need units standing still; those that must alter the game data first build their own
 * BattleWorld. In a BattleTest case, expected errors have to be fetched with TakeFailures, because
 * TearDown demands that none are left.
 */
#include <numbers>

#include "battle_test.h"
#include "client/battle/hud/head_bar_ui.h"
#include "client/battle/view/object_kinds.h"
#include "engine/ui/packages/package.h"
#include "engine/ui/widgets/controls.h"
#include "engine/ui/widgets/labels.h"
#include "engine/ui/widgets/list.h"
#include "engine/ui/world_panel.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/events/zone_events.h"

namespace QuarnCore::Client::Battles {
namespace {

namespace Ui = Engine::Ui;

// A positive hp is damage, a negative one healing.
Ref<Zone::UnitHitEvent> HitOn(const Ref<HollenBattleUnit>& view, int32_t hp) {
  const auto hit = New<Zone::UnitHitEvent>(view->ZoneObject->ObjectID());
  hit->hp = hp;
  return hit;
}

// With a timeMS of 0 the effect lasts as long as its clip.
Ref<Zone::LaunchEffect> Spark(bool bound, int32_t timeMS) {
  const auto effect = New<Zone::LaunchEffect>();
  effect->Name = "Spark";
  effect->BindBody = bound;
  effect->BindPartName = "headPoint";
  effect->EffectTimeMS = timeMS;
  return effect;
}

// The names of the pictures that a word shows.
std::string PicturesOf(const BattleNumberMgr::NumNuit& word) {
  std::string names;
  for (const std::string& url :
       word.go->Get<Ui::WorldPanel>()->Content()->Find<Ui::RichLabel>("content")->PictureUrls()) {
    names += url.substr(url.rfind('/') + 1) + " ";
  }
  return names;
}

TEST_F(BattleTest, AUnitPlaysTheAnimationOfEachStateAndTheWinnersCheer) {
  Hear("Event.Battle.UnitDropItemEvent");
  Enter();
  const auto knight = View("1"), wolf = View("2");
  EXPECT_TRUE(FramesUntil([&] { return ClipOf(knight) == "walk"; }));
  EXPECT_TRUE(FramesUntil([&] { return ClipOf(knight) == "slash"; }));
  // The wolf is mirrored by a negative X scale on its model alone; its head keeps a scale of one,
  // or the bar there would be mirrored too.
  EXPECT_EQ(wolf->ModelTransform()->LocalScale(), Vector3(-1, 1, 1));
  EXPECT_EQ(wolf->HeadTransform()->Scale(), Vector3::One);
  EXPECT_TRUE(FramesUntil([&] { return ClipOf(wolf) == "die"; }));
  EXPECT_TRUE(TakeHeard().at(0).starts_with("UnitDropItemEvent ID=3 X="));

  // The end of the game reaches both views, but only the living one may change its clip.
  Send(New<Zone::GameOverEvent>(1, ""));
  Frames(3);
  EXPECT_EQ(ClipOf(knight), "win");
  EXPECT_EQ(ClipOf(wolf), "die");
}

TEST(Deaths, TheDeadLieAndTheRebornStandWithABar) {
  // A dead time of 100 seconds keeps the body in place until the rebirth.
  Support::BattleWorld world([](auto& data) { data.Unit(Support::BattleWorld::kNpc).DeadTimeMS = 100'000; });
  world.Run("heroes, monsters = {{1, 60001}}, {{2, 60001}}");
  world.Enter();
  const auto view = world.View("1");
  const auto clip = [&] { return view->Anim->Playing(0)->Played->Name; };
  const auto hasBar = [&] { return !view->HeadObject->Get<Ui::WorldPanel>()->Content()->IsDisposed(); };
  const auto gameOver = New<Zone::GameOverEvent>(1, "");
  // The second round proves that a rebirth restores all that a death took: the idle clip, the bar
  // and the ability to die again.
  for (int death = 0; death < 2; ++death) {
    EXPECT_TRUE(world.StepUntil([&] { return clip() == "idle"; }, 0.05f));
    // Puts the idle state's own sequence of clips in motion, which must not go on once the unit is
    // dead.
    view->ChangeAction(UnitActionStatus::Idle, true);
    EXPECT_TRUE(hasBar());
    world.Unit("1").Kill();
    world.Frames(10);
    EXPECT_EQ(clip(), "die") << "the next frame of the idle state is due";
    world.Manager->CurBattle->Battle->Layer().doEvent(gameOver);
    EXPECT_EQ(clip(), "die") << "nor does it cheer";
    EXPECT_FALSE(hasBar());
    world.Unit("1").StartRebirth(0, 0);
  }
  EXPECT_TRUE(world.StepUntil([&] { return clip() == "idle"; }, 0.05f));
  // Without its "Idle" entry the state has nothing to play, so the reborn unit has to leave the
  // death clip by way of "rest".
  view->RemoveAction(UnitActionStatus::Idle, "Idle");
  world.Unit("1").Kill();
  world.Frames(2);
  world.Unit("1").StartRebirth(0, 0);
  EXPECT_TRUE(world.StepUntil([&] { return clip() == "rest"; }, 0.05f)) << "also without an animation to stand by";
}

TEST_F(BattleTest, TheTopOfAStatesStackPlaysUnlessAnotherIsLockedIn) {
  constexpr UnitActionStatus kIdle = UnitActionStatus::Idle;
  EnterPeace();
  const auto view = View("1");
  ASSERT_TRUE(FramesUntil([&] { return ClipOf(view) == "idle"; }));
  // Changing to the state that is already current does nothing when the second argument is false;
  // true makes it act all the same.
  view->ChangeAction(kIdle, false);
  EXPECT_EQ(ClipOf(view), "idle");
  view->ChangeAction(kIdle, true);
  Frames(3);
  EXPECT_EQ(ClipOf(view), "stretch");
  Frames();
  EXPECT_EQ(ClipOf(view), "idle") << "after 200 ms";

  const auto defined = view->CurrentActionStatus();
  // A newly registered status goes on top of its state's stack and plays at once, here at double
  // speed.
  view->RegistAction(kIdle, New<ActionStatus>(kIdle, "restless", "walk", true, 2));
  EXPECT_EQ(ClipOf(view), "walk");
  EXPECT_EQ(view->Anim->TimeScale, 2);
  // A pause sets the time scale to 0, and its end has to bring back the 2 of the current status,
  // not a plain 1.
  for (const auto& [isPause, speed] : {std::pair("true", 0.0f), {"false", 2.0f}}) {
    Run(std::string("fire('Event.Battle.SetPauseBattle', {isPause = ") + isPause + "})");
    Frames();
    EXPECT_EQ(view->Anim->TimeScale, speed);
  }
  EXPECT_EQ(ActionStatus::gPrevActionStatus(), defined);
  // Keys match regardless of case: "IDLE" finds the defined "Idle" lower in the stack and lifts it
  // to the top, and the new status with its "die" clip is not used.
  view->RegistAction(kIdle, New<ActionStatus>(kIdle, "IDLE", "die", true, 1));
  EXPECT_EQ(view->CurrentActionStatus(), defined) << "the one of that key is lifted";

  // While a status is locked in, the stack can still be changed, but the change shows only after
  // the lock is set to null: "win" first, then "slash".
  view->SetLockActionStatus(New<WinActionStatus>());
  EXPECT_TRUE(view->ReplaceAction(kIdle, New<ActionStatus>(kIdle, "restless", "slash", true, 1)));
  view->ChangeAction(kIdle, true);
  EXPECT_EQ(ClipOf(view), "win");
  view->SetLockActionStatus(nullptr);
  EXPECT_EQ(ClipOf(view), "slash");
  EXPECT_TRUE(view->RemoveAction(kIdle, "restless"));
  // The visitor returns false at the key "Idle", and ForeachAction hands that on as its result.
  EXPECT_FALSE(view->ForeachAction(kIdle, [](ActionStatus& status) { return status.Key != "Idle"; }));
  EXPECT_EQ(view->CurrentActionStatus(), defined);
}

TEST_F(BattleTest, AReleasedRootIsHiddenAndComesBackAsNew) {
  Enter();
  const auto view = View("2");
  // Held here because the view drops its own references when the root is released.
  const Ref<SceneObject> root = view->Vorn, angle = view->ModelObject;
  ASSERT_TRUE(FramesUntil([&] { return ClipOf(view) == "die"; }));
  // A long effect and a pause leave a child and a time scale of 0 behind, so the checks below can
  // tell whether the release cleans them up.
  view->LaunchEffect(Spark(true, 100'000));
  view->Pause();
  ASSERT_TRUE(FramesUntil([&] { return !view->Vorn; }));

  EXPECT_FALSE(root->Active());
  EXPECT_EQ(angle->GetTransform()->LocalScale(), Vector3::One);
  EXPECT_EQ(angle->GetTransform()->ChildCount(), 0);
  EXPECT_EQ(angle->Get<ClipPlayer>()->TimeScale, 1);
  EXPECT_EQ(angle->Get<ClipPlayer>()->Playing(0)->Played->Name, "rest");
  EXPECT_FALSE(view->Anim || view->CurrentActionStatus() || view->GetTopActionStatus(UnitActionStatus::Idle));

  // The new unit takes the released view and root instead of fresh ones, so anything left over
  // from the wolf would show on it.
  Simulation().Objects().AddUnit(kNpc, "next", 1, 1, {10, 4, 0}, 0);
  Frames();
  EXPECT_EQ(View("next"), view);
  EXPECT_EQ(view->Vorn, root);
  EXPECT_TRUE(root->Active());
  EXPECT_EQ(root->Name(), "next");
  // A zone position (x, y, z) is drawn at (x, z - y + 2, -y). With y = 4 the height is Z - 2 and
  // the depth -4.
  EXPECT_EQ(root->GetTransform()->LocalPosition(), Vector3(10, view->ZoneObject->Z() - 2, -4));
}

TEST_F(BattleTest, AFailingViewIsLoggedAndTheBattleGoesOn) {
  Enter();
  // The knight's view loses its model in the middle of the battle; the wolf must still move and be
  // hurt.
  DestroyNow(View("1")->ModelObject);
  EXPECT_TRUE(FramesUntil([&] { return View("2")->ZoneUnit()->HP() < 100; }));
  EXPECT_LT(View("2")->Transform()->LocalPosition().X, 37);
  // Also empties the list, which TearDown would otherwise reject.
  EXPECT_FALSE(TakeFailures().empty());
}

TEST_F(BattleTest, EffectsLastTheirTimeWhichStandsInAPause) {
  EnterPeace();
  const auto view = View("1");
  const size_t without = CountSceneObjects() + 1;  // the timers' own object
  Send(New<Zone::AddEffectEvent>(0, Vector3(3, 4, 5), 0.0f, Spark(false, 0)));
  // The same mapping as for units, 5 - 4 + 2 for the height, with -32 and 28.5 added because this
  // is a world position.
  EXPECT_EQ(SceneObject::Find("/Spark(Clone)")->GetTransform()->Position(), Vector3(3 - 32, 5 - 4 + 2 + 28.5f, -4))
      << "where a unit would stand";
  Send(New<Zone::UnitEffectEvent>(view->ZoneObject->ObjectID(), Spark(true, 1000)));
  EXPECT_EQ(view->HeadTransform()->Child(0)->LocalScale(), Vector3(0.5f));
  EXPECT_EQ(view->LaunchZoneEffect("Missing", 100), 0);
  EXPECT_EQ(TakeLog(Engine::LogKind::Warning).back(), "There is no packaged template Missing");

  // Thirty frames are more than either effect lives, so both are still there only because the
  // pause stops their time. After it, 13 frames outlast the clip and 23 the 1000 ms.
  Run("fire('Event.Battle.SetPauseBattle', {isPause = true})");
  Frames(30);
  EXPECT_EQ(CountSceneObjects(), without + 2);
  Run("fire('Event.Battle.SetPauseBattle', {isPause = false})");
  Frames(13);
  EXPECT_EQ(CountSceneObjects(), without + 1) << "one without a time lasts as long as its clip";
  Frames(10);
  EXPECT_EQ(CountSceneObjects(), without);
}

TEST(BattleSpells, ASpellShowsItsModelAndLeavesItsLastEffect) {
  Support::BattleWorld world([](Game3D::Host::TestZone& data) {
    constexpr int32_t kFireball = Support::BattleWorld::kFireball;
    data.Spell(kFireball).FileName = "Models/Knight";
    data.Spell(kFireball).FileNameDestory = "Spark";
    data.Spell(kFireball).FileBodyScale = 3;
    data.Spell(kFireball).LifeTimeMS = 200;
    data.AddAction(kFireball, 5000).Spell = data.Launch(kFireball);
    data.Unit(Support::BattleWorld::kWolf).BaseSkillID = New<Zone::LaunchSkill>(kFireball);
  });
  world.Run("heroes = {{1, 60001}}");
  const auto stage = world.Manager->UnitRoot->GetTransform();
  // The stage is enlarged and tilted so that a model which merely inherited its transform would
  // fail the checks.
  stage->SetLocalScale({2, 2, 2});
  stage->SetLocalAngles({30, 0, 0});
  world.Enter();
  Ref<SceneObject> model;
  ASSERT_TRUE(world.StepUntil([&] { return (model = SceneObject::Find("Knight(Clone)")) != nullptr; }, 0.05f));
  // Half of the FileBodyScale of 3; the stage's 2 does not enter. The local angle of 330 is -30
  // and cancels the tilt.
  EXPECT_EQ(model->GetTransform()->Scale(), Vector3(1.5f)) << "whatever the stage's";
  EXPECT_NEAR(model->GetTransform()->LocalAngles().X, 330, 0.01);
  Vector3 place;
  ASSERT_TRUE(world.StepUntil(
      [&] {
        // A destroyed model has no position to ask for, so the last one seen alive is kept for the
        // comparison.
        if (Alive(model)) place = model->GetTransform()->Position();
        return !Alive(model);
      },
      0.05f));
  EXPECT_LT(Vector3::Distance(SceneObject::Find("/Spark(Clone)")->GetTransform()->Position(), place), 2);
}

TEST_F(BattleTest, AHitIsReportedAndShownAlsoWithoutAManager) {
  Hear("Event.Battle.UnitHitEvent");
  EnterPeace();
  const auto view = View("1");
  const std::string id = " MaxHP=100 ID=" + std::to_string(Unit("1").ID());
  // The reported HP is a running value held between 0 and MaxHP: 120 damage leaves 0, healing 35
  // gives 35, healing 500 stops at 100, and 30 damage leaves 70.
  Send(HitOn(view, 120));
  Send(HitOn(view, -35));
  Send(HitOn(view, -500));
  Send(HitOn(view, 30));
  // The frames let the view take over the simulation's 80, so the next hit counts from there: 80 -
  // 30 = 50, not 70 - 30.
  Unit("1").SetCurrentHP(80);
  Frames(2);
  Send(HitOn(view, 30));
  EXPECT_EQ(TakeHeard(), (Texts{"UnitHitEvent HP=0" + id, "UnitHitEvent HP=35" + id, "UnitHitEvent HP=100" + id,
                                "UnitHitEvent HP=70" + id, "UnitHitEvent HP=50" + id}));
  // The word shows the whole 120, although the HP stop at 0.
  EXPECT_EQ(PicturesOf(Manager->Num->Nums.at(0)), "hit- hit1 hit2 hit0 ");
  EXPECT_EQ(PicturesOf(Manager->Num->Nums.at(1)), "heal+ heal3 heal5 ");

  // Taken out of the manager first, so the battle outlives it and the test has to dispose of it at
  // the end.
  const Ref<HollenBattle> battle = std::exchange(Manager->CurBattle, nullptr);
  DestroyNow(Manager);
  battle->Battle->Layer().doEvent(HitOn(view, 1));
  battle->Battle->Layer().doEvent(New<Zone::UnitDeadEvent>(view->ZoneObject->ObjectID(), 0, false, 0));
  EXPECT_EQ(TakeHeard().size(), 1u);
  EXPECT_EQ(ClipOf(view), "die");
  battle->Dispose();
}

// ---- The HUD ----

TEST(BattleWords, TenThousandsAreRoundedHalvesToEven) {
  // From 10000 on, the digit counts ten thousands: 2.5 becomes 2, 3.5 becomes 4 and -1.5 becomes
  // -2. Zero gets no sign.
  for (const auto& [number, signs] : std::initializer_list<std::pair<int32_t, std::string_view>>{
           {0, "0"}, {-45, "-45"}, {9999, "+9999"}, {10000, "+1K"}, {25000, "+2K"}, {35000, "+4K"}, {-15000, "-2K"}}) {
    std::string expected;
    for (const char sign : signs) expected += std::string("<img src ='ui://battleMain_res/p") + sign + "'/>";
    EXPECT_EQ(BattleNumberMgr::MakeNumText(number, "p"), expected);
  }
}

TEST_F(BattleTest, AWordBeginsAboveThoseThatAreStillInItsPlace) {
  constexpr float kHeight = 0.3f;  // of a digit; the text box is higher
  BattleNumberMgr& words = *Manager->Num;
  const auto play = [&](float x) { words.Play(BattleWordType::NormalDMG, {x, 0, 0}, false, -28); };
  const auto heights = [&] {
    std::vector<float> all;
    for (const auto& word : words.Nums) {
      // The text's Y is in pixels and grows downwards, hence the division and the minus.
      all.push_back(word.go->GetTransform()->Position().Y - word.text->Position.Y / Ui::WorldPanel::PixelsAUnit);
    }
    return all;
  };
  // Two words in one place stack by a digit's height, while the one at 3 is far enough away to
  // begin at 0.
  play(0), play(0), play(3);
  EXPECT_EQ(heights(), (std::vector<float>{0, kHeight, 0}));
  Frames(3);
  // 0.1 still counts as the same place. Words rise with time, so the new one begins above the
  // second's present height, not at a fixed step.
  play(0.1f);
  const std::vector<float> now = heights();
  EXPECT_GT(now[0], 0);
  EXPECT_NEAR(now[3], now[1] + kHeight, 1e-5);
  Frames(10);
  play(0);
  // All four earlier words still exist, but they have risen out of the way, so the place is free
  // again.
  EXPECT_EQ(heights()[4], 0);
}

TEST_F(BattleTest, AWordLivesItsTimeAndClearEndsWordsAndPause) {
  BattleNumberMgr& words = *Manager->Num;
  // The 40 paused frames do not age the word; it goes between the 29th and the 32nd frame after
  // the pause.
  words.Pause(true);
  words.Play(BattleWordType::Parry, {}, true, 0);
  EXPECT_EQ(PicturesOf(words.Nums.at(0)), "pre parry post ");
  Frames(40);
  words.Pause(false);
  Frames(29);
  EXPECT_EQ(words.Nums.size(), 1u);
  Frames(3);
  EXPECT_EQ(words.GetTransform()->ChildCount(), 0);
  EXPECT_THROW(words.Play(BattleWordType::Resist, {}, true, 0), KeyNotFoundError);

  words.Play(BattleWordType::Heal, {}, false, 1);
  words.Pause(true);
  words.Clear();
  EXPECT_TRUE(words.Nums.empty() && !words.isPause);

  Run("settings.battleShowText = false");
  Enter();
  words.Play(BattleWordType::Heal, {}, false, 1);
  EXPECT_TRUE(words.Nums.empty());
}

TEST_F(BattleTest, AHeadBarFollowsTheSettingAndGoesWithTheLastHP) {
  Enter();
  const auto wolf = View("2");
  const auto bar = wolf->HeadObject->Get<Ui::WorldPanel>()->Content();
  EXPECT_FALSE(bar->Find("playerhpbar")->Visible);
  Run("settings.battleShowHp = false");
  Frames();
  EXPECT_FALSE(bar->Visible);
  ASSERT_TRUE(FramesUntil([&] { return wolf->ZoneUnit()->HP() == 0; }));
  Frames();
  EXPECT_TRUE(bar->IsDisposed());

  // Without the UI package the head gets no panel at all, and the fight must go on regardless.
  Ui::Package::Remove("battleMain");
  Enter();
  EXPECT_TRUE(FramesUntil([&] { return View("2")->ZoneUnit()->HP() < 100; }));
  EXPECT_FALSE(View("2")->HeadObject->Get<Ui::WorldPanel>());
}

TEST_F(BattleTest, AHeadBarTellsOnceThatItsSettingIsMissing) {
  Enter();
  // The bars ask for their setting again and again, so three frames with an error per request
  // would give more than two messages.
  Run("settings = nil");
  Frames(3);
  const std::vector<std::string> told = TakeFailures();
  ASSERT_EQ(told.size(), 2u);  // a knight's and a wolf's
  EXPECT_NE(told[0].find("loginCtrl.GetGameSetting"), std::string::npos);
  Run("settings = {battleShowHp = false}");
  Frames();
  EXPECT_FALSE(View("1")->HeadObject->Get<Ui::WorldPanel>()->Content()->Visible) << "it asks on";
  // After a good answer a new error is told again, once for each bar.
  Run("function loginCtrl.GetGameSetting() error('broken') end");
  Frames(3);
  EXPECT_EQ(TakeFailures().size(), 2u);
}

TEST(HeadBars, ATotalOfZeroReadsZero) {
  // Mana of 0 makes MaxMP 0, where a plain division of 0 by 0 would give NaN.
  Support::BattleWorld world([](auto& data) { data.Unit(Support::BattleWorld::kKnight).ManaPoint = 0; });
  world.Enter();
  ASSERT_EQ(world.View("1")->ZoneUnit()->MaxMP(), 0);
  EXPECT_EQ(world.View("1")->HeadObject->Get<Ui::WorldPanel>()->Content()->Find<Ui::Bar>("angerbar")->Value, 0);
}

TEST_F(BattleTest, BuffIconsAreShownInOrderAndReplacedWithinTheirGroup) {
  const auto icon = [](int32_t group, int32_t priority) {
    const auto made = New<BuffIconData>();
    made->mutexGroupId = group, made->mutexPriority = made->layerNum = priority, made->lifeTime = 600;
    return made;
  };
  const auto bar = SceneObject::Create("Head")->Add<HeadBarUI>();
  bar->curBuffMap = {icon(1, 1), icon(1, 2)};
  // Group 0 replaces nothing, however high its priority, and an equal priority does not win within
  // a group.
  EXPECT_FALSE(bar->ReplaceDataByMutex(icon(0, 9)) || bar->ReplaceDataByMutex(icon(1, 1)));
  // The 7 takes the place of the first icon, so the order becomes 7, 2.
  EXPECT_TRUE(bar->ReplaceDataByMutex(icon(1, 7)));
  EXPECT_FLOAT_EQ(bar->GetLeftTimer(1), 0.2f);
  // Two icons have the indices 0 and 1; an index past them yields 0.
  EXPECT_EQ(bar->GetLeftTimer(2), 0);

  bar->cur_buff = New<Ui::List>();
  bar->cur_buff->ItemUrl = "ui://battleMain/Icon";
  bar->RefreshIcon();
  // GetItemByTitle looks items up by these numbers, so each slot needs its own before the list is
  // filled.
  for (int title = 0; const auto& item : bar->cur_buff->Children())
    As<Ui::Button>(item)->SetTitle(std::to_string(title++));
  bar->FillBuffList();
  EXPECT_EQ(bar->GetItemByTitle(0)->Find<Ui::Label>("buffCount")->Content(), "7");
  EXPECT_EQ(bar->GetItemByTitle(1)->Find<Ui::Label>("buffCount")->Content(), "2");
  // Slots beyond the number of icons are hidden.
  EXPECT_FALSE(bar->GetItemByTitle(2)->Visible);
}

}  // namespace
}  // namespace QuarnCore::Client::Battles
