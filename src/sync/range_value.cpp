/*
 * Keeps a number between two bounds that can move. Whatever changes the value or a bound clamps
 * the value again, and the result tells whether the change took effect.
 */
#include "sync/range_value.h"

#include <algorithm>
#include <cmath>
#include <type_traits>

namespace QuarnCore {

template <class T>
RangeValueOf<T>::RangeValueOf(T value, T min, T max) : mMin(std::min(min, max)), mMax(std::max(min, max)) {
  SetValue(value);
}

template <class T>
bool RangeValueOf<T>::SetValue(T value) {
  // The second test is true only for NaN, which would slip through a clamp.
  if (value == mValue || value != value) return false;
  const T before = mValue;
  mValue = Clamp(value);
  return mValue != before;
}

template <class T>
bool RangeValueOf<T>::SetMin(T min) {
  // Written as a negated comparison so that a NaN bound is refused as well.
  if (min == mMin || !(min <= mMax)) return false;
  mMin = min;
  mValue = Clamp(mValue);
  return true;
}

template <class T>
bool RangeValueOf<T>::SetMax(T max, bool autoGenValue) {
  if (max == mMax || !(max >= mMin)) return false;
  if (autoGenValue) {
    if constexpr (std::is_integral_v<T>) {
      mValue = max;
    } else {
      // The value keeps its share of the maximum: 50 of 100 with a new maximum of 200 changes by
      // (2 - 1) * 50 and becomes 100.
      const T change = (max / mMax - 1) * mValue;
      if (std::isfinite(change)) mValue += change;  // there is no share of a maximum of 0
    }
  }
  mMax = max;
  mValue = Clamp(mValue);
  return true;
}

template <class T>
bool RangeValueOf<T>::Add(T add) {
  if (add == 0) return false;
  if constexpr (std::is_integral_v<T>) {
    // The sum of a large heal may pass the type.
    return SetValue(static_cast<T>(std::clamp<int64_t>(int64_t{mValue} + add, mMin, mMax)));
  } else {
    return SetValue(mValue + add);
  }
}

template class RangeValueOf<int32_t>;
template class RangeValueOf<float>;

}  // namespace QuarnCore
