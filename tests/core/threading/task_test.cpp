/*
 * Exercises tasks from both ends: work run on the pool, sources that are completed by hand,
 * delays, and the pools that cancel sources after a time limit. The first tests use gates and
 * chained sources to fix the order in which tasks end, and read outcomes through Result or
 * callbacks. The pool tests come in two forms, one stepped with a manual clock and Update, the
 * other running in real time without any Update call.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <future>
#include <thread>

#include "core/errors.h"
#include "core/threading/task_completion_source_pool.h"
#include "core/threading/task_ext.h"
#include "core/time/clock.h"
#include "support/core/log_recorder.h"

namespace QuarnCore::Threading {
namespace {

TEST(TaskTest, TellsResultAndErrorOnceEach) {
  std::promise<void> open;
  // Both tasks wait on this shared future, so neither can end before its callback is registered.
  const auto gate = open.get_future().share();
  const auto good = Task<int>::Run([gate] { return gate.wait(), 5; });
  const auto bad = Task<int>::Run([gate]() -> int {
    gate.wait();
    throw IOError("broken");
  });
  EXPECT_FALSE(good.IsCompleted());
  std::promise<std::string> first, second;
  const auto report = [](std::promise<std::string>& told) {
    return [&told](int value, const std::exception_ptr& error) {
      // A second call would make set_value throw, as a promise takes one value. A failed task
      // passes the value 0 beside its error, which gives "0 broken".
      told.set_value(std::to_string(value) + (error ? " " + MessageOf(error) : ""));
    };
  };
  TaskExt::ContinueWithCallback(good, report(first));
  TaskExt::ContinueWithCallback(bad, report(second));
  open.set_value();
  EXPECT_EQ(first.get_future().get(), "5");
  EXPECT_EQ(second.get_future().get(), "0 broken");
  EXPECT_EQ(good.Result(), 5);
  EXPECT_THROW(bad.Result(), IOError);

  std::thread::id thread;
  good.OnComplete([&] { thread = std::this_thread::get_id(); });
  EXPECT_EQ(thread, std::this_thread::get_id()) << "an ended task goes on here and now";
}

TEST(TaskTest, TheFirstEndCountsAndIsPassedOn) {
  const TaskCompletionSource<int> source, copy;
  EXPECT_EQ(TaskExt::GetResultAs(source.GetTask()), 0) << "nothing is awaited";
  EXPECT_TRUE(source.TrySetCanceled());
  EXPECT_FALSE(source.TrySetResult(1));
  EXPECT_THROW(source.GetTask().Result(), TaskCanceledError);
  bool told = false;
  // The source has already ended, so the callback runs inside this call and told can be read right
  // after it. A cancellation arrives as value 0 with a null error.
  TaskExt::ContinueWithCallback(source.GetTask(), [&](int value, auto error) { told = value == 0 && !error; });
  EXPECT_TRUE(told);

  TaskExt::TrySetCompletionFrom(copy, Task<int>::FromException(std::make_exception_ptr(IOError("broken"))));
  // copy already holds the IOError, so passing on the cancellation changes nothing.
  TaskExt::TrySetCompletionFrom(copy, source.GetTask());
  EXPECT_THROW(copy.GetTask().Result(), IOError);
  EXPECT_EQ(TaskExt::GetResultToString(Task<int>::FromResult(7)), "7");
}

TEST(TaskTest, AShortDelayDoesNotWaitForALongOne) {
  // The largest delay must neither wrap round to a due time in the past nor hold up the short one
  // behind it.
  const auto distant = Task<>::Delay(INT64_MAX);
  Task<>::Delay(1).Result();
  EXPECT_FALSE(distant.IsCompleted());
}

// Each delay's work waits for the next one. The threads that this takes end with it.
TEST(TaskTest, DelaysComeWhateverTheWorkOfOthersWaitsFor) {
  const auto threads = [] { return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {}); };
  const auto before = threads();
  std::vector<TaskCompletionSource<>> links(100);
  // Link i blocks a pool job until link i + 1 ends, which makes 99 jobs waiting at once. The delay
  // below completes the last link and the chain unwinds to the front; it would hang if the blocked
  // jobs kept that delay from being served.
  for (size_t i = 0; i + 1 < links.size(); ++i) {
    RunOnPoolAfter(1, [=] { links[i].TrySetResult(links[i + 1].GetTask().Result()); });
  }
  Task<>::Delay(5).OnComplete([last = links.back()] { last.TrySetResult(); });
  links.front().GetTask().Result();
  while (threads() > before + 20) std::this_thread::yield();
  Task<>::Delay(1).Result();
}

TEST(TaskCompletionSourcePoolTest, CancelsWhatIsLateAndWhatItLeavesBehind) {
  ManualClock clock;
  CollectionPool lists;
  TaskCompletionSourcePool pool("pool", lists);
  int timeouts = 0;
  const auto make = [&](double ms) {
    return pool.CreateTaskCompletionSource<int>("wait", {}, TimeSpan::FromMilliseconds(ms), [&](auto&) { ++timeouts; });
  };
  // A limit of -1 or 0 means no time-out: both sources are still pending after Dispose.
  const auto late = make(100), endless = make(-1), zero = make(0), left = make(500), answered = make(500);
  clock.AdvanceMS(1000);
  // Time counts from this first Update and not from creation. The 1000 ms before it are ignored,
  // so late, with 100 ms, survives 99 more and is cancelled at the hundredth.
  pool.Update();
  clock.AdvanceMS(99);
  pool.Update();
  EXPECT_FALSE(late.GetTask().IsCompleted());
  answered.TrySetResult(5);
  clock.AdvanceMS(1);
  pool.Update();
  EXPECT_TRUE(late.GetTask().IsCanceled());
  EXPECT_EQ(timeouts, 1);

  pool.Dispose();
  // Dispose cancels what still has a limit running. It neither touches the answered source nor
  // counts as a time-out.
  EXPECT_TRUE(left.GetTask().IsCanceled());
  EXPECT_EQ(answered.GetTask().Result(), 5);
  EXPECT_FALSE(endless.GetTask().IsCompleted() || zero.GetTask().IsCompleted());
}

// Whatever the bound of the pool's threads, more work than that waits here.
TEST(TaskCompletionSourcePoolTest, TimeOutsComeHoweverMuchWorkWaitsForThem) {
  const LogRecorder log;
  CollectionPool lists;
  TimerTaskCompletionSourcePool pool("pool", lists, 1);
  // Each job occupies a pool thread until its task has ended. A cancelled task has no error, so
  // time-outs give true as well.
  const auto wait = [](const auto& task) { return Task<bool>::Run([task] { return task.Error() == nullptr; }); };
  std::vector<Task<bool>> jobs;
  for (int i = 0; i < 100; ++i) {
    jobs.push_back(wait(pool.CreateTaskCompletionSource<int>("wait", {}, TimeSpan::FromMilliseconds(30)).GetTask()));
    jobs.push_back(wait(Task<>::Delay(30)));
  }
  // This pool starts while the 200 jobs above may still be waiting, so its own time-out has to get
  // through too.
  TimerTaskCompletionSourcePool late("late", lists, 1);
  jobs.push_back(wait(late.CreateTaskCompletionSource<int>("wait", {}, TimeSpan::FromMilliseconds(1)).GetTask()));
  for (const auto& job : jobs) EXPECT_TRUE(job.Result());
}

TEST(TaskCompletionSourcePoolTest, TheTimerFormNeedsNoOwnerToUpdateIt) {
  CollectionPool lists;
  TimerTaskCompletionSourcePool pool("pool", lists, 1);
  const auto source = pool.CreateTaskCompletionSource<int>("wait", {}, TimeSpan::FromMilliseconds(3));
  EXPECT_THROW(source.GetTask().Result(), TaskCanceledError);
  pool.Dispose();
}

}  // namespace
}  // namespace QuarnCore::Threading
