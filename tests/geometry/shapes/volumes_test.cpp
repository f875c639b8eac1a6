/*
 * Checks how an axis-aligned box relates to points, boxes, spheres, planes and rays, and how boxes
 * are built from points or other boxes. Most cases measure against one constant box, and the
 * tables pair calls that must agree, such as the distance to a hit and the hit point. Null, empty,
 * undersized and NaN input is covered as well.
 */
#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "geometry/shapes/bounding_box_2d.h"
#include "geometry/shapes/ray_cast.h"

namespace QuarnCore::Geometry {
namespace {

using enum ContainmentType;

const BoundingBox kBox({0, 0, 0}, {10, 10, 10});

// A point on a face only intersects, yet a box contains itself although all its faces coincide.
// Neighbours that share the face x = 10 intersect too.
TEST(BoundingBox, ContainsPointsBoxesAndSpheres) {
  EXPECT_EQ(kBox.Contains(Vector3(5, 5, 5)), Contains);
  EXPECT_EQ(kBox.Contains(Vector3(10, 5, 5)), Intersects);
  EXPECT_EQ(kBox.Contains(Vector3(11, 5, 5)), Disjoint);
  EXPECT_EQ(kBox.Contains(kBox), Contains);
  const BoundingBox beside({10, 0, 0}, {20, 10, 10});
  EXPECT_EQ(kBox.Contains(beside), Intersects);
  EXPECT_TRUE(kBox.Intersects(beside));

  // The first sphere touches the faces from inside and still counts as contained. The last is
  // about 1.73 from the corner, more than its radius of 1.5, so testing the faces one by one would
  // wrongly accept it.
  const struct {
    BoundingSphere sphere;
    ContainmentType contained;
    bool meets;
  } cases[] = {
      {{{5, 5, 5}, 5}, Contains, true},        {{{0.8f, 0.8f, 0.8f}, 1}, Intersects, true},
      {{{5, 5, 16}, 5}, Disjoint, false},      {{{-1, 5, 5}, 1}, Intersects, true},  // touches a face
      {{{-1, -1, -1}, 1.5f}, Disjoint, false},  // reaches every face's plane but not the corner
  };
  for (const auto& c : cases) {
    EXPECT_EQ(kBox.Contains(c.sphere), c.contained) << c.sphere.Center.ToString();
    EXPECT_EQ(kBox.Intersects(c.sphere), c.meets) << c.sphere.Center.ToString();
  }
}

// The side is the sign of x + d over the box: -20 gives -20 to -10, 5 gives 5 to 15, and -5 gives
// -5 to 5, which straddles zero.
TEST(BoundingBox, LiesOnASideOfAPlane) {
  for (const auto& [d, side] : {std::pair{-20.0f, PlaneIntersectionType::Back},
                                {5.0f, PlaneIntersectionType::Front},
                                {-5.0f, PlaneIntersectionType::Intersecting}}) {
    EXPECT_EQ(kBox.Intersects(Plane({1, 0, 0}, d)), side) << d;
  }
}

TEST(BoundingBox, IsMadeFromPointsAndBoxes) {
  EXPECT_EQ(BoundingBox::CreateFromPoints(ArrayList<Vector3>{{1, 5, 3}, {4, 2, 6}}), BoundingBox({1, 2, 3}, {4, 5, 6}));
  // A null list and an empty one raise different errors, since no box can be made from either.
  EXPECT_THROW(BoundingBox::CreateFromPoints(Ref<ArrayList<Vector3>>()), ArgumentNullError);
  EXPECT_THROW(BoundingBox2D::CreateFromPoints(New<ArrayList<Vector2>>()), ArgumentError);
  // The cube runs from the smallest coordinate of the minimum, 1, to the largest of the maximum,
  // 6, on every axis.
  EXPECT_EQ(BoundingBox::ExpandCube({{1, 2, 3}, {4, 6, 5}}), BoundingBox(Vector3(1), Vector3(6)));
  // NaN must survive the merge; a plain comparison could drop it, depending on the order of its
  // operands.
  EXPECT_TRUE(std::isnan(BoundingBox::CreateMerged(kBox, {Vector3::NaN, {1, 1, 1}}).Min.X));
  EXPECT_EQ(BoundingBox({0, 0, 0}, {1, 1, 1}).ToString(), "{{Min:{X:0 Y:0 Z:0} Max:{X:1 Y:1 Z:1}}}");

  // The ninth slot shows that a larger array is allowed and that the rest is left alone; seven
  // slots are too few.
  const auto corners = New<Array<Vector3>>(9);
  kBox.GetCorners(corners);
  EXPECT_EQ((*corners)[2], Vector3(10, 0, 10));
  EXPECT_EQ((*corners)[8], Vector3::Zero);
  EXPECT_THROW(kBox.GetCorners(New<Array<Vector3>>(7)), ArgumentOutOfRangeError);
  EXPECT_THROW(kBox.GetCorners(nullptr), ArgumentNullError);
}

TEST(Ray, EntersBoxes) {
  const std::optional<Vector3> none;
  // No distance means a miss. The ray with slope 3 reaches x = 0 only at y = 15, above the box,
  // and a zero direction misses even from inside.
  const struct {
    Vector3 from, direction;
    std::optional<float> distance;
    std::optional<Vector3> point;
  } cases[] = {
      {{-5, 5, 5}, {1, 0, 0}, 5, Vector3(0, 5, 5)},
      {{-5, 5, 5}, {2, 0, 0}, 2.5f, Vector3(0, 5, 5)},  // in lengths of the direction
      {{5, 5, 5}, {1, 0, 0}, 0, Vector3(5, 5, 5)},
      {{0, 5, 5}, {1, 0, 0}, 0, Vector3(0, 5, 5)},
      {{-5, 5, 5}, {-1, 0, 0}, {}, none},
      {{-5, 12, 5}, {1, 0, 0}, {}, none},
      {{-5, 0, 5}, {1, 3, 0}, {}, none},
      {{5, 5, 5}, {0, 0, 0}, {}, none},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(kBox.Intersects(Ray(c.from, c.direction)), c.distance) << c.from.ToString();
    // The third value of the cast does not limit this call: with 1 it still returns a point 5
    // away.
    EXPECT_EQ(RayCast::RayBoundingBoxIntersection({c.from, c.direction, 1}, kBox), c.point) << c.from.ToString();
  }
}

// The plane is met by the whole line, so from z = 5 both directions give the origin; callers that
// want only hits ahead must check that themselves.
TEST(RayCast, MeetsPlanesAlsoBehindItsStart) {
  for (const float up : {-1.0f, 1.0f}) {
    EXPECT_EQ(RayCast::RayPlaneIntersection({{0, 0, 5}, {0, 0, up}, 1}, {{0, 0, 0}, {0, 0, 1}}), Vector3::Zero);
  }
  EXPECT_EQ(RayCast::CalculateAngle({1, 0, 0}, {0, 1, 0}), 1.5707964f);
  EXPECT_EQ(RayCast::CalculateAngle({1, 0, 0}, {-2, 0, 0}), 3.1415927f);
  // For parallel vectors rounding can push the cosine past 1, where acos gives NaN; the angle has
  // to be exactly 0.
  EXPECT_EQ(RayCast::CalculateAngle({1, 1, 1}, {3, 3, 3}), 0);
}

}  // namespace
}  // namespace QuarnCore::Geometry
