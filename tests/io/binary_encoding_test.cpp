#include <gtest/gtest.h>

#include <functional>

#include "core/text/utf16.h"
#include "io/memory_streams.h"

namespace QuarnCore::IO {
namespace {

std::string Hex(const MemoryOutputStream& output) {
  std::string text;
  for (const uint8_t byte : output.Buffer()->Bytes()) {
    if (!text.empty()) text += ' ';
    text += "0123456789ABCDEF"[byte >> 4];
    text += "0123456789ABCDEF"[byte & 15];
  }
  return text;
}

struct Case {
  const char* bytes;
  std::function<void(IOutputStream&)> put;
  std::function<bool(IInputStream&)> reads_back;
};

// Writes with the one function, compares the bytes, reads with the other.
void Check(bool vlq, const std::vector<Case>& cases) {
  for (const Case& test : cases) {
    SCOPED_TRACE(test.bytes);
    MemoryOutputStream output;
    output.USE_VLQ = vlq;
    test.put(output);
    EXPECT_EQ(Hex(output), test.bytes);
    output.SetPosition(0);
    MemoryInputStream input(output.Buffer(), nullptr);
    input.USE_VLQ = vlq;
    EXPECT_TRUE(test.reads_back(input));
    EXPECT_EQ(input.Position(), input.Length());
  }
}

#define ROUND(bytes, name, value)                                                                                 \
  Case {                                                                                                          \
    bytes, [](IOutputStream& o) { o.Put##name(value); }, [](IInputStream& i) { return i.Get##name() == (value); } \
  }

TEST(BinaryEncoding, FixedForms) {
  Check(false, {
                   ROUND("01", Bool, true),
                   ROUND("FF", U8, 255),
                   ROUND("FF FF", S16, -1),
                   ROUND("01 00 00 00", S32, 1),
                   ROUND("00 00 80 3F", F32, 1.0f),
                   ROUND("00 00 00 00 00 00 F0 3F", F64, 1.0),
                   ROUND("FF FF FF FF", VS32, -1),
                   ROUND("2C 01 00 00 00 00 00 00", VU64, 300u),
                   ROUND("03 00 61 00 62 00 63 00", UTF, "abc"),
                   ROUND("00 00", UTF, std::string()),
                   ROUND("FF FF", UTF, std::nullopt),
                   ROUND("01 00 00 D8", UTF, Utf16::FromUnits(std::u16string(1, 0xD800))),
                   ROUND("FF FF FF FF", Bytes, Ref<ByteArray>()),
               });
}

TEST(BinaryEncoding, VariableForms) {
  Check(true, {
                  ROUND("00", VU64, 0u),
                  ROUND("7F", VU64, 127u),
                  ROUND("80 01", VU64, 128u),
                  ROUND("AC 02", VU64, 300u),
                  ROUND("80 80 01", VU64, 16384u),
                  ROUND("FF FF FF FF 0F", VU32, 4294967295u),
                  ROUND("FF FF FF FF FF FF FF FF FF 01", VU64, UINT64_MAX),
                  ROUND("02", VS64, 1),
                  ROUND("03", VS32, -1),
                  ROUND("7E", VS64, 63),
                  ROUND("81 01", VS64, -64),
                  ROUND("D8 04", VS64, 300),
                  ROUND("FE FF FF FF 0F", VS32, INT32_MAX),
                  ROUND("81 80 80 80 10", VS32, INT32_MIN),
                  ROUND("FE FF FF FF FF FF FF FF FF 01", VS64, INT64_MAX),
                  ROUND("01", VS64, INT64_MIN),
                  ROUND("05 00 00 00", S32, 5),
              });
}

}  // namespace
}  // namespace QuarnCore::IO
