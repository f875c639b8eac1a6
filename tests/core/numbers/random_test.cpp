#include "core/numbers/random.h"

#include <gtest/gtest.h>

#include <array>
#include <limits>

#include "core/errors.h"

namespace QuarnCore {
namespace {

TEST(PseudoRandom, DrawsStayInRangeAndReachAllOfIt) {
  PseudoRandom random(7);
  std::array<int, 5> seen{};
  double sum = 0;
  for (int i = 0; i < 10000; ++i) {
    ++seen[static_cast<size_t>(random.Next(-2, 3) + 2)];
    double fraction = random.NextDouble();
    ASSERT_TRUE(fraction >= 0 && fraction < 1);
    sum += fraction;
  }
  for (int count : seen) {
    EXPECT_NEAR(count, 2000, 300);
  }
  EXPECT_NEAR(sum / 10000, 0.5, 0.02);
  int low = 0;
  for (int i = 0; i < 100; ++i) {
    low += random.Next(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()) < 0;
  }
  EXPECT_TRUE(low > 20 && low < 80);
}

TEST(PseudoRandom, SeedsDecideTheNumbers) {
  PseudoRandom a(42), b(42), c(43), fresh, other;
  std::array<int, 3> from_a{}, from_b{}, from_c{};
  for (size_t i = 0; i < 3; ++i) {
    from_a[i] = a.Next(1 << 30);
    from_b[i] = b.Next(1 << 30);
    from_c[i] = c.Next(1 << 30);
  }
  EXPECT_EQ(from_a, from_b);
  EXPECT_NE(from_a, from_c);
  EXPECT_NE(fresh.NextDouble(), other.NextDouble());
}

TEST(PseudoRandom, Limits) {
  PseudoRandom random(1);
  EXPECT_EQ(random.Next(0), 0);
  EXPECT_EQ(random.Next(5, 5), 5);
  EXPECT_THROW(random.Next(-1), ArgumentOutOfRangeError);
  EXPECT_THROW(random.Next(3, 2), ArgumentOutOfRangeError);
}

}  // namespace
}  // namespace QuarnCore
