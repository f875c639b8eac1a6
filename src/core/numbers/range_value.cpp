/*
 * Keeps a value between two bounds. Setters refuse what changes nothing, is NaN or would cross the
 * bounds; a changed bound cuts the value again.
 */
#include "core/numbers/range_value.h"

#include <algorithm>
#include <type_traits>

namespace QuarnCore {

template <class T>
RangeValueOf<T>::RangeValueOf(T value, T min, T max) : mMin(std::min(min, max)), mMax(std::max(min, max)) {
  SetValue(value);
}

template <class T>
bool RangeValueOf<T>::SetValue(T value) {
  // Only NaN differs from itself. The early return also keeps a starting value of 0 uncut, since
  // mValue is 0 already.
  if (value == mValue || value != value) return false;
  const T before = mValue;
  mValue = Clamp(value);
  return mValue != before;
}

template <class T>
void RangeValueOf<T>::SetRange(T min, T max) {
  mMin = std::min(min, max);
  mMax = std::max(min, max);
  mValue = Clamp(mValue);
}

template <class T>
bool RangeValueOf<T>::SetMin(T min) {
  // Written as a negation so that NaN is refused too.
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
      // Needs the old maximum, so mMax is set later: 50 of 100 becomes 100 when the maximum goes
      // to 200.
      const T change = (max / mMax - 1) * mValue;
      // With an old maximum and a value of 0 the change is NaN, and the value stays.
      if (change == change) mValue += change;  // 0 is no share of a maximum of 0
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
    T sum;
    // The sum would wrap, so the bound on the side of `add` takes its place.
    if (__builtin_add_overflow(mValue, add, &sum)) sum = add > 0 ? mMax : mMin;
    return SetValue(Clamp(sum));
  } else {
    return SetValue(mValue + add);
  }
}

// The member bodies are only in this file, so another T needs its own line here to link.
template class RangeValueOf<int32_t>;
template class RangeValueOf<int64_t>;
template class RangeValueOf<float>;
template class RangeValueOf<double>;

}  // namespace QuarnCore
