/*
 * Checks a clamped value with a range, changed from two threads, at the 64-bit limits and while
 * its maximum moves. Texts and rates are measured from the minimum, not from zero.
 */
#include "core/threading/atomic_range_value.h"

#include <gtest/gtest.h>

#include <thread>

namespace QuarnCore::Concurrent {
namespace {

TEST(AtomicRangeValueTest, LosesNoStepOfAnyThread) {
  AtomicRangeValue range(2, 8002, 2);
  const auto count = [&] {
    for (int i = 0; i < 1000; ++i) range.Add(1);
  };
  std::thread other(count);
  count();
  other.join();
  // The value is 2 + 2000 = 2002 in a range from 2 to 8002, which shows as 2000 of 8000.
  EXPECT_EQ(range.ToString(), "2000/8000");
  EXPECT_EQ(range.ToStringPercent(), "25%");
  EXPECT_EQ(range.Rate(), 0.25f);
  // An empty range avoids dividing by zero: the rate is 1, though the percentage reads 0%.
  range.SetRange(5, 5, 0);
  EXPECT_EQ(range.Value(), 5);
  EXPECT_EQ(range.Rate(), 1);
  EXPECT_EQ(range.ToStringPercent(), "0%");
}

TEST(AtomicRangeValueTest, SaturatesASumPast64Bits) {
  AtomicRangeValue range(INT64_MAX - 1, -5, INT64_MAX);
  EXPECT_TRUE(range.Add(INT64_MAX));
  EXPECT_EQ(range.Value(), INT64_MAX);
  EXPECT_EQ(range.ToStringPercent(), "100%");
}

// 4 of 10 becomes 8 of 20. An old maximum of 0 gives no ratio: -3 falls to the minimum and 0
// stays. An integer change is capped at INT32_MAX, as the last row shows.
TEST(AtomicRangeValueTest, ScalesWithItsMaximum) {
  const struct {
    int64_t value, min, max, newMax, expected;
  } cases[] = {
      {4, 0, 10, 20, 8}, {8, 0, 10, 5, 4},    {10, 0, 10, 9, 9},  // the change truncates to 0
      {4, 0, 10, -1, 4}, {-3, -9, 0, 10, -9}, {0, 0, 0, 10, 0},  {10, 0, 10, int64_t{1} << 40, int64_t{10} + INT32_MAX},
  };
  for (const auto& each : cases) {
    AtomicRangeValue range(each.value, each.min, each.max);
    range.SetMax(each.newMax, true);
    EXPECT_EQ(range.Value(), each.expected) << each.value << " to " << each.newMax;
  }
  for (const auto& [value, expected] : {std::pair(-3.0, -9.0), std::pair(0.0, 0.0)}) {
    AtomicRangeValueF real(value, -9, 0);
    EXPECT_TRUE(real.SetMax(10, true));
    EXPECT_EQ(real.Value(), expected);
  }
}

}  // namespace
}  // namespace QuarnCore::Concurrent
