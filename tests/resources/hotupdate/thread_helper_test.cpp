/*
 * Checks how jobs handed to the worker behind ThreadHelper::instance() run and how their
 * completions come back. Jobs run off the test's thread, while completions wait until the engine
 * steps, so the tests step it and watch a string or the worker's lifetime. A worker with nothing
 * left to do goes away, and a later instance() call yields another.
 */
#include "resources/hotupdate/thread_helper.h"

#include <gtest/gtest.h>

#include <future>

#include "engine/scene/scene_object.h"
#include "support/engine/test_engine.h"

namespace AssetMgr {
namespace {

void Submit(std::function<void()> job, ThreadAction::Completion done = nullptr) {
  ThreadHelper::instance()->DoAction(New<ThreadAction>(std::move(job), std::move(done)));
}

TEST(ThreadHelperTest, DeliversEveryCompletionInOrderWhateverTheOthersDo) {
  Engine::TestEngine engine;
  std::string told;
  std::promise<void> allHaveRun;
  Submit([] { throw IOError("job"); }, [&](auto& error) { told += MessageOf(error); });
  // A throwing completion must not hold back those after it; its exception is the one failure
  // counted at the end.
  Submit(nullptr, [](auto&) { throw IOError("callback"); });
  Submit(nullptr, [&](auto& error) {
    told += error ? " ?" : " third";
    Submit(nullptr, [&](auto&) { told += " nested"; });
  });
  Submit([&] { allHaveRun.set_value(); });
  allHaveRun.get_future().wait();
  const Ref<ThreadHelper> worker = ThreadHelper::instance();
  EXPECT_EQ(told, "");
  ASSERT_TRUE(engine.StepUntil([&] { return !Engine::Alive(worker); }));
  EXPECT_EQ(told, "job third nested");
  EXPECT_EQ(engine.TakeFailures().size(), 1u);
}

TEST(ThreadHelperTest, AWorkerThatGoesLeavesItsSuccessorInPlace) {
  Engine::TestEngine engine;
  Submit(nullptr);
  const Ref<ThreadHelper> first = ThreadHelper::instance();
  Ref<ThreadHelper> second;
  // Asking at each late update can create the successor while the first worker is still going, so
  // the last check catches a cleanup that clears the wrong one.
  const Subscription late = engine.Loop().OnLateUpdate.Listen([&](float) { second = ThreadHelper::instance(); });
  ASSERT_TRUE(engine.StepUntil([&] { return !Engine::Alive(first); }));
  EXPECT_NE(second, first);
  EXPECT_EQ(ThreadHelper::instance(), second);
}

TEST(ThreadHelperTest, DestroyedDuringAJobItWaitsForIt) {
  Engine::TestEngine engine;
  std::promise<void> begun;
  std::string told;
  Submit(
      [&] {
        begun.set_value();
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        told += "job";
      },
      [&](auto&) { told += " completion"; });
  begun.get_future().wait();
  // The job has begun but has yet to write, so finding "job" right afterwards shows that
  // destruction waited for it. The completion is dropped, even after further steps.
  Engine::DestroyNow(ThreadHelper::instance()->Owner());
  EXPECT_EQ(told, "job");
  engine.Step(2);
  EXPECT_EQ(told, "job");
}

}  // namespace
}  // namespace AssetMgr
