/*
 * Keeps decimal numbers as a 96-bit whole number, a count of digits behind the point and a sign.
 * Parsing, sums and negation go through the private constructor, which rounds, checks the range
 * and brings the result to its one form. Comparison, hashing and equality rely on that form.
 * Digits that had to be dropped travel along as a flag, so that rounding still sees them.
 */
#include "core/numbers/decimal.h"

#include <algorithm>
#include <cmath>

#include "core/errors.h"
#include "core/text/number_text.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"

namespace QuarnCore {
namespace {

using Digits = unsigned __int128;

// The first value with no room in low_ and high_, which have 64 and 32 bits.
constexpr Digits kEnd = Digits{1} << 96;
constexpr int32_t kMostScale = 28;

// An exponent of 0 or less gives 1; 38 is the largest whose power fits into 128 bits.
constexpr Digits Power(int64_t exponent) {
  Digits power = 1;
  while (exponent-- > 0) power *= 10;
  return power;
}

// The nearest, ties to even; with `more` the dividend is a little larger than it says.
Digits Divide(Digits dividend, Digits divisor, bool more) {
  // 25 by 10 gives 2 and 35 gives 4, but 25 with `more` gives 3, since it lies past the tie.
  const Digits quotient = dividend / divisor, twice = dividend % divisor * 2;
  const bool up = twice > divisor || (twice == divisor && (more || quotient % 2 == 1));
  return quotient + up;
}

[[noreturn]] void ThrowTooLarge() {
  throw OverflowError("The number is too large or too small");
}

}  // namespace

Decimal::Decimal(bool negative, Digits digits, int64_t scale, bool more) {
  // A negative scale stands for zeros before the point. Stopping at kEnd keeps a huge exponent
  // from wrapping the product or looping long.
  for (; scale < 0 && digits != 0 && digits < kEnd; ++scale) digits *= 10;
  Digits kept = digits;
  // Each round divides the original digits anew, because rounding a rounded number can go wrong:
  // 149 at scale 30 becomes 1 at scale 28, but by way of 15 it would become 2.
  for (Digits unit = 10; kept != 0 && (kept >= kEnd || scale > kMostScale); unit *= 10, --scale) {
    // No digit is left behind the point to give up, so the number itself is out of range.
    if (scale <= 0) ThrowTooLarge();
    kept = Divide(digits, unit, more);
  }
  // Zero keeps the default fields, so it has neither sign nor scale, and -0.00 equals 0.
  if (kept == 0) return;
  // The defaulted == compares the fields, so 150 at scale 2 has to become 15 at scale 1.
  for (; scale > 0 && kept % 10 == 0; --scale) kept /= 10;
  low_ = static_cast<uint64_t>(kept);
  high_ = static_cast<uint32_t>(kept >> 64);
  scale_ = static_cast<uint8_t>(scale);
  negative_ = negative;
}

Decimal::Decimal(double value) {
  if (!std::isfinite(value)) ThrowTooLarge();
  *this = Parse(ToText(value));
}

Decimal Decimal::Parse(std::string_view text) {
  constexpr Digits kEnough = Power(36);  // the digits behind these only tell on which side of a tie the number lies
  std::string_view rest = CUtils::Trim(text);
  const bool negative = rest.starts_with('-');
  if (negative || rest.starts_with('+')) rest.remove_prefix(1);
  Digits digits = 0;
  int64_t scale = 0;
  bool is_number = false, is_fraction = false, more = false;
  for (; !rest.empty(); rest.remove_prefix(1)) {
    if (rest[0] == '.' && !is_fraction) {
      is_fraction = true;
      continue;
    }
    if (rest[0] < '0' || rest[0] > '9') break;
    is_number = true;
    if (digits < kEnough) {
      digits = digits * 10 + static_cast<Digits>(rest[0] - '0');
      scale += is_fraction;
    } else {
      more = more || rest[0] != '0';
      // A dropped digit before the point still makes the number ten times larger; one behind it
      // changes no place.
      scale -= !is_fraction;
    }
  }
  int32_t exponent = 0;
  const bool has_exponent = rest.starts_with('E') || rest.starts_with('e');
  // At least one digit is needed, so "." fails while "1." and ".5" pass. Without an exponent
  // nothing may be left over.
  if (!is_number || (has_exponent ? ReadNumber(rest.substr(1), exponent) != NumberReading::Done : !rest.empty())) {
    throw FormatError("\"" + std::string(text) + "\" is no number");
  }
  // "12.5e1" arrives as 125 with scale 1 - 1 = 0. The 64-bit scale has room for every 32-bit
  // exponent.
  return Decimal(negative, digits, scale - exponent, more);
}

// Writes from the last digit and then reverses. Running up to i == scale_ puts a zero before the
// point: 5 at scale 2 gives "50.0", then "0.05".
std::string Decimal::ToString() const {
  std::string text;
  Digits rest = Whole();
  for (int32_t i = 0; i <= scale_ || rest != 0; ++i, rest /= 10) {
    if (i == scale_ && i > 0) text += '.';
    text += static_cast<char>('0' + static_cast<int>(rest % 10));
  }
  if (negative_) text += '-';
  std::reverse(text.begin(), text.end());
  return text;
}

double Decimal::ToDouble() const {
  return ParseNumber<double>(ToString());
}

int64_t Decimal::ToInt64() const {
  const Digits whole = Divide(Whole(), Power(scale_), false);
  const Digits end = (Digits{1} << 63) + negative_;
  if (whole >= end) ThrowTooLarge();
  const auto value = static_cast<int64_t>(whole);
  return negative_ ? -value : value;
}

Decimal Decimal::operator+(const Decimal& other) const {
  // From here on this number has the smaller scale, so only it ever needs widening.
  if (scale_ > other.scale_) return other + *this;
  Digits mine = Whole();
  int64_t scale = scale_;
  for (; scale < other.scale_ && mine < Power(36); ++scale) mine *= 10;
  // Where the scales can't be made equal, this one is by far the larger.
  const Digits unit = Power(other.scale_ - scale), theirs = other.Whole() / unit;
  const bool more = other.Whole() % unit != 0;
  if (negative_ == other.negative_) return {negative_, mine + theirs, scale, more};
  // A cut-off rest makes the true difference a little smaller: for 10 less 3.4, theirs is 3 with a
  // rest, which gives 6 and `more`.
  if (mine > theirs) return {negative_, mine - theirs - more, scale, more};
  // Here the scales were made equal, so nothing was cut off. Equal amounts give 0, and the
  // constructor drops the sign.
  return {other.negative_, theirs - mine, scale, more};
}

std::strong_ordering Decimal::operator<=>(const Decimal& other) const {
  if (negative_ != other.negative_) return other.negative_ <=> negative_;
  if (negative_) return Decimal(false, other.Whole(), other.scale_, false) <=> Decimal(false, Whole(), scale_, false);
  const Digits mine = Power(scale_), theirs = Power(other.scale_);
  // Whole parts and fractions are compared apart, because a full 96-bit number brought to 28
  // places would pass 128 bits. A fraction alone stays below 10^28.
  const Digits a = Whole() / mine, b = other.Whole() / theirs;
  if (a != b) return a <=> b;
  return Whole() % mine * Power(kMostScale - scale_) <=> other.Whole() % theirs * Power(kMostScale - other.scale_);
}

size_t Decimal::Hash() const {
  return low_ ^ (uint64_t{high_} << 32) ^ static_cast<uint64_t>(scale_ * 2 + negative_);
}

}  // namespace QuarnCore
