/*
 * Checks the conversion between UTF-8 text and UTF-16 units, and positions counted in those units.
 * Half of a surrogate pair standing alone is kept as its own three bytes, so it survives a round
 * trip.
 */
#include "core/text/utf16.h"

#include <gtest/gtest.h>

#include <vector>

namespace QuarnCore::Utf16 {
namespace {

std::string ThroughUnits(const std::string& text) {
  // Two bytes for each input byte are enough, as UTF-8 text has no more units than bytes.
  std::vector<uint8_t> raw(2 * text.size());
  size_t units = Encode(text, raw.data());
  EXPECT_EQ(units, Length(text));
  return Decode(raw.data(), units);
}

TEST(Utf16, RoundTrips) {
  const std::string half = "\xED\xA0\xBD";  // U+D83D alone
  for (const std::string& text : {std::string(), std::string("plain ascii, long enough for whole words"),
                                  std::string("a\0b", 3), std::string("ascii 中文 mixed é tail of ascii"),
                                  std::string("😀😀x"), half, "x" + half, half + "中", half + half}) {
    EXPECT_EQ(ThroughUnits(text), text);
  }
  EXPECT_EQ(ToUnits("a中😀"), u"a中\xD83D\xDE00");
  // Two halves in the wrong order must not be joined into one character.
  EXPECT_EQ(FromUnits(std::u16string{0xDE00, 0xD83D}), "\xED\xB8\x80\xED\xA0\xBD");
  EXPECT_EQ(TextOf('a') + TextOf(U'é') + TextOf(U'中') + TextOf(U'😀') + TextOf(0xD83D), "aé中😀" + half);
}

// Each byte of a bad sequence counts as one unit, so a cut-off E4 B8 gives 2 and F4 90 80 80,
// beyond U+10FFFF, gives 4.
TEST(Utf16, BadBytesBecomeReplacements) {
  struct Case {
    std::string bytes;
    size_t units;
  };
  for (const Case& c : {Case{"a\xFFz", 3}, Case{"\x80", 1}, Case{"\xC0\x80", 2}, Case{"\xE4\xB8", 2},
                        Case{"\xF0\x9F\x98", 3}, Case{"\xF4\x90\x80\x80", 4}, Case{"\xE0\x80\x80", 3}}) {
    EXPECT_EQ(Length(c.bytes), c.units);
    EXPECT_NE(ThroughUnits(c.bytes).find("\xEF\xBF\xBD"), std::string::npos);
  }
}

// The units are a at 0, 中 at 1, 😀 at 2 and 3, b at 4. Starting at 3 cuts the pair and yields its
// second half alone. Positions past the end give empty text or the text size.
TEST(Utf16, PositionsCountUnits) {
  const std::string text = "a中😀b";
  EXPECT_EQ(Substring(text, 1, 3), "中😀");
  EXPECT_EQ(Substring(text, 3),
            "\xED\xB8\x80"
            "b");
  EXPECT_EQ(Substring("abc", 1, 1), "b");
  EXPECT_EQ(Substring("abc", 9), "");
  EXPECT_EQ(UnitAtByte(text, text.find('b')), 4u);
  EXPECT_EQ(ByteAtUnit(text, 4), text.find('b'));
  EXPECT_EQ(ByteAtUnit(text, 99), text.size());
}

}  // namespace
}  // namespace QuarnCore::Utf16
