/*
 * Checks how a TextArg turns its value into text and how FormatText applies widths and formats to
 * such arguments. Null pointers become empty text, and a format that does not suit its value falls
 * back to the plain form. Only a malformed item or a missing argument is an error.
 */
#include "core/text/text_arg.h"

#include <gtest/gtest.h>

#include <limits>

#include "core/errors.h"

namespace QuarnCore {
namespace {

// The underlying type is a character type, yet the text must be the number 3.
enum class Colour : std::uint8_t { Red = 3 };
struct Named {
  std::string ToString() const { return "named"; }
};

TEST(TextArg, GivesTheTextFormOfItsValue) {
  const auto named = std::make_shared<Named>();
  const std::pair<TextArg, const char*> cases[] = {
      {"text", "text"},
      {static_cast<const char*>(nullptr), ""},
      {false, "False"},
      {'c', "c"},
      {std::numeric_limits<std::int64_t>::min(), "-9223372036854775808"},
      {std::numeric_limits<std::uint64_t>::max(), "18446744073709551615"},
      {Colour::Red, "3"},
      {0.1f, "0.1"},
      {16777216.0f, "1.677722E+07"},
      {1.0 / 3, "0.333333333333333"},
      {-0.0, "0"},
      {-std::numeric_limits<double>::infinity(), "-Infinity"},
      {named, "named"},
      {std::shared_ptr<Named>(), ""},
  };
  for (const auto& [value, text] : cases) EXPECT_EQ(value.ToString(), text);
}

TEST(TextArgTest, ItemsTakeAWidthAndAFormat) {
  // Halves round away from zero, so 0.25 gives 0.3 and 2.5 gives 3; -0.04 rounds to zero and loses
  // its sign.
  EXPECT_EQ(FormatText("{0:F1} {1:F1} {2:F} {3:F0}", 0.25f, -0.04, 3, 2.5), "0.3 0.0 3.00 3");
  EXPECT_EQ(FormatText("{0:X8} {1:x} {2:D3} {3:X}", -2, 255, -7, int8_t{-1}), "FFFFFFFE ff -007 FF");
  // Widths count characters, not bytes: 剑a counts as 2 and gets two blanks to reach 4.
  EXPECT_EQ(FormatText("[{0,4}][{0,-4}][{1,3:D2}][{0:F1}]", "剑a", 5), "[  剑a][剑a  ][ 05][剑a]");
  EXPECT_EQ(FormatText("{0}", u'剑'), "剑");
  EXPECT_EQ(FormatText("{0:00} {0:0.0} {0:N0} {1:N0} {1:N} {2:000.00} {3:D2} {3:X}", 7, -1234567, 1.555, 10.0),
            "07 7.0 7 -1,234,567 -1,234,567.00 001.56 10 A");
  EXPECT_EQ(FormatText("{0:Q} {0:0.0.0} {1:X} {1:#.#}", 1, 1.5), "1 1 1.5 1.5");  // a number stays readable
  // 9007199254740993 is 2^53 + 1, which a double cannot hold, so formatting by way of double would
  // change the last digit.
  EXPECT_EQ(
      FormatText("{0:N0} {0:0} {0:F1} {1:N0}", int64_t{9007199254740993}, -std::numeric_limits<double>::infinity()),
      "9,007,199,254,740,993 9007199254740993 9007199254740993.0 -Infinity");
  for (const char* format : {"{0,}", "{0:F1", "{0 }", "{2:X}"}) {
    EXPECT_THROW(FormatText(format, 1, 1.5), FormatError) << format;
  }
}

}  // namespace
}  // namespace QuarnCore
