/*
 * Computes the overlap and the common bounds of two rectangles, and writes a rectangle as text.
 */
#include "geometry/shapes/rectangle.h"

#include "geometry/cmath.h"
#include "geometry/vectors/value_text.h"

namespace QuarnCore::Geometry {

RectangleF RectangleF::Intersect(const RectangleF& value1, const RectangleF& value2) {
  // Without this test, rectangles that lie apart would give a negative width or height.
  if (!value1.Intersects(value2)) return Empty;
  const float x = CMath::Max(value1.X, value2.X);
  const float y = CMath::Max(value1.Y, value2.Y);
  return {x, y, CMath::Min(value1.Right(), value2.Right()) - x, CMath::Min(value1.Bottom(), value2.Bottom()) - y};
}

// Empty gets no special treatment and pulls the result to the origin: with (5, 5, 2, 2) it gives
// (0, 0, 7, 7).
RectangleF RectangleF::Union(const RectangleF& value1, const RectangleF& value2) {
  const float x = CMath::Min(value1.X, value2.X);
  const float y = CMath::Min(value1.Y, value2.Y);
  return {x, y, CMath::Max(value1.Right(), value2.Right()) - x, CMath::Max(value1.Bottom(), value2.Bottom()) - y};
}

std::string RectangleF::ToString() const {
  return NumbersToText("{{X:{0} Y:{1} Width:{2} Height:{3}}}", {X, Y, Width, Height});
}

std::string RectangleF::DebugDisplayString() const {
  return NumbersToText("{0}  {1}  {2}  {3}", {X, Y, Width, Height});
}

}  // namespace QuarnCore::Geometry
