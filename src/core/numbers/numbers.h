#pragma once

#include <concepts>
#include <cstdint>
#include <limits>

namespace QuarnCore {

// The one way from a real number to an integer; a plain cast of an unbounded one is undefined. Truncates toward zero.
// Values beyond the range give the nearest bound, except that positive infinity gives the smallest; NaN gives 0.
template <std::signed_integral Int>
constexpr Int TruncateTo(double value) {
  constexpr double kEnd = -static_cast<double>(std::numeric_limits<Int>::min());  // one past the largest, exact
  if (value > -kEnd && value < kEnd) return static_cast<Int>(value);
  if (value != value) return 0;
  if (value < 0 || value == std::numeric_limits<double>::infinity()) return std::numeric_limits<Int>::min();
  return std::numeric_limits<Int>::max();
}

// The nearest 32-bit value: for sums made in 64 bits because they can pass 32.
constexpr int32_t ClampToInt(int64_t value) {
  if (value > std::numeric_limits<int32_t>::max()) return std::numeric_limits<int32_t>::max();
  if (value < std::numeric_limits<int32_t>::min()) return std::numeric_limits<int32_t>::min();
  return static_cast<int32_t>(value);
}

constexpr int32_t TruncateToInt(double value) {
  return TruncateTo<int32_t>(value);
}
constexpr int64_t TruncateToLong(double value) {
  return TruncateTo<int64_t>(value);
}
// So many hundredths of the whole, computed in single precision.
constexpr int32_t TakePercent(float percent, int32_t whole) {
  return TruncateToInt(percent / 100 * static_cast<float>(whole));
}

}  // namespace QuarnCore
