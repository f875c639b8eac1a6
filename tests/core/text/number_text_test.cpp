/*
 * Pins the text form of numbers and checks that exact texts read back. Doubles are shown with up
 * to 15 significant digits and floats with up to 7, and minus zero loses its sign.
 */
#include "core/text/number_text.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "core/text/strict_numbers.h"

namespace QuarnCore {
namespace {

TEST(NumberText, GeneralForm) {
  struct Case {
    double value;
    const char* as_double;
    const char* as_float;
  };
  // The exponent form starts once the exponent reaches the digit count, so 1e15 has it as a double
  // and 1e14 already as a float. At the small end it starts below 0.0001.
  for (const Case& c :
       {Case{0.1, "0.1", "0.1"}, Case{1.5, "1.5", "1.5"}, Case{-0.0, "0", "0"},
        Case{1.0 / 3, "0.333333333333333", "0.3333333"}, Case{123456789, "123456789", "1.234568E+08"},
        Case{1e14, "100000000000000", "1E+14"}, Case{1e15, "1E+15", "1E+15"}, Case{9999999, "9999999", "9999999"},
        Case{0.0001, "0.0001", "0.0001"}, Case{0.00001, "1E-05", "1E-05"}, Case{-1.25e-20, "-1.25E-20", "-1.25E-20"},
        Case{1e300, "1E+300", "Infinity"}, Case{std::numeric_limits<double>::quiet_NaN(), "NaN", "NaN"}}) {
    EXPECT_EQ(ToText(c.value), c.as_double);
    EXPECT_EQ(ToText(static_cast<float>(c.value)), c.as_float);
  }
  EXPECT_EQ(ToText(std::numeric_limits<int64_t>::min()), "-9223372036854775808");
  EXPECT_EQ(ToText(true), "True");
}

TEST(NumberTextTest, ExactTextsOfInfinitiesAndNaNReadBack) {
  double read = 0;
  EXPECT_EQ(ParseNumber<float>(ToExactText(-HUGE_VALF)), -HUGE_VALF);
  // NaN equals nothing, itself included, so isnan has to decide.
  EXPECT_TRUE(ReadNumber(ToExactText(std::nan("")), read) == NumberReading::Done && std::isnan(read));
}

}  // namespace
}  // namespace QuarnCore
