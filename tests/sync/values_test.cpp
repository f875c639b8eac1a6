/*
 * Checks records that carry a serial number and numbers kept between two bounds. New records draw
 * from a shared counter, which moves up when a higher number is set by hand; the number must
 * survive cloning and the wire, and duplicates in a tree can be renumbered. A range cuts new
 * values to its bounds and tells by its result whether something changed.
 */
#include <gtest/gtest.h>

#include "core/numbers/range_value.h"
#include "io/codec/wire_codec.h"
#include "io/registry/message_factory_generator.h"
#include "sync/serial_data.h"
#include "sync/stream_bytes.h"

namespace QuarnCore {
namespace {

struct Effect : SerialData {
  int32_t power = 0;
  Ref<ArrayList<Ref<Effect>>> next;

  const Type& RuntimeType() const override { return TypeOf<Effect>(); }
  void WriteExternal(IO::IOutputStream& output) const override { IO::WriteOwnFields(output, *this); }
  void ReadExternal(IO::IInputStream& input) override { IO::ReadOwnFields(input, *this); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Effect", Base<SerialData>);
    d.Field("power", &Effect::power);
    d.Field("next", &Effect::next);
  }
};

Ref<Effect> Numbered(uint32_t number) {
  auto effect = New<Effect>();
  effect->SetSerialNumber(number);
  return effect;
}

TEST(SerialDataTest, TheCloneOfACodecKeepsTheNumber) {
  const IO::MessageFactoryGenerator registry;
  EXPECT_EQ(Cast<Effect>(IO::CodecOf<Effect>(1).clone(registry, *Numbered(77)))->SerialNumber(), 77u);
}

TEST(RangeValueTest, CutsValuesAndRefusesCrossedBounds) {
  // The bounds come in the wrong order and are swapped.
  RangeValue range(5, 10, 0);
  EXPECT_EQ(range.Min(), 0);
  EXPECT_EQ(range.Max(), 10);
  EXPECT_EQ(RangeValue(20, 0, 10).Value(), 10);
  EXPECT_TRUE(range.SetValue(15));
  // 15 was already cut to 10, so setting it again changes nothing.
  EXPECT_FALSE(range.SetValue(15));
  EXPECT_FALSE(range.Add(0));
  EXPECT_TRUE(range.Add(-6));
  // Both would cross the other bound: 11 is above the maximum 10, and -1 is below the minimum 0.
  EXPECT_FALSE(range.SetMin(11) || range.SetMax(-1, false));
  EXPECT_TRUE(range.SetMax(5, false));
  EXPECT_EQ(range.Value(), 4);
  EXPECT_TRUE(range.SetMax(2, false));
  EXPECT_EQ(range.Value(), 2);
  EXPECT_TRUE(range.SetMin(-3));

  RangeValue outside(0, 5, 10);
  // A start value below the minimum stays as it is until the first SetValue, which cuts 1 up to 5.
  EXPECT_EQ(outside.Value(), 0);
  EXPECT_TRUE(outside.SetValue(1));
  EXPECT_EQ(outside.Value(), 5);
}

TEST(RangeValueTest, SurvivesLargeSums) {
  RangeValue health(2'000'000'000, 0, 2'100'000'000);
  // The sum of 4,000,000,000 does not fit 32 bits. Wrapped, it would be negative and be cut to 0
  // instead of the maximum.
  EXPECT_TRUE(health.Add(2'000'000'000));
  EXPECT_EQ(health.Value(), 2'100'000'000);
  EXPECT_TRUE(health.Add(INT32_MIN));
  EXPECT_EQ(health.Value(), 0);
}

TEST(RangeValueTest, FollowsItsMaximum) {
  for (const int32_t value : {0, 4, 10}) {
    RangeValue range(value, 0, 10);
    EXPECT_TRUE(range.SetMax(2'147'483'601, true));
    EXPECT_EQ(range.Value(), 2'147'483'601);
  }
  // The value keeps its share of the maximum: 4 of 10 becomes 8 of 20 and goes back to 4. A
  // maximum of 0 loses the share, so the value then stays 0.
  RangeValueF range(4, 0, 10);
  EXPECT_TRUE(range.SetMax(20, true));
  EXPECT_EQ(range.Value(), 8);
  EXPECT_TRUE(range.SetMax(10, true));
  EXPECT_EQ(range.Value(), 4);
  EXPECT_TRUE(range.SetMax(0, true));
  EXPECT_TRUE(range.SetMax(10, true));
  EXPECT_EQ(range.Value(), 0);
}

TEST(SerialDataTest, NumbersRecords) {
  // Other tests move the counter too, so the expectations are relative to this first number.
  const uint32_t first = New<Effect>()->SerialNumber();
  EXPECT_EQ(New<Effect>()->SerialNumber(), first + 1);
  const auto chosen = New<Effect>();
  chosen->SetSerialNumber(first + 100);
  // A lower number does not take the counter back: the next record gets the one after the highest.
  chosen->SetSerialNumber(first + 50);
  EXPECT_EQ(New<Effect>()->SerialNumber(), first + 101);
}

TEST(SerialDataTest, TravelsInFrontOfTheBody) {
  const Ref<Effect> effect = Numbered(0x01020304);
  effect->power = 5;
  IO::MemoryOutputStream output;
  output.USE_VLQ = true;
  output.PutObj(effect);
  const auto bytes = output.Buffer()->Bytes();
  const std::vector<uint8_t> expected = {4, 3, 2, 1, 5, 0, 0, 0, 3};
  // Compares the tail alone, so what PutObj writes in front does not matter. The serial number
  // takes four bytes, lowest first, even with variable lengths switched on.
  EXPECT_EQ(std::vector<uint8_t>(bytes.end() - 9, bytes.end()), expected);

  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), nullptr);
  input.USE_VLQ = true;
  const auto read = input.GetObj<Effect>();
  EXPECT_EQ(read->SerialNumber(), 0x01020304u);
  EXPECT_EQ(read->power, 5);
}

TEST(SerialDataTest, RenumbersDuplicates) {
  const Ref<Effect> shared = Numbered(7);
  const Ref<Effect> all = Numbered(3);
  all->next = New<ArrayList<Ref<Effect>>>(
      std::initializer_list<Ref<Effect>>{shared, Numbered(7), Numbered(1), shared, Numbered(7), Numbered(3), nullptr});
  SerialData::GenAllSerialNumber(all);
  std::string numbers = std::to_string(all->SerialNumber());
  for (const auto& effect : *all->next) numbers += effect ? " " + std::to_string(effect->SerialNumber()) : "";
  // The first holder of a number keeps it, and the shared record keeps 7 at both places. A
  // duplicate gets the lowest number not used anywhere in the tree: the second record gets 2,
  // since 1 is held by a later one and 3 by the root; the last two get 4 and 5.
  EXPECT_EQ(numbers, "3 7 2 1 7 4 5");
}

}  // namespace
}  // namespace QuarnCore
