#pragma once

#include <bit>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace QuarnCore::Geometry {

// The format with each "{n}" replaced by that number's default text, in the current locale.
std::string NumbersToText(std::string_view format, std::initializer_list<float> numbers);

// The hash of one float: its bits, where both zeros share one hash and all NaNs another.
inline int32_t FloatHash(float value) {
  if (value == 0) return 0;
  if (value != value) return 0x7F800000;
  return std::bit_cast<int32_t>(value);
}

}  // namespace QuarnCore::Geometry
