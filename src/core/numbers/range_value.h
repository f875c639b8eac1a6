#pragma once

#include <cstdint>

namespace QuarnCore {

// A value between two bounds. What sets something tells whether it changed; values are cut to the bounds, and bounds
// that would cross are refused.
template <class T>
class RangeValueOf {
 public:
  // The bounds may come in either order. The value 0 is kept even where they leave it out.
  RangeValueOf(T value, T min, T max);

  T Min() const { return mMin; }
  T Max() const { return mMax; }
  T Value() const { return mValue; }

  bool SetValue(T value);
  // The bounds may come in either order.
  void SetRange(T min, T max);
  bool SetMin(T min);
  // With `autoGenValue` an integer rises, or falls, to the new maximum; a real number keeps its share of it.
  bool SetMax(T max, bool autoGenValue);
  // A sum that passes the type ends at the bound.
  bool Add(T add);

 private:
  T Clamp(T value) const { return value > mMax ? mMax : value < mMin ? mMin : value; }

  T mMin;
  T mMax;
  T mValue = 0;
};

using RangeValue = RangeValueOf<int32_t>;
using RangeValueF = RangeValueOf<float>;

}  // namespace QuarnCore
