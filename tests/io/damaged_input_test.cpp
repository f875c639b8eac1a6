/*
 * Feeds readers with input that is damaged or claims far more than it contains, and checks that
 * each read ends in a result or in an error of the library while memory stays bounded. Sound
 * samples of several formats are written first, then altered by Damaged and read again. The other
 * tests aim at one danger, sizes that are believed before the bytes for them exist. Memory is
 * measured for the whole process, so the tests share one peak.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <functional>
#include <random>

#include "io/binary_message.h"
#include "io/helpers.h"
#include "io/io_util.h"
#include "io/json/json_parser.h"
#include "io/samples.h"
#include "reflection/access/reflection_util.h"
#include "support/io/damage.h"

namespace QuarnCore::IO {
namespace {

using namespace Samples;
using Bytes = std::vector<uint8_t>;

// One kind of sound input, and the reader it is made for.
struct Format {
  // Applies to the writer and the reader alike, as neither form says which one it is.
  bool vlq;
  std::function<void(IOutputStream&)> put;
  std::function<void(IInputStream&)> get;
};

Ref<Hero> MakeHero() {
  auto hero = New<Hero>();
  hero->name = "Swordsman 剑士";
  hero->skills = New<ArrayList<int32_t>>(ArrayList<int32_t>{1, 2, 3});
  hero->bags = New<HashMap<int32_t, Ref<Hero::Bag>>>();
  for (int32_t i = 0; i < 3; ++i) hero->bags->Put(i, New<Hero::Bag>(Hero::Bag{New<Record>(), nullptr}));
  hero->ally = New<Hero>();
  return hero;
}

Ref<Note> MakeNote() {
  auto note = New<LongNote>();
  note->b = "text";
  note->more = New<Note>();
  // The values differ in kind on purpose: a number, a text, an enum and an object that writes
  // itself, so damage can hit each way of reading a tagged value.
  note->more->extra = New<ArrayList<Any>>(ArrayList<Any>{1, "x", Race::Orc, New<Signal>()});
  note->extra = New<HashMap<Text, Any>>(HashMap<Text, Any>{{"k", 1.5}, {"l", New<Array2D<int32_t>>(2, 2)}});
  return note;
}

std::vector<Format> Formats() {
  auto put_objects = [](IOutputStream& output) {
    output.PutObj(MakeHero());
    auto signal = New<Signal>();
    signal->next = New<Event>();
    output.PutObj(signal);
  };
  // Reads must follow the order of the writes above. The first object is a Hero but is asked for
  // as its base class.
  auto get_objects = [](IInputStream& input) {
    input.GetObj<Record>();
    input.GetObjAny();
  };
  auto put_lists = [](IOutputStream& output) {
    output.PutStructList(New<ArrayList<Point>>(ArrayList<Point>{{1, 2}, {3, 4}}));
    output.PutUTFArray(New<Array<Text>>(Array<Text>{"a", std::nullopt, "剑"}));
    output.PutBytes(New<ByteArray>(20));
    output.PutTimeSpan(TimeSpan(-50'000));
    output.PutDateTime(DateTime(2020, 2, 3));
  };
  auto get_lists = [](IInputStream& input) {
    input.GetStructList<Point>();
    input.GetUTFArray();
    input.GetBytes();
    input.GetTimeSpan();
    input.GetDateTime();
  };
  auto put_data = [](IOutputStream& output) { output.PutData(MakeNote()); };
  auto get_data = [](IInputStream& input) { input.GetData<Ref<Note>>(); };
  auto get_any_data = [](IInputStream& input) { input.GetData(); };
  auto put_gzip = [](IOutputStream& output) {
    const auto data = IOUtil::Zip(New<ByteArray>(3000));
    output.PutRawData(data, 0, data->Length());
  };
  auto get_gzip = [](IInputStream& input) {
    MemoryStream unfolded;
    // The last argument caps the unfolded size at 1 MiB, so damaged data can't grow without end.
    IOUtil::Unzip(*input.GetStream(), unfolded, 1 << 20);
  };
  // The tagged data is read once with its expected type and once with no type given, where the
  // bytes alone decide what is created.
  return {{false, put_objects, get_objects}, {true, put_objects, get_objects}, {false, put_lists, get_lists},
          {true, put_lists, get_lists},      {false, put_data, get_data},      {true, put_data, get_any_data},
          {false, put_gzip, get_gzip}};
}

void ExpectLittleMemory() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  // On Linux ru_maxrss is in kilobytes, so the bound is 1 GiB. It is a peak that never falls,
  // which means that a waste in an earlier test fails this check as well.
  EXPECT_LT(usage.ru_maxrss, 1024 * 1024) << "kilobytes";
}

// Each array claims as many elements as there are bytes behind it.
TEST(DamagedInput, ArraysInsideOneAnotherShareTheRoom) {
  Wires wires;
  constexpr int32_t kBytes = 200'000;
  for (int i = 0; i < 400; ++i) {
    // The claims run from 199,900 down to 160,000, about 72 million elements together. Each one
    // alone is covered by the bytes behind it, so only counting them jointly stops the reader.
    const int32_t claimed = kBytes - 100 * (i + 1);
    wires.output.PutU8(101);
    wires.output.PutUTF("System.Object[]");
    wires.output.PutUTF("System.Object");
    for (const int32_t number : {claimed, 1, claimed}) wires.output.PutS32(number);
  }
  // Stretches the buffer to the size that the claims rely on.
  wires.buffer.SetLength(kBytes);
  // All 400 levels must be allowed, or the depth could end the read before the claims add up.
  wires.input.NESTING_LIMIT = 400;
  EXPECT_NE(FailureOf([&] { wires.Rewound().GetData(); }), "");
  ExpectLittleMemory();
}

// Whatever the bytes, a read ends well or with an error of the system, soon, and in little memory.
TEST(DamagedInput, EndsWellOrWithAnError) {
  const int64_t inputs = DamagedInputCount(20'000);
  Reflection::ReflectionUtil::RegistAssembly(kModule);
  const Registry registry;
  const auto formats = Formats();
  std::vector<Bytes> sound;
  for (const Format& format : formats) {
    Wires wires(&registry);
    wires.output.USE_VLQ = wires.input.USE_VLQ = format.vlq;
    format.put(wires.output);
    // Undamaged input has to be readable first; otherwise the refusals counted below would prove
    // nothing.
    ASSERT_EQ(FailureOf([&] { format.get(wires.Rewound()); }), "");
    sound.emplace_back(wires.buffer.Bytes().begin(), wires.buffer.Bytes().end());
  }

  // A fixed seed repeats the same random sequence in each run, so the number in a failure message
  // can be found again.
  std::mt19937 random(4711);
  int64_t refused = 0;
  for (int64_t i = 0; i < inputs; ++i) {
    // The formats take turns: with seven of them, input 9 uses the one at index 2.
    const size_t kind = i % formats.size();
    const Bytes bytes = Damaged(sound[kind], random);
    MemoryStream stream;
    stream.Write(bytes);
    stream.SetPosition(0);
    MemoryInputStream input(&stream, &registry);
    input.USE_VLQ = formats[kind].vlq;
    try {
      formats[kind].get(input);
    } catch (const Exception&) {
      // Only the library's own exceptions count as a refusal. Other standard exceptions, such as a
      // failed allocation, fail the test.
      ++refused;
    } catch (const std::exception& error) {
      FAIL() << "input " << i << " : " << error.what() << "\n" << Hex(bytes);
    }
  }
  // Too few refusals would mean that the damage hardly matters, and a refusal of each input that
  // nothing gets through. For 20,000 inputs more than 5,000 must be refused.
  EXPECT_GT(refused, inputs / 4);
  EXPECT_LT(refused, inputs);
  ExpectLittleMemory();
}

TEST(DamagedInput, EachByteBuysRoomOnce) {
  Wires wires;
  wires.buffer.SetLength(1000);
  IInputStream& input = wires.Rewound();
  std::vector<int32_t> granted;
  for (int i = 0; i < 3; ++i, input.GetS32()) granted.push_back(input.Room(600));
  // Of 1000 bytes the first call gets 600, the second the remaining 400 and the third nothing,
  // although only a few bytes were read in between. Rewinding makes the room available again.
  EXPECT_EQ(granted, (std::vector{600, 400, 0}));
  EXPECT_EQ(wires.Rewound().Room(600), 600);
  // A length far beyond the four bytes of the array has to be refused before a copy of that size
  // is made.
  EXPECT_THROW(BinaryMessage::CopyFrom(1, {New<ByteArray>(4), 0, INT32_MAX}), ArgumentError);
  ExpectLittleMemory();
}

TEST(DamagedInput, ArraysOfTypedJsonShareTheRoom) {
  std::string text;
  for (int i = 0; i < 400; ++i) text += R"({"@t":"System.Object[]","@c":"200000","@A":[)";
  // The spaces make the text long enough for one claim of 200,000 elements, but not for 400 of
  // them.
  text.resize(text.size() + 200'000, ' ');
  EXPECT_NE(FailureOf([&] { Json::JsonParser().DecodeObject(text, &TypeOf<Any>()); }), "");
  ExpectLittleMemory();
}

}  // namespace
}  // namespace QuarnCore::IO
