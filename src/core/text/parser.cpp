/*
 * Reads single values leniently from text. The integer and the real reader both peel "0x", white
 * space and a sign off a string_view, which the helpers shorten in place, and then convert what is
 * left. Integers end in ReadNumber, while ReadNumber for real types comes back here through
 * TryParseValue. That does not loop, because integers go one way and real numbers the other.
 */
#include "core/text/parser.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <string>
#include <type_traits>

#include "core/text/ascii_classes.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"

namespace QuarnCore {
namespace {

std::string_view TrimSpace(std::string_view text) {
  while (!text.empty() && IsAsciiSpace(text.front())) {
    text.remove_prefix(1);
  }
  while (!text.empty() && IsAsciiSpace(text.back())) {
    text.remove_suffix(1);
  }
  return text;
}

// Looks at the very front, so it must run before trimming: " 0x10" and "-0x10" are not taken as
// marked.
bool DropHexMark(std::string_view& text) {
  bool marked = CUtils::StringStartWithIgnoreCase(text, "0x");
  text.remove_prefix(marked ? 2 : 0);
  return marked;
}

// Removes at most one sign. Without one, `negative` stays as the caller set it.
bool TakeSign(std::string_view& text, bool at_end, bool& negative) {
  if (text.empty()) {
    return false;
  }
  char c = at_end ? text.back() : text.front();
  if (c != '-' && c != '+') {
    return false;
  }
  negative = c == '-';
  at_end ? text.remove_suffix(1) : text.remove_prefix(1);
  return true;
}

// "," may stand anywhere behind the first digit and before the point or exponent.
std::string DropThousands(std::string_view text) {
  std::string plain;
  plain.reserve(text.size());
  size_t whole = text.find_first_of(".eE");
  for (size_t i = 0; i < text.size(); ++i) {
    // A comma that is kept makes the later conversion fail, as in ",5" or "1.2,3". Group sizes are
    // not checked: "1,234" and "12,34" both read as 1234.
    if (text[i] != ',' || i >= whole || plain.empty()) {
      plain += text[i];
    }
  }
  return plain;
}

template <class T>
bool ReadAll(std::string_view text, T& value, int base) {
  // from_chars is content with a valid beginning, so the end must be compared too.
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, base);
  return error == std::errc() && end == text.data() + text.size();
}

// The unsigned digits of a decimal number without its fraction of zeros.
bool TakeWhole(std::string_view& text) {
  size_t point = text.find('.');
  if (point == std::string_view::npos) {
    return true;
  }
  // "12.00" becomes "12" and ".0" becomes empty, but a lone "." is no number.
  if (text.size() == 1 || text.find_first_not_of('0', point + 1) != std::string_view::npos) {
    return false;
  }
  text = text.substr(0, point);
  return true;
}

template <class T>
bool ReadInteger(std::string_view text, T& value) {
  value = 0;
  if (DropHexMark(text)) {
    // The unsigned type takes the full bit pattern: for int8_t "0xFF" is read as 255 and becomes
    // -1, while "0x100" does not fit and fails.
    std::make_unsigned_t<T> bits = 0;
    if (!ReadAll(TrimSpace(text), bits, 16)) {
      return false;
    }
    value = static_cast<T>(bits);
    return true;
  }
  text = TrimSpace(text);
  bool negative = false;
  // The end is tried when the front has no sign, so "5-" and "5 -" are -5. In "-5-" the second
  // sign stays and makes the reading fail.
  if (!TakeSign(text, false, negative) && TakeSign(text, true, negative)) {
    text = TrimSpace(text);
  }
  if (text.empty() || !TakeWhole(text)) {
    return false;
  }
  if (text.empty()) return true;  // only a fraction of zeros
  // ReadNumber trims and takes a sign itself, so these checks must come first: they refuse "++5",
  // and "5 .0", which TakeWhole has cut to "5 ". Its range check then refuses 300 for an int8_t.
  return IsAsciiDigit(text.front()) && !IsAsciiSpace(text.back()) &&
         ReadNumber((negative ? "-" : "") + DropThousands(text), value) == NumberReading::Done;
}

template <class T>
bool ReadReal(std::string_view text, T& value) {
  value = 0;
  DropHexMark(text);
  text = TrimSpace(text);
  bool negative = false;
  bool sign = TakeSign(text, false, negative);
  // These words are matched with exact case. "-NaN" goes to the other branch and fails at its
  // first letter.
  if (text == "Infinity" || (text == "NaN" && !sign)) {
    value = text == "NaN" ? std::numeric_limits<T>::quiet_NaN() : std::numeric_limits<T>::infinity();
  } else {
    std::string plain = DropThousands(text);
    // from_chars would also accept "inf", "nan" and a second minus, as in "--5".
    if (plain.empty() || !(IsAsciiDigit(plain[0]) || plain[0] == '.')) {
      return false;
    }
    auto [end, error] = std::from_chars(plain.data(), plain.data() + plain.size(), value);
    // from_chars leaves the value alone here, so strtof or strtod tells the two cases apart: for a
    // double, 1e400 becomes infinity and is refused, 1e-400 becomes 0 and is accepted.
    if (error == std::errc::result_out_of_range) {  // infinity, or close to 0
      value = std::is_same_v<T, float> ? std::strtof(plain.c_str(), nullptr) : std::strtod(plain.c_str(), nullptr);
    }
    if (error == std::errc::invalid_argument || end != plain.data() + plain.size() || std::isinf(value)) {
      // For "12abc" the value already holds 12 and must go back to 0.
      value = 0;
      return false;
    }
  }
  value = negative ? -value : value;
  return true;
}

}  // namespace

bool TryParseInteger(std::string_view text, int64_t& value) {
  return ReadNumber(text, value) == NumberReading::Done;
}

bool TryParseValue(std::string_view text, bool& value) {
  std::string_view word = TrimSpace(text);
  value = CUtils::StringEqualsIgnoreCase(word, "true");
  if (value || CUtils::StringEqualsIgnoreCase(word, "false")) {
    return true;
  }
  // The number is read by the strict rules, without "0x" or commas. On failure it is 0, which
  // leaves the value false.
  int64_t number = 0;
  bool read = TryParseInteger(text, number);
  value = number != 0;
  return read;
}

bool TryParseValue(std::string_view text, int8_t& value) {
  return ReadInteger(text, value);
}
bool TryParseValue(std::string_view text, uint8_t& value) {
  return ReadInteger(text, value);
}
bool TryParseValue(std::string_view text, int16_t& value) {
  return ReadInteger(text, value);
}
bool TryParseValue(std::string_view text, uint16_t& value) {
  return ReadInteger(text, value);
}
bool TryParseValue(std::string_view text, int32_t& value) {
  return ReadInteger(text, value);
}
bool TryParseValue(std::string_view text, uint32_t& value) {
  return ReadInteger(text, value);
}
bool TryParseValue(std::string_view text, int64_t& value) {
  return ReadInteger(text, value);
}
bool TryParseValue(std::string_view text, uint64_t& value) {
  return ReadInteger(text, value);
}
bool TryParseValue(std::string_view text, float& value) {
  return ReadReal(text, value);
}
bool TryParseValue(std::string_view text, double& value) {
  return ReadReal(text, value);
}

bool TryParseValue(std::string_view text, DateTime& value) {
  return DateTime::TryParseStamp(text, value);
}

bool TryParseValue(std::string_view text, TimeSpan& value) {
  int64_t ticks = 0;
  // A failed reading sets the ticks to 0, so the value becomes an empty span.
  bool read = TryParseInteger(text, ticks);
  value = TimeSpan(ticks);
  return read;
}

}  // namespace QuarnCore
