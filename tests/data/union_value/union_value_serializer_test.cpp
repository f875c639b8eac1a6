/*
 * Checks three ways of storing a UnionValue: as stream bytes, as maps and arrays taken from
 * described objects, and as members of a keyed archive. BytesOf pins the exact form and Travel
 * checks that reading restores a value. The object tests go through Serialize and Deserialize,
 * where the target type decides how a value is converted. Several checks fix what is lost or
 * refused on the way.
 */
#include "data/union_value/union_value_serializer.h"

#include <gtest/gtest.h>

#include "core/numbers/decimal.h"
#include "core/text/encoding.h"
#include "data/samples.h"
#include "data/union_value/union_value_archive.h"
#include "io/memory_streams.h"

namespace QuarnCore {
namespace {

using namespace Samples;
using Value = UnionValue;

// With groups set, numbers take a variable length; the flag belongs to the stream, so a reader
// would need the same setting.
std::string BytesOf(const Value& value, bool groups = false) {
  IO::MemoryOutputStream output;
  output.USE_VLQ = groups;
  UnionValueSerializer::WriteToStream(output, value);
  return CUtils::BinToHex(output.Buffer()->ToArray()).value();
}

// Writes and reads with the default number form and expects the reader to stop exactly at the end.
Value Travel(const Value& value) {
  IO::MemoryOutputStream output;
  UnionValueSerializer::WriteToStream(output, value);
  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), nullptr);
  const Value read = UnionValueSerializer::ReadFromStream(input);
  EXPECT_EQ(input.Position(), input.Length());
  return read;
}

TEST(UnionValueSerializerTest, StreamForm) {
  // The length -1, which marks an absent array or map.
  const std::string none = "FFFFFFFF";
  // The array comes first, then the map, then the type code with its content. Elements, keys and
  // values repeat this form inside, so a plain value starts with two absent lengths.
  EXPECT_EQ(BytesOf(Value()), none + none + "00");
  EXPECT_EQ(BytesOf(Value(), true), "030300");
  // A plain 5 is held as a 64-bit integer and takes eight bytes; the boxed int keeps its own code
  // and takes four.
  EXPECT_EQ(BytesOf(5), none + none + "080500000000000000");
  EXPECT_EQ(BytesOf(Value::Create(Any(5))), none + none + "0605000000");
  Value array = Value::NewArray();
  array.SetElement(0, true);
  EXPECT_EQ(BytesOf(array), "01000000" + none + none + "0F01" + none + "00");
  Value map = Value::NewMap();
  map.SetElement("a", 1);
  EXPECT_EQ(BytesOf(map), none + "01000000" + none + none + "0B01006100" + none + none + "080100000000000000" + "00");

  map.SetElement("list", array);
  map.SetElement(Value::Null, DateTime(2020, 1, 2));
  EXPECT_TRUE(Travel(map).DeepEquals(map));
  EXPECT_EQ(Travel(array).Arr()->Count(), 1);
  // Time spans are stored in whole milliseconds of 10,000 ticks, so 15,000 ticks come back as
  // 10,000.
  EXPECT_EQ(Travel(TimeSpan(15'000)), Value(TimeSpan(10'000)));
  // The text beside the content is not stored, and objects and decimals, checked next, come back
  // as null.
  EXPECT_EQ(Travel(Value(Any(1), "text")), Value::Create(Any(1)));
  EXPECT_TRUE(Travel(Value::Create(Any(New<Skill>()))).IsNull());
  EXPECT_TRUE(Travel(Value::Create(Any(Decimal(1)))).IsNull());
  EXPECT_EQ(Travel(Element::Ice), Value(Element::Ice));
}

TEST(UnionValueSerializerTest, DamagedStreams) {
  Value deep = 1;
  // Wraps the value in 600 arrays, deeper than the writer accepts; the error comes on writing,
  // before a stream exists that could not be read.
  for (int i = 0; i < 600; ++i) {
    Value outer = Value::NewArray();
    outer.SetElement(0, deep);
    deep = outer;
  }
  EXPECT_THROW(BytesOf(deep), IOError);
  for (const char* hex : {"FF", "FFFF0000", "01000000", "FFFFFFFFFFFF0000FFFFFFFF"}) {
    IO::MemoryOutputStream output;
    // Two hex digits make one byte, hence half the length of the text.
    output.PutRawData(CUtils::HexToBin(hex), 0, static_cast<int32_t>(strlen(hex) / 2));
    output.SetPosition(0);
    IO::MemoryInputStream input(output.Buffer(), nullptr);
    EXPECT_THROW(UnionValueSerializer::ReadFromStream(input), IOError) << hex;
  }
}

TEST(UnionValueSerializerTest, ObjectsComeApartAndTogether) {
  auto hero = New<Hero>();
  hero->ID = 5;
  hero->Kind = Element::Ice;
  hero->Skills = New<ArrayList<Ref<Skill>>>();
  hero->Skills->Add(New<Skill>());
  hero->Names = New<HashMap<int32_t, Text>>();
  hero->Names->Put(7, "seven");
  hero->Levels = New<Array<int32_t>>(Array<int32_t>{1, 2});
  const Value value = UnionValueSerializer::Serialize(Any(hero));
  // Members keep their exact number type: the ID is a boxed int, which is not equal to a plain 5.
  EXPECT_EQ(value["ID"], Value::Create(Any(5)));
  EXPECT_EQ(value["Skills"][0]["Name"], "unnamed");
  EXPECT_TRUE(value["Main"].IsNull());

  const auto copy = UnionValueSerializer::Deserialize<Ref<Hero>>(value);
  EXPECT_EQ(copy->ID, 5);
  EXPECT_EQ(copy->Kind, Element::Ice);
  EXPECT_EQ((*copy->Skills)[0]->Name, "unnamed");
  EXPECT_EQ(copy->Names->At(7), "seven");
  EXPECT_EQ(*copy->Levels, *hero->Levels);

  // Passing in the content of a finished value gives an equal value, so serializing twice does no
  // harm.
  EXPECT_EQ(UnionValueSerializer::Serialize(value.Value()), value);

  // With a keep type, and for an object that holds itself, the value holds the object.
  const Type* keep[] = {&TypeOf<Skill>()};
  // The keep type is Skill and the object is a Hero, so derived types are kept whole too.
  EXPECT_EQ(UnionValueSerializer::Serialize(Any(hero), keep).Value(), Any(hero));
  EXPECT_EQ(UnionValueSerializer::Deserialize(Value::Create(Any(hero)), TypeOf<Skill>(), keep), Any(hero));
  // The hero now holds itself; taking it apart would not end, so Main keeps the object as it is.
  hero->Main = hero;
  EXPECT_EQ(UnionValueSerializer::Serialize(Any(hero))["Main"].Value(), Any(hero));
  // Opens the ring again, so that the hero no longer holds itself.
  hero->Main = nullptr;
}

TEST(UnionValueSerializerTest, TargetsOfOtherKinds) {
  const auto read = [](const Value& value, const Type& type) { return UnionValueSerializer::Deserialize(value, type); };
  Value map = Value::NewMap();
  map.SetElement("ID", 5.5);
  map.SetElement("Kind", "Storm");
  const auto skill = UnionValueSerializer::Deserialize<Ref<Skill>>(map);
  // 5.5 rounds to 6, the text "Storm" becomes the enum value, and Name, missing in the map, keeps
  // the default of a new Skill.
  EXPECT_EQ(skill->ID, 6);
  EXPECT_EQ(skill->Kind, Element::Storm);
  EXPECT_EQ(skill->Name, "unnamed");

  // What null becomes depends on the target: 0 for an int, the text "null" for a string, null for
  // an object and an error for bool.
  EXPECT_EQ(read(Value(), TypeOf<int32_t>()), Any(0));
  EXPECT_EQ(read(Value(), TypeOf<std::string>()), Any("null"));
  EXPECT_TRUE(read(Value(), TypeOf<Skill>()).IsNull());
  // A map where a number is wanted gives null, but a map for a list, or an array for a map,
  // throws.
  EXPECT_TRUE(read(map, TypeOf<int32_t>()).IsNull());
  EXPECT_EQ(read(Value::Create(Any(UINT64_MAX)), TypeOf<uint64_t>()), Any(UINT64_MAX));
  EXPECT_EQ(read(5, TypeOf<Decimal>()), Any(Decimal(5)));
  EXPECT_EQ(UnionValueSerializer::Serialize(Any(Decimal(0.5))).Value(), Any(Decimal(0.5)));
  EXPECT_THROW(read(Value(), TypeOf<bool>()), InvalidOperationError);
  EXPECT_THROW(read(1, TypeOf<bool>()), InvalidCastError);
  EXPECT_THROW(read(map, TypeOf<ArrayList<int32_t>>()), InvalidDataError);
  EXPECT_THROW(read(Value::NewArray(), TypeOf<HashMap<int32_t, Text>>()), InvalidDataError);
}

TEST(UnionValueSerializerTest, KeyedArchives) {
  Value map = Value::NewMap();
  map.SetElement("a", Value::Create(Any(1)));
  for (const Value& value : {Value(), Value(5), Value(Any(true), "text"), Value(Element::Ice), map}) {
    KeyedArchive archive;
    WriteMembers(value, archive);
    const Value read = ReadValueMembers(archive);
    // Compares the content alone, because the text "text" of the third value also counts when
    // whole values are compared.
    EXPECT_EQ(read.Value(), value.Value());
  }
  KeyedArchive archive;
  // Map and array members go into one archive and are read back separately, so their names must
  // not clash.
  WriteMembers(*map.Map(), archive);
  WriteMembers(UnionValueArray(), archive);
  EXPECT_TRUE(Value(ReadMapMembers(archive)).DeepEquals(map));
  EXPECT_EQ(ReadArrayMembers(archive)->Count(), 0);
  archive.Put("TypeCode", 12);
  EXPECT_THROW(ReadValueMembers(archive), InvalidDataError);
}

}  // namespace
}  // namespace QuarnCore
