#include "core/numbers/decimal.h"

#include <gtest/gtest.h>

#include <cmath>

#include "core/errors.h"

namespace QuarnCore {
namespace {

TEST(DecimalTest, Texts) {
  const std::pair<const char*, const char*> cases[] = {
      {" -12.50 ", "-12.5"},
      {"+.5", "0.5"},
      {"100", "100"},
      {"-0.0", "0"},
      {"1.5E+3", "1500"},
      {"5e-3", "0.005"},
      {"79228162514264337593543950335", "79228162514264337593543950335"},
      {"1.2345678901234567890123456789", "1.2345678901234567890123456789"},
      {"79228162514264337593543950334.5", "79228162514264337593543950334"},
      {"79228162514264337593543950334.50000000000000001", "79228162514264337593543950335"},
      {"7.92281625142643375935439503355", "7.922816251426433759354395034"},
      {"6e-29", "0.0000000000000000000000000001"},
      {"1e-2000000000", "0"},
  };
  for (const auto& [text, written] : cases) EXPECT_EQ(Decimal::Parse(text).ToString(), written) << text;
  for (const char* text : {"", "-", ".", "1.2.3", "1,5", "0x1", "1e", "1e99999999999", "NaN"}) {
    EXPECT_THROW(Decimal::Parse(text), FormatError) << text;
  }
  for (const char* text : {"79228162514264337593543950336", "-1e29", "1e2000000000"}) {
    EXPECT_THROW(Decimal::Parse(text), OverflowError) << text;
  }
}

TEST(DecimalTest, Numbers) {
  EXPECT_EQ(Decimal(0.1).ToString(), "0.1");
  EXPECT_EQ(Decimal(-1e20), Decimal::Parse("-100000000000000000000"));
  EXPECT_EQ(Decimal(0.1).ToDouble(), 0.1);
  EXPECT_THROW(Decimal(std::nan("")), OverflowError);
  EXPECT_THROW(Decimal(1e29), OverflowError);

  for (const int64_t value : {INT64_MIN, INT64_MAX, int64_t{0}}) EXPECT_EQ(Decimal(value).ToInt64(), value);
  EXPECT_EQ(Decimal(UINT64_MAX).ToString(), "18446744073709551615");
  EXPECT_EQ(Decimal(-2.5).ToInt64(), -2);
  EXPECT_EQ(Decimal(3.5).ToInt64(), 4);
  EXPECT_THROW(Decimal(UINT64_MAX).ToInt64(), OverflowError);
}

TEST(DecimalTest, Order) {
  const Decimal sorted[] = {Decimal(-2),  Decimal(-1.5), Decimal(0), Decimal::Parse("1e-28"),
                            Decimal(1.5), Decimal(2),    Decimal(10)};
  for (const Decimal& a : sorted) {
    for (const Decimal& b : sorted) {
      EXPECT_EQ(a < b, &a < &b) << a.ToString() << " " << b.ToString();
      EXPECT_EQ(a == b, &a == &b);
    }
  }
  EXPECT_EQ(Decimal(1.5).Hash(), Decimal::Parse("1.50").Hash());
}

}  // namespace
}  // namespace QuarnCore
