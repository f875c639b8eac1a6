/*
 * Does the arithmetic of flat placements: turning, nesting, undoing them, and finding upright
 * boxes around them.
 */
#include "engine/pictures/placement.h"

#include <cmath>

#include "engine/scene/rotation.h"

namespace QuarnCore::Engine {

Placement Placement::Turned(float degrees) {
  const float radians = degrees / Rotations::DegreesPerRadian;
  const float cos = std::cos(radians), sin = std::sin(radians);
  return {{}, {cos, sin}, {-sin, cos}};
}

std::optional<Vector2> Placement::Inward(Vector2 point) const {
  const float area = AxisX.X * AxisY.Y - AxisX.Y * AxisY.X;
  // Refuses NaN and infinity as well as 0, and also areas so tiny that dividing by them would lose
  // precision.
  if (!std::isnormal(area)) return std::nullopt;
  const Vector2 way = point - Origin;
  return Vector2(way.X * AxisY.Y - way.Y * AxisY.X, way.Y * AxisX.X - way.X * AxisX.Y) / area;
}

Placement Placement::operator*(const Placement& inner) const {
  // The inner axes are directions, so they are turned and scaled but not moved by the origin.
  const Placement turn{{}, AxisX, AxisY};
  return {Outward(inner.Origin), turn.Outward(inner.AxisX), turn.Outward(inner.AxisY)};
}

RectangleF Placement::BoxOf(Vector2 size) const {
  // Once turned, any of the four corners can be the outermost.
  const Vector2 corners[] = {Origin, Outward({size.X, 0}), Outward(size), Outward({0, size.Y})};
  return BoxAround(corners);
}

RectangleF BoxAround(std::span<const Vector2> points) {
  if (points.empty()) return {};
  Vector2 low = points[0], high = points[0];
  for (const Vector2 point : points) {
    low = Vector2::Min(low, point);
    high = Vector2::Max(high, point);
  }
  return {low.X, low.Y, high.X - low.X, high.Y - low.Y};
}

}  // namespace QuarnCore::Engine
