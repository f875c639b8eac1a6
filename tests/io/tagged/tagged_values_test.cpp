/*
 * Writes values behind a tag byte that tells their kind, reads them back without naming a type
 * beforehand, and checks that damaged bytes fail with a clear message. Enumerations, containers
 * and objects also carry type names as text, so the fixture registers the sample module before a
 * test runs. Many cases put tags and names by hand, to form input that PutData would not write.
 * Values are read in the order they were written, after Rewound has gone back to the start.
 */
#include <gtest/gtest.h>

#include "io/helpers.h"
#include "io/samples.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::IO {
namespace {

using namespace Samples;

class TaggedValues : public testing::Test {
 protected:
  TaggedValues() { Reflection::ReflectionUtil::RegistAssembly(kModule); }

  Registry registry;
  // Declared after registry, whose address it takes, and therefore destroyed before it.
  Wires wires{&registry};
};

TEST_F(TaggedValues, KeepTheirExactKind) {
  struct Case {
    Any value;
    DataType tag;
    const char* bytes;
  };
  // A row shows the tag byte and then the value, low byte first. The int32_t 5 is 06 and 05 00 00
  // 00, while "x" is 0B, the count 01 00 and the letter 78 00.
  for (const Case& test : {
           Case{Any(), DataType::NA, "00"},
           Case{int32_t{5}, DataType::S32, "06 05 00 00 00"},
           Case{int64_t{5}, DataType::S64, "08 05 00 00 00 00 00 00 00"},
           Case{uint8_t{5}, DataType::U8, "01 05"},
           Case{5.0f, DataType::F32, "09 00 00 A0 40"},
           Case{u'x', DataType::UC, "0D 78 00"},
           Case{true, DataType::BOOL, "0F 01"},
           Case{"x", DataType::UTF, "0B 01 00 78 00"},
           Case{TimeSpan(TimeSpan::TicksPerMillisecond), DataType::TIMESPAN, "12 01"},
       }) {
    Wires bytes;
    // Writer and reader must agree on this switch, as the bytes don't tell which way was used. One
    // millisecond of ticks shrinks to the single byte 01.
    bytes.output.USE_VLQ = bytes.input.USE_VLQ = true;
    EXPECT_EQ(bytes.output.PutData(test.value), test.tag);
    EXPECT_EQ(bytes.Written(), test.bytes) << "TimeSpan is the only variable one";
    DataType tag;
    EXPECT_EQ(bytes.Rewound().GetData(tag), test.value);
    EXPECT_EQ(tag, test.tag);
  }
  // No kind has the tag 50. It reads as null and takes one byte, so the 1 behind it is still
  // unread at position 1.
  wires.output.PutU8(50);
  wires.output.PutU8(1);
  EXPECT_TRUE(wires.Rewound().GetData().IsNull());
  EXPECT_EQ(wires.buffer.Position(), 1);
  EXPECT_EQ(wires.output.PutData(Point{1, 2}), DataType::NA);
}

TEST_F(TaggedValues, EnumerationsTravelByNameOrNumber) {
  // Race has no member with the value 7, so there is no name to send for it and its number has to
  // do.
  for (const Race race : {Race::Orc, static_cast<Race>(7)}) {
    wires.buffer.SetLength(0);
    wires.output.PutData(race);
    EXPECT_EQ(wires.Rewound().GetData<Race>(), race);
  }
  // Letter case does not matter, so "orc" is read as Orc. "NoOrc" is no member, and 99999999999
  // exceeds the int32_t under Race.
  for (const char* name : {"orc", "NoOrc", "99999999999"}) {
    Wires bytes;
    bytes.output.PutU8(14);
    bytes.output.PutUTF("Samples.Race");
    bytes.output.PutUTF(name);
    // An empty text means that GetData did not throw. The inner check then compares the value.
    const std::string failure = FailureOf([&] { EXPECT_EQ(bytes.Rewound().GetData(), Any(Race::Orc)); });
    EXPECT_EQ(failure.empty(), std::string(name) == "orc");
  }
}

TEST_F(TaggedValues, ContainersAreRebuiltFromTheirNames) {
  using List = ArrayList<Any>;
  using Map = HashMap<Text, int32_t>;
  wires.output.PutData(New<List>(List{1, "x", Any()}));
  wires.output.PutData(New<Map>(Map{{"k", 7}}));
  wires.output.PutData(New<Array<int32_t>>(Array<int32_t>{1, 2}));
  // With unequal sides, mixing up rows and columns would move the 9 to another cell.
  const auto grid = New<Array2D<int32_t>>(2, 3);
  (*grid)(1, 0) = 9;
  wires.output.PutData(grid);
  wires.output.PutData(New<ByteArray>(ByteArray{1}));

  const auto list = wires.Rewound().GetData().As<Ref<List>>();
  EXPECT_EQ((*list)[0], Any(1));
  EXPECT_EQ((*list)[1], Any("x"));
  EXPECT_TRUE((*list)[2].IsNull());
  // The map is reached through its reflected type and raw address, so the test names no C++ map
  // type here.
  const Any map = wires.input.GetData();
  EXPECT_EQ(map.GetType()->Map()->get(map.Address(), "k"), Any(7));
  EXPECT_EQ((*wires.input.GetData<Ref<Array<int32_t>>>())[1], 2);
  EXPECT_EQ((*wires.input.GetData<Ref<Array2D<int32_t>>>())(1, 0), 9);
  EXPECT_EQ(*wires.input.GetData<Ref<ByteArray>>(), ByteArray{1});
  EXPECT_TRUE(wires.IsReadWhole());
}

TEST_F(TaggedValues, ObjectsTravelFieldByField) {
  auto note = New<LongNote>();
  note->a = 1;
  note->place = {1, 2};  // has no tagged form
  note->more = New<Note>();
  note->extra = Race::Orc;
  note->c = 3;
  wires.output.PutData(note);
  // 64 is 100, the tag of an object, and 10 is 16, the length of "Samples.LongNote".
  EXPECT_EQ(wires.Written().substr(0, 5), "64 10");
  // The patterns are a one-letter field name and the tag 06 of an int32_t: 63 is 'c' of LongNote,
  // 61 is 'a' of Note.
  EXPECT_LT(wires.Written().find("01 00 63 00 06"), wires.Written().find("01 00 61 00 06")) << "own fields come first";

  // The named class is made also where its base is declared.
  const auto copy = As<LongNote>(wires.Rewound().GetData<Ref<Note>>());
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->a, 1);
  EXPECT_EQ(copy->b, std::nullopt);
  // The place was left out when writing, so the copy keeps its default instead of {1, 2}.
  EXPECT_EQ(copy->place, Point());
  EXPECT_TRUE(copy->more);
  EXPECT_EQ(copy->extra, Any(Race::Orc));
  EXPECT_EQ(copy->c, 3);
}

TEST_F(TaggedValues, DamagedNamesAndCountsFail) {
  struct Case {
    std::function<void(IOutputStream&)> put;
    const char* failure;
  };
  // Returns a writer for the start of an object: tag 100, the type name, one field name and that
  // field's tag. The arguments are captured by copy, since the writer runs after this call has
  // ended.
  auto object = [](const char* type, const char* field, DataType tag) {
    return [=](IOutputStream& output) {
      output.PutU8(100);
      output.PutUTF(type);
      output.PutUTF(field);
      output.PutU8(static_cast<uint8_t>(tag));
    };
  };
  // The list claims INT32_MAX elements and then stops, so it must fail at the end of the bytes.
  for (const Case& test : {
           Case{object("Samples.Door", ".", DataType::NA), "Can not resolve type : Samples.Door"},
           Case{object("System.Int32", ".", DataType::NA), "OBJ type is IsPrimitive : System.Int32"},
           Case{object("Samples.Note", "a", DataType::NA), "Can not read field 'a' in 'Samples.Note'"},
           Case{object("Samples.Note", "z", DataType::NA), "Can not read field 'z' in 'Samples.Note'"},
           Case{[](IOutputStream& output) {
                  output.PutU8(102);
                  output.PutUTF("QuarnCore.ArrayList`1[[System.Int32]]");
                  output.PutUTF("System.Int32");
                  output.PutS32(INT32_MAX);
                },
                "EOF of stream"},
           Case{[](IOutputStream& output) {
                  output.PutU8(101);
                  output.PutUTF("System.Int32[,]");
                  output.PutUTF("System.Int32");
                  // Seven elements are announced for an array of rank 2, but its sides 2 and 3
                  // make 6.
                  for (const int32_t number : {7, 2, 2, 3}) output.PutS32(number);
                },
                "Array size mismatch : 7"},
       }) {
    Wires bytes(&registry);
    test.put(bytes.output);
    EXPECT_EQ(FailureOf([&] { bytes.Rewound().GetData(); }), test.failure);
  }
}

TEST_F(TaggedValues, NestOnlySoDeep) {
  // Each round opens a list of one element, and the next list is that element. Reading goes one
  // level deeper each time, so the limit must stop it before the call stack runs out.
  for (int i = 0; i < 100'000; ++i) {
    wires.output.PutU8(102);
    wires.output.PutUTF("QuarnCore.ArrayList`1[[System.Object]]");
    wires.output.PutUTF("System.Object");
    wires.output.PutS32(1);
  }
  EXPECT_EQ(FailureOf<IOError>([&] { wires.Rewound().GetData(); }), "Nesting overflow : > 500");
}

TEST_F(TaggedValues, ARepeatedKeyFailsUnderItsTagOnly) {
  // Puts the key 1 with the value 2. Calling it twice gives the same entry again.
  auto entry = [](IOutputStream& output) {
    output.PutData(1);
    output.PutData(2);
  };
  wires.output.PutU8(103);
  wires.output.PutUTF("QuarnCore.HashMap`2[[System.Int32],[System.Int32]]");
  wires.output.PutUTF("System.Int32");
  wires.output.PutUTF("System.Int32");
  wires.output.PutS32(2);
  entry(wires.output);
  entry(wires.output);
  EXPECT_NE(FailureOf<DuplicateKeyError>([&] { wires.Rewound().GetData(); }), "");

  Wires map;
  // Without a tag the count goes through PutCount, not PutS32, and the repeated key is merged into
  // one entry instead of failing.
  map.output.PutCount(2);
  entry(map.output);
  entry(map.output);
  // The extra parentheses keep the macro from splitting its argument at the comma between the
  // template arguments.
  EXPECT_EQ((map.Rewound().GetDataMap<int32_t, int32_t>()->Count()), 1);
}

}  // namespace
}  // namespace QuarnCore::IO
