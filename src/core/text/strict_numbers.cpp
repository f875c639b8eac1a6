/*
 * Reads numbers and says whether a text is malformed or merely out of range, which ParseNumber
 * turns into two kinds of error. ReadNumber trims the text and picks the reader by type: integers
 * are read here, real numbers by TryParseValue of the parser. Integers must not go that way too,
 * because the parser's own integer reader calls ReadNumber.
 */
#include "core/text/strict_numbers.h"

#include <charconv>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <limits>
#include <string>
#include <type_traits>

#include "core/errors.h"
#include "core/text/parser.h"
#include "core/text/text_utils.h"

namespace QuarnCore {
namespace {

template <class T>
NumberReading ReadStrictInteger(std::string_view text, T& value) {
  const bool negative = text.starts_with('-');
  // The sign goes first because from_chars takes none for an unsigned type. A second sign is
  // therefore malformed.
  if (negative || text.starts_with('+')) text.remove_prefix(1);
  uint64_t digits = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), digits);
  // On overflow from_chars still runs past all the digits, so twenty nines are too large, but
  // twenty nines and an "x" are malformed.
  if (error == std::errc::invalid_argument || end != text.data() + text.size()) return NumberReading::Malformed;
  const auto most = static_cast<uint64_t>(std::numeric_limits<T>::max());
  // For int8_t the limit is 127, or 128 behind a minus. An unsigned type takes "-0" and no other
  // negative number.
  const uint64_t limit = !negative ? most : std::is_signed_v<T> ? most + 1 : 0;
  if (error != std::errc() || digits > limit) return NumberReading::TooLarge;
  // The unsigned negation wraps, and the cast brings it back: 128 becomes -128 for int8_t without
  // a signed overflow.
  value = static_cast<T>(negative ? -digits : digits);
  return NumberReading::Done;
}

template <class T>
NumberReading ReadStrictReal(std::string_view text, T& value) {
  // The lenient reader would drop a "0x" in front and read "0x10" as ten.
  if (text.find_first_of("xX") != std::string_view::npos) return NumberReading::Malformed;
  if (TryParseValue(text, value)) return NumberReading::Done;
  // A number beyond the range has every mark of a number but its size.
  std::string plain(text);
  std::erase(plain, ',');
  char* end = nullptr;
  const double read = std::strtod(plain.c_str(), &end);
  // strtod also reads words such as "inf"; asking for a digit keeps them from counting as too
  // large.
  const bool is_number = !plain.empty() && *end == 0 && plain.find_first_of("0123456789") != std::string::npos;
  // For a float 1e40 is a finite double above its maximum; for a double 1e400 reads as infinity.
  // Both are too large.
  return is_number && std::abs(read) > std::numeric_limits<T>::max() ? NumberReading::TooLarge
                                                                     : NumberReading::Malformed;
}

}  // namespace

template <class T>
NumberReading ReadNumber(std::string_view text, T& value) {
  // Set before any reading, so that a failure leaves 0, as TryParseInteger needs.
  value = 0;
  text = CUtils::Trim(text);
  if constexpr (std::is_floating_point_v<T>) {
    return ReadStrictReal(text, value);
  } else {
    return ReadStrictInteger(text, value);
  }
}

template <class T>
T ParseNumber(std::string_view text) {
  T value{};
  switch (ReadNumber(text, value)) {
    case NumberReading::Malformed:
      throw FormatError("\"" + std::string(text) + "\" is no number");
    case NumberReading::TooLarge:
      throw OverflowError("The number " + std::string(text) + " is out of range");
    case NumberReading::Done:
      break;
  }
  return value;
}

bool ParseTrueOrFalse(std::string_view text) {
  const auto is = [word = CUtils::Trim(text)](std::string_view name) {
    return CUtils::StringEqualsIgnoreCase(word, name);
  };
  // Integers are refused here, unlike in TryParseValue for a bool.
  if (!is("True") && !is("False")) throw FormatError("\"" + std::string(text) + "\" is neither True nor False");
  return is("True");
}

// The templates are defined in this source file, so a type needs an instantiation below to link
// from elsewhere.
#define QUARN_NUMBER(T)                                            \
  template NumberReading ReadNumber<T>(std::string_view text, T&); \
  template T ParseNumber<T>(std::string_view text)
QUARN_NUMBER(int8_t);
QUARN_NUMBER(uint8_t);
QUARN_NUMBER(int16_t);
QUARN_NUMBER(uint16_t);
QUARN_NUMBER(int32_t);
QUARN_NUMBER(uint32_t);
QUARN_NUMBER(int64_t);
QUARN_NUMBER(uint64_t);
QUARN_NUMBER(float);
QUARN_NUMBER(double);

}  // namespace QuarnCore
