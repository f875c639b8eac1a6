#include "engine/motion/curve.h"

#include <algorithm>

#include "geometry/math_helper.h"

namespace QuarnCore::Engine {

float Curve::At(float time) const {
  if (Keys.empty()) return 0;
  const auto to = std::ranges::upper_bound(Keys, time, {}, &Point::Time);
  if (to == Keys.begin()) return Keys.front().Value;
  if (to == Keys.end()) return Keys.back().Value;
  const Point& from = *std::prev(to);
  const float span = to->Time - from.Time;
  return Geometry::MathHelper::Hermite(from.Value, from.OutTangent * span, to->Value, to->InTangent * span,
                                       (time - from.Time) / span);
}

}  // namespace QuarnCore::Engine
