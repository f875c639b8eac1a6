/*
 * Compares three executors by where work runs and where its errors appear. SyncTaskExecutor works
 * on the calling thread and throws there, DefaultTaskExecutor works on another thread and keeps
 * the error in the task, and UpdateTaskExecutor holds work until its owner calls Update. The last
 * test covers the scheduler, whose queued work may also be run early on the spot.
 */
#include <gtest/gtest.h>

#include <thread>

#include "core/executors/update_task_executor.h"
#include "support/core/log_recorder.h"

namespace QuarnCore::Threading {
namespace {

int FailToCount() {
  throw IOError("broken");
}

TEST(TaskExecutor, SyncRaisesWhereDefaultEndsTheTask) {
  const SyncTaskExecutor sync;
  const DefaultTaskExecutor pool;
  const auto thread = [] { return std::this_thread::get_id(); };
  EXPECT_EQ(sync.Execute(thread).Result(), thread());
  EXPECT_NE(pool.Execute(thread).Result(), thread());
  EXPECT_THROW(sync.Execute(FailToCount), IOError);
  EXPECT_TRUE(pool.Execute(FailToCount).Error());
  // A function that itself returns a task gives one flat result, 4 + 1 = 5, not a task inside a
  // task.
  EXPECT_EQ(pool.Execute([&](int n) { return pool.FromResult(n + 1); }, 4).Result(), 5);
  EXPECT_THROW(pool.Execute([] { return Task<int>::Run(FailToCount); }).Result(), IOError);
  EXPECT_EQ(sync.Delay([](int n) { return n * 2; }, 4, TimeSpan::FromMilliseconds(1)).Result(), 8);
  // A delay of zero may be over before the function is attached to it, and even then the function
  // must not run on the calling thread. The timing varies, hence the many rounds.
  for (int i = 0; i < 200; ++i) {
    EXPECT_NE(pool.Delay([&](int) { return thread(); }, 0, TimeSpan()).Result(), thread()) << i;
  }
}

TEST(TaskExecutor, AnInfiniteDelayDoesNotEnd) {
  const TimeSpan infinite = TimeSpan::FromMilliseconds(-1);
  const DefaultTaskExecutor pool;
  UpdateTaskExecutor owner;
  const auto bare = pool.Delay(infinite), updated = owner.Delay(infinite);
  const auto called = pool.Delay([](int) {}, 0, infinite);
  // Gives real time a chance to pass, so a -1 taken for a delay already over would show as a
  // completed task.
  pool.Delay(TimeSpan::FromMilliseconds(20)).Result();
  owner.Update();
  EXPECT_FALSE(bare.IsCompleted() || updated.IsCompleted() || called.IsCompleted());
}

TEST(UpdateTaskExecutor, RunsTasksThenCallbacksAndLeavesNewcomersForLater) {
  UpdateTaskExecutor executor;
  std::string ran;
  executor.QueueTask([&] {
    ran += 'c';
    executor.QueueTask([&] { ran += 'e'; });
  });
  std::thread([&] {
    executor.Execute([&] {
      ran += 't';
      executor.QueueTask([&] { ran += 'd'; });
    });
  }).join();
  const auto failing = executor.Execute(FailToCount);
  EXPECT_EQ(ran, "");
  executor.Update();
  // Update runs tasks before callbacks, so t precedes c although it was queued later. The task
  // queued d in time for this round, while e, queued by a callback, waits until Dispose runs it.
  EXPECT_EQ(ran, "tcd");
  EXPECT_TRUE(failing.IsFaulted());
  executor.Dispose();
  EXPECT_EQ(ran, "tcde");
  EXPECT_THROW(executor.QueueTask([] {}), ObjectDisposedError);
}

TEST(UpdateTaskExecutor, PassesOnTheOutcomeOfATaskWithoutResult) {
  LogRecorder log;
  UpdateTaskExecutor executor;
  const auto error = std::make_exception_ptr(IOError("broken"));
  const auto failed = executor.Execute(Task<>::FromException(error));
  const auto cancelled = executor.Execute([](int) { return Task<>::FromCanceled(); }, 1);
  const auto emptied = executor.PostExecuteAsync([&] { return Task<int>::FromException(error); });
  EXPECT_FALSE(failed.IsCompleted());
  executor.Update();
  EXPECT_TRUE(failed.IsFaulted());
  // The first update ran the function, and its cancelled outcome is passed on in the second. The
  // task in failed was given directly and needed just one.
  EXPECT_FALSE(cancelled.IsCompleted());
  executor.Update();
  EXPECT_TRUE(cancelled.IsCanceled());
  ASSERT_TRUE(emptied.IsCompleted());
  // PostExecuteAsync does not pass the error on: the result is the default 0, and the error goes
  // to the log.
  EXPECT_EQ(emptied.Result(), 0);
  EXPECT_TRUE(log.Contains("broken"));
}

TEST(UpdateTaskExecutor, DelayedWorkRunsInAnUpdateOrIsCancelledWithTheExecutor) {
  std::optional<UpdateTaskExecutor> executor(std::in_place);
  const auto where = executor->Delay([](int) { return std::this_thread::get_id(); }, 0, TimeSpan::FromMilliseconds(1));
  // The delayed function needs an Update to run, so the loop keeps calling it, with a bound so
  // that a lost task fails the test instead of hanging it.
  for (int i = 0; i < 20'000 && !where.IsCompleted(); ++i) {
    executor->Update();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  ASSERT_TRUE(where.IsCompleted());
  EXPECT_EQ(where.Result(), std::this_thread::get_id());
  const auto waiting = executor->Execute([] {});
  // Destroying the executor cancels the task still waiting, and the task stays readable
  // afterwards.
  executor.reset();
  EXPECT_TRUE(waiting.IsCanceled());
}

TEST(UpdateTaskScheduler, RunsEachPieceOnce) {
  SingleThreadCollectionPool pool;
  UpdateTaskScheduler scheduler(pool);
  int runs = 0;
  const auto early = New<UpdateTaskScheduler::Work>([&] { runs += 1; });
  scheduler.QueueTask(early);
  scheduler.QueueTask(New<UpdateTaskScheduler::Work>([&] { runs += 10; }));
  EXPECT_TRUE(scheduler.TryExecuteTaskInline(early, true));
  // The work has already run, so it is refused, and it no longer counts as scheduled.
  EXPECT_FALSE(scheduler.TryExecuteTaskInline(early, false));
  EXPECT_EQ(scheduler.GetScheduledTasks().Count(), 1);
  scheduler.Dispose();
  // Dispose runs what is still queued instead of dropping it: 1 from the early work and 10 from
  // the other.
  EXPECT_EQ(runs, 11);
}

}  // namespace
}  // namespace QuarnCore::Threading
