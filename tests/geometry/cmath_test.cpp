/*
 * Pins scalar helpers at the edges of their input: negative operands, the limits of int32, NaN,
 * infinities and angles beyond one turn. Each test calls the functions directly and leaves no
 * state for the next. The test of random places feeds a scripted generator, so it checks how many
 * values are drawn as well as where the points land.
 */
#include "geometry/cmath.h"

#include <gtest/gtest.h>

#include "geometry/cmath_random.h"

namespace QuarnCore::CMath {
namespace {

const float kNaN = std::numeric_limits<float>::quiet_NaN();
const float kInf = std::numeric_limits<float>::infinity();

TEST(CMath, DividesAndWrapsByFloorAndAwayFromZero) {
  const struct {
    // The remainder goes with the floor division: -7 by 2 gives -4 and 1, as -7 = -4 * 2 + 1.
    // roundMod moves away from zero instead, so 7 by 5 gives 2 where the floor gives 1.
    int32_t value, div, cycNum, cycDiv, roundMod;
  } cases[] = {{-1, 5, 4, -1, -1},
               {-5, 5, 0, -1, -1},
               {7, 5, 2, 1, 2},
               {-7, 2, 1, -4, -4},
               {8, 2, 0, 4, 4},
               {0, 3, 0, 0, 0},
               {INT32_MIN, 4, 0, -536870912, -536870912}};
  for (const auto& c : cases) {
    EXPECT_EQ(CycNum(c.value, c.div), c.cycNum) << c.value;
    EXPECT_EQ(CycDiv(c.value, c.div), c.cycDiv) << c.value;
    EXPECT_EQ(RoundMod(c.value, c.div), c.roundMod) << c.value;
  }
  EXPECT_EQ(CycNum(3, -4, 5), 4);
  // The sum is 2147483648, one past int32. Wrapped to a negative number first, it would leave 2,
  // not 8.
  EXPECT_EQ(CycNum(INT32_MAX, 1, 10), 8);
}

TEST(CMath, RealCellsTruncateAndSaturate) {
  const struct {
    float value, div;
    // Finite quotients out of range stop at the nearer int32 limit, but positive infinity gives
    // INT32_MIN and NaN gives 0.
    int32_t cycDiv, roundMod;
  } cases[] = {{-1, 4, -1, -1},
               {-4, 4, -1, -1},
               {0.5f, 1, 0, 0},  // the sign comes from the truncated value
               {-0.5f, 1, -1, 0},
               {100.5f, 10, 10, 11},
               {1e20f, 1, INT32_MAX, INT32_MAX},
               {-1e20f, 7, INT32_MIN, INT32_MIN},
               {kInf, 1, INT32_MIN, INT32_MIN},
               {kNaN, 1, 0, 0}};
  for (const auto& c : cases) {
    EXPECT_EQ(CycDiv(c.value, c.div), c.cycDiv) << c.value;
    EXPECT_EQ(RoundMod(c.value, c.div), c.roundMod) << c.value;
  }
}

TEST(CMath, IntegerRootsAndPowers) {
  for (const auto& [value, root] : {std::pair{99, 9}, {100, 10}, {4194303, 2047}, {INT32_MAX, 2047}, {-5, 0}}) {
    EXPECT_EQ(Sqrt(value), root) << value;
  }
  for (const auto& [value, power] : {std::pair{0, 0}, {1, 1}, {5, 8}, {1024, 1024}}) {
    EXPECT_EQ(NextPOT(value), power) << value;
  }
  EXPECT_EQ(NextPOT((int64_t{1} << 32) - 5), int64_t{1} << 32);
}

TEST(CMath, SpansAndExtremes) {
  int low, high;
  EXPECT_FALSE(MinMax(3, 3, low, high));
  EXPECT_TRUE(MinMax(5, 3, low, high));
  EXPECT_EQ(low, 3);
  EXPECT_TRUE(std::isnan(Min(1.0f, kNaN)));
  EXPECT_TRUE(std::isnan(Max(kNaN, 1.0f)));
  EXPECT_EQ(Max(1, 5, 3, 9, 2), 9);
  EXPECT_EQ(Clamp(0, 2, 1), 2);
  EXPECT_TRUE(IsIntersect(0, 1, 1, 2));
  EXPECT_FALSE(IsIntersectW(0.0f, 1.0f, 1.5f, 1.0f));
  EXPECT_FALSE(IsInclude(1, 1, 2));
  EXPECT_TRUE(IsIncludeEqual(1, 1, 2));
}

TEST(CMath, AnglesComeIntoOneTurnStepByStep) {
  EXPECT_EQ(OpitimizeRadians(PI_MUL_2), PI_MUL_2);
  EXPECT_EQ(OpitimizeRadians(-0.5f), PI_MUL_2 - 0.5f);
  // Fifty rounded subtractions do not give the exact remainder.
  float stepped = 50 * PI_MUL_2 + 1;
  const float exact = std::fmod(stepped, PI_MUL_2);
  const float result = OpitimizeRadians(stepped);
  while (stepped > PI_MUL_2) stepped -= PI_MUL_2;
  // The equality pins the rounding of the single subtractions; the inequality below proves that
  // this input tells stepping from fmod.
  EXPECT_EQ(result, stepped);
  EXPECT_NE(result, exact);

  // Near 1e9 neighbouring floats lie 64 apart, so taking off one turn changes nothing and a plain
  // loop would never end.
  for (const float far : {1e9f, -1e9f, 1e30f, -3e38f}) {
    EXPECT_GE(OpitimizeRadians(far), 0) << far;
    EXPECT_LE(OpitimizeRadians(far), PI_MUL_2) << far;
    EXPECT_LE(OpitimizeAngles(far), 360) << far;
  }
  EXPECT_TRUE(std::isnan(OpitimizeRadians(kInf)));
  EXPECT_TRUE(std::isnan(OpitimizeAngles(-kInf)));
}

TEST(CMath, ArcsMayCrossZero) {
  EXPECT_TRUE(RadiansInRange(0.05f, -0.4f, 1));
  EXPECT_TRUE(RadiansInRange(6, -0.4f, 1));
  EXPECT_FALSE(RadiansInRange(1, -0.4f, 1));
  EXPECT_NEAR(GetMinRadians(0.1f, 6.2f), 0.1832f, 1e-4f);
  EXPECT_EQ(GetMinRadians(0, PI_F), PI_F);
  // First minus second, brought into one turn: 0.1 - 6.2 + 2 pi is about 0.1832. Swapped, it is
  // 6.1, while GetMinRadians takes the shorter way.
  EXPECT_NEAR(RadiansDistance(0.1f, 6.2f), 0.1832f, 1e-4f);
  EXPECT_NEAR(RadiansDistance(6.2f, 0.1f), 6.1f, 1e-4f);
}

TEST(CMath, IncludedAnglesOfParallelDirections) {
  // The cosine of (2, 3) with itself rounds past one.
  EXPECT_EQ(GetIncludedAngle({0, 0, 0}, {2, 3, 9}, {2, 3, 0}), 0);
  EXPECT_EQ(GetIncludedAngle({0, 0, 0}, {2, 3, 0}, {-2, -3, 0}), 180);
  EXPECT_NEAR(GetIncludedAngle({0, 0, 0}, {1, 0, 0}, {0, 2, 0}), 90, 1e-5f);
  EXPECT_TRUE(std::isnan(GetIncludedAngle({0, 0, 0}, {0, 0, 0}, {1, 0, 0})));
  EXPECT_NEAR(GetIncludedAngle({0, 0, 0}, 6.1f, {1, 0, 0}), (PI_MUL_2 - 6.1f) / PI_F * 180, 1e-4f);
  EXPECT_NEAR(GetVerticalLength({3, 4, 7}, {0, 0, 0}, {10, 0, 0}), 4, 1e-5f);
  EXPECT_EQ(GetVerticalLength({4, 6, 0}, {0, 0, 0}, {2, 3, 0}), 0);
}

struct Draws : IRandom {
  std::vector<double> values;
  size_t drawn = 0;

  explicit Draws(std::vector<double> list) : values(std::move(list)) {}
  int32_t Next(int32_t) override { return 0; }
  int32_t Next(int32_t lo, int32_t) override { return lo; }
  // A draw past the end of the list makes at() throw, which fails the test.
  double NextDouble() override { return values.at(drawn++); }
};

TEST(CMath, RandomPlacesDrawDirectionThenDistance) {
  // 0.25 is a quarter turn and 0.5 is half of the radius 4, so Y becomes 2 + 2 = 4. The rim takes
  // a single draw: half a turn at the full radius gives X = 1 - 4 = -3.
  Draws draws({0.25, 0.5, 0.5});
  Vector3 place;
  RandomPosInRound(draws, Vector3(1, 2, 3), 4, place);
  EXPECT_EQ(draws.drawn, 2u);
  EXPECT_NEAR(place.X, 1, 1e-6f);
  EXPECT_EQ(place.Y, 4);
  EXPECT_EQ(place.Z, 3);
  Vector2 rim;
  RandomPosInCycle(draws, Vector2(1, 2), 4, rim);
  EXPECT_EQ(draws.drawn, 3u);
  EXPECT_EQ(rim.X, -3);
}

}  // namespace
}  // namespace QuarnCore::CMath
