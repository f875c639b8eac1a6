/*
 * Exercises the flat and upright shape tests with small numbers whose answers can be worked out by
 * hand, many chosen so that shapes just touch. Containment, overlap, segment crossing, projection
 * and collision are each called directly, and failing input is checked through the return value,
 * the output left behind or the exception. The cases share only the constant square, so they can
 * run in any order.
 */
#include <gtest/gtest.h>

#include <array>

#include "core/errors.h"
#include "geometry/shapes/cmath_shapes.h"
#include "geometry/shapes/collision_math.h"
#include "geometry/shapes/voxel_shapes.h"

namespace QuarnCore::CMath {
namespace {

using namespace Geometry;

// The corners run round the border in order, because neighbours in the list form the edges;
// swapping two would make the outline cross itself.
const std::array<Vector2, 4> kSquare{{{0, 0}, {10, 0}, {10, 10}, {0, 10}}};

// Touching counts as inside or meeting here. The point (3, 4) is exactly 5 from the origin, and a
// circle of radius 2 at distance 3 just fits into radius 5, while at distance 4 it would need 6.
TEST(Shapes, BoundariesCount) {
  EXPECT_TRUE(IncludeRoundPoint(0, 0, 5, 3, 4));
  EXPECT_TRUE(IntersectRound(0, 0, 1, 2, 0, 1));
  EXPECT_TRUE(IncludeRoundRound(0, 0, 5, 3, 0, 2));
  EXPECT_FALSE(IncludeRoundRound(0, 0, 5, 4, 0, 2));
  EXPECT_FALSE(IncludeRoundRound(0, 0, 2, 0, 0, 3));
  EXPECT_TRUE(IntersectRectW(0, 0, 1, 1, 1, 0, 1, 1));
  EXPECT_TRUE(IncludeRoundRect(0, 0, 5, -3, -4, 3, 4));
  // Moving one side from 3 to 3.1 puts its corner about 5.06 from the centre, just outside the
  // radius of 5.
  EXPECT_FALSE(IncludeRoundRect(0, 0, 5, -3, -4, 3.1f, 4));
  // An ellipse with both radii zero still meets the rectangle as a single point, so the radii must
  // not be divided by blindly.
  EXPECT_TRUE(IntersectRectEllipse(0, 0, 10, 10, 5, 5, 0, 0));
  EXPECT_TRUE(IncludeEllipsePoint(0, 0, 4, 2, 0, 2));
  // The corner (1, 2) gives 1/16 + 4/4, which is more than 1, although 2 alone is within the short
  // radius.
  EXPECT_FALSE(IncludeEllipseRect(0, 0, 4, 2, -1, -1, 1, 2));
  EXPECT_TRUE(IncludeSphere(2, 0, 0, 0, 0, 0, 2));
  EXPECT_TRUE(Include3D(BoundingBox({0, 0, 0}, {1, 1, 1}), {1, 0, 0}));
}

// A start angle above the end angle means that the range runs through zero: from 5.5 to 0.5 it
// holds 0.2 and 6.0 but not 3.0.
TEST(Shapes, FansMayCrossZero) {
  for (const auto& [direction, inside] : {std::pair{0.2f, true}, {6.0f, true}, {3.0f, false}}) {
    EXPECT_EQ(IncludeFanPoint(0, 0, 2, std::cos(direction), std::sin(direction), 5.5f, 0.5f), inside) << direction;
    EXPECT_TRUE(IncludeFanPoint(0, 0, 2, std::cos(direction), std::sin(direction), 0, PI_MUL_2));
  }
  // A point on the tip has no direction of its own; the results fit an angle of 0, which lies
  // outside 1 to 2 but inside -1 to 2.
  EXPECT_FALSE(IncludeFanPoint(1, 1, 2, 1, 1, 1, 2));
  EXPECT_TRUE(IncludeFanPoint(1, 1, 2, 1, 1, -1, 2));
  // A circle beside the fan that reaches over its end edge.
  EXPECT_TRUE(IntersectFanRound(0, 0, 4, 2, -0.5f, 0.6f, 0, 1));
  // The edge at angle 0 lies along the x axis, 0.5 from the centre (2, -0.5), so radius 0.6
  // reaches it and 0.4 does not.
  EXPECT_FALSE(IntersectFanRound(0, 0, 4, 2, -0.5f, 0.4f, 0, 1));
}

TEST(Shapes, SegmentsMeet) {
  EXPECT_TRUE(IntersectLine(0, 0, 1, 0, 2, 0, 3, 0));
  // Two separate pieces of one straight line count as meeting by default; the last argument turns
  // that off, yet the real crossing in the next line still counts with it.
  EXPECT_FALSE(IntersectLine(0, 0, 1, 0, 2, 0, 3, 0, true));
  EXPECT_TRUE(IntersectLine(0, 0, 2, 2, 0, 2, 2, 0, true));
  EXPECT_FALSE(IntersectLine(0, 0, 1, 1, 0, 2, 0.5f, 3));
  // Only the rectangle's border is tested, so a segment wholly inside does not meet it, while one
  // that leaves through a side does.
  EXPECT_FALSE(IntersectRectLine(0, 0, 10, 10, 2, 2, 3, 3));
  EXPECT_TRUE(IntersectRectLine(0, 0, 10, 10, 5, 5, 15, 5));
  EXPECT_TRUE(IntersectLinePoint(0, 0, 10, 0, -5, 0));
  EXPECT_FALSE(IntersectLinePoint(0, 0, 10, 0, 11, 0));
  // Right matches a y axis that points down; drawn with y upwards, the same point would be on the
  // left.
  EXPECT_EQ(PointOnLine(0, 0, 1, 0, 0, 1), PointOnLineResult::Right);
}

TEST(Shapes, StripsArePushedOutSideways) {
  std::array<Vector2, 4> corners;
  // The last argument goes out to each side, so 2 makes a strip 4 across. The ends are not
  // lengthened: x stays at 0 and 10.
  ToStripWidthPolygon(corners, 0, 0, 10, 0, 2);
  const Vector2 expected[] = {{0, -2}, {0, 2}, {10, 2}, {10, -2}};
  for (int i = 0; i < 4; ++i) EXPECT_LT(Vector2::Distance(corners[i], expected[i]), 1e-5f) << i;
  EXPECT_TRUE(IncludeStripWidthPoint(0, 0, 10, 0, 2, 5, 1.9f));
  EXPECT_FALSE(IncludeStripWidthPoint(0, 0, 10, 0, 2, 11, 0));
  // Past the corner of the square end, within the round one.
  EXPECT_TRUE(IntersectRoundStripCapsule(12.5f, 0, 1, 0, 0, 10, 0, 2));
  // The square end stops at x = 10, 2.5 from the centre and beyond the radius of 1; the round end
  // reaches x = 12, only 0.5 away.
  EXPECT_FALSE(IntersectRoundStripWidth(12.5f, 0, 1, 0, 0, 10, 0, 2));
  EXPECT_TRUE(IntersectRoundStripWidth(5, 0, 0.1f, 0, 0, 10, 0, 2));
  // The strip starts at x = 12. Its 5 widens it only sideways and cannot close the gap of 2 to the
  // rectangle.
  EXPECT_FALSE(IntersectRectStripWidth(0, 0, 10, 10, 12, 5, 20, 5, 5));
  EXPECT_TRUE(IntersectRectStripWidth(0, 0, 10, 10, 9, 5, 20, 5, 1));
}

TEST(Shapes, Polygons) {
  EXPECT_TRUE(IncludePolygonRect(kSquare, 1, 1, 9, 9));
  EXPECT_FALSE(IncludePolygonRect(kSquare, 1, 1, 11, 9));
  EXPECT_TRUE(IntersectRoundPolygon(11, 5, 1, kSquare));
  EXPECT_FALSE(IntersectRoundPolygon(11.5f, 5, 1, kSquare));
  // One vertex is a valid polygon and acts as a point, here exactly one radius away.
  EXPECT_TRUE(IntersectRoundPolygon(5, 0, 1, std::array{Vector2(5, 1)}));
  EXPECT_TRUE(IntersectRectTriangle({0, 0}, {4, 4}, {3, 3}, {9, 3}, {3, 9}));
  EXPECT_FALSE(IntersectRectTriangle({0, 0}, {4, 4}, {0.5f, 0.5f}, {1, 0.5f}, {0.5f, 1}));  // inside, off the centre
  // An empty polygon is an error rather than a plain false, and the strip needs a target with room
  // for its corners.
  EXPECT_THROW(IntersectRoundPolygon(0, 0, 1, {}), ArgumentOutOfRangeError);
  EXPECT_THROW(IntersectRectPolygon(0, 0, 1, 1, {}), ArgumentOutOfRangeError);
  EXPECT_THROW(ToStripWidthPolygon({}, 0, 0, 1, 1, 1), ArgumentOutOfRangeError);

  Vector2 min, max;
  ToBoundingBox(kSquare, min, max);
  EXPECT_EQ(max - min, Vector2(10, 10));
  // No points give an inverted box instead of an exception, so callers must check min against max
  // before using it.
  ToBoundingBox({}, min, max);
  EXPECT_GT(min.X, max.X);
}

TEST(CollisionMath, CrossingsAndProjections) {
  Vector2 point;
  EXPECT_TRUE(CollisionMath::LineLineIntersect({0, 0}, {2, 2}, {0, 2}, {2, 0}, point));
  EXPECT_EQ(point, Vector2(1, 1));
  EXPECT_TRUE(CollisionMath::LineLineIntersect({0, 0}, {1, 0}, {1, 0}, {1, 1}));
  // Overlapping segments on one line have no single crossing point and are refused, unlike the
  // default of IntersectLine.
  EXPECT_FALSE(CollisionMath::LineLineIntersect({0, 0}, {2, 0}, {1, 0}, {3, 0}));
  EXPECT_FALSE(CollisionMath::LineLineIntersectStraight({0, 0}, {1, 1}, {0, 1}, {1, 2}, point));
  // The straight variant extends both segments: (0, 0) to (1, 1) is followed on to (3, 3).
  EXPECT_TRUE(CollisionMath::LineLineIntersectStraight({0, 0}, {1, 1}, {3, 0}, {3, 5}, point));
  EXPECT_EQ(point, Vector2(3, 3));

  // The vertical line has no finite slope and the horizontal one has slope 0, so both need
  // checking besides the diagonal.
  const struct {
    Vector2 a, b, from, foot;
  } cases[] = {
      {{0, 0}, {0, 10}, {4, 3}, {0, 3}}, {{0, 0}, {10, 0}, {4, 3}, {4, 0}}, {{0, 0}, {10, 10}, {0, 2}, {1, 1}}};
  for (const auto& c : cases) {
    CollisionMath::GetProjectivePoint(c.a, c.b, c.from, point);
    EXPECT_EQ(point, c.foot);
  }
  // This overload takes a slope in place of a second point; slope 1 is the diagonal again, with
  // the foot of (0, 2) at (1, 1).
  CollisionMath::GetProjectivePoint({0, 0}, 1.0, {0, 2}, point);
  EXPECT_EQ(point, Vector2(1, 1));
}

TEST(CollisionMath, MovesStopAtBorders) {
  Vector2 touch;
  EXPECT_TRUE(CollisionMath::MoveToPolyBorder({-1000, 5}, {1, 5}, kSquare, touch));
  EXPECT_EQ(touch, Vector2(0, 5));
  // A move that stays inside crosses no edge. The failure clears the point to zero, which could
  // also be a real corner, so only the return value tells them apart.
  EXPECT_FALSE(CollisionMath::MoveToPolyBorder({1, 1}, {2, 2}, kSquare, touch));
  EXPECT_EQ(touch, Vector2::Zero);
  // With a single vertex there is no edge to hit, and the point becomes NaN instead of zero.
  EXPECT_FALSE(CollisionMath::MoveToPolyBorder({1, 1}, {2, 2}, std::array{Vector2::Zero}, touch));
  EXPECT_TRUE(touch.IsNaN());
}

TEST(CollisionMath, CirclesAgainstSegments) {
  CollisionMath::CircleLineCollisionResult hit;
  EXPECT_TRUE(CollisionMath::CircleLineCollide({0, 1}, 1, {-5, 0}, {5, 0}, hit));
  EXPECT_EQ(hit.Normal, Vector2(0, 1));
  // The distance leaves out the radius: the centre is 1 from the segment, and 1 - 1 is 0.
  EXPECT_EQ(hit.Distance, 0);
  EXPECT_FALSE(CollisionMath::CircleLineCollide({0, 1.5f}, 1, {-5, 0}, {5, 0}));
  EXPECT_FALSE(CollisionMath::CircleLineCollide({0, 0}, 1, {0, 0}, {0, 0}));
  EXPECT_TRUE(CollisionMath::CircleLineCollide({0, 0}, 1, {-5, 0}, {5, 0}, hit));
  // With its centre on the segment the circle has no side to be pushed to, so the normal is zero
  // and must not be normalised.
  EXPECT_EQ(hit.Normal, Vector2::Zero);
  // The lower edge belongs to the polygon and the upper one does not, unlike the shape tests that
  // count the whole border.
  EXPECT_TRUE(CollisionMath::PointInPolygon({5, 0}, kSquare));
  EXPECT_FALSE(CollisionMath::PointInPolygon({5, 10}, kSquare));
}

// The position is the centre of the base, so height 3 from z = 1 spans 1 to 4, both ends included.
// The second cylinder touches at the rim, 2 + 1 = 3, and at the top.
TEST(VoxelShapes, CylindersStandOnTheirBase) {
  const VoxelCylinder body({0, 0, 1}, 2, 3);
  EXPECT_TRUE(body.Intersects(Vector3(2, 0, 1)));
  EXPECT_TRUE(body.Intersects(Vector3(0, 2, 4)));
  EXPECT_FALSE(body.Intersects(Vector3(0, 0, 0.99f)));
  EXPECT_TRUE(body.Intersects(VoxelCylinder({3, 0, 4}, 1, 1)));
  EXPECT_FALSE(body.Intersects(VoxelCylinder({3, 0, 4.1f}, 1, 1)));
}

TEST(VoxelShapes, FansTestOnlyTheDirectionOfTheAxis) {
  const VoxelFan fan({0, 0, 0}, 5, 2, 5.5f, 0.5f);
  EXPECT_TRUE(Include3D(fan, {2 * std::cos(0.2f), 2 * std::sin(0.2f), 1}));
  // The axis (3, 1) points at about 0.32, inside the range that ends at 0.5; the next one, at (2,
  // 2), points at about 0.79.
  EXPECT_TRUE(fan.Intersects(VoxelCylinder({3, 1, 0}, 0.5f, 1)));
  EXPECT_FALSE(fan.Intersects(VoxelCylinder({2, 2, 0}, 3, 1)));  // reaches over the edge
}

TEST(VoxelShapes, StripesHaveRoundEndsAndRectanglesSquareOnes) {
  const auto at = [](float x, float y, float r) { return VoxelCylinder({x, y, 0}, r, 1); };
  const VoxelStripe point = VoxelStripe::InitFromRay({0, 0, 0}, 1, 2, 0, 1);
  // A stripe of length 0 shrinks to a circle of radius 1, touched at 1 + 0.5; the rectangle of
  // length 0 meets nothing, even at its own centre.
  EXPECT_TRUE(point.Intersects(at(0, 1.5f, 0.5f)));
  EXPECT_FALSE(VoxelRectStripe::InitFromRay({0, 0, 0}, 1, 2, 0, 1).Intersects(at(0, 0, 0.5f)));

  // Here 4 is the full width, 2 to each side, unlike ToStripWidthPolygon. A radius of 0.5
  // therefore reaches in from y = 2.4 but not from 2.6.
  const VoxelRectStripe lane = VoxelRectStripe::InitFromRay({0, 0, 0}, 0, 4, 10, 1);
  EXPECT_TRUE(at(5, 1, 0.5f).Intersects(lane));
  EXPECT_TRUE(at(5, 2.4f, 0.5f).Intersects(lane));
  EXPECT_FALSE(at(5, 2.6f, 0.5f).Intersects(lane));
  EXPECT_FALSE(at(11.5f, 0, 0.5f).Intersects(lane));
  EXPECT_TRUE(at(11.5f, 0, 0.5f).Intersects(VoxelStripe::InitFromRay({0, 0, 0}, 0, 4, 10, 1)));

  // The axis runs across the given direction, so its end lies half of 4 to the side, and the 100
  // does not affect it.
  const VoxelStripe wide = VoxelStripe::InitFromWideCenter({0, 0, 0}, 0, 4, 100, 1);
  EXPECT_LT(Vector2::Distance(wide.LineQ, {0, 2}), 1e-6f);
}

// Comparisons with NaN are false, so a check that only rejects bad values would let it through as
// a crossing; the same segments with real numbers do cross.
TEST(CollisionMathTest, NoPointCrossesNothing) {
  EXPECT_TRUE(CollisionMath::LineLineIntersect({0, 0}, {2, 2}, {0, 2}, {2, 0}));
  EXPECT_FALSE(CollisionMath::LineLineIntersect(Vector2::NaN, {2, 2}, {0, 2}, {2, 0}));
}

}  // namespace
}  // namespace QuarnCore::CMath
