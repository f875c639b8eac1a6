/*
 * Answers whether two shapes touch by passing their fields as plain numbers to the CMath tests.
 * For a pair of different kinds that has a rule, one function holds the CMath call and its mirror
 * swaps the arguments and forwards to it, so both orders agree. The overloads that take x and y do
 * the work for points, and the ShapePoint overloads unpack into them. Pairs without a rule return
 * a constant, which keeps the set complete for the Touch methods that pass these functions as
 * pointers.
 */
#include "zone/data/shapes/zone_shape_collision.h"

#include <algorithm>

#include "geometry/shapes/cmath_shapes.h"

namespace QuarnCore::GameData::Data::ZoneShapeCollision {

// Compares the floats exactly, with no tolerance: two positions that were computed differently and
// differ in the last bit do not touch.
bool IntersectPointPoint(const ShapePoint& a, float x, float y) {
  return a.x == x && a.y == y;
}
bool IntersectPointPoint(const ShapePoint& a, const ShapePoint& b) {
  return IntersectPointPoint(a, b.x, b.y);
}
// The point-first functions forward to the other shape's own test. Forwarding must go one way,
// since two mirrors that called each other would recurse without end.
bool IntersectPointRect(const ShapePoint& a, const ShapeRect& b) {
  return IntersectRectPoint(b, a);
}
bool IntersectPointRound(const ShapePoint& a, const ShapeRound& b) {
  return IntersectRoundPoint(b, a);
}
bool IntersectPointEllipse(const ShapePoint& a, const ShapeEllipse& b) {
  return IntersectEllipsePoint(b, a);
}
bool IntersectPointLine(const ShapePoint& a, const ShapeLine& b) {
  return IntersectLinePoint(b, a);
}
bool IntersectPointStripWidth(const ShapePoint& a, const ShapeStripWidth& b) {
  return IntersectStripPoint(b, a);
}

bool IntersectRectPoint(const ShapeRect& a, float x, float y) {
  // The W calls in this group take the width and height as stored, not the far corner: for x = 10
  // and w = 5 they get 10 and 5, not 10 and 15.
  return CMath::IncludeRectPointW(a.x, a.y, a.w, a.h, x, y);
}
bool IntersectRectPoint(const ShapeRect& a, const ShapePoint& b) {
  return IntersectRectPoint(a, b.x, b.y);
}
bool IntersectRectRect(const ShapeRect& a, const ShapeRect& b) {
  return CMath::IntersectRectW(a.x, a.y, a.w, a.h, b.x, b.y, b.w, b.h);
}
bool IntersectRectRound(const ShapeRect& a, const ShapeRound& b) {
  return CMath::IntersectRectRoundW(a.x, a.y, a.w, a.h, b.x, b.y, b.r);
}
bool IntersectRectEllipse(const ShapeRect& a, const ShapeEllipse& b) {
  return CMath::IntersectRectEllipseW(a.x, a.y, a.w, a.h, b.cx, b.cy, b.rx, b.ry);
}
bool IntersectRectLine(const ShapeRect& a, const ShapeLine& b) {
  return CMath::IntersectRectLineW(a.x, a.y, a.w, a.h, b.sx, b.sy, b.dx, b.dy);
}
bool IntersectRectStripWidth(const ShapeRect& a, const ShapeStripWidth& b) {
  // Passes the strip as its centre segment and half width, without building the corners that
  // ToPolyList gives.
  return CMath::IntersectRectStripWidthW(a.x, a.y, a.w, a.h, b.sx, b.sy, b.dx, b.dy, b.r_wide);
}

bool IntersectRoundPoint(const ShapeRound& a, float x, float y) {
  return CMath::IncludeRoundPoint(a.x, a.y, a.r, x, y);
}
bool IntersectRoundPoint(const ShapeRound& a, const ShapePoint& b) {
  return IntersectRoundPoint(a, b.x, b.y);
}
bool IntersectRoundRect(const ShapeRound& a, const ShapeRect& b) {
  return IntersectRectRound(b, a);
}
bool IntersectRoundRound(const ShapeRound& a, const ShapeRound& b) {
  return CMath::IntersectRound(a.x, a.y, a.r, b.x, b.y, b.r);
}
// Has the same answer as IntersectEllipseRound. A rule added to one of such a pair must reach the
// other too, or the result would depend on which shape is asked.
bool IntersectRoundEllipse(const ShapeRound&, const ShapeEllipse&) {
  return false;
}
bool IntersectRoundLine(const ShapeRound& a, const ShapeLine& b) {
  // Here CMath wants the line first, so the arguments change places compared with the signature.
  return CMath::IntersectLineRound(b.sx, b.sy, b.dx, b.dy, a.x, a.y, a.r);
}
bool IntersectRoundStripWidth(const ShapeRound& a, const ShapeStripWidth& b) {
  return CMath::IntersectRoundStripWidth(a.x, a.y, a.r, b.sx, b.sy, b.dx, b.dy, b.r_wide);
}

bool IntersectEllipsePoint(const ShapeEllipse& a, float x, float y) {
  return CMath::IncludeEllipsePoint(a.cx, a.cy, a.rx, a.ry, x, y);
}
bool IntersectEllipsePoint(const ShapeEllipse& a, const ShapePoint& b) {
  return IntersectEllipsePoint(a, b.x, b.y);
}
bool IntersectEllipseRect(const ShapeEllipse& a, const ShapeRect& b) {
  return IntersectRectEllipse(b, a);
}
bool IntersectEllipseRound(const ShapeEllipse&, const ShapeRound&) {
  return false;
}
// Constant even for an ellipse tested against itself.
bool IntersectEllipseEllipse(const ShapeEllipse&, const ShapeEllipse&) {
  return false;
}
bool IntersectEllipseLine(const ShapeEllipse&, const ShapeLine&) {
  return false;
}
bool IntersectEllipseStripWidth(const ShapeEllipse&, const ShapeStripWidth&) {
  return false;
}

bool IntersectLinePoint(const ShapeLine& a, float x, float y) {
  return CMath::IntersectLinePoint(a.sx, a.sy, a.dx, a.dy, x, y);
}
bool IntersectLinePoint(const ShapeLine& a, const ShapePoint& b) {
  return IntersectLinePoint(a, b.x, b.y);
}
bool IntersectLineRect(const ShapeLine& a, const ShapeRect& b) {
  return IntersectRectLine(b, a);
}
bool IntersectLineRound(const ShapeLine& a, const ShapeRound& b) {
  return IntersectRoundLine(b, a);
}
// Mirrors IntersectEllipseLine, which gives the same constant.
bool IntersectLineEllipse(const ShapeLine&, const ShapeEllipse&) {
  return false;
}
bool IntersectLineLine(const ShapeLine& a, const ShapeLine& b) {
  return CMath::IntersectLine(a.sx, a.sy, a.dx, a.dy, b.sx, b.sy, b.dx, b.dy);
}
bool IntersectLineStripWidth(const ShapeLine&, const ShapeStripWidth&) {
  return false;
}

bool IntersectStripPoint(const ShapeStripWidth& a, float x, float y) {
  // The ends can lie in any direction from each other, so min and max first build an ordered box;
  // this call takes two corners, not a width and height. A point must pass both tests. For a strip
  // from (0, 0) to (4, 4) with r_wide 1, (1, 2) is about 0.71 from the centre line and passes,
  // while (4.2, 3.4) is nearer, about 0.57, but fails because its x is beyond 4.
  return CMath::IncludeRectPoint(std::min(a.sx, a.dx), std::min(a.sy, a.dy), std::max(a.sx, a.dx), std::max(a.sy, a.dy),
                                 x, y) &&
         CMath::IncludeStripWidthPoint(a.sx, a.sy, a.dx, a.dy, a.r_wide, x, y);
}
bool IntersectStripPoint(const ShapeStripWidth& a, const ShapePoint& b) {
  return IntersectStripPoint(a, b.x, b.y);
}
bool IntersectStripRect(const ShapeStripWidth& a, const ShapeRect& b) {
  return IntersectRectStripWidth(b, a);
}
bool IntersectStripRound(const ShapeStripWidth& a, const ShapeRound& b) {
  return IntersectRoundStripWidth(b, a);
}
bool IntersectStripEllipse(const ShapeStripWidth&, const ShapeEllipse&) {
  return false;
}
// Shares its constant with IntersectLineStripWidth.
bool IntersectStripLine(const ShapeStripWidth&, const ShapeLine&) {
  return false;
}
bool IntersectStripStripWidth(const ShapeStripWidth&, const ShapeStripWidth&) {
  return false;
}

}  // namespace QuarnCore::GameData::Data::ZoneShapeCollision
