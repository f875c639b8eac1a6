/*
 * Checks how objects, optional values, enumerations, XML text and binary messages pass through the
 * binary streams. An object starts with a head, its id or, after a zero id, its type name, from
 * which the reader picks the class to make. Writer and reader share one buffer and one position,
 * so a test writes first and calls Rewound before reading; further reads continue where the last
 * one stopped and must follow the order of writing.
 */
#include <gtest/gtest.h>

#include "io/binary_message.h"
#include "io/files/xml_objects.h"
#include "io/helpers.h"
#include "io/samples.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::IO {
namespace {

using namespace Samples;

class Objects : public testing::Test {
 protected:
  Registry registry;
  Wires wires{&registry};
};

TEST_F(Objects, TravelWithTheIdOfTheirOwnType) {
  auto hero = New<Hero>();
  hero->id = 7;
  hero->name = "Ütz";
  hero->race = Race::Orc;
  hero->skills = New<ArrayList<int32_t>>(ArrayList<int32_t>{3, 4});
  hero->bags = New<HashMap<int32_t, Ref<Hero::Bag>>>();
  hero->bags->Put(9, New<Hero::Bag>(Hero::Bag{New<Record>(), nullptr}));
  // A null list, an empty list and a list with a null element are three different cases, and each
  // has to come back as it was.
  hero->bags->Put(8, nullptr);
  hero->bags->Put(7, New<Hero::Bag>());
  hero->ally = New<Hero>();
  hero->born = DateTime(2020, 1, 2);
  hero->cached = 5;
  wires.output.PutObj(hero);

  // Asks for the base class and still gets a Hero, since the head decides.
  const auto copy = As<Hero>(wires.Rewound().GetObj<Record>());
  ASSERT_TRUE(copy);
  EXPECT_TRUE(wires.IsReadWhole());
  EXPECT_EQ(copy->id, 7);
  EXPECT_EQ(copy->name, "Ütz");
  EXPECT_EQ(copy->race, Race::Orc);
  EXPECT_EQ(*copy->skills, *hero->skills);
  EXPECT_EQ(copy->bags->Count(), 3);
  EXPECT_EQ((*copy->bags->At(9))[1], nullptr);
  EXPECT_EQ(copy->bags->At(8), nullptr);
  EXPECT_EQ(copy->bags->At(7)->Count(), 0);
  EXPECT_EQ(&copy->ally->RuntimeType(), &TypeOf<Hero>());
  EXPECT_EQ(copy->born, hero->born);
  // The 5 set above does not travel; the copy has the initial value.
  EXPECT_EQ(copy->cached, 0);
}

TEST_F(Objects, HeadsAreExact) {
  registry.SetUseVLQ(true);
  // The fixture gave the registry to the wires before the switch above, so it is handed over
  // again.
  wires.output.SetFactory(&registry);
  wires.output.PutObj(New<Record>());
  wires.output.PutObj(Ref<Record>());
  // The id 0x1234 stands low byte first, followed by four bytes for the record's id and two for
  // its name. The null object is a head of four FF. With VLQ on, the heads keep their four bytes.
  EXPECT_EQ(wires.Written(), "34 12 00 00 00 00 00 00 FF FF FF FF FF FF");
}

TEST_F(Objects, ThatWriteThemselvesDoSoBetweenTheirHooks) {
  auto signal = New<Signal>();
  signal->serial = 1;
  signal->first = 2;
  signal->second = 3;
  wires.output.PutExt(signal);
  // After the head 0xAA00 come the serial in one byte, second before first, a null head for next,
  // and EE as the last byte.
  EXPECT_EQ(wires.Written(), "00 AA 00 00 01 03 00 00 00 02 00 00 00 FF FF FF FF EE");

  const auto offered = New<Signal>();
  // An offered object of the right class is filled and handed back instead of a new one.
  const auto read = wires.Rewound().GetExt<Event>(offered);
  EXPECT_EQ(read, offered);
  EXPECT_EQ(offered->second, 3u);
  EXPECT_EQ(offered->serial, 1u);
  // The head stands for a Signal, so an offered Event does not fit and the result is of another
  // class.
  EXPECT_NE(wires.Rewound().GetExt<Event>(New<Event>())->RuntimeType().FullName(), "Samples.Event");
}

TEST_F(Objects, WithoutAnIdTravelWithTheirName) {
  auto event = New<Event>();
  event->first = 9;
  wires.output.PutObj(event);
  // Six bytes make 17 characters of hex text: the zero id, then 13 as the length of
  // "Samples.Event".
  EXPECT_EQ(wires.Written().substr(0, 17), "00 00 00 00 0D 00");
  EXPECT_EQ(wires.Rewound().GetObj<Event>()->first, 9);  // the place tells the type

  // The reads below do not ask for the exact class, so the name has to be looked up and the module
  // must be registered first.
  Reflection::ReflectionUtil::RegistAssembly(kModule);
  EXPECT_EQ(As<Event>(wires.Rewound().GetObjAny())->first, 9);
  EXPECT_EQ(As<Event>(wires.Rewound().GetObj<ISerializable>())->first, 9);
}

TEST_F(Objects, OnlyFittingKnownTypesAreMade) {
  struct Head {
    int32_t id;
    const char* name;
    const char* failure;
  };
  // The first id is one above that of Record. The second is -2, because -1 already means null.
  for (const Head& head : {
           Head{4660 + 1, nullptr, "Can Not Resolve Message : 0x1235 : Last Resolved = "},
           Head{-2, nullptr, "Can Not Resolve Message : 0xFFFFFFFE : Last Resolved = "},
           Head{0, nullptr, "Can Not Resolve Type Name : "},
           Head{0, "Samples.Door", "Can not resolve type : Samples.Door"},
           Head{0, "No.Such", "Can not resolve type : No.Such"},
       }) {
    // New wires for each head keep the text behind "Last Resolved =" empty.
    Wires bytes(&registry);
    bytes.output.PutS32(head.id);
    bytes.output.PutUTF(Text(head.name ? Text(head.name) : std::nullopt));
    EXPECT_EQ(FailureOf([&] { bytes.Rewound().GetObjAny(); }), head.failure);
  }
  wires.output.PutObj(New<Record>());
  EXPECT_NE(FailureOf<InvalidCastError>([&] { wires.Rewound().GetObj<Hero>(); }), "");
  EXPECT_NE(FailureOf<InvalidCastError>([&] { wires.Rewound().GetExtAny(); }), "");
  // The head was resolved before the cast failed, so it is remembered all the same.
  EXPECT_EQ(wires.input.LastResolvedHead(), "Samples.Record");
  EXPECT_EQ(FailureOf<IOError>([&] { wires.output.PutObj(New<Door>()); }), "Can Not Encode Message : Samples.Door");
}

TEST_F(Objects, NestOnlySoDeep) {
  Ref<Signal> chain;
  for (int i = 0; i < 20; ++i) {
    auto outer = New<Signal>();
    outer->next = chain;
    chain = outer;
  }
  wires.output.PutObj(chain);
  EXPECT_TRUE(wires.Rewound().GetObjAny());
  // The chain is 20 signals deep and fails by one level. Without its first signal it is 19 deep
  // and just fits, as the last write shows.
  wires.input.NESTING_LIMIT = 19;
  EXPECT_EQ(FailureOf<IOError>([&] { wires.Rewound().GetObjAny(); }), "Nesting overflow : > 19");
  wires.output.NESTING_LIMIT = 19;
  EXPECT_EQ(FailureOf<IOError>([&] { wires.output.PutObj(chain); }), "Nesting overflow : > 19");
  EXPECT_EQ(FailureOf([&] { wires.output.PutObj(chain->next); }), "") << "a failure leaves no level behind";

  // A million heads, one inside the other.
  Wires heads(&registry);
  // Each round writes 13 bytes: the id of Signal, its serial, and eight zero bytes for its two
  // numbers. The id of the next round then lies where next is read.
  for (int i = 0; i < 1'000'000; ++i) {
    heads.output.PutS32(0xAA00);
    heads.output.PutU8(0);
    heads.output.PutS64(0);
  }
  EXPECT_EQ(FailureOf<IOError>([&] { heads.Rewound().GetObjAny(); }), "Nesting overflow : > 500");
}

TEST_F(Objects, FlagsGoBeforeOptionalValues) {
  auto put = [](IOutputStream& output, const Ref<Record>& value) { output.PutS32(value->id); };
  auto get = [](IInputStream& input, const Ref<Record>& value) { value->id = input.GetS32(); };
  auto record = New<Record>();
  record->id = 5;
  wires.output.TryPutObj(record, put);
  wires.output.TryPutObj(Ref<Record>(), put);
  wires.output.PutFlag(false, [](IOutputStream&) { ADD_FAILURE(); });
  wires.output.TryPutStruct(std::optional(Point{1, 2}));
  // The flag 01 and the id 5 are followed by one zero byte for the null record and one for the
  // false flag.
  EXPECT_EQ(wires.Written().substr(0, 20), "01 05 00 00 00 00 00");
  EXPECT_EQ(wires.Rewound().TryGetObj<Record>(get)->id, 5);
  // The flag read here is zero, so the result is null even though a record was passed in.
  EXPECT_EQ(wires.input.Decode(record, [](const Ref<Record>&, IInputStream&) {}), nullptr);
  EXPECT_FALSE(wires.input.GetFlag([](IInputStream&) { ADD_FAILURE(); }));
  EXPECT_EQ(wires.input.TryGetStruct<Point>(), (Point{1, 2}));
}

TEST_F(Objects, EnumerationsAndSpansKeepTheirRange) {
  enum class Small : int8_t { A };
  wires.output.PutEnum8(Race::Orc);
  // The refused value must leave no byte behind, or the reads below would be out of step.
  EXPECT_NE(FailureOf<OverflowError>([&] { wires.output.PutEnum8(Race::Far); }), "");
  wires.output.PutEnum32(Race::Far);
  wires.output.PutEnum8(Any(Race::Far));  // whose low byte is 0
  wires.output.PutU8(200);
  wires.output.PutU64(922337203685477);
  EXPECT_EQ(wires.Rewound().GetEnum8<Race>(), Race::Orc);
  EXPECT_EQ(wires.input.GetEnum32<Race>(), Race::Far);
  // The write through Any does not check the range: it keeps the low byte 0, which reads as Human.
  EXPECT_EQ(wires.input.GetEnum8<Race>(), Race::Human);
  // 200 is above 127, the top of int8_t, and is refused instead of wrapping to -56.
  EXPECT_NE(FailureOf<OverflowError>([&] { wires.input.GetEnum8<Small>(); }), "");
  EXPECT_NE(FailureOf<OverflowError>([&] { wires.input.GetTimeSpan(); }), "");
}

TEST_F(Objects, XmlTextComesFromAbove) {
  // Simple converters take the place of real XML. The first puts the root name in front of the
  // text, so the result shows which name the stream passed.
  XmlObjects::Install([](const Any& data, std::string_view root) { return std::string(root) + data.As<std::string>(); },
                      [](std::string_view xml, const Type&) { return Any(xml); });
  wires.output.PutXmlObject("ü");
  wires.output.PutXmlObject(Any());
  wires.output.PutS32(0);
  EXPECT_EQ(wires.Rewound().GetXmlObject(TypeOf<std::string>()), Any("rootü"));
  EXPECT_TRUE(wires.input.GetXmlObject(TypeOf<std::string>()).IsNull());
  // A zero written by hand reads as null, just like the null value before it.
  EXPECT_TRUE(wires.input.GetXmlObject(TypeOf<std::string>()).IsNull());
  // The converters are installed for the whole process, so they are taken out again.
  XmlObjects::Install(nullptr, nullptr);
}

TEST_F(Objects, BinaryMessagesKeepTheirBytes) {
  const auto array = New<ByteArray>(ByteArray{0, 1, 2, 3, 4, 5});
  const BinaryMessage view = BinaryMessage::FromSegment(7, {array, 2, 3});
  EXPECT_EQ(BinaryMessage::FromSegment(7, {array, 0, 6}).ToArray(), array);
  EXPECT_EQ(*view.ToArray(), (ByteArray{2, 3, 4}));
  EXPECT_EQ(view.ToString(), "Route=7");
  // A message with a route alone is null, while an empty array still counts as data.
  EXPECT_TRUE(BinaryMessage::FromRoute(7).IsNull());
  EXPECT_TRUE(BinaryMessage::FromSegment(7, {New<ByteArray>(), 0, 0}).HasData());

  wires.output.EncodeBinaryMessage(view);
  // The view wrote 2, 3, 4. Two bytes from offset 1 are 3 and 4, and the position stays at 3.
  const BinaryMessage copy = wires.input.DecodeBinaryMessage(8, 1, 2);  // from the whole buffer, whatever was read
  EXPECT_EQ(wires.buffer.Position(), 3);
  // Overwrites the 3 in the buffer; the message still has it, so it holds its own bytes.
  wires.buffer.GetBuffer()->begin()[1] = 99;
  EXPECT_EQ(*copy.ToArray(), (ByteArray{3, 4}));
  EXPECT_NE(FailureOf<ArgumentError>([&] { wires.input.DecodeBinaryMessage(8, 250, 20); }), "");

  Wires whole;
  BinaryMessage::FromRoute(7).WriteExternal(whole.output);
  // The route takes four bytes, and a count of -1 marks missing data, so it is not read back as an
  // empty array.
  EXPECT_EQ(whole.Written(), "07 00 00 00 FF FF FF FF");
  BinaryMessage read;
  read.ReadExternal(whole.Rewound());
  EXPECT_TRUE(read.HasRoute() && read.IsNull());
}

}  // namespace
}  // namespace QuarnCore::IO
