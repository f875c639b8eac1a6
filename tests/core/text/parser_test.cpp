/*
 * Runs tables of texts through TryParseValue for integers, reals, booleans and times. Every row
 * gives the text, whether it is accepted, and the value that must be left behind. Refused rows
 * expect a zero or default value, so callers may count on the output being overwritten on failure
 * too.
 */
#include "core/text/parser.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace QuarnCore {
namespace {

template <class T>
struct Case {
  const char* text;
  bool read;
  T value;
};

template <class T>
void Check(std::initializer_list<Case<T>> cases) {
  for (const Case<T>& c : cases) {
    // Starts from 1 rather than 0, so that a refused text which left the value untouched would
    // show up.
    T value = T(1);
    EXPECT_EQ(TryParseValue(c.text, value), c.read) << '"' << c.text << '"';
    EXPECT_EQ(value, c.value) << '"' << c.text << '"';
  }
}

// Hex gives the bit pattern of the type, so 0XFFFFFFFF is -1, while one more digit overflows. A
// decimal point is accepted if only zeros or nothing follow it. The minus may stand in front or
// behind, but not both, and no blank may separate it from the digits.
TEST(ParseValue, Integers) {
  Check<int32_t>({{"0x1F", true, 31},
                  {"0XFFFFFFFF", true, -1},
                  {"0x 1f ", true, 31},
                  {" 12 ", true, 12},
                  {"1,000", true, 1000},
                  {"12.0", true, 12},
                  {"12.", true, 12},
                  {".0", true, 0},
                  {"5-", true, -5},
                  {"+5", true, 5},
                  {"-2147483648", true, std::numeric_limits<int32_t>::min()},
                  {"2147483648", false, 0},
                  {"0x100000000", false, 0},
                  {"0x-1", false, 0},
                  {"12.5", false, 0},
                  {"1e3", false, 0},
                  {",1", false, 0},
                  {"-5-", false, 0},
                  {"- 5", false, 0},
                  {".", false, 0},
                  {"-", false, 0},
                  {"0x", false, 0},
                  {"", false, 0}});
  Check<uint8_t>({{"255", true, 255}, {"256", false, 0}, {"-1", false, 0}, {"-0", true, 0}});
  Check<int8_t>({{"0xFF", true, -1}, {"-128", true, -128}, {"128", false, 0}});
  Check<uint64_t>(
      {{"18446744073709551615", true, std::numeric_limits<uint64_t>::max()}, {"18446744073709551616", false, 0}});
}

// Too small a number becomes 0 and is accepted; too large a one is refused, such as 1e39 for a
// float. Commas may group digits before the point but not after it: -1,234.5e1 is -1234.5 times
// 10, or -12345.
TEST(ParseValue, Reals) {
  Check<double>({{"0x10", true, 10},
                 {" -1,234.5e1 ", true, -12345},
                 {".5", true, 0.5},
                 {"1.", true, 1},
                 {"1e-400", true, 0},
                 {"-Infinity", true, -std::numeric_limits<double>::infinity()},
                 {"1e400", false, 0},
                 {"inf", false, 0},
                 {"1e", false, 0},
                 {"0.1,5", false, 0},
                 {"--1", false, 0},
                 {"", false, 0}});
  Check<float>({{"0.1", true, 0.1f}, {"1e39", false, 0}, {"1e-60", true, 0}});
  double nan = 0;
  EXPECT_TRUE(TryParseValue("NaN", nan) && std::isnan(nan));
}

// Besides the two words in either case, a number counts as true unless it is 0, so -3 is true.
TEST(ParseValue, BooleansAndTimes) {
  Check<bool>({{"TRUE", true, true},
               {" false ", true, false},
               {"1", true, true},
               {"-3", true, true},
               {"0", true, false},
               {"yes", false, false},
               {"", false, false}});
  Check<TimeSpan>({{"-10000", true, TimeSpan(-10000)}, {"1.5", false, TimeSpan()}});
  Check<DateTime>({{"20240131_235959_123", true, DateTime(2024, 1, 31, 23, 59, 59, 123)}, {"2024", false, DateTime()}});
}

}  // namespace
}  // namespace QuarnCore
