/*
 * Converts boxed values between numbers, booleans, characters, enumerations and text. ConvertTo
 * and TryConvertTo share Convert and return a value unchanged when the target type accepts it; one
 * throws on failure, the other prints the error and returns false. Convert leaves text to Parser
 * and takes the rest through Number, a wide intermediate form that ToNumber narrows with a range
 * check. TryParseEnum and EnumToString handle names and flags of enumerations.
 */
#include "reflection/access/conversions.h"

#include <cmath>
#include <limits>
#include <utility>

#include "core/errors.h"
#include "core/log/exception_ext.h"
#include "core/text/compare.h"
#include "core/text/number_text.h"
#include "core/text/parser.h"
#include "core/text/utf16.h"
#include "reflection/primitives.h"
#include "reflection/text/parser.h"

namespace QuarnCore::CUtils {
namespace {

// The bits above the enumeration's range must all be 0 or, if it is signed, all be 1. For a signed
// byte `bits` is 7: 127 >> 7 is 0 and -128 >> 7 is -1, but 128 >> 7 is 1 and is refused.
// Eight-byte enumerations return early, which also keeps the shift below 64.
bool FitsEnum(const Type& type, int64_t value) {
  int bits = 8 * type.EnumBytes() - (type.IsEnumSigned() ? 1 : 0);
  return bits >= 63 || (value >> bits) == 0 || (type.IsEnumSigned() && (value >> bits) == -1);
}

const EnumValueInfo* FindMember(const Type& type, std::string_view name, bool ignoreCase) {
  for (const EnumValueInfo& member : type.EnumValues()) {
    if (ignoreCase ? StringEqualsIgnoreCase(member.Name, name) : member.Name == name) {
      return &member;
    }
  }
  return nullptr;
}

// A number of any kind, a boolean or a character in the widest type of its family.
struct Number {
  bool is_real = false;
  bool is_unsigned = false;
  double real = 0;
  uint64_t bits = 0;
};

bool ReadNumber(const Any& value, Number& number) {
  const Type& type = *value.GetType();
  number.bits = value.Bits();
  // These three keep is_unsigned false, so ToNumber reads their bits as a signed 64-bit number.
  // Any other type must be known to VisitNumberType, or the result is false.
  bool known = type.IsEnum() || &type == &TypeOf<bool>() || &type == &TypeOf<char16_t>();
  return known || VisitNumberType(type, [&]<class T>(std::type_identity<T>) {
           number.is_real = std::is_floating_point_v<T>;
           number.is_unsigned = std::is_unsigned_v<T>;
           if constexpr (std::is_floating_point_v<T>) {
             number.real = value.As<T>();
           }
         });
}

template <class T>
Any ToNumber(const Number& number) {
  if constexpr (std::is_floating_point_v<T>) {
    return Any(number.is_real       ? static_cast<T>(number.real)
               : number.is_unsigned ? static_cast<T>(number.bits)
                                    : static_cast<T>(static_cast<int64_t>(number.bits)));
  } else {
    // in_range compares by value across signs, so -1 doesn't fit an unsigned target and 300
    // doesn't fit a byte. For a real source this result is replaced below.
    bool fits =
        number.is_unsigned ? std::in_range<T>(number.bits) : std::in_range<T>(static_cast<int64_t>(number.bits));
    if (number.is_real) {
      // In the default rounding mode halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
      double rounded = std::nearbyint(number.real);
      // A power of two is exact as a double, which the largest 64-bit integer is not; hence the
      // strict comparison with one more than the largest. For int32_t this is 2147483648. NaN
      // fails both comparisons and ends in the OverflowError.
      double above = std::ldexp(1.0, std::numeric_limits<T>::digits);  // one more than the largest
      fits = rounded < above && rounded >= (std::is_signed_v<T> ? -above : 0.0);
      return fits ? Any(static_cast<T>(rounded)) : throw OverflowError("The number is too large for its target");
    }
    return fits ? Any(static_cast<T>(number.bits)) : throw OverflowError("The number is too large for its target");
  }
}

// The source must not be null, as its type is read at once. Text is handled first on either side,
// so the numeric part sees no strings.
Any Convert(const Any& src, const Type& target) {
  if (target.IsString()) {
    return Parser::ObjectToString(src);
  }
  if (src.GetType()->IsString()) {
    return Parser::StringToObject(src.As<std::string>(), target);
  }
  Number number;
  Any converted;
  if (ReadNumber(src, number)) {
    // Decided before the numeric targets, so any nonzero value is true, 0.5 included, with no
    // rounding or range check.
    if (&target == &TypeOf<bool>()) {
      return Any(number.is_real ? number.real != 0 : number.bits != 0);
    }
    if (VisitNumberType(target, [&]<class T>(std::type_identity<T>) { converted = ToNumber<T>(number); })) {
      return converted;
    }
  }
  throw InvalidCastError("Cannot convert '" + src.GetType()->FullName() + "' to '" + target.FullName() + "'.");
}

}  // namespace

bool TryParseEnum(const Type& type, std::string_view value, bool ignoreCase, Any& result) {
  result = Any();
  int64_t number = 0;
  if (!type.IsEnum()) {
    return false;
  }
  // A number is accepted without a member of that value, as long as it fits the enumeration's
  // size.
  if (TryParseInteger(value, number)) {
    if (!FitsEnum(type, number)) {
      return false;
    }
  } else {
    // Names are combined as flags: with Read = 1 and Write = 2, "Read, Write" gives 3. One unknown
    // name fails the whole text. The values are added to `number`, which must still be 0 after the
    // failed parse.
    for (std::string_view name : Split(value, ',')) {
      const EnumValueInfo* member = FindMember(type, Trim(name), ignoreCase);
      if (!member) {
        return false;
      }
      number |= member->Value;
    }
  }
  result = Any(type, static_cast<uint64_t>(number));
  return true;
}

std::string EnumToString(const Any& value, std::string_view separator) {
  const Type& type = *value.GetType();
  const auto number = static_cast<int64_t>(value.Bits());
  if (const EnumValueInfo* member = type.FindEnumValue(number)) {
    return std::string(member->Name);
  }
  // The largest members that fit, so that a member that stands for several flags is named once.
  std::vector<const EnumValueInfo*> members;
  for (const EnumValueInfo& member : type.EnumValues()) {
    members.push_back(&member);
  }
  // Compared as unsigned, so a member with the sign bit ranks as the largest. Members of equal
  // value keep their declared order, and the first of them is the one named.
  std::stable_sort(members.begin(), members.end(), [](const EnumValueInfo* a, const EnumValueInfo* b) {
    return static_cast<uint64_t>(a->Value) > static_cast<uint64_t>(b->Value);
  });
  std::string names;
  int64_t left = number;
  // Each match clears its bits and goes in front, so the names end up in ascending order. With A =
  // 1, B = 2, AB = 3 and C = 4, the value 7 takes C, then AB, and nothing is left for B or A.
  for (const EnumValueInfo* member : members) {
    if (member->Value != 0 && (left & member->Value) == member->Value) {
      left &= ~member->Value;
      if (!names.empty()) names.insert(0, separator);
      names.insert(0, member->Name);
    }
  }
  // Zero without a member of its own, or bits that no member covers, are written as a number
  // instead.
  if (number != 0 && left == 0) {
    return names;
  }
  return type.IsEnumSigned() ? ToText(number) : ToText(value.Bits());
}

Any ConvertTo(const Any& src, const Type& targetType) {
  const Any target = src.IsNull() || targetType.Accepts(*src.GetType()) ? src : Convert(src, targetType);
  // Catches a null source as well as a conversion that gave null.
  if (target.IsNull()) src.ThrowInvalidCast(targetType);
  return target;
}

bool TryConvertTo(const Any& src, const Type& targetType, Any& target) {
  // Cleared first, so the caller finds null in it after a failure and not an earlier value.
  target = Any();
  try {
    if (src.IsNull()) {
      return false;
    }
    target = targetType.Accepts(*src.GetType()) ? src : Convert(src, targetType);
    return !target.IsNull();
  } catch (const std::exception& error) {
    ExceptionExt::PrintStackTrace(error);
    return false;
  }
}

}  // namespace QuarnCore::CUtils
