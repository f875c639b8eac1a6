/*
 * Writes values in little-endian, big-endian and seven-bit group forms, compares the bytes and
 * reads them back. The array forms advance a position passed by reference, while the stream forms
 * use the stream's own, so values are read back in the order in which they were written.
 */
#include "io/byte_order.h"

#include <gtest/gtest.h>

#include "core/streams/forward_stream.h"
#include "io/helpers.h"

namespace QuarnCore::IO {

namespace {

TEST(ByteOrders, IntegersFollowTheOrderAndRealsDoNot) {
  ByteArray data(8);
  int32_t pos = 0;
  LittleEdian::PutS32(data, pos, 0x01020304);
  BigEdian::PutS32(data, pos, 0x01020304);
  EXPECT_EQ(Hex(data), "04 03 02 01 01 02 03 04");
  EXPECT_THROW(BigEdian::PutU8(data, pos, 1), ArgumentOutOfRangeError);
  // From index 3 the bytes are 01 01 02 03, the end of one value and the start of the other. That
  // leaves one byte for the 16-bit read, which fails.
  pos = 3;
  EXPECT_EQ(BigEdian::GetU32(data, pos), 0x01010203u);
  EXPECT_THROW(BigEdian::GetU16(data, pos), ArgumentOutOfRangeError);

  MemoryStream stream;
  BigEdian::PutF32(stream, 1);
  BigEdian::PutS16(stream, -2);
  // 1 is an int and not an enum, so it is refused before a byte goes out.
  EXPECT_THROW(BigEdian::PutEnum8(stream, 1), InvalidCastError);
  EXPECT_EQ(Hex(stream.Bytes()), "00 00 80 3F FF FE");
  stream.SetPosition(0);
  EXPECT_EQ(BigEdian::GetF32(stream), 1);
  EXPECT_EQ(BigEdian::GetS16(stream), -2);
  EXPECT_THROW(BigEdian::GetBool(stream), EOFException);
}

TEST(ByteOrders, CountedValues) {
  MemoryStream stream;
  // Texts here are counted in UTF-8 bytes, two for é, with a 16-bit count that ends at 65535,
  // while blocks have a 32-bit count. An empty text and a null block both write a zero count, so
  // they come back as no text and as an empty block.
  BigEdian::PutUTF(stream, "");
  BigEdian::PutUTF(stream, "é");
  LittleEdian::PutBytes(stream, nullptr);
  BigEdian::PutList(stream, New<ArrayList<uint8_t>>(ArrayList<uint8_t>{7}),
                    [](Stream& data, uint8_t item) { BigEdian::PutU8(data, item); });
  EXPECT_NE(FailureOf<IOError>([&] { BigEdian::PutUTF(stream, std::string(65536, 'a')); }), "");
  EXPECT_TRUE(FailureOf<IOError>([&] {
                BigEdian::PutArray(stream, New<Array<int32_t>>(65536), [](Stream&, int32_t) {});
              }).ends_with("\nSize=65536"));
  EXPECT_EQ(Hex(stream.Bytes()), "00 00 00 02 C3 A9 00 00 00 00 00 01 07");

  stream.SetPosition(0);
  EXPECT_EQ(BigEdian::GetUTF(stream), std::nullopt);
  EXPECT_EQ(BigEdian::GetUTF(stream), "é");
  EXPECT_EQ(LittleEdian::GetBytes(stream)->Length(), 0);
  EXPECT_EQ(Hex(*BigEdian::GetArray<uint8_t>(stream, [](Stream& data) { return BigEdian::GetU8(data); })), "07");

  ByteArray data(10);
  int32_t pos = 0;
  BigEdian::PutBytes(data, pos, New<ByteArray>(ByteArray{1, 2, 3}));
  LittleEdian::PutUTF(data, pos, "a");
  EXPECT_EQ(Hex(data), "00 00 00 03 01 02 03 01 00 61");
  pos = 0;
  EXPECT_EQ(Hex(*BigEdian::GetBytes(data, pos)), "01 02 03");
  EXPECT_EQ(LittleEdian::GetUTF(data, pos), "a");
}

// Bytes from a line: nobody knows how many will come.
struct Line final : ForwardStream {
  explicit Line(const MemoryStream& sent) : sent(sent.ToArray()) {}
  // At most 1000 bytes come per call, so a block of 50,000 takes at least 50 reads.
  int32_t Read(std::span<uint8_t> data) override { return sent.Read(data.first(std::min<size_t>(data.size(), 1000))); }

  MemoryStream sent;
};

TEST(ByteOrders, BlocksArriveFromAStreamWithoutALength) {
  const auto block = New<ByteArray>(50'000);
  (*block)[49'999] = 7;
  MemoryStream sent;
  LittleEdian::PutBytes(sent, block);
  BigEdian::PutBytes(sent, block);
  OutputStream(&sent, nullptr).PutBytes(block);
  // A huge count with nothing behind it must end in an error, not in a block of that size.
  LittleEdian::PutS32(sent, INT32_MAX);
  Line line(sent);
  EXPECT_EQ(*LittleEdian::GetBytes(line), *block);
  EXPECT_EQ(*BigEdian::GetBytes(line), *block);
  EXPECT_EQ(*InputStream(&line, nullptr).GetBytes(), *block);
  EXPECT_THROW(LittleEdian::GetBytes(line), EOFException);
}

TEST(ByteOrders, GroupsOfSevenBits) {
  MemoryStream stream;
  VLQEdian::PutVU64(stream, 300);
  VLQEdian::PutVS32(stream, -1);
  // The doubled magnitude overflows to 0, so the sign bit alone is left: 01.
  VLQEdian::PutVS64(stream, INT64_MIN);
  // The top bit of AC asks for another byte, which never comes.
  stream.WriteByte(0xAC);
  EXPECT_EQ(Hex(stream.Bytes()), "AC 02 03 01 AC");
  stream.SetPosition(0);
  EXPECT_EQ(VLQEdian::GetVU32(stream), 300u);
  EXPECT_EQ(VLQEdian::GetVS32(stream), -1);
  EXPECT_EQ(VLQEdian::GetVS64(stream), INT64_MIN);
  EXPECT_THROW(VLQEdian::GetVU64(stream), EOFException);
}

}  // namespace

}  // namespace QuarnCore::IO
