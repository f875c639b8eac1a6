#pragma once

#include <cstdint>
#include <span>

#include "geometry/vectors/vector3.h"

// Segments, borders, circles and polygons on the ground, and spheres in space. Touching counts as meeting.
// A polygon is its corners in order; its last edge runs back to the first corner.
namespace QuarnCore::Geometry::CollisionMath {

using Polygon = std::span<const Vector2>;

enum class PointOnLineResult : uint8_t { Left = 0, Right = 1, Touch = 2 };

struct CircleLineCollisionResult {
  bool Collision = false;
  Vector2 Point;       // of the segment, nearest to the centre
  Vector2 Normal;      // from there to the centre, of length 1; zero when the centre lies on the segment
  float Distance = 0;  // how far the circle reaches past the segment
};

// ---- Overlap ----

constexpr bool CircleCircleIntersect(Vector2 center1, float radius1, Vector2 center2, float radius2) {
  return (center2 - center1).LengthSquared() <= (radius1 + radius2) * (radius1 + radius2);
}
constexpr bool SphereContainsPoint(const Vector3& center, float radius, const Vector3& point) {
  return radius * radius >= Vector3::DistanceSquared(point, center);
}
constexpr bool SphereIntersectSphere(const Vector3& p1, float r1, const Vector3& p2, float r2) {
  return Vector3::DistanceSquared(p1, p2) <= (r1 + r2) * (r1 + r2);
}

// ---- Segments and lines ----

// Whether the segments a-b and c-d cross, and where; (0, 0) when they do not. Parallel ones never cross.
bool LineLineIntersect(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Vector2& point);
bool LineLineIntersect(Vector2 a, Vector2 b, Vector2 c, Vector2 d);
// Where the infinite lines through both pairs cross; false and (0, 0) for parallel ones.
bool LineLineIntersectStraight(Vector2 sp0, Vector2 sp1, Vector2 dp0, Vector2 dp1, Vector2& point);

// The foot of the perpendicular from pOut on the infinite line through two different points, or through one with a
// slope.
void GetProjectivePoint(Vector2 lineA, Vector2 lineB, Vector2 pOut, Vector2& pProject);
void GetProjectivePoint(Vector2 pLine, double k, Vector2 pOut, Vector2& pProject);

// Positive when P2 lies left of the line from P0 to P1, with x to the right and y up.
constexpr float PointOnLineLeft(Vector2 P0, Vector2 P1, Vector2 P2) {
  return (P1.X - P0.X) * (P2.Y - P0.Y) - (P2.X - P0.X) * (P1.Y - P0.Y);
}
// The names stand as they always have: Right is the side that PointOnLineLeft calls left.
constexpr PointOnLineResult PointOnLine(Vector2 p0, Vector2 p1, Vector2 p2) {
  const float side = PointOnLineLeft(p0, p1, p2);
  if (side > 0) return PointOnLineResult::Right;
  return side < 0 ? PointOnLineResult::Left : PointOnLineResult::Touch;
}

// ---- Border moves ----

// When the move crosses the border, out_touch is where it slides to on the border's line; else false and (0, 0).
bool MoveToLineBorder(Vector2 from, Vector2 to, Vector2 line_a, Vector2 line_b, Vector2& out_touch);
// The first edge the move crosses, in corner order, decides.
bool MoveToPolyBorder(Vector2 from, Vector2 to, Polygon polygon, Vector2& out_touch);

// ---- Circles, polygons, moves ----

// False for a segment without length.
constexpr bool NearestOnSegment(Vector2 center, Vector2 lineStart, Vector2 lineEnd, Vector2& nearest) {
  const Vector2 segment = lineEnd - lineStart;
  const float lengthSquared = segment.LengthSquared();
  if (lengthSquared <= 0) return false;
  float t = Vector2::Dot(center - lineStart, segment) / lengthSquared;
  t = t < 0 ? 0 : t > 1 ? 1 : t;
  nearest = lineStart + segment * t;
  return true;
}
// A segment without length meets nothing, even inside the circle.
constexpr bool CircleLineCollide(Vector2 center, float radius, Vector2 lineStart, Vector2 lineEnd) {
  Vector2 nearest;
  if (!NearestOnSegment(center, lineStart, lineEnd, nearest)) return false;
  const float gapSquared = (center - nearest).LengthSquared();
  return gapSquared <= radius * radius || gapSquared == 0;
}
// The same with the place of the contact; a segment without length leaves `result` untouched.
bool CircleLineCollide(Vector2 center, float radius, Vector2 lineStart, Vector2 lineEnd,
                       CircleLineCollisionResult& result);

// By the non-zero winding rule: either orientation works. Points on lower edges are inside, on upper ones outside.
bool PointInPolygon(Vector2 center, Polygon list);

// p moved by the distance along an angle, which is in radians.
Vector2 MoveToByRadians(Vector2 p, float degree, float distance);

}  // namespace QuarnCore::Geometry::CollisionMath
