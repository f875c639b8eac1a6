/*
 * Checks a sparse store of numbered slots: its wire form, its typed reads, and the variant that
 * tracks changes for a peer. In that variant a set value stays pending until Flush hands the
 * pending slots out and commits them, while the written form shows the committed state. Show
 * prints what a reader sees, pending values included, and BytesOf what would be written, so
 * comparing the two tells the states apart.
 */
#include "sync/bit_set_fields.h"

#include <gtest/gtest.h>

#include "core/collections/array_list.h"
#include "sync/stream_bytes.h"

namespace QuarnCore {
namespace {

// "slot=value" of every present slot; none is "-".
std::string Show(const BitSetFields* fields) {
  if (!fields) return "(none)";
  std::string text;
  for (int32_t index = 0; index < 64; ++index) {
    Any value;
    // An absent slot is left out, while a slot that holds null is present and shown as a dash.
    if (!fields->TryGetField(index, value)) continue;
    text += (text.empty() ? "" : " ") + std::to_string(index) + "=";
    text += value.IsNull() ? "-" : fields->GetField<std::string>(index);
  }
  return text;
}
std::string Show(const Ref<BitSetFields>& fields) {
  return Show(fields.get());
}

// Fields that were reported to the peer already.
struct Committed : DiffTrackingBitSetFields {
  // Goes past the change tracking, so a first Flush has nothing to hand out unless a test sets
  // something after this.
  Committed(std::initializer_list<std::pair<int32_t, Any>> slots) {
    for (const auto& [index, value] : slots) SetFieldInternal(index, value);
  }
};

TEST(BitSetFieldsTest, TravelsAsMaskAndTaggedValues) {
  BitSetFields fields;
  EXPECT_EQ(BytesOf(fields), "00 00 00 00");
  fields.SetField(3, 1.5f);
  fields.SetField(1, true);
  // One mask byte follows its four-byte count: 0A has bits 1 and 3 set. The values come in slot
  // order, not in the order they were set, each behind a tag for its kind: 0F for the bool, 09 for
  // the float.
  EXPECT_EQ(BytesOf(fields), "01 00 00 00 0A 0F 01 09 00 00 C0 3F");
  EXPECT_EQ(BytesOf(fields, true), "02 0A 0F 01 09 00 00 C0 3F");
  fields.SetField(10, nullptr);
  // Slot 10 is bit 2 of a second mask byte, hence 04. Its null is a lone 00 at the end.
  EXPECT_EQ(BytesOf(fields), "02 00 00 00 0A 04 0F 01 09 00 00 C0 3F 00");

  BitSetFields read;
  read.SetField(2, "old");
  Transfer(fields, read);
  EXPECT_EQ(Show(&read), "1=True 3=1.5 10=-");
  fields.Clear();
  EXPECT_TRUE(fields.IsEmpty());
  // Clearing empties the mask but keeps its two bytes.
  EXPECT_EQ(BytesOf(fields), "02 00 00 00 00 00");
}

TEST(BitSetFieldsTest, TellsWhetherAValueChanged) {
  BitSetFields fields;
  EXPECT_TRUE(fields.SetField(3, 5));
  EXPECT_FALSE(fields.SetField(3, 5));
  EXPECT_TRUE(fields.SetField(3, 5.0f)) << "another kind is another value";
  EXPECT_TRUE(fields.SetField(2, nullptr));
  EXPECT_FALSE(fields.SetField(2, nullptr));
  EXPECT_TRUE(fields.ExistsField(2));
  EXPECT_THROW(fields.SetField(-1, 1), ArgumentOutOfRangeError);
}

TEST(BitSetFieldsTest, ConvertsTypedReads) {
  BitSetFields fields;
  fields.SetField(0, 3);
  fields.SetField(1, nullptr);
  fields.SetField(2, "text");
  float number = 9;
  EXPECT_TRUE(fields.TryGetField(0, number));
  EXPECT_EQ(number, 3.0f);
  // A null slot counts as found and overwrites the 9-turned-3 with the default, 0. Slot 7 was
  // never set and is reported as missing.
  EXPECT_TRUE(fields.TryGetField(1, number));
  EXPECT_EQ(number, 0);
  EXPECT_FALSE(fields.TryGetField(7, number));
  EXPECT_TRUE(fields.GetField<bool>(0));
  EXPECT_THROW(fields.GetField<Ref<BitSetFields>>(0), InvalidCastError);
  EXPECT_THROW(fields.GetField<float>(2), InvalidCastError);
}

TEST(BitSetFieldsTest, HandsOutTheChangesOnce) {
  Committed fields{{1, 7}, {2, 2}};
  EXPECT_TRUE(fields.SetField(1, 8));
  EXPECT_FALSE(fields.SetField(2, 2));
  EXPECT_TRUE(fields.SetField(40, 4));
  EXPECT_EQ(Show(&fields), "1=8 2=2 40=4");
  // The written form still has the old 7 in slot 1 and no slot 40.
  EXPECT_EQ(BytesOf(fields), BytesOf(Committed{{1, 7}, {2, 2}})) << "nothing is committed yet";
  const Ref<BitSetFields> changes = fields.Flush();
  EXPECT_EQ(Show(changes), "1=8 40=4");
  EXPECT_EQ(Show(fields.Flush()), "(none)");

  EXPECT_TRUE(fields.SetField(1, 7));
  EXPECT_TRUE(fields.SetField(1, 8));
  EXPECT_EQ(Show(changes), "1=8 40=4") << "what was handed out stays as it was";
  EXPECT_EQ(Show(fields.Flush()), "1=8") << "also when it is back at its old value";
}

TEST(BitSetFieldsTest, ReportsEverythingAgain) {
  // Slot 4 holds a committed null, which SetAllDirty does not report; a pending null, as in slot 0
  // further down, does go out.
  Committed fields{{0, 1}, {4, nullptr}};
  fields.SetAllDirty();
  EXPECT_EQ(Show(fields.Flush()), "0=1");
  EXPECT_EQ(Show(&fields), "0=1 4=-");

  fields.SetField(0, nullptr);
  fields.SetAllDirty();
  fields.SetAllDirty();
  EXPECT_EQ(Show(fields.Flush()), "0=-") << "the peer still holds the 1";
  fields.SetAllDirty();
  EXPECT_EQ(Show(fields.Flush()), "(none)");
}

TEST(BitSetFieldsTest, MergesWhatIsAccepted) {
  BitSetFields other;
  // Fills slots 0, 5, 10 and 15 with 0 to 3. The filter below refuses slot 0.
  for (int32_t index = 0; index < 4; ++index) other.SetField(index * 5, index);
  for (const bool flush_now : {true, false}) {
    Committed fields{{5, 1}, {10, 7}};
    std::string changed;
    fields.Merger(
        other, flush_now, [](int32_t index, const Any&) { return index != 0; },
        [&](int32_t index) { changed += std::to_string(index) + " "; });
    // Slot 5 is reported although it held 1 before; without an immediate flush it still does not
    // become pending, as its value is the same.
    EXPECT_EQ(changed, "5 10 15 ");
    EXPECT_EQ(Show(&fields), "5=1 10=2 15=3");
    EXPECT_EQ(Show(fields.Flush()), flush_now ? "(none)" : "10=2 15=3");
  }
  Committed fields{{0, 5}};
  fields.SetField(0, 6);
  fields.Merger(other, true, nullptr, [](int32_t) {});
  EXPECT_EQ(fields.GetField<int32_t>(0), 6) << "a pending change wins";
  fields.Flush();
  EXPECT_EQ(fields.GetField<int32_t>(0), 6);
}

TEST(BitSetFieldsTest, ATextIsNoObject) {
  BitSetFields fields;
  fields.SetField(0, "1,2");
  EXPECT_THROW(fields.GetField<Ref<ArrayList<int32_t>>>(0), InvalidCastError);
}

}  // namespace
}  // namespace QuarnCore
