#include "core/executors/thread_executor.h"

#include <gtest/gtest.h>

#include <atomic>

#include "core/threading/task.h"
#include "support/core/log_recorder.h"

namespace QuarnCore::Concurrent {
namespace {

using Signal = Threading::TaskCompletionSource<>;

TEST(ThreadExecutor, RunsInOrderPastFailuresAndCancellations) {
  LogRecorder log;
  SingleThreadExecutor executor;
  const Signal go, done;
  std::string ran;
  EXPECT_EQ(executor.Execute([&] { go.GetTask().Result(), ran += 'a'; })->ID(), 1);
  executor.Execute([] { throw IOError("broken"); });
  EXPECT_TRUE(executor.Execute([&] { ran += 'x'; })->Cancel());
  executor.Execute([&] { ran += 'b'; });
  EXPECT_EQ(executor.Schedule([&] { done.TrySetResult(); }, 1)->ID(), 5);
  go.TrySetResult();
  done.GetTask().Result();
  executor.Shutdown();
  EXPECT_EQ(ran, "ab");
  EXPECT_TRUE(log.Contains("broken"));
  EXPECT_TRUE(log.Contains("processors shutdown !"));
}

TEST(ThreadExecutor, RepeatsAtItsRate) {
  LogRecorder log;
  ThreadExecutor executor(2);
  const Signal thrice;
  std::atomic<int> runs = 0;
  const auto task = executor.ScheduleAtFixedRate([&] { ++runs == 3 && thrice.TrySetResult(); }, 0, 1);
  thrice.GetTask().Result();
  task->Cancel();
  executor.Shutdown();
  EXPECT_THROW(executor.Schedule([] {}, -2), ArgumentOutOfRangeError);
}

TEST(ThreadExecutor, WorkThatWillNeverRunIsCancelled) {
  LogRecorder log;
  ThreadExecutor idle(0);
  const auto queued = idle.Execute([] {});
  EXPECT_FALSE(queued->IsCancelled());
  idle.Shutdown();
  EXPECT_TRUE(queued->IsCancelled());
  EXPECT_TRUE(idle.Execute([] {})->IsCancelled());
  EXPECT_TRUE(idle.Schedule([] {}, 60'000)->IsCancelled());
}

TEST(ThreadExecutor, ItsOwnWorkerCannotShutItDown) {
  LogRecorder log;
  SingleThreadExecutor executor;
  const Signal tried;
  executor.Execute([&] { tried.TryRun([&] { executor.Shutdown(); }); });
  EXPECT_THROW(tried.GetTask().Result(), InvalidOperationError);
  executor.Shutdown();
}

}  // namespace
}  // namespace QuarnCore::Concurrent
