/*
 * Turns booleans and numbers into text with std::to_chars, which ignores the locale. Integers and
 * the exact forms take the shortest digits, the plain real forms a limited number of them. The
 * fixed and exact forms hand NaN and the infinities to ToText, so that these are spelled one way.
 */
#include "core/text/number_text.h"

#include <charconv>
#include <cmath>

namespace QuarnCore {
namespace {

template <class T>
std::string Shortest(T value) {
  char buffer[32];
  return std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
}

std::string General(double value, int digits) {
  if (std::isnan(value)) {
    return "NaN";
  }
  if (std::isinf(value)) {
    return value > 0 ? "Infinity" : "-Infinity";
  }
  if (value == 0) {
    return "0";  // also for negative zero
  }
  char buffer[40];
  // General notation drops trailing zeros and turns to an exponent below 0.0001 or from 10^digits
  // on: with 15 digits, 1e15 gives "1e+15".
  char* end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, digits).ptr;
  for (char* p = buffer; p != end; ++p) {
    if (*p == 'e') {
      *p = 'E';
    }
  }
  return std::string(buffer, end);
}

}  // namespace

std::string ToText(bool value) {
  return value ? "True" : "False";
}
std::string ToText(int32_t value) {
  return Shortest(value);
}
std::string ToText(uint32_t value) {
  return Shortest(value);
}
std::string ToText(int64_t value) {
  return Shortest(value);
}
std::string ToText(uint64_t value) {
  return Shortest(value);
}
std::string ToText(float value) {
  return General(value, 7);
}
std::string ToText(double value) {
  return General(value, 15);
}
std::string ToFixedText(double value, int32_t decimals) {
  if (!std::isfinite(value)) return ToText(value);
  const double scale = std::pow(10.0, decimals);
  // Rounding first sends halves away from zero: 0.125 with 2 decimals becomes 12.5, 13, then 0.13,
  // where to_chars alone would give the even 0.12.
  if (std::abs(value * scale) < 1e15) value = std::round(value * scale) / scale + 0.0;  // the sum drops a zero's sign
  // The largest double has 309 whole digits; with sign and point that is 311 characters besides
  // the decimals.
  std::string text(static_cast<size_t>(312 + decimals), '\0');
  text.resize(std::to_chars(text.data(), text.data() + text.size(), value, std::chars_format::fixed, decimals).ptr -
              text.data());
  return text;
}
std::string ToExactText(float value) {
  return std::isfinite(value) ? Shortest(value) : ToText(value);
}
std::string ToExactText(double value) {
  return std::isfinite(value) ? Shortest(value) : ToText(value);
}

}  // namespace QuarnCore
