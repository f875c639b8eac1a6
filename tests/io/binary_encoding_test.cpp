/*
 * Checks the bytes that the output stream writes and that the input stream reads the same values
 * back. A helper runs a table of cases, each with its expected bytes, a writer and a reader, on
 * fresh streams over one buffer. The later tests work the streams directly for limits, truncated
 * input, overwriting in place and a stream that hands out one byte at a time.
 */
#include <gtest/gtest.h>

#include <functional>

#include "core/text/utf16.h"
#include "io/helpers.h"

namespace QuarnCore::IO {
namespace {

struct Case {
  const char* bytes;
  std::function<void(IOutputStream&)> put;
  std::function<bool(IInputStream&)> reads_back;
};

// Writes with the one function, compares the bytes, reads with the other.
void Check(bool vlq, const std::vector<Case>& cases) {
  for (const Case& test : cases) {
    SCOPED_TRACE(test.bytes);
    Wires wires;
    // Both ends must agree on this switch, for nothing in the bytes tells which form was used.
    wires.output.USE_VLQ = wires.input.USE_VLQ = vlq;
    test.put(wires.output);
    EXPECT_EQ(wires.Written(), test.bytes);
    EXPECT_TRUE(test.reads_back(wires.Rewound()));
    // A reader that returns the right value but leaves bytes behind would spoil the value after
    // it.
    EXPECT_TRUE(wires.IsReadWhole());
  }
}

// The value is pasted into two lambdas without captures, so it must be an expression that needs no
// local variable, and it is evaluated anew in each.
#define ROUND(bytes, name, value)                                                                                 \
  Case {                                                                                                          \
    bytes, [](IOutputStream& o) { o.Put##name(value); }, [](IInputStream& i) { return i.Get##name() == (value); } \
  }

// Numbers go out lowest byte first, and with the switch off even VS32 and VU64 keep their full
// width. A text is a 16-bit count of UTF-16 units and then the units, with -1 for no text, so a
// lone surrogate survives. Time spans count whole milliseconds. The date is 0x089F7FF5F7B58000
// ticks, with 0x40 added to the top byte to mark UTC.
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
                   ROUND("03 00 51 52 61 00 EB 58", UTF, "剑a士"),
                   ROUND("01 00 00 D8", UTF, Utf16::FromUnits(std::u16string(1, 0xD800))),
                   ROUND("FF FF FF FF", Bytes, Ref<ByteArray>()),
                   ROUND("01 00 00 00 00 00 00 00", TimeSpan, TimeSpan(TimeSpan::TicksPerMillisecond)),
                   ROUND("FF FF FF FF FF FF FF FF", TimeSpan, TimeSpan(-TimeSpan::TicksPerMillisecond)),
                   ROUND("00 80 B5 F7 F5 7F 9F 48", DateTime, DateTime(1970, 1, 1, 0, 0, 0, 0, DateTimeKind::Utc)),
               });
}

// Each byte holds seven bits, lowest group first, and its top bit says that more follow: 300 = 2 *
// 128 + 44 becomes AC 02. Signed values double the magnitude and keep the sign in the lowest bit,
// so -1 is 3 and -64 is 129, or 81 01. INT32_MIN thus needs 33 bits. For INT64_MIN the doubled
// magnitude overflows to 0 and leaves the sign bit alone.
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
                  ROUND("01", VS64, INT64_MIN),  // nothing else has this image
                  ROUND("05 00 00 00", S32, 5),
              });
}

TEST(BinaryEncoding, VariableFormsStopAfterElevenBytes) {
  Wires wires;
  wires.input.USE_VLQ = true;
  for (int i = 0; i < 12; ++i) wires.output.PutU8(0x81);
  wires.Rewound().GetVU64();
  EXPECT_EQ(wires.buffer.Position(), 11);
  // One byte is left, and its top bit asks for another.
  EXPECT_EQ(FailureOf<EOFException>([&] { wires.input.GetVU64(); }), "EOF of stream");
}

TEST(BinaryEncoding, OverlongValuesAreRefusedWhole) {
  Wires wires;
  wires.output.PutUTF(std::string(32766, 'x'));
  EXPECT_EQ(wires.buffer.Length(), 2 + 65532);
  EXPECT_EQ(wires.Rewound().GetUTF()->size(), 32766u);
  const std::string text(32767, 'y');
  EXPECT_EQ(FailureOf<IOError>([&] { wires.output.PutUTF(text); }), "PutUTF overflow : " + text + "\nSize=32767");
  wires.output.BYTES_LIMIT = 4;
  wires.output.PutBytes(New<ByteArray>(4));
  EXPECT_EQ(FailureOf<IOError>([&] { wires.output.PutBytes(New<ByteArray>(5)); }), "Bytes overflow : 5");
  // The refused writes have added nothing, not even a count: the text takes 2 + 65532 bytes, the
  // accepted block 4 for its count and 4 of data.
  EXPECT_EQ(wires.buffer.Length(), 2 + 65532 + 4 + 4);
}

TEST(BinaryEncoding, EveryReadPastTheEndFails) {
  struct Cut {
    int32_t head;
    int32_t bytes;  // that follow it
    std::function<void(IInputStream&)> read;
  };
  // The head's own four bytes are input too. The text takes two of them as its count of 3 units
  // and finds 5 of 6 bytes; the structure takes two as its size and finds 7 of 8.
  for (const Cut& cut : {
           Cut{7, 3, [](IInputStream& i) { i.GetS64(); }},
           Cut{3, 3, [](IInputStream& i) { i.GetUTF(); }},
           Cut{10'000'000, 5, [](IInputStream& i) { i.GetBytes(); }},
           Cut{3, 3, [](IInputStream& i) { i.GetList<int32_t>(&IInputStream::GetS32); }},
           Cut{8, 5, [](IInputStream& i) { i.GetStruct<int64_t>(); }},
       }) {
    Wires wires;
    wires.output.PutS32(cut.head);
    for (int32_t i = 0; i < cut.bytes; ++i) wires.output.PutU8(0);
    EXPECT_EQ(FailureOf<EOFException>([&] { cut.read(wires.Rewound()); }), "EOF of stream") << cut.head;
  }
  EXPECT_EQ(FailureOf<EOFException>([] { Wires().input.GetU8(); }), "EOF of stream");
}

TEST(BinaryEncoding, StructuresKeepWhatWasStored) {
  struct Pair {
    int32_t a = 7;
    int32_t b = 7;
  };
  // The stored size may differ from the structure's. Fields past its end become 0, not their
  // default 7, and surplus bytes are skipped so that the next value starts in the right place.
  for (const auto& [stored, a, b] : {std::tuple{0, 0, 0}, {4, 1, 0}, {8, 1, 1}, {12, 1, 1}}) {
    Wires wires;
    wires.output.PutS16(static_cast<int16_t>(stored));
    for (int i = 0; i < stored / 4; ++i) wires.output.PutS32(1);
    const Pair pair = wires.Rewound().GetStruct<Pair>();
    EXPECT_EQ(pair.a, a);
    EXPECT_EQ(pair.b, b);
    EXPECT_TRUE(wires.IsReadWhole());
  }
}

TEST(BinaryEncoding, OverwritesInPlace) {
  Wires wires;
  for (int i = 0; i < 4; ++i) wires.output.PutS32(-1);
  wires.output.SetPosition(4);
  wires.output.PutUTF("剑");
  // The count 01 00 and one unit replace four bytes; what lies behind them isn't cut off.
  EXPECT_EQ(wires.Written(), "FF FF FF FF 01 00 51 52 FF FF FF FF FF FF FF FF");
}

// Texts are converted in blocks that depend on their length and end at the first character that isn't ASCII.
TEST(BinaryEncoding, TextsOfEveryLengthKeepTheirUnits) {
  for (size_t length = 0; length <= 34; ++length) {
    for (size_t other = 0; other <= length; ++other) {  // the last round has none
      // U+0080 is the first unit beyond ASCII. The low bytes of the other two are 41 and 00, so a
      // check of low bytes alone would take them for ASCII.
      for (const char16_t unit : {u'\u0080', u'\u0141', u'\u5200'}) {
        std::u16string units;
        for (size_t i = 0; i < length; ++i) units += i == other ? unit : static_cast<char16_t>('A' + i);
        const std::string text = Utf16::FromUnits(units);
        Wires wires, expected;
        // These 80 bytes of FF exceed the longest text, 2 + 34 * 2 = 70, so a block written past
        // the end of the text shows up.
        for (int i = 0; i < 20; ++i) {
          wires.output.PutS32(-1);
          expected.output.PutS32(-1);
        }
        wires.output.SetPosition(0);
        wires.output.PutUTF(text);
        expected.output.SetPosition(0);
        expected.output.PutS16(static_cast<int16_t>(length));
        for (const char16_t each : units) expected.output.PutUnicode(each);
        ASSERT_EQ(wires.Written(), expected.Written());
        ASSERT_EQ(wires.output.Position(), expected.output.Position());

        std::string used = "what the place held before, in a block of its own";
        ASSERT_TRUE(wires.Rewound().ReadUTF(used));
        ASSERT_EQ(used, text);
        ASSERT_EQ(wires.Rewound().GetUTF(), text);
        ASSERT_EQ(wires.input.Position(), expected.output.Position());
      }
    }
  }
}

// Without a window every value goes through the stream's own operations.
class PlainStream : public Stream {
 public:
  int32_t Read(std::span<uint8_t> data) override {
    // At most one byte is given at a time, so a reader must go on asking until it has them all.
    const int32_t count = inner.Read(data.first(std::min<size_t>(data.size(), 1)));
    // The base class is told the position after each step, so that it follows the inner stream's.
    MarkPosition(inner.Position());
    return count;
  }
  void Write(std::span<const uint8_t> data) override {
    inner.Write(data);
    MarkPosition(inner.Position());
  }
  void SetPosition(int64_t value) override {
    inner.SetPosition(value);
    MarkPosition(value);
  }
  int64_t Length() const override { return inner.Length(); }
  void SetLength(int64_t value) override { inner.SetLength(value); }
  MemoryStream inner;
};

TEST(BinaryEncoding, AnyByteStreamServes) {
  PlainStream stream;
  OutputStream output(&stream, nullptr);
  InputStream input(&stream, nullptr);
  output.USE_VLQ = input.USE_VLQ = true;
  output.PutS32(5);
  output.PutVU64(300);
  output.PutUTF("abc");
  output.PutUTF("剑");
  output.PutStruct(2.5);
  stream.SetPosition(0);
  EXPECT_EQ(input.GetS32(), 5);
  EXPECT_EQ(input.GetVU64(), 300u);
  EXPECT_EQ(input.GetUTF(), "abc");
  EXPECT_EQ(input.GetUTF(), "剑");
  EXPECT_EQ(input.GetStruct<double>(), 2.5);
  input.SetStream(nullptr);
  EXPECT_NE(FailureOf<NullReferenceError>([&] { input.GetU8(); }), "");
  EXPECT_NE(FailureOf<NullReferenceError>([&] { input.Position(); }), "");
}

}  // namespace
}  // namespace QuarnCore::IO
