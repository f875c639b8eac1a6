/*
 * Turns single values into text and back for the lenient conversions. DecodeLeaf and EncodeLeaf
 * choose a form by the type, and each branch of one has to match the other so that a written value
 * can be read again. Types are compared by the address of their record.
 */
#include "reflection/text/leaf_text.h"

#include <algorithm>
#include <cstdio>

#include "core/text/number_text.h"
#include "core/text/parser.h"
#include "reflection/access/conversions.h"
#include "reflection/primitives.h"
#include "reflection/text/parser.h"

namespace QuarnCore {
namespace {

// A character is written as its code, so "65" reads as 'A'. A code outside 0 to 65535 throws
// instead of returning false, so callers have to expect an exception too.
bool ReadCharacter(std::string_view text, Any& value) {
  int64_t code = 0;
  bool read = TryParseInteger(text, code);
  if (code < 0 || code > 0xFFFF) {
    throw OverflowError("Value was either too large or too small for a character.");
  }
  value = Any(static_cast<char16_t>(code));
  return read;
}

// Sets the value after a failed read as well, so the caller gets a T together with the false.
template <class T>
bool ReadLeaf(std::string_view text, Any& value) {
  T read{};
  bool success = TryParseValue(text, read);
  value = Any(read);
  return success;
}

// "0.0#": each 0 behind the point is a digit, each # one that is left out when it is 0.
std::string FormatReal(double value, std::string_view format) {
  size_t point = format.find('.');
  std::string_view decimals = point == std::string_view::npos ? std::string_view() : format.substr(point + 1);
  // Large enough for the longest double: a sign, 309 digits, the point, at most 60 decimals and
  // the final null make 372 characters.
  char buffer[400];
  int length =
      std::snprintf(buffer, sizeof buffer, "%.*f", static_cast<int>(std::min<size_t>(decimals.size(), 60)), value);
  std::string text(buffer, static_cast<size_t>(length));
  // With "0.0#", 2.5 is first printed as "2.50" and loses one 0. 2 becomes "2.00", then "2.0", and
  // stops there because the next placeholder is a 0.
  for (size_t i = decimals.size(); i > 0 && decimals[i - 1] == '#' && text.ends_with('0'); --i) {
    text.pop_back();
  }
  // With "0.##", 2 has shrunk to "2." by now, so the point goes too.
  if (text.ends_with('.')) {
    text.pop_back();
  }
  return text;
}

}  // namespace

bool IsLeaf(const Type& type) {
  return type.IsPrimitive() || type.IsEnum() || &type == &TypeOf<DateTime>() || &type == &TypeOf<TimeSpan>();
}

bool DecodeLeaf(std::string_view text, const Type& type, Any& value) {
  bool read = false;
  if (type.IsEnum()) {
    return CUtils::TryParseEnum(type, text, true, value);
  }
  if (&type == &TypeOf<bool>()) {
    return ReadLeaf<bool>(text, value);
  }
  if (&type == &TypeOf<char16_t>()) {
    return ReadCharacter(text, value);
  }
  if (&type == &TypeOf<DateTime>()) {
    return ReadLeaf<DateTime>(text, value);
  }
  if (&type == &TypeOf<TimeSpan>()) {
    return ReadLeaf<TimeSpan>(text, value);
  }
  // The result stays false when no number type matches.
  VisitNumberType(type, [&]<class T>(std::type_identity<T>) { read = ReadLeaf<T>(text, value); });
  return read;
}

Text EncodeLeaf(const Any& value) {
  const Type& type = *value.GetType();
  if (type.IsEnum()) {
    const EnumValueInfo* member = type.FindEnumValue(static_cast<int64_t>(value.Bits()));
    return member ? Text(member->Name) : std::nullopt;
  }
  // Written as a number, the form that ReadCharacter expects.
  if (&type == &TypeOf<char16_t>()) {
    return ToText(int32_t{value.As<char16_t>()});
  }
  if (&type == &TypeOf<DateTime>()) {
    return value.As<DateTime>().ToStamp();
  }
  if (&type == &TypeOf<TimeSpan>()) {
    return ToText(value.As<TimeSpan>().Ticks());
  }
  const bool is_single = &type == &TypeOf<float>();
  // Without a format, floating-point numbers fall through to the general form below.
  if (!Parser::FloatFormat.empty() && (is_single || &type == &TypeOf<double>())) {
    return FormatReal(is_single ? value.As<float>() : value.As<double>(), Parser::FloatFormat);
  }
  return type.IsPrimitive() ? Text(value.ToString()) : std::nullopt;
}

}  // namespace QuarnCore
