/*
 * Writes collections through one stream and reads them back from the same buffer, in fixed and
 * varying integer forms. The tests fix how none differs from empty, when a count is refused, what
 * filling an existing collection does, and how elements travel with a head, without one, in place
 * or behind a flag. Rewound starts again at the first byte, while wires.input carries on where the
 * last read ended.
 */
#include <gtest/gtest.h>

#include "io/helpers.h"
#include "io/samples.h"

namespace QuarnCore::IO {
namespace {

using namespace Samples;
using Numbers = ArrayList<int32_t>;

// The two methods are not virtual and there is no base class, yet the structure can still travel
// by its own body of one byte.
struct Status {
  uint8_t id = 0;
  void WriteExternal(IOutputStream& output) const { output.PutU8(id); }
  void ReadExternal(IInputStream& input) { id = input.GetU8(); }
  template <class D>
  static void Describe(D& d) {
    d.Struct("Samples.Status");
  }
};

class Collections : public testing::Test {
 protected:
  // Declared before wires, which keep its address, so it is built first and destroyed last.
  Registry registry;
  Wires wires{&registry};
};

TEST_F(Collections, NoneIsNotEmpty) {
  for (const bool vlq : {false, true}) {
    Wires bytes;
    bytes.output.USE_VLQ = bytes.input.USE_VLQ = vlq;
    bytes.output.PutList(Ref<Numbers>(), &IOutputStream::PutS32);
    bytes.output.PutList(New<Numbers>(), &IOutputStream::PutS32);
    // None is written as the count -1 and empty as 0. With varying integers, none becomes the
    // single byte 03.
    EXPECT_EQ(bytes.Written(), vlq ? "03 00" : "FF FF FF FF 00 00 00 00");
    EXPECT_EQ(bytes.Rewound().GetList<int32_t>(&IInputStream::GetS32), nullptr);
    EXPECT_EQ(bytes.input.GetList<int32_t>(&IInputStream::GetS32)->Count(), 0);
  }
}

TEST_F(Collections, CountsAreCheckedBeforeAnything) {
  wires.output.ARRAY_LIMIT = wires.input.ARRAY_LIMIT = 3;
  const auto list = New<Numbers>(Numbers{1, 2, 3});
  wires.output.PutList(list, &IOutputStream::PutS32);
  list->Add(4);
  EXPECT_EQ(FailureOf<IOError>([&] { wires.output.PutList(list, &IOutputStream::PutS32); }),
            "Collection overflow : 4 > 3");
  // The first list took 4 bytes of count and 3 * 4 of numbers. The refused one must not add even
  // its count.
  EXPECT_EQ(wires.buffer.Length(), 16);
  for (const auto& [count, failure] :
       {std::pair{4, "Collection overflow : 4 > 3"}, {-2, "Collection count below zero : -2"}}) {
    Wires bytes;
    bytes.input.ARRAY_LIMIT = 3;
    // The input holds a count and nothing else, so an error about the count, not about the end of
    // the stream, shows that it is checked before any element is read.
    bytes.output.PutS32(count);
    EXPECT_EQ(FailureOf<IOError>([&] { bytes.Rewound().GetUTFArray(); }), failure);
    Numbers filled;
    EXPECT_EQ(FailureOf<IOError>([&] { bytes.Rewound().GetList<int32_t>(&IInputStream::GetS32, filled); }), failure);
  }
}

TEST_F(Collections, FillFormsAddToWhatIsThere) {
  wires.output.PutList(New<Numbers>(Numbers{2, 3, 4}), &IOutputStream::PutS32);
  wires.output.PutCount(-1);
  Numbers filled{1};
  EXPECT_EQ(wires.Rewound().GetList<int32_t>(&IInputStream::GetS32, filled), 3);
  // The result is the count as read, so none gives -1 and leaves the collection alone.
  EXPECT_EQ(wires.input.GetList<int32_t>(&IInputStream::GetS32, filled), -1);
  EXPECT_EQ(filled, (Numbers{1, 2, 3, 4}));
}

TEST_F(Collections, ARepeatedKeyKeepsTheLaterValueAtTheFirstPlace) {
  wires.output.PutCount(3);
  // The pairs are 5=50, 6=60 and 5=51. The last one replaces the value but doesn't move key 5
  // behind key 6.
  for (const int32_t number : {5, 50, 6, 60, 5, 51}) wires.output.PutS32(number);
  const auto map = wires.Rewound().GetMap<int32_t, int32_t>(&IInputStream::GetS32, &IInputStream::GetS32);
  EXPECT_EQ(map->Count(), 2);
  EXPECT_EQ(map->begin()->Key, 5);
  EXPECT_EQ(map->begin()->Value, 51);
}

TEST_F(Collections, ObjectsWithAndWithoutHeads) {
  auto signal = New<Signal>();
  signal->first = 4;
  const auto list = New<ArrayList<Ref<Signal>>>(ArrayList<Ref<Signal>>{signal, nullptr});
  wires.output.PutListAny(list);
  EXPECT_EQ((*wires.Rewound().GetListAny<Event>())[0]->first, 4);
  EXPECT_EQ((*wires.Rewound().GetListAny<Signal>())[1], nullptr);
  Wires others(&registry);
  others.output.PutListAny(New<ArrayList<Ref<Event>>>(ArrayList<Ref<Event>>{signal, New<Event>()}));
  // The second element is a plain Event and the first a Signal, so the declared element type is
  // checked against what was really stored.
  EXPECT_NE(FailureOf<InvalidCastError>([&] { others.Rewound().GetListAny<Siren>(); }), "");

  // Without an id, only its name tells what an element is.
  auto siren = New<Siren>();
  siren->first = 5;
  Wires named(&registry);
  named.output.PutListAny(New<ArrayList<Ref<Siren>>>(ArrayList<Ref<Siren>>{siren}));
  EXPECT_EQ((*named.Rewound().GetListAny<Siren>())[0]->first, 5);
  EXPECT_EQ(FailureOf<InvalidCastError>([&] { named.Rewound().GetListAny<Signal>(); }),
            "Unable to cast object of type 'Samples.Siren' to type 'Samples.Signal'.");

  Wires bodies(&registry);
  // Without heads there is no way to mark an element as none, so the null has to be refused.
  EXPECT_NE(FailureOf<NullReferenceError>([&] { bodies.output.PutExtListNoHead(list); }), "");
  list->RemoveAt(1);
  // Drops whatever the failed attempt wrote before it met the null, or the length below would be
  // wrong.
  bodies.buffer.SetLength(0);
  bodies.output.PutExtListNoHead(list);
  // Four bytes for the count and 14 for the body of the one signal.
  EXPECT_EQ(bodies.buffer.Length(), 4 + 14);
  EXPECT_EQ((*bodies.Rewound().GetExtArrayNoHead<Signal>())[0]->first, 4);
}

TEST_F(Collections, StructuresTravelInPlace) {
  const auto array = New<Array<Status>>(Array<Status>{{3}, {4}});
  wires.output.PutStructArrayNoHead(array);
  wires.output.PutStructList(New<ArrayList<Point>>(ArrayList<Point>{{1, 2}}));
  // Two statuses take a count and one byte each. The point follows its own count and 08 00, as the
  // floats 1 and 2 in eight bytes.
  EXPECT_EQ(wires.Written(), "02 00 00 00 03 04 01 00 00 00 08 00 00 00 80 3F 00 00 00 40");
  EXPECT_EQ((*wires.Rewound().GetStructArrayNoHead<Status>())[1].id, 4);
  EXPECT_EQ((*wires.input.GetStructList<Point>())[0], (Point{1, 2}));
}

TEST_F(Collections, FlaggedElementsMayBeNone) {
  auto put = [](const Ref<Record>& value, IOutputStream& output) { output.PutS32(value->id); };
  auto get = [](const Ref<Record>& value, IInputStream& input) { value->id = input.GetS32(); };
  wires.output.EncodeList(New<Hero::Bag>(Hero::Bag{New<Record>(), nullptr, New<Record>()}), put);
  int created = 0;
  const auto list = wires.Rewound().DecodeList<Record>([&] { return ++created, New<Record>(); }, get);
  // The factory runs for the none in the middle too, so its calls don't tell how many objects the
  // list holds.
  EXPECT_EQ(created, 3);
  EXPECT_EQ((*list)[1], nullptr);
  EXPECT_TRUE((*list)[2]);
}

}  // namespace
}  // namespace QuarnCore::IO
