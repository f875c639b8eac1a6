#pragma once

#include <optional>
#include <span>

#include "geometry/shapes/rectangle.h"

namespace QuarnCore::Engine {

using Geometry::RectangleF;
using Geometry::Vector2;

// Where a flat thing lies in the plane around it: the place of its origin, and what one step along each of its axes is
// there. In pictures and widgets x runs to the right and y down.
struct Placement {
  Vector2 Origin;
  Vector2 AxisX = Vector2::UnitX;
  Vector2 AxisY = Vector2::UnitY;

  static Placement Moved(Vector2 by) { return {by}; }
  static Placement Scaled(Vector2 by) { return {{}, {by.X, 0}, {0, by.Y}}; }
  // From x towards y.
  static Placement Turned(float degrees);

  Vector2 Outward(Vector2 point) const { return Origin + AxisX * point.X + AxisY * point.Y; }
  // None when it has been squeezed flat.
  std::optional<Vector2> Inward(Vector2 point) const;
  // Of something that lies at `inner` within this.
  Placement operator*(const Placement& inner) const;
  // The upright box around a rectangle of that size at the origin.
  RectangleF BoxOf(Vector2 size) const;
};

RectangleF BoxAround(std::span<const Vector2> points);

}  // namespace QuarnCore::Engine
