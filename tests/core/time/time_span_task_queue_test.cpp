/*
 * Steps a TimeSpanTaskQueue by hand and compares the due times that its handlers receive. The note
 * handler records each due time in milliseconds, and After runs one update and returns what was
 * recorded.
 */
#include "core/time/time_span_task_queue.h"

#include <gtest/gtest.h>

#include "core/errors.h"

namespace QuarnCore {
namespace {

class TimeSpanTasks : public testing::Test {
 protected:
  static TimeSpan Ms(int count) { return TimeSpan::FromMilliseconds(count); }
  // The due times of the calls that one update makes.
  std::vector<int> After(int elapsedMS) {
    queue.Update(Ms(elapsedMS));
    // The exchange also empties the record, so each step shows its own calls alone.
    return std::exchange(due, {});
  }

  TimeSpanTaskQueue queue;
  std::vector<int> due;
  const TimeSpanTickHandler note = [this](TimeSpanTask&, TimeSpan time) {
    due.push_back(static_cast<int>(time.TotalMilliseconds()));
  };
};

TEST_F(TimeSpanTasks, MissedPeriodsAreCaughtUpOrDroppedAndLongIntervalsGoFirst) {
  queue.AddTimePeriodic(Ms(100), true, note);
  queue.AddTimePeriodic(Ms(120), false, note);
  // The task that catches up gets 100, 200 and 300. The other gets 120, loses 240, and is next due
  // 120 ms after this update, at 470.
  EXPECT_EQ(After(350), (std::vector{120, 100, 200, 300}));
  EXPECT_EQ(After(100), (std::vector{400}));
  EXPECT_EQ(After(20), (std::vector{470}));
  EXPECT_EQ(queue.TotalTime(), Ms(470));
}

TEST_F(TimeSpanTasks, OnlyATaskThatEndsByItselfRunsItsExitCallbacks) {
  const auto task = queue.AddTimeTask(Ms(100), Ms(500), 2, true, note);
  const auto disposed = queue.AddTimeDelay(Ms(1), true, [](TimeSpanTask& self, TimeSpan) { self.Dispose(); });
  for (const auto& each : {task, disposed}) each->OnExit.Subscribe([&](TimeSpanTask&) { due.push_back(-1); });
  // The call after the delay comes on top of the two repeats. The single -1 belongs to task.
  EXPECT_EQ(After(2000), (std::vector{500, 600, 700, -1}));
  EXPECT_EQ(task->ToString(), "d-00:00:00.5000000 i-00:00:00.1000000 r-2");
}

TEST_F(TimeSpanTasks, AnErrorLosesTheRestOfItsUpdate) {
  const auto task = queue.AddTimePeriodic(Ms(100), true, [](TimeSpanTask&, TimeSpan) { throw IOError("broken"); });
  EXPECT_THROW(After(300), IOError);
  After(1);
  // The call at 100 threw but is counted; those due at 200 and 300 are not made up.
  EXPECT_EQ(task->TickCount(), 1);
}

}  // namespace
}  // namespace QuarnCore
