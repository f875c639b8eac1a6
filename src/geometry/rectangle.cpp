/*
 * Combines rectangles by comparing their edges and turning the result back into a position and a
 * size, and writes them as text.
 */
#include "geometry/rectangle.h"

#include <algorithm>

#include "geometry/value_text.h"

namespace QuarnCore::Geometry {

RectangleF RectangleF::Intersect(const RectangleF& value1, const RectangleF& value2) {
  // Without this test, separate rectangles would give a negative size.
  if (!value1.Intersects(value2)) return Empty;
  const float x = std::max(value1.X, value2.X);
  const float y = std::max(value1.Y, value2.Y);
  return {x, y, std::min(value1.Right(), value2.Right()) - x, std::min(value1.Bottom(), value2.Bottom()) - y};
}

RectangleF RectangleF::Union(const RectangleF& value1, const RectangleF& value2) {
  const float x = std::min(value1.X, value2.X);
  const float y = std::min(value1.Y, value2.Y);
  // The gap between the two is covered too: X 0 with width 2 and X 5 with width 1 give X 0 with
  // width 6.
  return {x, y, std::max(value1.Right(), value2.Right()) - x, std::max(value1.Bottom(), value2.Bottom()) - y};
}

std::string RectangleF::ToString() const {
  return NumbersToText("{{X:{0} Y:{1} Width:{2} Height:{3}}}", {X, Y, Width, Height});
}

std::string RectangleF::DebugDisplayString() const {
  return NumbersToText("{0}  {1}  {2}  {3}", {X, Y, Width, Height});
}

}  // namespace QuarnCore::Geometry
