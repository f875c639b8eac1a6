#pragma once

#include "geometry/cmath.h"
#include "geometry/shapes/bounding_box.h"
#include "geometry/shapes/collision_math.h"

// The shape tests of the battle rules. Include tests whether the first shape contains the second, Intersect whether the
// two meet; boundaries count as inside and touching as meeting, unless a test says otherwise.
//  - round: a circle; ellipse: axis-aligned, with two radii;
//  - fan: a sector from a start angle toward rising angles up to an end angle;
//  - rect: two corners, the lower one first, or in the forms ending in W the lower corner, width and height;
//  - strip: a segment widened by line_r on both sides, with square ends (width) or round ones (capsule);
//  - polygon: its corners in order, the last joined to the first.
namespace QuarnCore::CMath {

using Geometry::CollisionMath::PointOnLineResult;
using Geometry::CollisionMath::Polygon;

// ---- In space ----

constexpr bool Intersects3D(const Vector3& p1, const Vector3& p2, float distance) {
  return Vector3::DistanceSquared(p1, p2) <= distance * distance;
}
constexpr bool Intersects3D(const Vector3& p1, float r1, const Vector3& p2, float r2) {
  return Intersects3D(p1, p2, r1 + r2);
}
constexpr bool IncludeSphere(float px, float py, float pz, float sx, float sy, float sz, float sr) {
  return Intersects3D({px, py, pz}, {sx, sy, sz}, sr);
}
constexpr bool IntersectSphere(float sx, float sy, float sz, float sr, float ox, float oy, float oz, float or_) {
  return Intersects3D({sx, sy, sz}, {ox, oy, oz}, sr + or_);
}
constexpr bool Include3D(const Geometry::BoundingBox& shape, const Vector3& o) {
  return shape.Contains(o) != Geometry::ContainmentType::Disjoint;
}
constexpr bool Include3D(const Geometry::BoundingSphere& shape, const Vector3& o) {
  return shape.Contains(o) != Geometry::ContainmentType::Disjoint;
}

// ---- Circles ----

constexpr bool IncludeRoundPoint(float sx, float sy, float sr, float px, float py) {
  return Vector2::DistanceSquared({sx, sy}, {px, py}) <= sr * sr;
}
constexpr bool IncludeRoundRect(float sx, float sy, float sr, float dx1, float dy1, float dx2, float dy2) {
  const float x1 = (sx - dx1) * (sx - dx1);
  const float y1 = (sy - dy1) * (sy - dy1);
  const float x2 = (sx - dx2) * (sx - dx2);
  const float y2 = (sy - dy2) * (sy - dy2);
  const float r = sr * sr;
  return x1 + y1 <= r && x2 + y2 <= r && x1 + y2 <= r && y1 + x2 <= r;
}
constexpr bool IncludeRoundRound(float sx, float sy, float sr, float dx, float dy, float dr) {
  return dr <= sr && IncludeRoundPoint(sx, sy, sr - dr, dx, dy);
}
constexpr bool IntersectRound(float sx, float sy, float sr, float dx, float dy, float dr) {
  return IncludeRoundPoint(sx, sy, sr + dr, dx, dy);
}
// A segment without length meets no circle.
constexpr bool IntersectLineRound(float lx1, float ly1, float lx2, float ly2, float cx, float cy, float Radius) {
  return Geometry::CollisionMath::CircleLineCollide({cx, cy}, Radius, {lx1, ly1}, {lx2, ly2});
}
constexpr bool IntersectRoundStripCapsule(float cx, float cy, float r, float lx1, float ly1, float lx2, float ly2,
                                          float line_r) {
  return IntersectLineRound(lx1, ly1, lx2, ly2, cx, cy, r + line_r);
}
bool IntersectRoundStripWidth(float cx, float cy, float r, float lx1, float ly1, float lx2, float ly2, float line_r);
bool IntersectRoundPolygon(float cx, float cy, float r, Polygon list);

// ---- Fans ----

// Whether a direction lies in the range from start to end. Equal ends cover one direction, 0 to 2 pi all of them.
// Both ends are left normalised, the end one turn higher when the range crosses angle 0.
bool IncludeFanDirection(float direction, float& startAngle, float& endAngle);
bool IncludeFanPoint(float sx, float sy, float sr, float dx, float dy, float startAngle, float endAngle);
bool IntersectFanRound(float sx, float sy, float sr, float dx, float dy, float dr, float startAngle, float endAngle);

// ---- Rectangles ----

constexpr bool IncludeRectPoint(float sx1, float sy1, float sx2, float sy2, float dx, float dy) {
  return sx1 <= dx && dx <= sx2 && sy1 <= dy && dy <= sy2;
}
constexpr bool IncludeRectPointW(float sx1, float sy1, float sw, float sh, float dx, float dy) {
  return IncludeRectPoint(sx1, sy1, sx1 + sw, sy1 + sh, dx, dy);
}
constexpr bool IncludeRectRect(float sx1, float sy1, float sx2, float sy2, float dx1, float dy1, float dx2, float dy2) {
  return IncludeRectPoint(sx1, sy1, sx2, sy2, dx1, dy1) && IncludeRectPoint(sx1, sy1, sx2, sy2, dx2, dy2);
}
constexpr bool IncludeRectRectW(float sx1, float sy1, float sw, float sh, float dx1, float dy1, float dw, float dh) {
  return IncludeRectRect(sx1, sy1, sx1 + sw, sy1 + sh, dx1, dy1, dx1 + dw, dy1 + dh);
}
constexpr bool IntersectRect(float sx1, float sy1, float sx2, float sy2, float dx1, float dy1, float dx2, float dy2) {
  return !(sy2 < dy1 || sx2 < dx1 || sx1 > dx2) && sy1 <= dy2;
}
constexpr bool IntersectRectW(float sx1, float sy1, float sw, float sh, float dx1, float dy1, float dw, float dh) {
  return IntersectRect(sx1, sy1, sx1 + sw, sy1 + sh, dx1, dy1, dx1 + dw, dy1 + dh);
}
// Whether the segment reaches the border: one that lies wholly inside does not.
bool IntersectRectLine(float sx1, float sy1, float sx2, float sy2, float lx1, float ly1, float lx2, float ly2);
inline bool IntersectRectLineW(float sx, float sy, float sw, float sh, float lx1, float ly1, float lx2, float ly2) {
  return IntersectRectLine(sx, sy, sx + sw, sy + sh, lx1, ly1, lx2, ly2);
}
// Exact for circles; for other ellipses the rectangle's point nearest by straight distance decides.
constexpr bool IntersectRectEllipse(float xmin, float ymin, float xmax, float ymax, float x0, float y0, float rx,
                                    float ry) {
  if (IncludeRectPoint(xmin, ymin, xmax, ymax, x0, y0)) return true;
  const float px = x0 < xmin ? xmin : x0 > xmax ? xmax : x0;
  const float py = y0 < ymin ? ymin : y0 > ymax ? ymax : y0;
  const float rx2 = rx * rx;
  const float ry2 = ry * ry;
  return ry2 * ((px - x0) * (px - x0)) + rx2 * ((py - y0) * (py - y0)) <= rx2 * ry2;
}
constexpr bool IntersectRectEllipseW(float sx, float sy, float sw, float sh, float cx, float cy, float rx, float ry) {
  return IntersectRectEllipse(sx, sy, sx + sw, sy + sh, cx, cy, rx, ry);
}
constexpr bool IntersectRectRound(float sx, float sy, float dx, float dy, float cx, float cy, float r) {
  return IntersectRectEllipse(sx, sy, dx, dy, cx, cy, r, r);
}
constexpr bool IntersectRectRoundW(float sx, float sy, float sw, float sh, float cx, float cy, float r) {
  return IntersectRectRound(sx, sy, sx + sw, sy + sh, cx, cy, r);
}
// Whether the borders cross, for a strip whose bare segment reaches the rectangle's bounds.
bool IntersectRectStripWidth(float sx1, float sy1, float sx2, float sy2, float lx1, float ly1, float lx2, float ly2,
                             float line_r);
inline bool IntersectRectStripWidthW(float sx, float sy, float sw, float sh, float lx1, float ly1, float lx2, float ly2,
                                     float line_r) {
  return IntersectRectStripWidth(sx, sy, sx + sw, sy + sh, lx1, ly1, lx2, ly2, line_r);
}
// A polygon inside the rectangle meets it only when it covers the rectangle's centre.
bool IntersectRectPolygon(float sx1, float sy1, float sx2, float sy2, Polygon list);
bool IntersectRectTriangle(const Vector2& min, const Vector2& max, const Vector2& t1, const Vector2& t2,
                           const Vector2& t3);

// ---- Ellipses ----

constexpr bool IncludeEllipsePoint(float x0, float y0, float rx, float ry, float dx, float dy) {
  return IntersectRectEllipse(dx, dy, dx, dy, x0, y0, rx, ry);
}
constexpr bool IncludeEllipseRect(float x0, float y0, float rx, float ry, float dx1, float dy1, float dx2, float dy2) {
  return IncludeEllipsePoint(x0, y0, rx, ry, dx1, dy1) && IncludeEllipsePoint(x0, y0, rx, ry, dx2, dy1) &&
         IncludeEllipsePoint(x0, y0, rx, ry, dx1, dy2) && IncludeEllipsePoint(x0, y0, rx, ry, dx2, dy2);
}

// ---- Segments ----

// Collinear segments meet even when they lie apart. With ignore_touch an end on the other segment's line never counts,
// so collinear ones never meet.
constexpr bool IntersectLine(float p1_x, float p1_y, float p2_x, float p2_y, float q1_x, float q1_y, float q2_x,
                             float q2_y, bool ignore_touch = false) {
  // Negative when both ends of one segment lie strictly on one side of the other's line.
  const float p = ((p1_y - q1_y) * (q2_x - q1_x) - (p1_x - q1_x) * (q2_y - q1_y)) *
                  ((p2_x - q1_x) * (q2_y - q1_y) - (p2_y - q1_y) * (q2_x - q1_x));
  if (ignore_touch ? p <= 0 : p < 0) return false;
  const float q = ((p2_x - p1_x) * (q1_y - p1_y) - (p2_y - p1_y) * (q1_x - p1_x)) *
                  ((p2_y - p1_y) * (q2_x - p1_x) - (p2_x - p1_x) * (q2_y - p1_y));
  return ignore_touch ? q > 0 : q >= 0;
}
// A point on the line behind the first end counts too, while it is no farther from it than the second end.
constexpr bool IntersectLinePoint(float lx1, float ly1, float lx2, float ly2, float px, float py) {
  if (GetDistanceSquare(lx1, ly1, px, py) > GetDistanceSquare(lx1, ly1, lx2, ly2)) return false;
  return (lx2 - lx1) * (py - ly1) - (ly2 - ly1) * (px - lx1) == 0;
}
constexpr PointOnLineResult PointOnLine(float x0, float y0, float x1, float y1, float x2, float y2) {
  return Geometry::CollisionMath::PointOnLine({x0, y0}, {x1, y1}, {x2, y2});
}

// ---- Strips and polygons ----

// Writes the strip's four corners in order; fails when there is no room for them.
void ToStripWidthPolygon(std::span<Vector2> ret, float lx1, float ly1, float lx2, float ly2, float line_r);
bool IncludeStripWidthPoint(float lx1, float ly1, float lx2, float ly2, float line_r, float dx, float dy);

inline bool IncludePolygonPoint(Polygon list, float dx, float dy) {
  return Geometry::CollisionMath::PointInPolygon({dx, dy}, list);
}
inline bool IncludePolygonRect(Polygon list, float dx1, float dy1, float dx2, float dy2) {
  return IncludePolygonPoint(list, dx1, dy1) && IncludePolygonPoint(list, dx2, dy1) &&
         IncludePolygonPoint(list, dx1, dy2) && IncludePolygonPoint(list, dx2, dy2);
}
// Without corners: the largest numbers as the minimum, the smallest as the maximum.
void ToBoundingBox(Polygon list, Vector2& min, Vector2& max);

}  // namespace QuarnCore::CMath
