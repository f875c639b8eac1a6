/*
 * Checks two further encodings behind the common stream interface: a binary one with counted UTF-8
 * texts and a readable one that puts a separator after each value. Exact output is compared first,
 * then read back in the same order. What an encoding can't express has to throw, also when the
 * flag for varying integers is set.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "../helpers.h"
#include "io/encodings/java_streams.h"
#include "io/encodings/text_streams.h"

namespace QuarnCore::IO {
namespace {

TextInputStream Reading(const std::string& text) {
  return {New<std::istringstream>(text), nullptr};
}

TEST(JavaStreams, TextsAreCountedBytesAndNoneIsEmpty) {
  MemoryStream bytes;
  JavaOutputStream output(&bytes, nullptr);
  // Calls through the interface reach the overrides, as they would for code that knows only
  // IOutputStream.
  IOutputStream& typed = output;
  typed.PutS32(-2);
  typed.PutUTF("中");
  typed.PutUTF(std::nullopt);
  typed.PutBytes(nullptr);
  typed.PutBytes(New<ByteArray>(1));
  // Such a text is refused before anything is written, as the bytes compared below hold no trace
  // of it.
  EXPECT_THROW(typed.PutUTF(std::string(65535, 'x')), IOError);
  // The text is counted in bytes, so one character gives 03 00. A text that is none becomes 00 00
  // and therefore reads back as empty, while a byte array that is none has the count -1 and stays
  // none.
  EXPECT_EQ(Hex(bytes.Bytes()), "FE FF FF FF 03 00 E4 B8 AD 00 00 FF FF FF FF 01 00 00 00 00");

  JavaInputStream input(&bytes, nullptr);
  bytes.SetPosition(0);
  EXPECT_EQ(input.GetS32(), -2);
  EXPECT_EQ(input.GetUTF(), "中");
  EXPECT_EQ(input.GetUTF(), "");
  EXPECT_EQ(input.GetBytes(), nullptr);
  EXPECT_EQ(input.GetBytes()->Length(), 1);
  EXPECT_THROW(input.GetU8(), EOFException);
}

TEST(JavaStreams, HaveNoVaryingIntegersWhateverTheFlagSays) {
  MemoryStream bytes(64);
  JavaOutputStream output(&bytes, nullptr);
  JavaInputStream input(&bytes, nullptr);
  for (const bool flag : {false, true}) {
    output.USE_VLQ = input.USE_VLQ = flag;
    EXPECT_THROW(output.PutUTFList(New<ArrayList<Text>>()), NotImplementedError);
    EXPECT_THROW(input.GetDateTime(), NotImplementedError);
  }
  EXPECT_THROW(output.PutStruct(5), NotImplementedError);
}

TEST(TextStreams, EveryValueHasItsTextAndReadsBack) {
  const DateTime date(2024, 1, 2, 3, 4, 5, 6);
  const auto block = New<ByteArray>(2);
  (*block)[0] = 0x0A, (*block)[1] = 0xFF;
  TextOutputStream output(New<std::ostringstream>(), nullptr);
  output.USE_VLQ = true;
  output.PutS8(-5);
  output.PutVS32(-300);
  output.PutUTF("a,😀");
  output.PutUTF(std::nullopt);
  output.PutUTF("");
  output.PutBool(true);
  output.PutUnicode(u'中');
  output.PutF32(16777216.0f / 3);
  output.PutBytes(block);
  output.PutDateTime(date);
  // Texts are counted in UTF-16 units: the letter, the comma and two for the emoji make 4, so a
  // separator inside a text does no harm. The byte array counts its hex digits, 4 for two bytes.
  EXPECT_EQ(output.ToString(), "-5,-300,4,a,😀,-1,0,True,1,中,5592405.5,4,0AFF,19,20240102_030405_006,");
  // The text stream reports no position or length, even after writing.
  EXPECT_EQ(output.Position(), 0);
  EXPECT_EQ(output.Length(), 0);

  TextInputStream input = Reading(output.ToString());
  input.USE_VLQ = true;
  EXPECT_EQ(input.GetS8(), -5);
  EXPECT_EQ(input.GetVS32(), -300);
  EXPECT_EQ(input.GetUTF(), "a,😀");
  EXPECT_EQ(input.GetUTF(), std::nullopt);
  EXPECT_EQ(input.GetUTF(), "");
  EXPECT_TRUE(input.GetBool());
  EXPECT_EQ(input.GetUnicode(), u'中');
  EXPECT_EQ(input.GetF32(), 16777216.0f / 3);
  EXPECT_EQ((*input.GetBytes())[1], 0xFF);
  EXPECT_EQ(input.GetDateTime(), date);
  EXPECT_THROW(input.GetS32(), EOFException);
}

TEST(TextStreams, TheObjectLevelWorksOverOtherSeparators) {
  const auto numbers = New<ArrayList<int64_t>>(ArrayList<int64_t>{0, 1, 2});
  TextOutputStream output(New<std::ostringstream>(), nullptr);
  output.Separator = u'；', output.SizeSeparator = u':';
  output.PutCount(3);
  // A count followed by a bare run has the same form as a list, which is why GetList can read it
  // below.
  output.PutFixedRun(numbers->begin(), 3);
  EXPECT_EQ(output.ToString(), "3；0；1；2；");
  output.PutData(Any(numbers));

  TextInputStream input = Reading(output.ToString());
  input.Separator = u'；', input.SizeSeparator = u':';
  EXPECT_EQ(*input.GetList<int64_t>(&IInputStream::GetS64), *numbers);
  EXPECT_EQ(*input.GetData<Ref<ArrayList<int64_t>>>(), *numbers);
}

TEST(TextStreams, DamagedTextIsRefused) {
  EXPECT_THROW(Reading("256,").GetU8(), OverflowError);
  EXPECT_THROW(Reading("1,").GetBool(), FormatError);
  EXPECT_THROW(Reading("2,ab,").GetUnicode(), FormatError);
  // The announced length is far beyond the one character present and must end in an error, not in
  // a buffer of that size.
  EXPECT_THROW(Reading("2000000000,a").GetUTF(), EOFException);
  EXPECT_THROW(Reading("60000,1,").GetCount(4), EOFException);
  EXPECT_THROW(Reading("4,").GetStruct<int32_t>(), NotImplementedError);
  // The count says one character, so a b stands where the separator should be.
  EXPECT_TRUE(FailureOf([] { Reading("1,ab,").GetUTF(); }).starts_with("Bat ending for : "));
  // A count that isn't a number is taken as none instead of an error.
  EXPECT_EQ(Reading("x,").GetUTF(), std::nullopt);
}

}  // namespace
}  // namespace QuarnCore::IO
