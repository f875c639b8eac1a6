/*
 * Exercises the small services behind the battle view one at a time: timers, pools, a cache, the
 * search for a transform, the logger, object actions, debug lines and rising numbers. The fixture
 * brings an engine whose frames are stepped by hand, so the tests decide how much time passes.
 * Timer handlers append to one string, which FiredIn empties after its single frame, so a result
 * holds the calls made since the one before.
 */
#include <gtest/gtest.h>

#include "client/battle/battle_logger.h"
#include "client/battle/frame/tick_system.h"
#include "client/battle/hud/battle_number.h"
#include "client/battle/pools/lru_cache.h"
#include "client/battle/view/effects/gizmos_cylinder.h"
#include "client/battle/view/effects/object_actions.h"
#include "client/battle/view/placement.h"
#include "engine/canvas/canvas.h"
#include "engine/pictures/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/view/camera.h"
#include "engine/view/debug_lines.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Client::Battles {
namespace {

class ViewServices : public testing::Test, public Engine::TestEngine {
 protected:
  TickSystem::TickHandler Noting(const std::string& name) {
    return [this, name](int64_t, int32_t index) { fired_ += name + std::to_string(index) + " "; };
  }
  std::string FiredIn(float seconds) {
    Step(1, seconds);
    return std::exchange(fired_, "");
  }

 private:
  std::string fired_;
};

TEST_F(ViewServices, ATimerFiresOnceAFrameAndKeepsWhatIsLeftEvenInAPause) {
  EXPECT_EQ(TickSystem::Tick(0, Noting("now"), 0), 0);
  TickSystem::Tick(0, Noting("twice"), 2);
  const int64_t slow = TickSystem::Tick(0.5f, Noting("slow"), 0);
  EXPECT_EQ(FiredIn(1), "now0 twice0 ");
  // The 1.2 seconds of this frame hold 0.5 twice, yet "slow" is called once. What is left over
  // brings slow1 in the next frame although the timer is paused by then, and nothing after that.
  // Two cancels with true add one more call, not two, and its index is 0 again.
  EXPECT_EQ(FiredIn(1.2f), "twice1 slow0 ");
  TickSystem::TickPause(slow, true);
  EXPECT_EQ(FiredIn(1), "slow1 ");
  EXPECT_EQ(FiredIn(1), "");
  TickSystem::TickCancel(slow, true);
  TickSystem::TickCancel(slow, true);
  EXPECT_EQ(FiredIn(1), "slow0 ");
}

TEST_F(ViewServices, TimersMayCancelThemselvesAndEachOtherAndMayFail) {
  TickSystem::Tick(
      0,
      [&](int64_t serial, int32_t index) {
        TickSystem::TickCancel(serial, false);
        // serial + 1 is the timer created right after this one, so "cancelled" is removed before
        // its turn in the same frame.
        TickSystem::TickCancel(serial + 1, false);
        Noting("canceller")(serial, index);
      },
      -1);
  TickSystem::Tick(0, Noting("cancelled"), -1);
  TickSystem::Tick(
      0, [](int64_t, int32_t) { throw Exception("broken"); }, 1);
  TickSystem::Tick(0, Noting("last"), -1);
  // The handler that throws leaves one failure and does not keep "last" from being called; with a
  // count of -1 "last" goes on in the next frame.
  EXPECT_EQ(FiredIn(0.1f), "canceller0 last0 ");
  EXPECT_EQ(FiredIn(0.1f), "last1 ");
  EXPECT_EQ(TakeFailures().size(), 1u);
}

TEST_F(ViewServices, APoolHoldsAnObjectOnceAndEmptiesWhenMemoryIsLow) {
  const auto first = ListPool<int>::Get(), second = ListPool<int>::Get();
  first->Add(1);
  first->Dispose();
  first->Dispose();
  second->Dispose();
  EXPECT_EQ(TakeFailures(), std::vector<std::string>{"The object has been released!"});
  // The second Dispose of first is refused with a failure. Get hands first out again, emptied of
  // its 1, while second stays in the pool until low memory empties it. Holding second here keeps
  // its address in use, so a new list cannot pass for it.
  EXPECT_EQ(ListPool<int>::Get(), first);
  EXPECT_EQ(first->Count(), 0);
  Engine::Application::ReportLowMemory();
  EXPECT_NE(ListPool<int>::Get(), second);
}

TEST_F(ViewServices, TheCacheDropsItsOldestAndGivesAKeysLatest) {
  std::string removed;
  LRUCache<char, std::string> cache([&](const std::string& value) { removed += value; }, 3);
  // Five releases make four entries, as the repeated b with y is held once. With room for 3, the
  // oldest, w, goes to the callback. Get hands z out of the cache, so Clear finds x and y left and
  // removed becomes wxy.
  for (const char* entry : {"aw", "ax", "by", "by", "az"}) cache.Release(entry[0], entry + 1);
  EXPECT_EQ(removed, "w");
  EXPECT_EQ(cache.Get('a'), "z");
  EXPECT_EQ(cache.Get('c'), "");
  cache.Clear();
  EXPECT_EQ(removed, "wxy");

  using Cache = decltype(cache);
  const auto pooled = New<Cache>(cache.OnRemove, 1);
  pooled->Release('a', "v");
  pooled->Dispose();
  EXPECT_EQ(removed, "wxyv");
  EXPECT_EQ(ObjectPool<Cache>::Get(), pooled);
  EXPECT_EQ(pooled->Capacity(), Cache::DefaultCapacity);
}

TEST_F(ViewServices, ADeepSearchTriesAChildsTreeBeforeTheNextChild) {
  const auto top = SceneObject::Create("Top")->GetTransform();
  const auto deep = SceneObject::Create("X", SceneObject::Create("A", top)->GetTransform())->GetTransform();
  SceneObject::Create("X", top);
  // The X below A, the first child, is found before the X directly under Top, though that one is
  // nearer.
  EXPECT_EQ(FindDeep(top, "X"), deep);
  EXPECT_EQ(FindDeep(top, "A/X"), deep);
  EXPECT_EQ(FindDeep(top, "Top"), top);
  EXPECT_FALSE(FindDeep(top, ""));
}

TEST_F(ViewServices, TheLoggerNamesItselfAndLeavesOutInformation) {
  const auto log = HollenLoggerFactory().CreateLogger("view");
  log->Info("quiet");
  log->Warn("careful");
  EXPECT_EQ(TakeLog(Engine::LogKind::Warning), std::vector<std::string>{"[view]careful"});
  EXPECT_TRUE(TakeLog(Engine::LogKind::Log).empty());
}

TEST_F(ViewServices, AModelBlinksAndDissolvesAndEndedActionsGoBackToTheirPools) {
  const auto model = SceneObject::Create("Model");
  const auto shape = model->Add<Engine::ShapeRenderer>();
  const auto blink = ObjectPool<ObjectHitBlinAction>::Get(), second = ObjectPool<ObjectHitBlinAction>::Get();
  const auto dissolve = ObjectPool<ObjectDeadAction>::Get();
  blink->Init(*model), second->Init(*model), dissolve->Init(*model, 200);
  BattleObjectAction actions;
  actions.DoObjectAction(blink, false);
  actions.DoObjectAction(dissolve, false);
  // 50 of the 200 given to Init make a dissolve of 50 / 200 = 0.25. The later 500 overshoots, and
  // the value ends at 1.
  actions.Update(50);
  EXPECT_NEAR(shape->TintColor.G, 1 / 3.0, 1e-6);
  EXPECT_EQ(shape->Dissolve, 0.25f);

  actions.DoObjectAction(second, true);
  EXPECT_EQ(shape->TintColor, Engine::Color::White);
  actions.Update(500);
  EXPECT_EQ(shape->Dissolve, 1);
  EXPECT_TRUE(ObjectPool<ObjectHitBlinAction>::Contains(blink) && ObjectPool<ObjectDeadAction>::Contains(dissolve));
}

TEST_F(ViewServices, TheGizmoIsACylinderAndAFacingLine) {
  const auto gizmo = SceneObject::Create("Unit")->Add<GizmosCylinder>();
  gizmo->Theta = 2;
  Step();
  EXPECT_TRUE(Engine::DebugLines::All().empty());
  gizmo->Draw = true;
  Step();
  EXPECT_EQ(Engine::DebugLines::All().size(), 4u * 3 + 1);
  EXPECT_EQ(Engine::DebugLines::All().back().To, Vector3(30, 0, 0));
}

TEST_F(ViewServices, APlainNumberRisesUntilItsSixtySecondFrame) {
  const auto numbers = SceneObject::Create("Numbers")->Add<BattleNumber>();
  numbers->num = SceneObject::Create("Text", numbers->GetTransform())->Add<Engine::CanvasText>();
  numbers->BattleCamera = SceneObject::Create("Camera")->Add<Camera>();
  numbers->Play(120, {0, 0, 5});
  const Ref<SceneObject> shown = numbers->Gos.at(0).t;
  EXPECT_EQ(shown->Get<Engine::CanvasText>()->Content, "120");
  numbers->Pause(true);
  // These five steps must not count: with them the 61 below would pass the sixty-second frame, and
  // the number would be gone before its position is read.
  Step(5);
  numbers->Pause(false);
  Step(61);
  EXPECT_EQ(shown->GetTransform()->LocalPosition(), Vector3(50, 311, 0));
  Step();
  EXPECT_FALSE(Alive(shown));
}

}  // namespace
}  // namespace QuarnCore::Client::Battles
