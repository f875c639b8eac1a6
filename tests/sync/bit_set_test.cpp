/*
 * Checks bit sets of fixed width and the vector that grows, mostly through the bytes they write. A
 * fixed set travels as its bare integer, while the vector puts a byte count in front. Bits count
 * from the lowest of the first byte.
 */
#include "sync/bit_set.h"

#include <gtest/gtest.h>

#include <sstream>

#include "io/codec/wire_codec.h"
#include "io/encodings/text_streams.h"
#include "sync/stream_bytes.h"

namespace QuarnCore {
namespace {

struct Flagged {
  BitSet8 mask;
  int32_t id = 7;

  template <class D>
  static void Describe(D& d) {
    d.Struct("Samples.Flagged");
    d.Field("mask", &Flagged::mask);
    d.Field("id", &Flagged::id);
  }
  void WriteExternal(IO::IOutputStream& output) const { IO::WriteFields(output, *this); }
  void ReadExternal(IO::IInputStream& input) { IO::ReadFields(input, *this); }
};

// Uses the top bit because it is the sign bit of the signed masks; its neighbour must stay clear
// after a round trip.
template <class B>
std::string WithHighestBit(int32_t bit) {
  B bits;
  bits.Set(bit, true);
  B read;
  Transfer(bits, read);
  EXPECT_EQ(read, bits);
  EXPECT_TRUE(read.Get(bit));
  EXPECT_FALSE(read.Get(bit - 1));
  return std::to_string(bits.Mask()) + " " + BytesOf(bits, true);
}

TEST(BitSetTest, FixedSetsAreStoredAsTheirInteger) {
  EXPECT_EQ(WithHighestBit<BitSet8>(7), "128 80");
  EXPECT_EQ(WithHighestBit<BitSet16>(15), "-32768 00 80");
  EXPECT_EQ(WithHighestBit<BitSet32>(31), "-2147483648 00 00 00 80");
  EXPECT_EQ(WithHighestBit<BitSet64>(63), "-9223372036854775808 00 00 00 00 00 00 00 80");

  Flagged flagged;
  flagged.mask.Set(1, true);
  // Bit 1 makes the mask byte 02, and the id 7 follows in four bytes.
  EXPECT_EQ(BytesOf(flagged), "02 07 00 00 00") << "a set that is a field has the same form";
}

TEST(BitSetTest, SettingABitKeepsTheOthers) {
  BitSet8 bits(0xF0);
  bits.Set(0, true);
  bits.Set(7, false);
  // Bit 8 does not exist in this set and is ignored: F0 becomes F1 with bit 0, then 71 without bit
  // 7.
  bits.Set(8, true);
  EXPECT_EQ(bits.Mask(), 0x71);
  int64_t mask = -1;
  BitMask::BitSetMask(mask, 63, false);
  EXPECT_EQ(mask, INT64_MAX);
}

TEST(BitSetTest, TheVectorGrowsAndKeepsItsLength) {
  BitSetVector bits;
  EXPECT_EQ(BytesOf(bits), "00 00 00 00");
  bits.Set(9, true);
  EXPECT_TRUE(bits.Get(9));
  EXPECT_FALSE(bits.Get(8) || bits.Get(100) || bits.Get(-1));
  EXPECT_GE(bits.CurrentBitCount(), 16);
  // Bit 9 is bit 1 of the second byte. With variable lengths the count 2 is written as 04, since
  // the coding doubles numbers that are not negative.
  EXPECT_EQ(BytesOf(bits), "02 00 00 00 00 02");
  EXPECT_EQ(BytesOf(bits, true), "04 00 02");
  bits.Clear();
  // Even clearing a bit grows the vector: bit 20 needs a third byte, though the set stays empty.
  bits.Set(20, false);
  EXPECT_TRUE(bits.IsEmpty());
  EXPECT_EQ(BytesOf(bits), "03 00 00 00 00 00 00");
  // Reading replaces the length too, so the three bytes shrink to none.
  Transfer(BitSetVector(), bits);
  EXPECT_EQ(bits.CurrentBitCount(), 0);
}

TEST(BitSetTest, TheVectorTravelsAsText) {
  // Covers a vector of no, one and two bytes.
  for (const int32_t last : {-1, 3, 9}) {
    BitSetVector bits;
    if (last >= 0) bits.Set(last, true);
    IO::TextOutputStream output(New<std::ostringstream>(), nullptr);
    bits.WriteExternal(output);
    // A number right behind the set shows that the reader stops at the set's end.
    output.PutS32(5);
    IO::TextInputStream input(New<std::istringstream>(output.ToString()), nullptr);
    BitSetVector read;
    read.ReadExternal(input);
    EXPECT_EQ(BytesOf(read), BytesOf(bits));
    EXPECT_EQ(input.GetS32(), 5);
  }
}

TEST(BitSetTest, RefusesDamagedLengths) {
  // Four bytes follow the count, so 5 asks for one more than there is; negative counts are refused
  // as well.
  for (const int32_t count : {-1, -2, 5, 65536}) {
    IO::MemoryOutputStream output;
    output.PutS32(count);
    output.PutS32(-1);
    output.SetPosition(0);
    IO::MemoryInputStream input(output.Buffer(), nullptr);
    BitSetVector bits;
    EXPECT_THROW(bits.ReadExternal(input), IOError) << count;
  }
}

}  // namespace
}  // namespace QuarnCore
