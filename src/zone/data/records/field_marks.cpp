/*
 * Packs colour components into one ARGB integer; the real-valued overload scales its input and
 * hands over to the integer one.
 */
#include "zone/data/records/field_marks.h"

#include <algorithm>

#include "core/numbers/numbers.h"

namespace QuarnCore::GameData::Zone {

int32_t ColorValueAttribute::FromARGB(int32_t a, int32_t r, int32_t g, int32_t b) {
  // Clamping keeps a component from spilling into its neighbours, and the unsigned type lets alpha
  // 255 shift into the top bit without signed overflow.
  const auto byte = [](int32_t component) { return static_cast<uint32_t>(std::clamp(component, 0, 255)); };
  return static_cast<int32_t>(byte(a) << 24 | byte(r) << 16 | byte(g) << 8 | byte(b));
}

int32_t ColorValueAttribute::FromARGB(float a, float r, float g, float b) {
  // Capped before truncation so that a huge value still fits an int; negatives are raised to 0 by
  // the other overload. 0.5 gives 127.5, cut to 127.
  const auto scaled = [](float component) { return TruncateToInt(std::min(component * 255, 255.0f)); };
  return FromARGB(scaled(a), scaled(r), scaled(g), scaled(b));
}

}  // namespace QuarnCore::GameData::Zone
