/*
 * Describes the six shapes for files and streams, and implements their contact tests and the moves
 * that keep a unit out of them. Touch finds the other shape's kind at run time and calls the
 * matching ZoneShapeCollision function, and Include uses the coordinate form of the same tests.
 * MoveToBorder changes the position in place by a method that suits each shape, and
 * MoveBesideBorder builds on it and on Include to get off the border as well.
 */
#include "zone/data/shapes/zone_shapes.h"

#include "geometry/shapes/cmath_shapes.h"
#include "geometry/vectors/vector_helper.h"
#include "io/codec/streamed.h"
#include "zone/data/shapes/zone_shape_collision.h"

namespace QuarnCore::GameData::Data {

QUARN_DESCRIBE(IZoneShape) {
  d.Class("QuarnCore.GameData.Data.IZoneShape", Base<IO::IExternalizable>, Mark::Abstract);
}

// Each concrete shape has its own message number, 0x5100 to 0x5105. They must stay distinct, since
// two kinds with one number could not be told apart by it.
QUARN_DESCRIBE_STREAMED(ShapePoint) {
  d.Class("QuarnCore.GameData.Data.ShapePoint", Base<IZoneShape>, IO::MessageTypeAttribute(0x5100));
  QUARN_FIELD(x);
  QUARN_FIELD(y);
}

QUARN_DESCRIBE_STREAMED(ShapeRect) {
  d.Class("QuarnCore.GameData.Data.ShapeRect", Base<IZoneShape>, IO::MessageTypeAttribute(0x5101));
  QUARN_FIELD(x);
  QUARN_FIELD(y);
  QUARN_FIELD(w);
  QUARN_FIELD(h);
}

QUARN_DESCRIBE_STREAMED(ShapeRound) {
  d.Class("QuarnCore.GameData.Data.ShapeRound", Base<IZoneShape>, IO::MessageTypeAttribute(0x5102));
  QUARN_FIELD(x);
  QUARN_FIELD(y);
  QUARN_FIELD(r);
}

QUARN_DESCRIBE_STREAMED(ShapeEllipse) {
  d.Class("QuarnCore.GameData.Data.ShapeEllipse", Base<IZoneShape>, IO::MessageTypeAttribute(0x5103));
  QUARN_FIELD(cx);
  QUARN_FIELD(cy);
  QUARN_FIELD(rx);
  QUARN_FIELD(ry);
}

QUARN_DESCRIBE_STREAMED(ShapeLine) {
  d.Class("QuarnCore.GameData.Data.ShapeLine", Base<IZoneShape>, IO::MessageTypeAttribute(0x5104));
  QUARN_FIELD(sx);
  QUARN_FIELD(sy);
  QUARN_FIELD(dx);
  QUARN_FIELD(dy);
}

QUARN_DESCRIBE_STREAMED(ShapeStripWidth) {
  d.Class("QuarnCore.GameData.Data.ShapeStripWidth", Base<IZoneShape>, IO::MessageTypeAttribute(0x5105));
  QUARN_FIELD(sx);
  QUARN_FIELD(sy);
  QUARN_FIELD(dx);
  QUARN_FIELD(dy);
  QUARN_FIELD(r_wide);
}

// Computed anew on each call, so the corners follow any change to the fields.
ShapeStripWidth::Corners ShapeStripWidth::ToPolyList() const {
  Corners corners;
  CMath::ToStripWidthPolygon(corners, sx, sy, dx, dy, r_wide);
  return corners;
}

// ---- Contact ----

namespace {

// One row of the table of pairs: its tests against each kind of shape.
template <class S>
bool TouchByKind(const S& self, const IZoneShape* other, bool (*point)(const S&, const ShapePoint&),
                 bool (*rect)(const S&, const ShapeRect&), bool (*round)(const S&, const ShapeRound&),
                 bool (*ellipse)(const S&, const ShapeEllipse&), bool (*line)(const S&, const ShapeLine&),
                 bool (*strip)(const S&, const ShapeStripWidth&)) {
  // The concrete shapes are final and unrelated to each other, so at most one cast succeeds and
  // their order does not affect the result. Null fails them all and gives false.
  if (auto* shape = dynamic_cast<const ShapePoint*>(other)) return point(self, *shape);
  if (auto* shape = dynamic_cast<const ShapeRect*>(other)) return rect(self, *shape);
  if (auto* shape = dynamic_cast<const ShapeRound*>(other)) return round(self, *shape);
  if (auto* shape = dynamic_cast<const ShapeEllipse*>(other)) return ellipse(self, *shape);
  if (auto* shape = dynamic_cast<const ShapeLine*>(other)) return line(self, *shape);
  if (auto* shape = dynamic_cast<const ShapeStripWidth*>(other)) return strip(self, *shape);
  return false;
}

}  // namespace

// Goes through the function that Touch reaches for a ShapePoint, so both give the same answer for
// the same position. The other shapes do likewise.
bool ShapePoint::Include(float px, float py) const {
  return ZoneShapeCollision::IntersectPointPoint(*this, px, py);
}
bool ShapePoint::Touch(const IZoneShape* other) const {
  using namespace ZoneShapeCollision;
  // The arguments must follow the parameter order of TouchByKind. Of the two overloads for points,
  // its parameter type picks the one that takes a ShapePoint.
  return TouchByKind(*this, other, IntersectPointPoint, IntersectPointRect, IntersectPointRound, IntersectPointEllipse,
                     IntersectPointLine, IntersectPointStripWidth);
}

bool ShapeRect::Include(float px, float py) const {
  return ZoneShapeCollision::IntersectRectPoint(*this, px, py);
}
bool ShapeRect::Touch(const IZoneShape* other) const {
  using namespace ZoneShapeCollision;
  return TouchByKind(*this, other, IntersectRectPoint, IntersectRectRect, IntersectRectRound, IntersectRectEllipse,
                     IntersectRectLine, IntersectRectStripWidth);
}

bool ShapeRound::Include(float px, float py) const {
  return ZoneShapeCollision::IntersectRoundPoint(*this, px, py);
}
bool ShapeRound::Touch(const IZoneShape* other) const {
  using namespace ZoneShapeCollision;
  return TouchByKind(*this, other, IntersectRoundPoint, IntersectRoundRect, IntersectRoundRound, IntersectRoundEllipse,
                     IntersectRoundLine, IntersectRoundStripWidth);
}

bool ShapeEllipse::Include(float px, float py) const {
  return ZoneShapeCollision::IntersectEllipsePoint(*this, px, py);
}
bool ShapeEllipse::Touch(const IZoneShape* other) const {
  using namespace ZoneShapeCollision;
  return TouchByKind(*this, other, IntersectEllipsePoint, IntersectEllipseRect, IntersectEllipseRound,
                     IntersectEllipseEllipse, IntersectEllipseLine, IntersectEllipseStripWidth);
}

bool ShapeLine::Include(float px, float py) const {
  return ZoneShapeCollision::IntersectLinePoint(*this, px, py);
}
bool ShapeLine::Touch(const IZoneShape* other) const {
  using namespace ZoneShapeCollision;
  return TouchByKind(*this, other, IntersectLinePoint, IntersectLineRect, IntersectLineRound, IntersectLineEllipse,
                     IntersectLineLine, IntersectLineStripWidth);
}

bool ShapeStripWidth::Include(float px, float py) const {
  return ZoneShapeCollision::IntersectStripPoint(*this, px, py);
}
bool ShapeStripWidth::Touch(const IZoneShape* other) const {
  using namespace ZoneShapeCollision;
  return TouchByKind(*this, other, IntersectStripPoint, IntersectStripRect, IntersectStripRound, IntersectStripEllipse,
                     IntersectStripLine, IntersectStripStripWidth);
}

// ---- Moves to the border ----

namespace {

using Geometry::Vector2;

// How many steps back a unit inside a shape looks for the edge that it came through.
constexpr float kStepsBack = 1000;

// Searches the segment from `stepsBack` steps behind the unit to one step ahead for a hit on the
// polygon. At (5, 0) with step (1, 0), one step back searches from x = 4 to 6, and 1000 steps from
// x = -995 to 6. Without a hit `pos` stays as it was.
bool SlideAlongEdge(Vector2& pos, Vector2 step, float stepsBack, Geometry::CollisionMath::Polygon corners) {
  Vector2 touch;
  if (!Geometry::CollisionMath::MoveToPolyBorder(pos - step * stepsBack, pos + step, corners, touch)) return false;
  pos = touch;
  return true;
}

// From the centre toward the point that the unit tries to reach.
float AngleOfStep(Vector2 center, Vector2 pos, float addX, float addY) {
  return Atan2(pos.Y + addY - center.Y, pos.X + addX - center.X);
}

}  // namespace

bool IZoneShape::MoveBesideBorder(Vector2& pos, Vector2 step, float minStep) const {
  // Saved first, because MoveToBorder overwrites `pos`.
  const Vector2 wanted = pos + step;
  if (!MoveToBorder(pos, step.X, step.Y, minStep)) return false;
  if (!Include(pos.X, pos.Y)) return true;
  // Borders count as inside, so a unit placed exactly on one still has to be pushed off. The push
  // leads away from the point it wanted: with that at (5, 0), the border at (4, 0) and minStep
  // 0.1, it ends at (3.9, 0).
  const Vector2 outward = pos - wanted;
  const float length = outward.Length();
  // Without a distance there is no direction to push in, and the division below would be by zero.
  // `pos` keeps what MoveToBorder gave it.
  if (length == 0) return false;
  pos += outward * (minStep / length);
  return true;
}

// Leaves `pos` alone and reports success, so the unit stays where it stands.
bool ShapePoint::MoveToBorder(Vector2&, float, float, float) const {
  return true;
}

bool ShapeRound::MoveToBorder(Vector2& pos, float addX, float addY, float minStep) const {
  // The old position counts just through the angle, so the unit slides around the circle. With
  // centre (0, 0), r = 2 and minStep 0.5, a unit at (3, 0) stepping by (-1, 0) lands at (2.5, 0).
  pos = Geometry::VectorHelper::vectorAdd({x, y}, AngleOfStep({x, y}, pos, addX, addY), r + minStep);
  return true;
}

bool ShapeEllipse::MoveToBorder(Vector2& pos, float addX, float addY, float minStep) const {
  using Geometry::VectorHelper::PolarStep;
  const float angle = AngleOfStep({cx, cy}, pos, addX, addY);
  // With equal radii this is the round case, minStep included. Otherwise x is scaled by rx and y
  // by ry, which puts the unit on the border itself, without minStep.
  const Vector2 out =
      rx == ry ? PolarStep(angle, rx + minStep) : Vector2(PolarStep(angle, rx).X, PolarStep(angle, ry).Y);
  pos = Vector2(cx, cy) + out;
  return true;
}

bool ShapeLine::MoveToBorder(Vector2& pos, float addX, float addY, float) const {
  const Vector2 step(addX, addY);
  Vector2 touch;
  // Looks one step back as well as ahead. If the line is not met, `pos` stays, and the result is
  // true all the same.
  if (Geometry::CollisionMath::MoveToLineBorder(pos - step, pos + step, {sx, sy}, {dx, dy}, touch)) pos = touch;
  return true;
}

bool ShapeRect::MoveToBorder(Vector2& pos, float addX, float addY, float minStep) const {
  if (Include(pos.X, pos.Y)) {
    const Vector2 corners[] = {{x, y}, {x + w, y}, {x + w, y + h}, {x, y + h}};
    // From inside, a single step may not reach an edge, so the search goes far back along the
    // direction of the step.
    return SlideAlongEdge(pos, {addX, addY}, kStepsBack, corners);
  }
  // Moves one coordinate of `pos` through the reference, so Include sees the move at once. If that
  // runs into the rectangle, the coordinate goes back to the side it came from: the low side for a
  // positive step, the high side for a negative one.
  const auto blocked = [&](float& coordinate, float add, float low, float size) {
    if (add == 0) return false;
    coordinate += add;
    if (!Include(pos.X, pos.Y)) return false;
    coordinate = add > 0 ? low - minStep : low + size + minStep;
    return true;
  };
  // X is settled before Y is tried, which lets a unit slide along a side. With x = 10, w = 5, y =
  // 0, h = 5 and minStep 0.5, a unit at (9, 2) stepping by (2, 1) gets x = 9.5, and then y = 3 is
  // free.
  const bool blockedX = blocked(pos.X, addX, x, w);
  const bool blockedY = blocked(pos.Y, addY, y, h);
  // Both moves are already made here; calling them inside this expression could skip the second.
  // With minStep 0 the corrected X lies on the border, which counts as inside, so Y can be blocked
  // too.
  return !(blockedX && blockedY);
}

bool ShapeStripWidth::MoveToBorder(Vector2& pos, float addX, float addY, float) const {
  const Corners corners = ToPolyList();
  // Tests the full polygon rather than Include, which accepts less of the strip. From outside, one
  // step back is enough to find the edge being crossed.
  const bool inside = Geometry::CollisionMath::PointInPolygon(pos, corners);
  return SlideAlongEdge(pos, {addX, addY}, inside ? kStepsBack : 1, corners);
}

}  // namespace QuarnCore::GameData::Data
