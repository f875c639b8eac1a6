/*
 * Builds stripes from a centre, a direction and sizes, and tests fans and stripes against upright
 * cylinders or points. Each test needs the spans of height to touch as well as the outlines on the
 * ground. The rectangular stripe is made from the capsule with the same segment, whose corners are
 * worked out once, when it is built.
 */
#include "geometry/shapes/voxel_shapes.h"

#include "geometry/vectors/vector_helper.h"

namespace QuarnCore::Geometry {
namespace {

using CollisionMath::CircleLineCollide;

bool InRange(const VoxelFan& fan, float direction) {
  // Local copies keep the fan's own angles out of the call's reach.
  float start = fan.StartAngle;
  float end = fan.EndAngle;
  return CMath::IncludeFanDirection(direction, start, end);
}

// The direction must be that of the segment from LineP to LineQ, or the corners come out skewed.
VoxelRectStripe Squared(const VoxelStripe& s, float direction) {
  const Vector2 left = VectorHelper::PolarStep(direction + CMath::PI_DIV_2, s.LineRaidus);
  const Vector2 right = VectorHelper::PolarStep(direction + -CMath::PI_DIV_2, s.LineRaidus);
  // The corners go round the outline; swapping two neighbours would make the edges cross. A
  // segment from (0, 0) to (4, 0) with radius 1 gives (0, 1), (0, -1), (4, -1), (4, 1), up to
  // rounding.
  return {s.LineP, s.LineQ,  s.LineRaidus,
          s.Z,     s.Height, {s.LineP + left, s.LineP + right, s.LineQ + right, s.LineQ + left}};
}

}  // namespace

bool VoxelCylinder::Intersects(const VoxelFan& fan) const {
  if (!Overlaps(fan.Center.Z, fan.Height)) return false;
  const float dx = fan.Center.X - Center.X;
  const float dy = fan.Center.Y - Center.Y;
  const float reach = Radius + fan.Radius;
  // dx and dy point from the cylinder to the fan, so they are negated to look outward from the
  // fan: a fan at (0, 0) sees a cylinder at (3, 3) under pi / 4.
  return !(dx * dx + dy * dy > reach * reach) && InRange(fan, Atan2(-dy, -dx));
}

bool VoxelFan::Intersects(const Vector3& point) const {
  if (!(Center.Z <= point.Z && point.Z <= Center.Z + Height)) return false;
  const float dx = point.X - Center.X;
  const float dy = point.Y - Center.Y;
  return !(dx * dx + dy * dy > Radius * Radius) && InRange(*this, Atan2(dy, dx));
}

VoxelStripe VoxelStripe::InitFromCenter(const Vector3& center, float direction, float wide, float distance,
                                        float height) {
  const Vector2 middle = center;
  const Vector2 half = VectorHelper::PolarStep(direction, distance * 0.5f);
  // The round ends add half the width each: distance 6 and width 2 make a capsule 8 long.
  return {middle - half, middle + half, wide * 0.5f, center.Z, height};
}

VoxelStripe VoxelStripe::InitFromWideCenter(const Vector3& center, float direction, float wide, float /*distance*/,
                                            float height) {
  // The width serves as segment length too, so a width of 4 reaches 8 across the direction and is
  // 4 thick.
  return InitFromCenter(center, direction + CMath::PI_DIV_2, wide, wide, height);
}

VoxelStripe VoxelStripe::InitFromRay(const Vector3& center, float direction, float wide, float distance, float height) {
  const Vector2 start = center;
  return {start, start + VectorHelper::PolarStep(direction, distance), wide * 0.5f, center.Z, height};
}

bool VoxelStripe::Intersects(const VoxelCylinder& cylinder) const {
  if (!cylinder.Overlaps(Z, Height)) return false;
  const Vector2 axis = cylinder.Center;
  // The ends on their own make up for the segment test, which a segment without length never passes.
  return CMath::IntersectRound(LineP.X, LineP.Y, LineRaidus, axis.X, axis.Y, cylinder.Radius) ||
         CMath::IntersectRound(LineQ.X, LineQ.Y, LineRaidus, axis.X, axis.Y, cylinder.Radius) ||
         CircleLineCollide(axis, cylinder.Radius + LineRaidus, LineP, LineQ);
}

VoxelRectStripe VoxelRectStripe::InitFromCenter(const Vector3& center, float direction, float wide, float distance,
                                                float height) {
  return Squared(VoxelStripe::InitFromCenter(center, direction, wide, distance, height), direction);
}

VoxelRectStripe VoxelRectStripe::InitFromRay(const Vector3& center, float direction, float wide, float distance,
                                             float height) {
  return Squared(VoxelStripe::InitFromRay(center, direction, wide, distance, height), direction);
}

bool VoxelRectStripe::Intersects(const VoxelCylinder& cylinder) const {
  const Vector2 axis = cylinder.Center;
  // The capsule around the segment contains the whole rectangle, so this test rules out distant
  // cylinders before the polygon test decides. It also turns away a segment without length.
  return cylinder.Overlaps(Z, Height) && CircleLineCollide(axis, LineRaidus + cylinder.Radius, LineP, LineQ) &&
         CMath::IntersectRoundPolygon(axis.X, axis.Y, cylinder.Radius, Polygon);
}

}  // namespace QuarnCore::Geometry
