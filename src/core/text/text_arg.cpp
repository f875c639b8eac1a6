/*
 * Fills formats such as "{0,8:F2}" with arguments of many kinds. FormatText copies plain letters
 * and gives what stands between braces to AppendItem, which asks the argument for its text and
 * pads it. TextArg::ToString tries FormattedNumber when there is a format and falls back to
 * AppendTo. A bad item makes FormatText throw, while a number format that is not known prints the
 * plain value. The culture changes the decimal point and nothing else.
 */
#include "core/text/text_arg.h"

#include <charconv>
#include <cmath>
#include <locale>

#include "core/errors.h"
#include "core/text/number_text.h"
#include "core/text/utf16.h"

namespace QuarnCore {
namespace {

std::string RealText(std::string text, const std::locale* culture) {
  // Must come after padding and grouping, which look for ".".
  if (const auto point = text.find('.'); culture && point != text.npos) {
    text[point] = std::use_facet<std::numpunct<char>>(*culture).decimal_point();
  }
  return text;
}

[[noreturn]] void FailAtFormat(std::string_view format) {
  throw FormatError("Input string was not in a correct format: " + std::string(format));
}

// Takes the number that `text` begins with.
template <class T>
bool TakeNumber(std::string_view& text, T& number) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The rest stays in `text` for the caller. Without a number nothing is removed; one too large is
  // removed, but gives false.
  text.remove_prefix(static_cast<size_t>(end - text.data()));
  return error == std::errc();
}

std::string Hexadecimal(uint64_t number, size_t fewest, bool upper) {
  const char* digits = upper ? "0123456789ABCDEF" : "0123456789abcdef";
  std::string text;
  // Digits are added from the lowest up. At least one is written, so 0 gives "0"; 255 with four
  // digits gives "00FF".
  for (; number > 0 || text.size() < std::max<size_t>(fewest, 1); number /= 16) {
    text.insert(text.begin(), digits[number % 16]);
  }
  return text;
}

// Zeros in front, until that many digits stand before the point.
std::string Padded(std::string number, size_t fewest) {
  // The sign stays in front and does not count: "-5.25" with 3 digits becomes "-005.25".
  const size_t first = number.starts_with('-');
  const size_t whole = std::min(number.find('.'), number.size()) - first;
  number.insert(first, fewest - std::min(fewest, whole), '0');
  return number;
}

// A comma before each three digits of the whole part.
std::string Grouped(std::string number) {
  const size_t first = number.starts_with('-');
  // Works from the point to the left, so that earlier positions stay valid: "-1234567.5" becomes
  // "-1234,567.5", then "-1,234,567.5". Stopping at `first + 3` avoids "-,123".
  for (size_t at = std::min(number.find('.'), number.size()); at > first + 3;) number.insert(at -= 3, 1, ',');
  return number;
}

// What stands between two braces: a position, then perhaps a width, then perhaps a format.
bool AppendItem(std::string& text, std::string_view item, std::span<const TextArg> args, const std::locale* culture) {
  size_t index = 0;
  int16_t width = 0;
  if (!TakeNumber(item, index) || index >= args.size()) return false;
  // The assignment removes the comma from `item` itself, so TakeNumber shortens the same view and
  // leaves the format part.
  if (item.starts_with(',') && !TakeNumber(item = item.substr(1), width)) return false;
  if (!item.empty() && item[0] != ':') return false;
  const std::string value = args[index].ToString(item.substr(item.empty() ? 0 : 1), culture);
  const size_t wanted = std::abs(width);
  // Width is counted in UTF-16 units, not bytes, and a longer value is not cut. "ab" gets three
  // spaces in front for width 5 and three behind for -5.
  const size_t padding = wanted - (wanted > 0 ? std::min(wanted, Utf16::Length(value)) : 0);
  text.append(width > 0 ? padding : 0, ' ').append(value).append(width < 0 ? padding : 0, ' ');
  return true;
}

}  // namespace

void TextArg::AppendTo(std::string& text, const std::locale* culture) const {
  switch (kind_) {
    case Kind::None:
      break;
    case Kind::Text:
      text += text_;
      break;
    case Kind::Letter:
      text += static_cast<char>(signed_);
      break;
    case Kind::Unit:
      // A single UTF-16 unit has to be converted, as the text is UTF-8.
      text += Utf16::FromUnits(std::u16string(1, static_cast<char16_t>(signed_)));
      break;
    case Kind::Flag:
      text += ToText(signed_ != 0);
      break;
    case Kind::Signed:
      text += ToText(signed_);
      break;
    case Kind::Unsigned:
      text += ToText(unsigned_);
      break;
    case Kind::Single:
      // The cast picks the overload with 7 digits; as a double, 0.1f would show digits beyond its
      // precision.
      text += RealText(ToText(static_cast<float>(real_)), culture);
      break;
    case Kind::Double:
      text += RealText(ToText(real_), culture);
      break;
    case Kind::Error:
      text += error_->what();
      break;
    case Kind::CaughtError:
      text += MessageOf(*caught_);
      break;
    case Kind::Object:
      text += object_.text(object_.it, {});
      break;
  }
}

std::string TextArg::ToString() const {
  std::string text;
  AppendTo(text);
  return text;
}

std::string TextArg::ToString(std::string_view format, const std::locale* culture) const {
  // An object interprets its format itself, even an empty one, and is not told the culture.
  if (kind_ == Kind::Object) return object_.text(object_.it, format);
  if (!format.empty()) {
    if (const auto number = FormattedNumber(format)) return RealText(*number, culture);
  }
  std::string text;
  AppendTo(text, culture);
  return text;
}

// None for what is no number, and for a format that it does not know.
std::optional<std::string> TextArg::FormattedNumber(std::string_view format) const {
  const bool is_real = kind_ == Kind::Single || kind_ == Kind::Double;
  if (!is_real && kind_ != Kind::Signed && kind_ != Kind::Unsigned) return std::nullopt;
  // NaN and the infinities ignore the format and are printed as words.
  if (is_real && !std::isfinite(real_)) return std::nullopt;
  const auto fixed = [&](int32_t decimals) {
    if (is_real) return ToFixedText(real_, decimals);
    return ToString() + std::string(decimals > 0, '.') + std::string(decimals, '0');  // a double would lose digits
  };
  if (format.find_first_not_of("0.") == format.npos) {
    // "000.00" asks for 3 whole digits and 2 decimals, so 5 becomes "005.00". A second point makes
    // the format unknown. An empty format would also end in this branch, so format[0] exists
    // further down.
    const size_t whole = std::min(format.find('.'), format.size());
    const auto decimals = static_cast<int32_t>(format.size() - std::min(whole + 1, format.size()));
    if (format.find('.', whole + 1) != format.npos || decimals > UINT8_MAX) return std::nullopt;
    return Padded(fixed(decimals), whole);
  }
  uint8_t digits = 0;
  std::string_view rest = format.substr(1);
  const bool has_digits = !rest.empty();
  // The digits must fill the rest of the format and fit a uint8_t: "F255" is known, "F256" and
  // "F2x" are not.
  if (has_digits && !(TakeNumber(rest, digits) && rest.empty())) return std::nullopt;
  // Clears the bit that separates lower from upper case in ASCII, so "f2" works like "F2".
  const char style = format[0] & ~0x20;
  if (style == 'F') return fixed(has_digits ? digits : 2);
  if (style == 'N') return Grouped(fixed(has_digits ? digits : 2));
  // A script's whole number may be a real one: 14 / 2 is 7.0.
  if ((style != 'D' && style != 'X') || (is_real && !(real_ == std::trunc(real_) && std::abs(real_) < 0x1p63)))
    return std::nullopt;
  const bool is_signed = kind_ != Kind::Unsigned;
  // A real number goes through int64_t so that a negative one keeps its two's complement bits. The
  // test above has made sure that it is whole and fits.
  const uint64_t bits = is_real     ? static_cast<uint64_t>(static_cast<int64_t>(real_))
                        : is_signed ? static_cast<uint64_t>(signed_)
                                    : unsigned_;
  // The mask cuts the sign extension down to the argument's own size: -1 held in 4 bytes gives
  // eight F, not sixteen. A real number keeps all 64 bits.
  if (style == 'X')
    return Hexadecimal(is_real ? bits : bits & (~uint64_t{0} >> (64 - 8 * bytes_)), digits, format[0] == 'X');
  // Read as signed again, the bits give back the minus: -5 with "D3" is "-005", and 7.0 is "007".
  return Padded(is_signed ? ToText(static_cast<int64_t>(bits)) : ToText(bits), digits);
}

std::string FormatText(std::string_view format, std::span<const TextArg> args, const std::locale* culture) {
  std::string text;
  for (size_t at = 0; at < format.size(); ++at) {
    const char letter = format[at];
    if (letter != '{' && letter != '}') {
      text += letter;
      continue;
    }
    // Doubled braces are taken before items, so "{{0}}" prints "{0}" and uses no argument.
    if (at + 1 < format.size() && format[at + 1] == letter) {
      text += letter;
      ++at;
      continue;
    }
    const size_t end = format.find('}', at);
    // Fails for a single "}", for a "{" that is not closed, and for an item with a bad position,
    // width or ending.
    if (letter == '}' || end == format.npos || !AppendItem(text, format.substr(at + 1, end - at - 1), args, culture)) {
      FailAtFormat(format);
    }
    // The loop's own step then moves past the closing brace.
    at = end;
  }
  return text;
}

}  // namespace QuarnCore
