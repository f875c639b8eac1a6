#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

#include "core/numbers/random.h"
#include "core/text/text_utils.h"
#include "reflection/type.h"

// The utilities that need to know the types of values.
namespace QuarnCore::CUtils {

// A member's name, several joined by ",", or a number. None and false for anything else.
bool TryParseEnum(const Type& type, std::string_view value, bool ignoreCase, Any& result);
inline bool TryParseEnum(const Type& type, std::string_view value, Any& result) {
  return TryParseEnum(type, value, false, result);
}

// The text of an enumeration value: its member's name; for a combination the names of its members joined by
// `separator`; else its number. TryParseEnum reads all of them.
std::string EnumToString(const Any& value, std::string_view separator = ", ");

// The value itself when it already is a `targetType`; otherwise between numbers (rounded to the nearest, ties to
// even), booleans and texts, as long as the target can hold it. A failure is logged and gives none and false.
bool TryConvertTo(const Any& src, const Type& targetType, Any& target);
inline bool TryConvertTo(const Any& src, const Type& targetType) {
  Any target;
  return TryConvertTo(src, targetType, target);
}
// The same, where a failure is an error: an InvalidCastError, or an OverflowError for a number that is too large.
Any ConvertTo(const Any& src, const Type& targetType);

// One draw among the declared values, ordered as unsigned numbers; the default and no draw when there are none.
template <class T>
T RandomEnumValue(IRandom& random) {
  std::vector<uint64_t> values;
  for (const EnumValueInfo& value : TypeOf<T>().EnumValues()) values.push_back(static_cast<uint64_t>(value.Value));
  std::sort(values.begin(), values.end());
  return values.empty() ? T()
                        : static_cast<T>(values[static_cast<size_t>(random.Next(static_cast<int32_t>(values.size())))]);
}

}  // namespace QuarnCore::CUtils
