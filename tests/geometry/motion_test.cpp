#include <gtest/gtest.h>

#include "geometry/cmath.h"
#include "geometry/motion_helper.h"
#include "geometry/vectors/vector_helper.h"

namespace QuarnCore::Geometry {
namespace {

const float kNaN = std::numeric_limits<float>::quiet_NaN();
const float kInf = std::numeric_limits<float>::infinity();

TEST(VectorHelper, MoveToSnapsByAxisAndMoveTo3DByLength) {
  Vector2 v;
  EXPECT_TRUE(VectorHelper::MoveTo(v, 4, 4, 4.2f));
  EXPECT_EQ(v, Vector2(4, 4));
  v = {};
  EXPECT_FALSE(VectorHelper::MoveTo(v, 4, 4, 4));
  EXPECT_NEAR(v.X, 2.8284f, 1e-3f);
  Vector3 p;
  EXPECT_FALSE(VectorHelper::MoveTo3D(p, {0, 3, 4}, 2.5f));
  EXPECT_EQ(p, Vector3(0, 1.5f, 2));
  EXPECT_TRUE(VectorHelper::MoveTo3D(p, {0, 3, 4}, 2.5f));
  v = {};
  EXPECT_FALSE(VectorHelper::MoveToX(v, -5, 2));
  EXPECT_EQ(v.X, -2);
}

TEST(VectorHelper, PolarMovesRoundOnceAndKeepTheHeight) {
  Vector3 p(0, 0, 7);
  VectorHelper::MovePolar(p, CMath::PI_DIV_2, 1);
  EXPECT_NE(p.X, 0);  // the cosine of the rounded quarter turn
  EXPECT_EQ(p.Y, 1);
  EXPECT_EQ(p.Z, 7);
  Vector2 v(2, 1);
  VectorHelper::Rotate(v, Vector2(1, 1), CMath::PI_DIV_2);
  EXPECT_LT(Vector2::Distance(v, {1, 2}), 1e-6f);
}

TEST(MotionHelper, SpeedChangesFromTheOldSpeed) {
  const struct { float add, acc, expected; } cases[] = {{0, 0, 10}, {5, 0, 10.5f}, {0, 1, 11}, {5, 1, 11.5f}};
  for (const auto& c : cases) {
    float speed = 10;
    MotionHelper::UpdateSpeed(100, speed, c.add, c.acc);
    EXPECT_EQ(speed, c.expected);
  }
  float speed = 10;
  MotionHelper::UpdateSpeed(100, speed, 0, 0, 12, 11);
  EXPECT_EQ(speed, 12);
}

TEST(MotionHelper, TurnsTheShortWay) {
  EXPECT_EQ(MotionHelper::DirectionChange(0.1f, 6.2f, 1, 100), 6.2f + 0.1f);
  EXPECT_EQ(MotionHelper::DirectionChange(6.2f, 0.1f, 1, 100), 0.1f - 0.1f);
  EXPECT_EQ(MotionHelper::DirectionChange(1, 0, 1, 2000), 1);
  EXPECT_EQ(MotionHelper::DirectionChange(1, 0, 1, 500), 0.5f);
  EXPECT_EQ(MotionHelper::DirectionChange(3, 0, 0, 1), 3);
  // The body advances along its new facing, not toward the target.
  Vector2 at;
  float facing = 0;
  MotionHelper::MoveToTargetTunning(at, facing, {0, 10}, 10, 1, 100);
  EXPECT_EQ(facing, 0.1f);
  EXPECT_NEAR(at.X, std::cos(0.1f), 1e-6f);
}

TEST(MotionHelper, FlightsEnd) {
  const struct {
    float z, speed, limit, gravity;
    int32_t interval, expected;
  } cases[] = {
      {1, 0, 0, 10, 100, 500},                               // 1, .9, .7, .4, 0 at the end of the ticks, up to rounding
      {0, 10, 0, 10, 1000, 3000},                            // rises to 10, stays, is down at exactly 0
      {3, 4, 2, 10, 1000, 1700},                             // above its limit it falls at once: 7, then -3
      {0, -10, 0, 10, 100, 0},                               // spent the whole tick below
      {-5, 0, 0, 10, 100, 0},          {5, 1, 0, 10, 0, 0},  // no time
      {-5, -10, 0, 10, 100, -500},                           // began below the ground
      {5, 0, 0, 0, 100, 100},                                // no gravity: hangs
      {5, -1, 0, 0, 1000, 5000},                             // sinks all the same
      {5, -1, 0, -10, 100, 100},                             // turns back up
      {kInf, 0, 0, 10, 1000, 3600000}, {kNaN, 0, 0, 10, 1000, 1000},
  };
  for (const auto& c : cases) {
    EXPECT_NEAR(MotionHelper::CalculateFlyTimeMS(c.z, c.speed, c.limit, c.gravity, c.interval), c.expected, 1)
        << c.z << " " << c.speed << " " << c.gravity << " " << c.interval;
  }
  EXPECT_EQ(MotionHelper::CalulateParabolicHeight(5, 1000, 0), 0);
  EXPECT_EQ(MotionHelper::CalulateParabolicHeight(5, 1000, 500), 5);
  EXPECT_LT(MotionHelper::CalulateParabolicHeight(5, 1000, 1200), 0);
}

}  // namespace
}  // namespace QuarnCore::Geometry
