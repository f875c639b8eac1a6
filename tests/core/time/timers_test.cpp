/*
 * Tests the small timers that are driven by elapsed milliseconds: a repeating interval, a
 * countdown, a list of countdowns, and the system forms that measure the time themselves. The
 * first three get their steps as arguments, the system ones read a ManualClock. Steps close to the
 * int32 maximum show that sums neither wrap nor lose time.
 */
#include <gtest/gtest.h>

#include <limits>
#include <vector>

#include "core/time/clock.h"
#include "core/time/time_expire.h"
#include "core/time/time_interval.h"

namespace QuarnCore {
namespace {

constexpr std::int32_t kLongest = std::numeric_limits<std::int32_t>::max();

TEST(TimeInterval, FiresOncePerWholeInterval) {
  struct Case {
    bool first;
    std::int32_t interval, step, steps;
    std::vector<int> fires;  // ticks after each step
  };
  // With the first-time flag, the first update fires once in addition to the whole intervals: 2500
  // ms give 1 + 2 = 3. What is left over is carried on, so steps of 400 fire again at 1200, 2000
  // and 2800. An interval of 0 does not fire at all.
  const Case cases[] = {
      {true, 1000, 2500, 1, {3}},
      {false, 1000, 2500, 1, {2}},
      {true, 1000, 1000, 3, {2, 3, 4}},  // an update that lands on the interval is no new beginning
      {true, 1000, 500, 4, {1, 2, 2, 3}},
      {true, 1000, 400, 11, {1, 1, 2, 2, 3, 3, 3, 4, 4, 5, 5}},
      {false, 1000, 400, 13, {0, 0, 1, 1, 2, 2, 2, 3, 3, 4, 4, 4, 5}},
      {true, 1000, 0, 2, {1, 1}},
      {true, 0, 1000, 1, {0}},
  };
  for (const Case& c : cases) {
    TimeInterval timer(c.interval);
    timer.SetFirstTimeEnable(c.first);
    int calls = 0;
    timer.Handler.Subscribe([&] { ++calls; });
    std::vector<int> fires;
    for (int i = 0; i < c.steps; ++i) {
      const int before = calls;
      const bool fired = timer.Update(c.step);
      EXPECT_EQ(fired, calls > before);
      fires.push_back(timer.TotalTickCount());
    }
    EXPECT_EQ(fires, c.fires) << "interval " << c.interval << " step " << c.step;
    EXPECT_EQ(calls, timer.TotalTickCount());
  }
}

TEST(TimeInterval, ReadsItsFieldsAgainAfterEachHandler) {
  TimeInterval timer(100);
  timer.SetFirstTimeEnable(false);
  // The first call resets the timer to an interval of 0. Nine more were due from the 1000 ms, but
  // the loop must see the new value and stop.
  timer.Handler.Subscribe([&] { timer.Reset(timer.IntervalTimeMS() - 100); });
  EXPECT_TRUE(timer.Update(1000));
  EXPECT_EQ(timer.TotalTickCount(), 0);

  TimeInterval slow(kLongest);
  slow.SetFirstTimeEnable(false);
  EXPECT_FALSE(slow.Update(kLongest - 1));
  EXPECT_TRUE(slow.Update(kLongest));
  // One interval is taken from a sum of 2 * kLongest - 1, which does not fit int32, and kLongest -
  // 1 remains.
  EXPECT_EQ(slow.TotalPassTimeMS(), kLongest - 1);
}

TEST(TimeExpire, CountsDownToItsTotal) {
  TimeExpire timer(1000);
  EXPECT_FALSE(timer.Update(400));
  EXPECT_FLOAT_EQ(timer.Percent(), 0.4f);
  // 400 plus this step would overflow int32, so the passed time stops at the total of 1000.
  EXPECT_TRUE(timer.Update(kLongest));
  EXPECT_EQ(timer.PassTimeMS(), 1000);
  EXPECT_EQ(timer.ExpireTimeMS(), 0);
  EXPECT_TRUE(timer.Update(1));
  timer.Reset(50);
  EXPECT_FALSE(timer.IsEnd());
  EXPECT_TRUE(TimeExpire(0).IsEnd());
  // An empty countdown counts as complete instead of dividing zero by zero.
  EXPECT_EQ(TimeExpire(0).Percent(), 1.0f);
}

TEST(MultiTimeLine, IsEnabledWhileACountdownIsLeft) {
  MultiTimeLine line;
  line.Add(100);
  const auto second = line.Add(300);
  line.Update(150);
  EXPECT_EQ(line.Times.Count(), 1);
  line.Update(200);
  EXPECT_FALSE(line.Enable());
  const auto third = line.Add(10);
  EXPECT_TRUE(line.Remove(third));
  EXPECT_TRUE(third->IsEnd());
  second->Reset();
  // The line dropped second when it ran out at 350 ms. Remove therefore returns false, but it
  // still ends the countdown that Reset had revived.
  EXPECT_FALSE(line.Remove(second));
  EXPECT_TRUE(second->IsEnd());
}

TEST(SystemTimers, MeasureTheTimeBetweenTheirUpdates) {
  ManualClock clock;
  SystemTimeInterval<int> interval(7, 100);
  SystemTimeRecoder recorder;
  interval.SetFirstTimeEnable(false);
  clock.AdvanceMS(60);
  EXPECT_FALSE(interval.Update());
  clock.AdvanceMS(60);
  EXPECT_TRUE(interval.Update());
  EXPECT_EQ(recorder.Update(), 120);
  clock.AdvanceMS(std::int64_t{kLongest} + 5);
  // The elapsed time is wider than int32 and is capped, not wrapped.
  EXPECT_EQ(recorder.Update(), kLongest);
}

}  // namespace
}  // namespace QuarnCore
