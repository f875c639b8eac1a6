#include "core/pools/collection_pool.h"

#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "core/errors.h"
#include "core/pools/memory_stream_pool.h"
#include "core/pools/object_pool.h"
#include "core/pools/string_builder_pool.h"

namespace QuarnCore {
namespace {

template <class Pool>
class CollectionPoolTest : public testing::Test {};
using Pools = testing::Types<CollectionPool, SingleThreadCollectionPool>;
TYPED_TEST_SUITE(CollectionPoolTest, Pools);

TYPED_TEST(CollectionPoolTest, LendsTheSameListEmptiedWithItsRoom) {
  TypeParam pool;
  auto list = pool.template AllocList<int>(256);
  const ArrayList<int>* const same = &*list;
  list->AddRange(ArrayList<int>{1, 2, 3});
  list.Dispose();

  list = pool.template AllocList<int>(100);
  EXPECT_EQ(&*list, same);
  EXPECT_EQ(list->Count(), 0);
  EXPECT_EQ(list->Capacity(), 256);
  EXPECT_NE(static_cast<const void*>(&*pool.template AllocList<float>()), same);
}

TYPED_TEST(CollectionPoolTest, FillsTheListFromWhatItIsGiven) {
  TypeParam pool;
  const ArrayList<int> numbers{1, 2, 3};
  EXPECT_EQ(*pool.template AllocList<int>(numbers), numbers);
  EXPECT_EQ(*pool.template AllocList<int>([&](ArrayList<int>& list) { list.AddRange(numbers); }), numbers);
  EXPECT_EQ(pool.template AllocList<int>(Ref<ArrayList<int>>())->Count(), 0);
  EXPECT_EQ(pool.template AllocList<int>(-1)->Count(), 0);
  EXPECT_THROW(pool.template AllocList<int>(std::function<void(ArrayList<int>&)>()), NullReferenceError);
}

TYPED_TEST(CollectionPoolTest, ForgetsItsPoolsAndLendsOn) {
  TypeParam pool;
  auto map = pool.template AllocMap<int, int>();
  map->Put(1, 2);
  const void* const old = &*map;
  pool.Clear();
  auto fresh = pool.template AllocMap<int, int>();
  EXPECT_NE(&*fresh, old);
  map.Dispose();
  const auto next = pool.template AllocMap<int, int>();
  EXPECT_EQ(next->Count(), 0);

  auto stack = pool.template AllocStack<int>();
  stack->Push(1);
  stack->Push(2);
  EXPECT_EQ(stack->Pop(), 2);
}

TEST(CollectionObjectPool, EmptiesButDoesNotKeepWhenPoolingIsOff) {
  struct Sentinel {};
  auto held = New<Sentinel>();
  ObjectPool<>::EnableObjectPool = false;
  auto list = CollectionObjectPool<Ref<Sentinel>>::AllocList(ArrayList<Ref<Sentinel>>{held});
  EXPECT_EQ(held.use_count(), 2);
  list.Dispose();
  ObjectPool<>::EnableObjectPool = true;
  EXPECT_EQ(held.use_count(), 1);
}

TEST(StringBuilderPool, LendsAnEmptyWriterThatStillWrites) {
  auto writer = StringBuilderObjectPool::AllocAutoRelease();
  *writer << std::hex << 255;
  writer->WriteLine(" abc");
  EXPECT_EQ(writer->ToString(), "ff abc\n");
  EXPECT_EQ(writer->Output(), "ff abc\n");
  const void* const same = &*writer;
  writer.Dispose();

  writer = StringBuilderObjectPool::AllocAutoRelease();
  EXPECT_EQ(&*writer, same);
  *writer << 255;
  EXPECT_EQ(writer->ToString(), "255");
}

TEST(MemoryStreamPool, LoadsTheStreamItLends) {
  SingleThreadMemoryStreamObjectPool pool;
  auto bytes = New<IO::ByteArray>(100);
  for (int i = 0; i < 100; ++i) (*bytes)[i] = static_cast<std::uint8_t>(i);

  auto stream = pool.AllocAutoRelease(bytes, 90, 10);
  EXPECT_EQ(stream->Length(), 10);
  EXPECT_EQ(stream->Position(), 0);
  EXPECT_EQ(stream->ReadByte(), 90);
  EXPECT_GE(stream->Capacity(), 100);
  const void* const same = &*stream;
  stream->SetCapacity(1024);
  stream.Dispose();

  stream = pool.AllocAutoRelease(16);
  EXPECT_EQ(&*stream, same);
  EXPECT_EQ(stream->Capacity(), 1024);
  EXPECT_EQ(stream->Length(), 0);
  EXPECT_EQ(stream->Position(), 0);

  EXPECT_EQ(pool.AllocAutoRelease(bytes)->Length(), 100);
  EXPECT_EQ(pool.AllocAutoRelease(IO::ByteSegment{bytes, 5, 0})->Length(), 0);
  EXPECT_THROW(pool.AllocAutoRelease(Ref<IO::ByteArray>()), NullReferenceError);
  EXPECT_THROW(pool.AllocAutoRelease(bytes, 95, 10), ArgumentError);

  pool.Dispose();
  stream.Dispose();
  EXPECT_EQ(&*pool.AllocAutoRelease(), same);
  EXPECT_EQ(MemoryStreamObjectPool::AllocAutoRelease(bytes)->ReadByte(), 0);
}

}  // namespace
}  // namespace QuarnCore
