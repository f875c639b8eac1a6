/*
 * Decides whether circles, fans, rectangles, strips and polygons meet or contain points, by
 * reducing them to tests on points and segments. Strips with square ends become four-corner
 * polygons, and polygons are walked edge by edge. Edge tests alone miss a shape that lies wholly
 * inside another, so the polygon tests also ask whether a centre is covered. Several tests first
 * reject by distance or bounds. No state is kept between calls.
 */
#include "geometry/shapes/cmath_shapes.h"

#include <array>

#include "core/collections/support/container_errors.h"
#include "geometry/vectors/vector_helper.h"

namespace QuarnCore::CMath {
namespace {

using Geometry::CollisionMath::CircleLineCollide;
using Geometry::CollisionMath::PointInPolygon;

using Strip = std::array<Vector2, 4>;

// The corners go round: both sides of the first end, then both of the second.
Strip StripCorners(float lx1, float ly1, float lx2, float ly2, float line_r) {
  // The angle points from the second end to the first. For (0,0) to (4,0) it is pi, so left steps
  // toward 3 pi / 2 and right toward pi / 2.
  const float along = Atan2(ly1 - ly2, lx1 - lx2);
  const Vector2 left = Geometry::VectorHelper::PolarStep(along + PI_DIV_2, line_r);
  const Vector2 right = Geometry::VectorHelper::PolarStep(along + -PI_DIV_2, line_r);
  const Vector2 first(lx1, ly1);
  const Vector2 second(lx2, ly2);
  // The second end lists right before left so that neighbours share a side; swapped, the outline
  // would cross itself.
  return {first + left, first + right, second + right, second + left};
}

// Whether any edge passes the test; the closing one comes last.
template <class Test>
bool AnyEdge(Polygon list, Test test) {
  for (size_t i = 0; i + 1 < list.size(); ++i) {
    if (test(list[i], list[i + 1])) return true;
  }
  // back() and front() need at least one corner, so callers must deal with an empty list first.
  return test(list.back(), list.front());
}

bool EdgeFanRound(float sx, float sy, float sr, float angle, float dx, float dy, float dr) {
  const SineAndCosine edge = SinCos(angle);
  return IntersectLineRound(sx, sy, static_cast<float>(edge.cosine) * sr + sx, static_cast<float>(edge.sine) * sr + sy,
                            dx, dy, dr);
}

}  // namespace

bool IncludeFanDirection(float direction, float& startAngle, float& endAngle) {
  direction = OpitimizeRadians(direction);
  startAngle = OpitimizeRadians(startAngle);
  endAngle = OpitimizeRadians(endAngle);
  if (endAngle < startAngle) {
    // This must come before the end is raised. With start 5.5 and end 1, direction 0.5 becomes
    // about 6.78 and lies below the new end 7.28. Compared with the raised end, direction 6 would
    // be lifted too and fall out of the range.
    if (direction < endAngle) direction += PI_MUL_2;
    endAngle += PI_MUL_2;
  }
  return startAngle <= direction && direction <= endAngle;
}

bool IncludeFanPoint(float sx, float sy, float sr, float dx, float dy, float startAngle, float endAngle) {
  const Vector2 gap(dx - sx, dy - sy);
  return !(gap.LengthSquared() > sr * sr) && IncludeFanDirection(Atan2(gap.Y, gap.X), startAngle, endAngle);
}

bool IntersectFanRound(float sx, float sy, float sr, float dx, float dy, float dr, float startAngle, float endAngle) {
  const Vector2 gap(dx - sx, dy - sy);
  if (gap.LengthSquared() > (sr + dr) * (sr + dr)) return false;
  // Within the fan's angles the distance test above has already decided. Otherwise the circle can
  // only reach the fan through a straight edge. The first call normalises both angles in place,
  // which leaves the edges where they were.
  return IncludeFanDirection(Atan2(gap.Y, gap.X), startAngle, endAngle) ||
         EdgeFanRound(sx, sy, sr, startAngle, dx, dy, dr) || EdgeFanRound(sx, sy, sr, endAngle, dx, dy, dr);
}

bool IntersectRoundPolygon(float cx, float cy, float r, Polygon list) {
  if (list.empty()) ContainerErrors::IndexOutOfRange();
  // A single corner would form an edge without length, which meets no circle, so it is tested as a
  // point.
  if (list.size() == 1) return IncludeRoundPoint(cx, cy, r, list[0].X, list[0].Y);
  const Vector2 center(cx, cy);
  return PointInPolygon(center, list) ||
         AnyEdge(list, [&](Vector2 from, Vector2 to) { return CircleLineCollide(center, r, from, to); });
}

bool IntersectRoundStripWidth(float cx, float cy, float r, float lx1, float ly1, float lx2, float ly2, float line_r) {
  // The capsule encloses the square-ended strip, so it works as a first filter. For a strip from
  // (0,0) to (4,0) with line_r 1, a circle of radius 0.5 at (5,0) passes it, but the polygon test
  // then fails.
  return IntersectRoundStripCapsule(cx, cy, r, lx1, ly1, lx2, ly2, line_r) &&
         IntersectRoundPolygon(cx, cy, r, StripCorners(lx1, ly1, lx2, ly2, line_r));
}

bool IntersectRectLine(float sx1, float sy1, float sx2, float sy2, float lx1, float ly1, float lx2, float ly2) {
  // Needed for correctness too: IntersectLine accepts collinear segments that lie apart. Without
  // it (5,0)-(6,0) would meet the lower side of (0,0)-(2,2).
  if (Max(ly1, ly2) < sy1 || Min(ly1, ly2) > sy2 || Min(lx1, lx2) > sx2 || Max(lx1, lx2) < sx1) return false;
  return IntersectLine(lx1, ly1, lx2, ly2, sx1, sy1, sx2, sy1) ||
         IntersectLine(lx1, ly1, lx2, ly2, sx2, sy1, sx2, sy2) ||
         IntersectLine(lx1, ly1, lx2, ly2, sx2, sy2, sx1, sy2) || IntersectLine(lx1, ly1, lx2, ly2, sx1, sy2, sx1, sy1);
}

bool IntersectRectStripWidth(float sx1, float sy1, float sx2, float sy2, float lx1, float ly1, float lx2, float ly2,
                             float line_r) {
  if (Min(lx1, lx2) > sx2 || Max(lx1, lx2) < sx1 || Min(ly1, ly2) > sy2 || Max(ly1, ly2) < sy1) return false;
  return AnyEdge(StripCorners(lx1, ly1, lx2, ly2, line_r), [&](Vector2 from, Vector2 to) {
    return IntersectRectLine(sx1, sy1, sx2, sy2, from.X, from.Y, to.X, to.Y);
  });
}

bool IntersectRectPolygon(float sx1, float sy1, float sx2, float sy2, Polygon list) {
  if (list.empty()) ContainerErrors::IndexOutOfRange();
  if (list.size() == 1) return IncludeRectPoint(sx1, sy1, sx2, sy2, list[0].X, list[0].Y);
  // The centre catches a rectangle wholly inside the polygon, where no edge reaches its border.
  const Vector2 center((sx2 - sx1) * 0.5f + sx1, (sy2 - sy1) * 0.5f + sy1);
  return PointInPolygon(center, list) || AnyEdge(list, [&](Vector2 from, Vector2 to) {
           return IntersectRectLine(sx1, sy1, sx2, sy2, from.X, from.Y, to.X, to.Y);
         });
}

bool IntersectRectTriangle(const Vector2& min, const Vector2& max, const Vector2& t1, const Vector2& t2,
                           const Vector2& t3) {
  return IntersectRectPolygon(min.X, min.Y, max.X, max.Y, std::array{t1, t2, t3});
}

void ToStripWidthPolygon(std::span<Vector2> ret, float lx1, float ly1, float lx2, float ly2, float line_r) {
  // Checked before writing, so a span that is too short is left untouched; elements past the
  // fourth are never written.
  if (ret.size() < 4) ContainerErrors::IndexOutOfRange();
  const Strip corners = StripCorners(lx1, ly1, lx2, ly2, line_r);
  std::copy(corners.begin(), corners.end(), ret.begin());
}

bool IncludeStripWidthPoint(float lx1, float ly1, float lx2, float ly2, float line_r, float dx, float dy) {
  return PointInPolygon({dx, dy}, StripCorners(lx1, ly1, lx2, ly2, line_r));
}

void ToBoundingBox(Polygon list, Vector2& min, Vector2& max) {
  min = Geometry::Vector2(std::numeric_limits<float>::max());
  max = Geometry::Vector2(std::numeric_limits<float>::lowest());
  // The test runs before the decrement, so the unsigned index covers size - 1 down to 0 and an
  // empty list skips the loop.
  for (size_t i = list.size(); i-- > 0;) {
    min = Vector2::Min(list[i], min);
    max = Vector2::Max(list[i], max);
  }
}

}  // namespace QuarnCore::CMath
