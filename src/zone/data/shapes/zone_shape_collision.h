/*
 * Declares one contact test for each ordered pair of the six shape kinds, grouped by the first
 * shape. Within a group the second shape runs through point, rectangle, round, ellipse, line and
 * strip, the same order in which the Touch methods hand the functions to their dispatcher. The
 * functions work on their arguments alone and keep no state.
 */
#pragma once

#include "zone/data/shapes/zone_shapes.h"

// Whether two shapes touch, in either order. Between a rectangle and a line or strip only crossing edges count. The
// pairs whose arguments have no names here have no rule, and never touch.
namespace QuarnCore::GameData::Data::ZoneShapeCollision {

// The form with x and y lets Include test a bare position without making a ShapePoint. Each group
// has one beside its ShapePoint form.
bool IntersectPointPoint(const ShapePoint& a, float x, float y);
bool IntersectPointPoint(const ShapePoint& a, const ShapePoint& b);
bool IntersectPointRect(const ShapePoint& a, const ShapeRect& b);
bool IntersectPointRound(const ShapePoint& a, const ShapeRound& b);
bool IntersectPointEllipse(const ShapePoint& a, const ShapeEllipse& b);
bool IntersectPointLine(const ShapePoint& a, const ShapeLine& b);
bool IntersectPointStripWidth(const ShapePoint& a, const ShapeStripWidth& b);

bool IntersectRectPoint(const ShapeRect& a, float x, float y);
// Shares its name with the overload above. Where the name is passed as a function pointer, the
// expected parameter type selects this one, so the signature has to match exactly.
bool IntersectRectPoint(const ShapeRect& a, const ShapePoint& b);
bool IntersectRectRect(const ShapeRect& a, const ShapeRect& b);
bool IntersectRectRound(const ShapeRect& a, const ShapeRound& b);
bool IntersectRectEllipse(const ShapeRect& a, const ShapeEllipse& b);
bool IntersectRectLine(const ShapeRect& a, const ShapeLine& b);
bool IntersectRectStripWidth(const ShapeRect& a, const ShapeStripWidth& b);

bool IntersectRoundPoint(const ShapeRound& a, float x, float y);
bool IntersectRoundPoint(const ShapeRound& a, const ShapePoint& b);
bool IntersectRoundRect(const ShapeRound& a, const ShapeRect& b);
bool IntersectRoundRound(const ShapeRound& a, const ShapeRound& b);
// Declared although it has no rule, because the Touch methods need a function for each kind.
bool IntersectRoundEllipse(const ShapeRound&, const ShapeEllipse&);
bool IntersectRoundLine(const ShapeRound& a, const ShapeLine& b);
bool IntersectRoundStripWidth(const ShapeRound& a, const ShapeStripWidth& b);

bool IntersectEllipsePoint(const ShapeEllipse& a, float x, float y);
bool IntersectEllipsePoint(const ShapeEllipse& a, const ShapePoint& b);
bool IntersectEllipseRect(const ShapeEllipse& a, const ShapeRect& b);
bool IntersectEllipseRound(const ShapeEllipse&, const ShapeRound&);
bool IntersectEllipseEllipse(const ShapeEllipse&, const ShapeEllipse&);
bool IntersectEllipseLine(const ShapeEllipse&, const ShapeLine&);
bool IntersectEllipseStripWidth(const ShapeEllipse&, const ShapeStripWidth&);

bool IntersectLinePoint(const ShapeLine& a, float x, float y);
bool IntersectLinePoint(const ShapeLine& a, const ShapePoint& b);
bool IntersectLineRect(const ShapeLine& a, const ShapeRect& b);
bool IntersectLineRound(const ShapeLine& a, const ShapeRound& b);
bool IntersectLineEllipse(const ShapeLine&, const ShapeEllipse&);
bool IntersectLineLine(const ShapeLine& a, const ShapeLine& b);
bool IntersectLineStripWidth(const ShapeLine&, const ShapeStripWidth&);

// Asks for both the width of the strip and the box of its two end points, so it can refuse points
// that lie within the polygon of ToPolyList.
bool IntersectStripPoint(const ShapeStripWidth& a, float x, float y);
bool IntersectStripPoint(const ShapeStripWidth& a, const ShapePoint& b);
bool IntersectStripRect(const ShapeStripWidth& a, const ShapeRect& b);
bool IntersectStripRound(const ShapeStripWidth& a, const ShapeRound& b);
bool IntersectStripEllipse(const ShapeStripWidth&, const ShapeEllipse&);
bool IntersectStripLine(const ShapeStripWidth&, const ShapeLine&);
bool IntersectStripStripWidth(const ShapeStripWidth&, const ShapeStripWidth&);

}  // namespace QuarnCore::GameData::Data::ZoneShapeCollision
