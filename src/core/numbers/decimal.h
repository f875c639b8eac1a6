#pragma once

#include <compare>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace QuarnCore {

// An exact decimal number: a whole number of 96 bits (28 digits and most with 29), of whose digits up to 28 stand
// behind the point. It has one form for each value: 1.50 is 1.5.
class Decimal {
 public:
  constexpr Decimal() = default;
  template <std::integral T>
  constexpr explicit Decimal(T value)
      : low_(value < 0 ? -static_cast<uint64_t>(value) : static_cast<uint64_t>(value)), negative_(value < 0) {}
  // With the digits that are printed of it: 0.1 is 0.1. An OverflowError for NaN and what is too large.
  explicit Decimal(double value);
  // As real numbers are read, to the nearest decimal, ties to even. A FormatError, or an OverflowError.
  static Decimal Parse(std::string_view text);

  // "-12.5".
  std::string ToString() const;
  double ToDouble() const;
  // The nearest, ties to even. An OverflowError beyond the range.
  int64_t ToInt64() const;

  // Exact where the sum has room, else the nearest. An OverflowError beyond the range.
  Decimal operator+(const Decimal& other) const;
  Decimal operator-() const { return {!negative_, Whole(), scale_, false}; }

  bool operator==(const Decimal&) const = default;
  std::strong_ordering operator<=>(const Decimal& other) const;
  size_t Hash() const;

 private:
  using Digits = unsigned __int128;

  // `digits` with `scale` of them behind the point, and whether any were left out behind them.
  Decimal(bool negative, Digits digits, int64_t scale, bool more);
  Digits Whole() const { return Digits{high_} << 64 | low_; }

  uint64_t low_ = 0;
  uint32_t high_ = 0;
  uint8_t scale_ = 0;
  bool negative_ = false;
};

}  // namespace QuarnCore
