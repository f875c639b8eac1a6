/*
 * Copies object graphs with CloneUtils and moves single objects through an IOStreamPool. What a
 * copy shares with its source depends on how the class travels: described records are copied level
 * by level, self-writing objects go through bytes, and plain objects are copied one level deep.
 * The pool tests run once for each value of a bool passed to the pool's constructor, and hold
 * reused streams to the registry's settings.
 */
#include <gtest/gtest.h>

#include "io/helpers.h"
#include "io/io_stream_pool.h"
#include "io/samples.h"

namespace QuarnCore::IO {
namespace {

using namespace Samples;

TEST(CloneUtils, CopiesEveryLevelOfContainers) {
  const Registry registry;
  auto hero = New<Hero>();
  hero->name = "x";
  hero->bags = New<HashMap<int32_t, Ref<Hero::Bag>>>();
  // Key 2 goes in before key 1, so that finding 2 first in the copy shows that insertion order is
  // kept. The null element and the null value check that a copy doesn't stop at none.
  hero->bags->Put(2, New<Hero::Bag>(Hero::Bag{New<Record>(), nullptr}));
  hero->bags->Put(1, nullptr);
  hero->cached = 5;
  const auto copy = As<Hero>(CloneUtils::Clone(registry, Ref<Record>(hero)));
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->name, "x");
  // The source holds 5 here, so a 0 means that this field was left behind, not copied.
  EXPECT_EQ(copy->cached, 0);
  EXPECT_EQ(copy->bags->begin()->Key, 2);
  const auto& bag = copy->bags->At(2);
  EXPECT_NE(bag, hero->bags->At(2));
  EXPECT_NE((*bag)[0], (*hero->bags->At(2))[0]);
  EXPECT_EQ((*bag)[1], nullptr);
  EXPECT_EQ(copy->bags->At(1), nullptr);
}

TEST(CloneUtils, ObjectsThatWriteThemselvesAreWrittenAndRead) {
  const Registry registry;
  auto signal = New<Signal>();
  signal->serial = 3;
  // Copying succeeds even so, as the object writes and reads its own parts.
  signal->next = New<Event>();  // known to no registry
  const auto copy = CloneUtils::Clone(registry, signal);
  EXPECT_EQ(copy->serial, 3u);
  EXPECT_TRUE(copy->next);
  EXPECT_NE(copy->next, signal->next);
}

TEST(CloneUtils, PlainObjectsShareWhatTheyReferTo) {
  const Registry registry;
  auto note = New<Note>();
  note->more = New<Note>();
  const auto list = New<ArrayList<Ref<Note>>>(ArrayList<Ref<Note>>{note});
  const auto copy = CloneUtils::CloneAny(registry, Any(list)).As<Ref<ArrayList<Ref<Note>>>>();
  // The list and its direct elements are new, but what an element refers to is shared. Handed over
  // by itself, the same note is refused.
  EXPECT_NE((*copy)[0], note);
  EXPECT_EQ((*copy)[0]->more, note->more);
  EXPECT_EQ(FailureOf([&] { CloneUtils::Clone(registry, note); }), "Can Not Clone Type : Samples.Note");
}

TEST(CloneUtils, NestsOnlySoDeep) {
  Registry registry;
  registry.SetNestingLimit(10);
  auto outer = New<Hero>();
  // With the first one this makes a chain of 11 heroes, one above the limit of 10. Starting from
  // outer->ally leaves exactly 10, which must pass.
  for (int i = 0; i < 10; ++i) {
    auto hero = New<Hero>();
    hero->ally = outer;
    outer = hero;
  }
  EXPECT_EQ(FailureOf<IOError>([&] { CloneUtils::Clone(registry, outer); }), "Nesting overflow : > 10");
  EXPECT_TRUE(CloneUtils::Clone(registry, outer->ally));
}

class StreamPool : public testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(Threads, StreamPool, testing::Bool());

TEST_P(StreamPool, ConvertsBetweenObjectsAndBytes) {
  const Registry registry;
  IOStreamPool pool(registry, GetParam());
  auto record = New<Record>();
  record->id = 5;
  BinaryMessage body;
  ASSERT_TRUE(pool.TryEncodeBinary(*record, body));
  EXPECT_EQ(body.route, 0x1234);
  EXPECT_EQ(Hex(body.buffer.Bytes()), "05 00 00 00 FF FF");
  EXPECT_EQ(pool.ToSerializable<Record>(body)->id, 5);
  EXPECT_EQ(pool.DecodeBinary(BinaryMessage::FromRoute(99)), nullptr);
  EXPECT_FALSE(pool.TryEncodeBinary(Note(), body));
  // The body still held the record's bytes from above, so a failed encoding has to clear it.
  EXPECT_TRUE(body.IsNoRoute() && body.IsNull());

  const auto bytes = pool.ToBinaryNoHead(record);
  // The route 0x1234 comes first as four bytes, lowest first, followed by the same six bytes as in
  // the body.
  EXPECT_EQ(Hex({bytes->begin(), bytes->end()}), "34 12 00 00 05 00 00 00 FF FF");
  EXPECT_EQ(As<Record>(pool.FromBinaryNoHead(bytes))->id, 5);
  EXPECT_EQ(pool.FromBinaryNoHead(pool.ToBinaryNoHead(nullptr)), nullptr);

  struct Shared : Record, IRpcNoneSerializable {};
  const auto shared = New<Shared>();
  // The marker interface makes the pool hand back the very same object instead of a copy.
  EXPECT_EQ(pool.CloneSerializable(shared), shared);
  EXPECT_NE(pool.CloneSerializable(record), record);
}

TEST_P(StreamPool, EveryLoanStartsWithTheRegistrysSettings) {
  const Registry registry;
  IOStreamPool pool(registry, GetParam());
  const IOStream* last = nullptr;
  for (int loan = 0; loan < 2; ++loan) {
    auto buffer = pool.AllocStream();
    auto output = pool.AllocOutputAutoRelease(*buffer);
    EXPECT_FALSE(output->USE_VLQ);
    EXPECT_FALSE(output->Statistics);
    EXPECT_EQ(output->ARRAY_LIMIT, 65535);
    EXPECT_EQ(buffer->Length(), 0);
    // Everything changed here would show in the second round, which must get the same output
    // object again with its settings and buffer reset.
    output->USE_VLQ = output->Statistics = true;
    output->ARRAY_LIMIT = INT32_MAX;
    output->PutS32(1);
    EXPECT_TRUE(!last || last == &*output);
    last = &*output;
  }
}

}  // namespace
}  // namespace QuarnCore::IO
