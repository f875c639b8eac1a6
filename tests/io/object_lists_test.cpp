#include <gtest/gtest.h>

#include "files/temp_directory.h"
#include "io/files/file_stream.h"
#include "io/helpers.h"
#include "io/samples.h"
#include "reflection/access/reflection_util.h"

// Neighbours of one class take a shorter way through the streams than single objects, with the same outcome.
namespace QuarnCore::IO {
namespace {

using namespace Samples;
using Items = ArrayList<Ref<ISerializable>>;
using Records = ArrayList<Ref<Record>>;

template <class T>
Ref<Record> Named(int32_t id) {
  auto record = New<T>();
  record->id = id;
  record->name = std::string(id % 40, 'n');
  return record;
}

// Runs that end at a derived class, at none, at objects with hooks or without an id, and at the end of the list.
Ref<Items> Mixed(int32_t rounds) {
  auto items = New<Items>();
  for (int32_t i = 0; i < rounds; ++i) {
    auto hero = StaticCast<Hero>(Named<Hero>(i));
    hero->bags = New<HashMap<int32_t, Ref<Records>>>();
    hero->bags->Put(1, New<Records>(Records{Named<Record>(i), Named<Hero>(i), Named<Hero>(i + 1)}));
    items->AddRange(Items{Named<Record>(i), Named<Record>(i + 1), hero, hero, nullptr, hero, New<Signal>(),
                          New<Signal>(), Named<Record>(i), New<Event>()});
  }
  items->AddRange(Items{Named<Record>(1), Named<Record>(2)});
  return items;
}

// What the streams of the process count of the sample classes while `act` runs.
template <class F>
std::vector<int64_t> Counted(const F& act) {
  const auto now = [] {
    std::vector<int64_t> sums;
    for (const Type* type : {&TypeOf<Record>(), &TypeOf<Hero>(), &TypeOf<Signal>()}) {
      const auto info = StatisticsMessageInfo::Of(*type);
      sums.push_back(info.sendCount + info.recvCount);
      sums.push_back(info.sendBytes + info.recvBytes);
    }
    return sums;
  };
  const auto before = now();
  act();
  auto sums = now();
  for (size_t i = 0; i < sums.size(); ++i) sums[i] -= before[i];
  return sums;
}

class ObjectLists : public testing::Test {
 protected:
  ObjectLists() { wires.output.Statistics = wires.input.Statistics = true; }

  Registry registry;
  Wires wires{&registry};
};

TEST_F(ObjectLists, TravelAndCountAsTheirObjectsDoOneByOne) {
  Reflection::ReflectionUtil::RegistAssembly(kModule);
  const auto items = Mixed(300);  // the memory grows and the file's window moves inside of runs
  const auto single = Counted([&] { wires.output.PutListAny(items); });
  ASSERT_EQ(single[0], 300 * 6 + 2);

  const TempDirectory folder;
  FileStream file(folder.path + "items", FileStream::Access::Create);
  MemoryStream memory;
  for (Stream* stream : std::initializer_list<Stream*>{&memory, &file}) {
    OutputStream output(stream, &registry);
    InputStream input(stream, &registry);
    output.Statistics = input.Statistics = true;
    EXPECT_EQ(Counted([&] { Wire<Ref<Items>>::Put(output, items); }), single);
    stream->SetPosition(0);
    EXPECT_TRUE(std::ranges::equal(*IOUtil::ReadExpect(*stream, stream->Length()), wires.buffer.Bytes()));

    stream->SetPosition(0);
    Ref<Items> read;
    EXPECT_EQ(Counted([&] { Wire<Ref<Items>>::Get(input, read); }), single);
    Wires again(&registry);
    again.output.PutListAny(read);
    EXPECT_TRUE(std::ranges::equal(again.buffer.Bytes(), wires.buffer.Bytes()));

    output.Statistics = false;
    EXPECT_EQ(Counted([&] { Wire<Ref<Items>>::Put(output, items); }), std::vector<int64_t>(single.size()));
  }
}

TEST_F(ObjectLists, AreCopiedAsTheirObjectsAreOneByOne) {
  const auto items = Mixed(2);
  const auto copy = CloneUtils::CloneList(registry, items);
  Wires again(&registry);
  wires.output.PutListAny(items);
  again.output.PutListAny(copy);
  EXPECT_EQ(again.Written(), wires.Written());
  for (const auto& item : *copy) EXPECT_TRUE(!item || !items->Contains(item));

  registry.SetNestingLimit(1);  // heroes hold records
  const auto heroes = New<Items>(Items{(*items)[2]});
  EXPECT_EQ(FailureOf<IOError>([&] { CloneUtils::CloneList(registry, heroes); }), "Nesting overflow : > 1");
}

TEST_F(ObjectLists, AreReadWithTheChecksOfSingleObjects) {
  auto records = New<Records>(Records{Named<Hero>(1), Named<Hero>(2), Named<Record>(3), Named<Record>(4)});
  Wire<Ref<Records>>::Put(wires.output, records);

  Ref<ArrayList<Ref<Hero>>> heroes;
  EXPECT_NE(FailureOf<InvalidCastError>([&] { Wire<decltype(heroes)>::Get(wires.Rewound(), heroes); }), "");

  wires.input.NESTING_LIMIT = 0;
  const auto read = [&] { Wire<Ref<Records>>::Get(wires.Rewound(), records); };
  EXPECT_EQ(FailureOf<IOError>(read), "Nesting overflow : > 0");
  wires.input.NESTING_LIMIT = 1;

  // The record in front of the one that is cut short counts: its id, the count of its name, and three units.
  wires.buffer.SetLength(wires.buffer.Length() - 1);
  const auto counted = Counted([&] { EXPECT_EQ(FailureOf<EOFException>(read), "EOF of stream"); });
  EXPECT_EQ(counted[0], 1);
  EXPECT_EQ(counted[1], 4 + 2 + 6);
  EXPECT_EQ(wires.input.LastResolvedHead(), "Samples.Record");
}

}  // namespace
}  // namespace QuarnCore::IO
