/*
 * Turns script values into booleans, numbers and texts by trying the kinds a value may hold and
 * parsing it as text last. Input that cannot be converted gives the default of the target.
 */
#include "trigger/runtime/value_conversions.h"

#include <cmath>

#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"

namespace QuarnCore::EventTrigger {
namespace {

template <class T>
T NumberOrZero(const SharedText& text) {
  T number{};
  // A fresh T() is returned, so nothing that an unfinished reading left in `number` gets out.
  return ReadNumber(text.View(), number) == NumberReading::Done ? number : T();
}

}  // namespace

template <>
bool ParseValue(const SharedText& text) {
  return CUtils::StringEqualsIgnoreCase(CUtils::Trim(text.View()), "true");
}

template <>
int32_t ParseValue(const SharedText& text) {
  return NumberOrZero<int32_t>(text);
}

template <>
float ParseValue(const SharedText& text) {
  return NumberOrZero<float>(text);
}

template <>
int32_t ConvertValue(const Any& value) {
  if (int32_t integer; value.TryGet(integer)) return integer;
  if (float real; value.TryGet(real)) {
    // The range is tested in double because a float cannot hold 2147483647 exactly. 2.5 becomes 2
    // and 3.5 becomes 4; NaN fails both comparisons and gives 0.
    const double rounded = std::nearbyint(double{real});
    return rounded >= INT32_MIN && rounded <= INT32_MAX ? static_cast<int32_t>(rounded) : 0;
  }
  if (bool flag; value.TryGet(flag)) return flag;
  return ParseValue<int32_t>(ExactValue<SharedText>(value));
}

template <>
float ConvertValue(const Any& value) {
  if (float real; value.TryGet(real)) return real;
  if (int32_t integer; value.TryGet(integer)) return static_cast<float>(integer);
  if (bool flag; value.TryGet(flag)) return flag;
  return ParseValue<float>(ExactValue<SharedText>(value));
}

template <>
SharedText ConvertValue(const Any& value) {
  return value.Is<SharedText>() ? value.As<SharedText>() : value.ToString();
}

}  // namespace QuarnCore::EventTrigger
