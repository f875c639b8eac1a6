/*
 * Covers the conversions between bytes and text: hex, Base64, UTF-8 decoding, file reading and
 * MD5. Null input and malformed input are kept apart: null gives null from the hex functions but
 * an error from MD5, and malformed hex or Base64 throws FormatError. Malformed UTF-8 is repaired
 * instead, with U+FFFD.
 */
#include "core/text/encoding.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <fstream>

#include "core/collections/array.h"
#include "core/cutils.h"
#include "core/errors.h"
#include "core/streams/memory_stream.h"
#include "core/text/md5.h"

namespace QuarnCore::CUtils {
namespace {

using Bytes = Array<uint8_t>;

TEST(Encoding, HexGoesBothWays) {
  EXPECT_EQ(BinToHex(New<Bytes>(Bytes{0x00, 0xAB, 0x7F})), "00AB7F");
  EXPECT_EQ(BinToHex(Bytes{1, 2, 3, 4}, 1, 2), "0203");
  EXPECT_EQ(BinToHex(Ref<Bytes>()), std::nullopt);
  EXPECT_THROW(BinToHex(Bytes{1, 2}, 1, 2), ArgumentOutOfRangeError);

  // An odd digit count is read as if a 0 stood in front: abc becomes 0A BC.
  EXPECT_EQ(*HexToBin("abc"), (Bytes{0x0A, 0xBC}));
  // The text is taken in pairs, and a blank inside a pair is skipped: the last pair, blank and 1,
  // gives 01. A pair of two blanks is an error.
  EXPECT_EQ(*HexToBin("00ab7F 1"), (Bytes{0x00, 0xAB, 0x7F, 0x01}));
  EXPECT_EQ(HexToBin("")->Count(), 0);
  EXPECT_EQ(HexToBin(Text()), nullptr);
  for (const char* bad : {"0g", "  ", "+1", "é"}) {
    EXPECT_THROW(HexToBin(bad), FormatError) << bad;
  }
}

TEST(Encoding, Base64GoesBothWays) {
  struct Case {
    const char* text;
    const char* base64;
  };
  for (const Case& c : {Case{"", ""}, Case{"f", "Zg=="}, Case{"fo", "Zm8="}, Case{"foo", "Zm9v"}, Case{"中", "5Lit"}}) {
    EXPECT_EQ(ToBase64(c.text), c.base64);
    EXPECT_EQ(FromBase64(c.base64), c.text);
  }
  EXPECT_EQ(FromBase64(" Zm9v\r\nZg== "), "foof");
  // Padding must complete a group of four and end the text, so two padded groups in a row are
  // refused.
  for (const char* bad : {"Zg=", "Zg", "Z===", "Zg==Zg==", "Zm9v=", "Zm-v", "===="}) {
    EXPECT_THROW(FromBase64(bad), FormatError) << bad;
  }
}

TEST(Encoding, DecodingDropsTheMarkAndRepairs) {
  // The literal is split because A is a hex digit and would otherwise join the escape before it.
  EXPECT_EQ(DecodeUTF8("\xEF\xBB\xBF"
                       "A"),
            "A");
  // A text that consists of the mark alone keeps it.
  EXPECT_EQ(DecodeUTF8("\xEF\xBB\xBF"), "\xEF\xBB\xBF");
  EXPECT_EQ(DecodeUTF8("中\xFF"), "中\xEF\xBF\xBD");
  EXPECT_EQ(UTF8.GetBytes("a\xED\xA0\xBD"), "a\xEF\xBF\xBD");                // half of a pair
  EXPECT_EQ(UTF8.GetBytes("\xED\xA0\xBD\xED\xB8\x80"), "\xF0\x9F\x98\x80");  // two halves

  std::string path = testing::TempDir() + "encoding_test.txt";
  std::ofstream(path, std::ios::binary) << "\xEF\xBB\xBF"
                                        << "line\n";
  EXPECT_EQ(ReadAllText(path), "line\n");
  // The digest covers the raw file, including the mark that ReadAllText drops.
  EXPECT_EQ(CMD5::CalculateMD5(std::filesystem::directory_entry(path)), CMD5::CalculateMD5("\xEF\xBB\xBFline\n"));
  std::remove(path.c_str());
  EXPECT_THROW(ReadAllText(path), IOError);
  EXPECT_THROW(CMD5::CalculateMD5(std::filesystem::directory_entry(path)), IOError);
}

TEST(ToIntPtr, IsWhereTheDataBegins) {
  auto bytes = New<Bytes>(Bytes{1, 2});
  EXPECT_EQ(ToIntPtr(bytes), reinterpret_cast<std::intptr_t>(&(*bytes)[0]));
  Text text = "abc";
  EXPECT_EQ(ToIntPtr(text), reinterpret_cast<std::intptr_t>(text->data()));
  EXPECT_EQ(ToIntPtr(Text()), 0);
}

TEST(MD5, Digests) {
  EXPECT_EQ(CMD5::CalculateMD5(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(CMD5::CalculateMD5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(CMD5::CalculateMD5("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
  EXPECT_EQ(CMD5::ToHexString(Bytes{0x00, 0xAB}), "00ab");
  EXPECT_EQ(CMD5::CalculateMD5(New<Bytes>(Bytes{'a', 'b', 'c'})), CMD5::CalculateMD5("abc"));
  EXPECT_THROW(CMD5::CalculateMD5(Ref<Bytes>()), ArgumentNullError);

  // Hashing a stream starts at its current position, skipping x here, and reads on to the end.
  IO::MemoryStream stream(New<Bytes>(Bytes{'x', 'a', 'b', 'c'}));
  stream.SetPosition(1);
  EXPECT_EQ(CMD5::CalculateMD5(stream), CMD5::CalculateMD5("abc"));
  EXPECT_EQ(stream.Position(), 4);
}

}  // namespace
}  // namespace QuarnCore::CUtils
