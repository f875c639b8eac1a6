#include "core/numbers/numbers.h"

#include <gtest/gtest.h>

#include <cmath>

#include "core/numbers/trigonometry.h"

namespace QuarnCore {
namespace {

TEST(Numbers, TruncatesSaturatesAndMapsTheOddValues) {
  const double inf = std::numeric_limits<double>::infinity();
  const struct {
    double value;
    int32_t narrow;
    int64_t wide;
  } cases[] = {
      {1.9, 1, 1},
      {-1.9, -1, -1},
      {-0.5, 0, 0},
      {2147483647.5, INT32_MAX, 2147483647},
      {2147483648.0, INT32_MAX, 2147483648},
      {-2147483648.9, INT32_MIN, -2147483648},
      {1e30, INT32_MAX, INT64_MAX},
      {-1e30, INT32_MIN, INT64_MIN},
      {9223372036854775808.0, INT32_MAX, INT64_MAX},
      {inf, INT32_MIN, INT64_MIN},
      {-inf, INT32_MIN, INT64_MIN},
      {std::nan(""), 0, 0},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(TruncateToInt(c.value), c.narrow) << c.value;
    EXPECT_EQ(TruncateToLong(c.value), c.wide) << c.value;
  }
}

// The single-precision functions of the C library round some of these the other way.
TEST(Trigonometry, SinglePrecisionIsTheRoundedDouble) {
  for (int i = -20000; i <= 20000; ++i) {
    const float x = static_cast<float>(i) * 0.00037f;
    ASSERT_EQ(Sin(x), static_cast<float>(Sin(static_cast<double>(x))));
    ASSERT_EQ(Cos(x), static_cast<float>(Cos(static_cast<double>(x))));
    const SineAndCosine both = SinCos(x);
    ASSERT_EQ(both.sine, Sin(static_cast<double>(x)));
    ASSERT_EQ(both.cosine, Cos(static_cast<double>(x)));
    ASSERT_EQ(Atan2(x, 1.25f), static_cast<float>(Atan2(static_cast<double>(x), 1.25)));
  }
  EXPECT_EQ(Acos(-1.0f), 3.1415927f);
  EXPECT_EQ(Atan2(1.0f, -0.0f), 1.5707964f);
}

}  // namespace
}  // namespace QuarnCore
