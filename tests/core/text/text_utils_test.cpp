/*
 * Covers the small text helpers: comparison without case, trimming, sizes and times, padding and
 * boxes, cutting out regions, line processing and repeated replacement. Lengths and letters are
 * judged by character, not by byte, as the Chinese and accented samples show. Most cases sit at a
 * boundary, such as empty, null or overlapping input.
 */
#include "core/text/text_utils.h"

#include <gtest/gtest.h>

#include "core/errors.h"

namespace QuarnCore::CUtils {
namespace {

TEST(TextUtils, IgnoringCase) {
  EXPECT_TRUE(StringEqualsIgnoreCase("ABC", "abc"));
  EXPECT_TRUE(StringEqualsIgnoreCase("naïve ÄÖ", "NAÏVE äö"));
  EXPECT_FALSE(StringEqualsIgnoreCase("abc", "abcd"));
  EXPECT_FALSE(StringEqualsIgnoreCase("ab中", "ab"));
  EXPECT_TRUE(StringEqualsIgnoreCase(Text(), Text()));
  EXPECT_FALSE(StringEqualsIgnoreCase(Text(), Text("")));
  EXPECT_TRUE(StringStartWithIgnoreCase("HTTP://host", "http://"));
  EXPECT_TRUE(StringStartWithIgnoreCase("Änderung", "ÄN"));
  EXPECT_TRUE(StringStartWithIgnoreCase("x", ""));
  EXPECT_FALSE(StringStartWithIgnoreCase("htt", "http"));
}

// The sample has U+3000 in front and U+00A0 behind. An invalid byte is no white space and stays.
TEST(TextUtils, TrimDropsWhiteSpaceOfAllLanguages) {
  EXPECT_EQ(Trim(" \t\xE3\x80\x80 中 文\xC2\xA0\r\n"), "中 文");
  EXPECT_EQ(Trim(" \xFF "), "\xFF");
  EXPECT_EQ(Trim("  "), "");
}

// A larger unit is used from 11 of it on: 11263 stays in bytes, 11264 is 11.0k. The part after the
// point is the remainder in the next smaller unit, not a decimal fraction: 12345 = 12 * 1024 + 57
// gives 12.57k.
TEST(TextUtils, ByteSizes) {
  struct Case {
    int64_t bytes;
    const char* text;
  };
  for (const Case& c :
       {Case{-5, "-5b"}, Case{11263, "11263b"}, Case{11264, "11.0k"}, Case{12345, "12.57k"}, Case{1572864, "1536.0k"},
        Case{11534335, "11263.1023k"}, Case{12582912, "12.0m"}, Case{11811160064, "11.0g"},
        Case{12094627905535, "11263.1023g"}, Case{12094627905536, "11.0t"}}) {
    EXPECT_EQ(ToBytesSizeString(c.bytes), c.text);
  }
}

TEST(TextUtils, Times) {
  EXPECT_EQ(FormatTime(3725, "hh:mm:ss"), "1:02:05");
  // Hours run on past a day: 90000 seconds are 25 hours.
  EXPECT_EQ(FormatTime(90000, "hh:mm:ss"), "25:00:00");
  EXPECT_EQ(FormatTime(DateTime(2024, 1, 2, 3, 4, 5), "YY-MM-DD hh:mm:ss YY"), "2024-01-02 03:04:05 2024");
}

TEST(TextUtils, Layout) {
  EXPECT_EQ(FillPlaceHolder("ab", 5, '*', 0), "ab***");
  EXPECT_EQ(FillPlaceHolder("ab", 5, '*', 1), "***ab");
  // Three fill characters cannot be halved, so the extra one goes to the right.
  EXPECT_EQ(FillPlaceHolder("中文", 5, '*', 2), "*中文**");
  EXPECT_EQ(FillPlaceHolder("abcdef", 5, '*', 0), "abcdef");
  EXPECT_EQ(FormatBlockTableString("a\n\nbcd"), "┌───┐\n│a  │\n│   │\n│bcd│\n└───┘\n");
  EXPECT_EQ(Indent("a\nb", 2, '.', 2), "....a\n....b\n");
}

// A region runs from the first opening mark to the last closing one, and the flag decides whether
// the marks are kept. A failed search sets the region to null.
TEST(TextUtils, Regions) {
  Text region;
  EXPECT_TRUE(GetTextRegion("x<a>y</a>", '<', '>', region, false));
  EXPECT_EQ(region, "a>y</a");
  EXPECT_TRUE(GetTextRegion("x{{a}}{{b}}y", "{{", "}}", region, true));
  EXPECT_EQ(region, "{{a}}{{b}}");
  EXPECT_FALSE(GetTextRegion("}}a{{", "{{", "}}", region, true));
  EXPECT_EQ(region, std::nullopt);
  // The first aa ends at 2 but the last one starts at 1, so the region would have a negative
  // length.
  EXPECT_THROW(GetTextRegion("aaa", "aa", "aa", region, false), ArgumentOutOfRangeError);

  EXPECT_EQ(GetArray2D("[a][ b ]x[[c]", '[', ']'), (std::vector<std::string>{"a", "b", "[c"}));
  EXPECT_TRUE(GetArray2D("]a[b]", '[', ']').empty());
  EXPECT_TRUE(GetArray2D("|a|", '|', '|').empty());
}

// A line break at the end starts no further line, but an empty line in the middle is processed.
TEST(TextUtils, Lines) {
  auto mark = [](const std::string& line) { return "<" + line + ">"; };
  EXPECT_EQ(ProcessAllLines("a\r\nb\r\n", mark), "<a>\n<b>");
  EXPECT_EQ(ProcessAllLines("a\n\nb", mark), "<a>\n<>\n<b>");
}

// Replacement repeats until the old text is gone: aabbb becomes abb, then b. If that would not
// end, the result of a single pass is returned.
TEST(TextUtils, ReplaceAllLeavesNone) {
  EXPECT_EQ(ReplaceAll("a///b//c", "//", "/"), "a/b/c");
  EXPECT_EQ(ReplaceAll("aabbb", "ab", ""), "b");
  EXPECT_EQ(ReplaceAll("aab", "ab", "ba"), "baa");
  EXPECT_EQ(ReplaceAll("a.b.", ".", "..."), "a...b...");  // the new text holds the old
  EXPECT_EQ(ReplaceAll("aab", "ab", "bbc"), "bbcbc");
  EXPECT_EQ(ReplaceAll("aab", "ab", "bbaa"), "abbaa");  // makes new ones for ever
  EXPECT_EQ(ReplaceAll("a.b", '.', '.'), "a.b");
  EXPECT_THROW(ReplaceAll("a", "", "b"), ArgumentError);
}

TEST(TextUtils, StackInfoNumbersItsFrames) {
  std::string info = GetStackInfo();
  EXPECT_EQ(info.substr(0, 2), "0\t");
  EXPECT_NE(info.find("\n1\t"), std::string::npos);
}

}  // namespace
}  // namespace QuarnCore::CUtils
