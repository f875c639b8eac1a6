/*
 * Checks vector helpers by the positions they leave behind. The functions change the objects
 * passed to them, so each test reads its own vectors again after the call. Formations are checked
 * by their last member, whose place depends on how the earlier ones were counted.
 */
#include <gtest/gtest.h>

#include "zone/data/vectors/math_vector.h"
#include "zone/data/vectors/vector_group_helper.h"

namespace QuarnCore::Vector {
namespace {

void ExpectAt(const IVector2& v, float x, float y) {
  EXPECT_NEAR(v.X(), x, 1e-4);
  EXPECT_NEAR(v.Y(), y, 1e-4);
}

// The line holds the caller's point, so moving the point moves the line. The clone keeps the old
// values 1 and 0, whose minimum is 0.
TEST(ZoneVectors, ALineSharesItsPointsAndACloneDoesNot) {
  const auto point = New<Vector2>(1.0f, 2.0f);
  const Line2 line(point, New<Vector2>());
  const auto clone = line.Clone();
  point->SetX(-3);
  EXPECT_EQ(line.getMinX(), -3);
  EXPECT_EQ(clone->getMinX(), 0);
  EXPECT_TRUE(Vector2::Equals2D(nullptr, nullptr));
  EXPECT_FALSE(Vector2::Equals2D(point.get(), nullptr));
  EXPECT_EQ(Vector3(1.5f, 2, -3).ToString(), "1.5,2,-3");
}

TEST(MathVector, ChangesAnObjectInPlaceAndLeavesItsHeight) {
  Vector3 v(0, 0, 7);
  // The target is 0.99 away in a straight line but counts as reached with a step of 0.8, since
  // each axis is just 0.7 off.
  EXPECT_TRUE(MathVector::moveTo(v, 0.7f, 0.7f, 0.8f));
  MathVector::rotate(v, Vector2(0.7f, 0), 1.5707964f);
  ExpectAt(v, 0, 0);
  // Speed 4 for 500 ms at angle 0 adds 2 to x.
  MathVector::movePolar(v, 0, 4, 500);
  EXPECT_FALSE(MathVector::moveToY(v, 1, 0.5f));
  ExpectAt(v, 2, 0.5f);
  EXPECT_EQ(v.Z(), 7);
}

// In the cycle, spacing is arc length: 4 * pi of circumference gives radius 2, and the fourth
// member stands at three quarters of the turn, (10, -2). In the beehive one centre and six
// neighbours leave the eighth to open the second ring at distance 4.
TEST(VectorGroupHelper, LaysOutFormations) {
  using Layout = void (*)(const IVector2&, const VectorGroupHelper::Members&, float);
  using namespace VectorGroupHelper;
  const struct {
    Layout layout;
    size_t count;
    float spacing, lastX, lastY;
  } cases[] = {
      {DistributeSpacingSizeSquare, 4, 2, 11, 1},
      {DistributeSpacingSizeSquare, 7, 2, 8, 3},
      {DistributeSpacingSizeRound, 8, 2, 14, 0},
      {DistributeSpacingSizeRound, 9, 0, 10, 0},
      {DistributeSpacingSizeCycle, 4, 3.1415927f, 10, -2},
      {DistributeSpacingSizeBeehive, 8, 2, 14, 0},
      {DistributeSpacingSizeBeehive, 9, 2, 13, 1.7320508f},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    // Members start far away, so one that was never placed shows up. The empty group must be
    // accepted too.
    std::vector<Vector2> members(each.count, Vector2(99, 99)), nobody;
    each.layout(Vector2(10, 0), members, each.spacing);
    ExpectAt(members.back(), each.lastX, each.lastY);
    each.layout(Vector2(), nobody, each.spacing);
  }
}

// The first vector moves to 1 and pushes the second to 3. Depth 2 lets that one push the third to
// 5. The centre is the middle of the extremes: (1 + 4) / 2 = 2.5, then (1 + 5) / 2 = 3.
TEST(VectorGroupHelper, PushesNeighboursAwayAsDeepAsItMay) {
  for (const int32_t depth : {1, 2}) {
    const std::vector row{New<Vector2>(0.0f, 0.0f), New<Vector2>(2.0f, 0.0f), New<Vector2>(4.0f, 0.0f)};
    VectorGroupHelper::MoveImpactInner(row, *row[0], 1, 0, 1, 0, depth);
    ExpectAt(*row[1], 3, 0);
    float cx, cy;
    VectorGroupHelper::GetCenterOf(row, cx, cy);
    EXPECT_EQ(cx, depth == 1 ? 2.5f : 3);
  }
}

}  // namespace
}  // namespace QuarnCore::Vector
