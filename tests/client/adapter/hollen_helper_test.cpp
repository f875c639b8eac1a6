/*
 * Checks the static helper that runs callbacks in later frames, takes work from other threads,
 * walks scene trees and reads animators. Callbacks append words to the fixture's `notes`, and
 * StepNotes advances the test engine by one frame and hands over what was written, so each
 * expectation shows both which callbacks ran in that frame and in what order. The tree and
 * animator tests build their objects from XML templates.
 */
#include "client/adapter/hollen_helper.h"

#include <gtest/gtest.h>

#include <numbers>
#include <thread>

#include "engine/assets/object_template.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "engine/view/camera.h"
#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Hollen3D {
namespace {

using Engine::SceneObject;
using Engine::Texts;

struct HollenHelperTest : testing::Test {
  std::function<void()> Note(std::string what) {
    // Copies the text but captures the fixture by pointer, so the action must not run after the
    // fixture is gone.
    return [this, what] { notes.push_back(what); };
  }
  // By default the frame has no length: end-of-frame work runs, but no time passes for delays.
  // Taking the notes empties them for the next frame.
  Texts StepNotes(float seconds = 0) {
    engine.Step(1, seconds);
    return std::exchange(notes, {});
  }

  // Declared before the engine, so it is destroyed after it and callbacks still held by the engine
  // keep a valid list.
  Texts notes;
  Engine::TestEngine engine;
};

TEST_F(HollenHelperTest, ADelayOfATenThousandthMeansTheEndOfTheFrame) {
  // Twice the limit counts as a real delay: it is not due in a frame of zero length, but is after
  // 0.001 seconds. The delay of 0.0001 runs in the first frame, before the end-of-frame call that
  // was asked for later.
  HollenHelper::WaitForSeconds(0.0002f, Note("timed"));
  HollenHelper::WaitForSeconds(0.0001f, Note("short"));
  HollenHelper::WaitForEndOfFrame(std::string("argument"), [&](const std::string& text) { notes.push_back(text); });
  EXPECT_EQ(StepNotes(), (Texts{"short", "argument"}));
  EXPECT_EQ(StepNotes(0.001f), Texts{"timed"});
}

TEST_F(HollenHelperTest, ADestroyedHelperIsMadeAgainWithoutTouchingTheParkingObject) {
  HollenHelper::WaitForSeconds(0, Note("lost"));
  const auto parking = HollenHelper::DisableParent();
  // The pending "lost" goes with the helper object. The next call in the same frame must make a
  // new helper and not queue on the one being destroyed.
  HollenHelper::Destroy(SceneObject::Find("HollenHelperObject"));
  HollenHelper::WaitForSeconds(0, Note("new"));
  EXPECT_EQ(StepNotes(), Texts{"new"});
  EXPECT_EQ(HollenHelper::DisableParent(), parking);
  EXPECT_FALSE(parking->Owner()->Active());

  // The owner is gone at once, so `parking` now refers to a destroyed object. Destroying it again
  // is reported as a failure and does not throw.
  HollenHelper::DestroyImmediate(parking->Owner());
  HollenHelper::Destroy(parking);
  EXPECT_EQ(engine.TakeFailures(), Texts{"Try to destroy a not exists object"});
}

TEST_F(HollenHelperTest, PlainActionsRunFirstAndAWorkerTouchesNoSceneObject) {
  std::thread([&] {
    // The action with a state is queued first but runs last, since plain actions go before it.
    // "nested" is queued while the plain actions run and is still done in the same frame, behind
    // "plain".
    HollenHelper::MainThreadInvoke([&](const Any& state) { notes.push_back(state.As<std::string>()); }, "state");
    HollenHelper::MainThreadInvoke([&] { HollenHelper::MainThreadInvoke(Note("nested")); });
    HollenHelper::MainThreadInvoke(Note("plain"));
  }).join();
  // Queuing from the worker must not create the helper object; that is left to InitHelperVorn on
  // this thread.
  EXPECT_TRUE(Engine::Scene::Current().Roots().empty());
  HollenHelper::InitHelperVorn();
  EXPECT_EQ(StepNotes(), (Texts{"plain", "nested", "state"}));
}

TEST_F(HollenHelperTest, AFailingActionLeavesTheRestForTheNextFrame) {
  HollenHelper::MainThreadInvoke([&](const Any&) { notes.push_back("state"); }, {});
  // Calling the null action fails and ends the frame's work, so neither "plain" nor "state" runs.
  // The failed action has left the queue by then, or the next frame would stop at it again.
  HollenHelper::MainThreadInvoke(nullptr);
  HollenHelper::MainThreadInvoke(Note("plain"));
  EXPECT_EQ(StepNotes(), Texts{});
  EXPECT_EQ(engine.TakeFailures().size(), 1u);
  EXPECT_EQ(StepNotes(), (Texts{"plain", "state"}));
}

TEST_F(HollenHelperTest, WalksTheTree) {
  const auto root = Engine::ReadObjectTemplate(R"(
    <object name="r" position="0,0,1">
      <object name="a" position="0,0,2"><object name="x"/><object name="a2" active="false"><object name="y"/></object></object>
      <object name="x"><object name="y"/><component class="Camera" LayerMask="32"/></object>
    </object>)")
                        ->Copy();
  const auto found = [&](std::string_view name, NameComparison comparison = NameComparison::Exact) {
    const auto transform = HollenHelper::FindRecursive(root->GetTransform(), name, comparison);
    return transform ? HollenHelper::GetStringPath(transform) : "none";
  };
  // Direct children are tried before the search goes deeper, so r/x wins over r/a/x. It then
  // descends child by child: the "y" below "a" is found before the one below "x", although it lies
  // a level deeper and under an inactive object.
  EXPECT_EQ(found("x"), "r(Clone)/x");
  EXPECT_EQ(found("Y"), "none");
  EXPECT_EQ(found("Y", NameComparison::IgnoreCase), "r(Clone)/a/a2/y");
  const auto deep = root->GetTransform()->Find("a/a2/y");
  // The local z of the object and its parents are added up: 0 + 0 + 2 + 1 = 3.
  EXPECT_EQ(HollenHelper::GetParentLocalPositionZ(deep), 3);
  EXPECT_EQ((*HollenHelper::GetPath(deep))[0], root->GetTransform());
  EXPECT_FALSE(HollenHelper::GetChildAtOrDefault(deep, 0));
  EXPECT_THROW(HollenHelper::GetChildAtOrDefault(deep, -1), ArgumentOutOfRangeError);

  EXPECT_FALSE(HollenHelper::GetFirstRenderCamera(deep->Owner()));
  // The camera's mask 32 is 1 << 5, so it draws layer 5. SetLayer must reach all the way down to
  // "y" for the camera to be found.
  HollenHelper::SetLayer(root, 5);
  EXPECT_TRUE(HollenHelper::GetFirstRenderCamera(deep->Owner()));
}

TEST_F(HollenHelperTest, DirectionsComeBackUpToAWholeTurn) {
  constexpr float kTurn = 2 * std::numbers::pi_v<float>;
  // Angles come back within one turn that does not start at zero: 4 and -1.5 stay as they are,
  // while -2 returns as about 4.28 and 5 as about -1.28.
  for (const auto& [given, back] :
       {std::pair{0.0f, 0.0f}, {4.0f, 4.0f}, {-1.5f, -1.5f}, {-2.0f, kTurn - 2}, {5, 5 - kTurn}}) {
    EXPECT_NEAR(HollenHelper::Quaternion2LogicRad(HollenHelper::LogicRad2Quaternion(given)), back, 1e-4);
  }
}

TEST_F(HollenHelperTest, ReadsAnAnimator) {
  const auto animator = Engine::ReadObjectTemplate(R"(<object><component class="Animator">
      <Controller><Clips><item Name="run" Seconds="2"/></Clips></Controller></component></object>)")
                            ->Copy()
                            ->Get<Engine::Animator>();
  // Before the first step the time reads 1. After 2.5 seconds of a two-second clip it is 1.25
  // rounds, of which the fraction 0.25 is returned.
  EXPECT_EQ(HollenHelper::GetCurrentPlayLayerAnimatorTime(animator, 0), 1);
  engine.Step(1, 2.5f);
  EXPECT_EQ(HollenHelper::GetCurrentPlayLayerAnimatorTime(animator, 0), 0.25f);
  EXPECT_EQ(HollenHelper::GetCurrentPlayLayerAnimatorNameHash(animator, 0), Engine::Animator::HashOf("run"));
  EXPECT_EQ(HollenHelper::GetAnimationTime(animator, "run"), 2);
  // Clip names are matched by case. An unknown or null name gives 0, but a missing controller
  // throws.
  EXPECT_EQ(HollenHelper::GetAnimationTime(animator, "Run"), 0);
  EXPECT_EQ(HollenHelper::GetAnimationTime(animator, std::nullopt), 0);
  animator->Controller = nullptr;
  EXPECT_THROW(HollenHelper::GetAnimationTime(animator, "run"), NullReferenceError);
}

}  // namespace
}  // namespace QuarnCore::Hollen3D
