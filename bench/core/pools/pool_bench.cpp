/*
 * Compares a list made anew with lists, streams and text writers borrowed from the pools. Each
 * benchmark hands Measure one complete use as a callable, which runs once untimed and then in the
 * counted loop. A borrowed object is held by a temporary, so it goes back at the end of the
 * statement that borrowed it.
 */
#include <benchmark/benchmark.h>

#include <cstdint>

#include "allocations.h"
#include "core/pools/collection_pool.h"
#include "core/pools/memory_stream_pool.h"
#include "core/pools/string_builder_pool.h"

// Borrow, use and return, beside making the same list anew. "allocations" counts heap allocations after warm-up.

namespace QuarnCore {
namespace {

template <class Use>
void Measure(benchmark::State& state, const Use& use) {
  // The first use may have to create the pooled object. Running it before the counter is made
  // keeps that out of "allocations".
  use();
  const CountAllocations count(state);
  for (auto _ : state) use();
}

// Appends without clearing first, so a list must arrive empty for the work to stay the same from
// round to round.
void FillIt(ArrayList<std::int32_t>& list) {
  for (std::int32_t i = 0; i < 16; ++i) list.Add(i);
  benchmark::DoNotOptimize(list.begin());
}

void NewList(benchmark::State& state) {
  Measure(state, [] {
    ArrayList<std::int32_t> list;
    FillIt(list);
  });
}
BENCHMARK(NewList);

void SingleThreadPoolList(benchmark::State& state) {
  // Lives outside the measured use, so that each round finds what the last one returned.
  SingleThreadCollectionPool pool;
  Measure(state, [&] { FillIt(*pool.AllocList<std::int32_t>()); });
}
BENCHMARK(SingleThreadPoolList);

void SharedPoolList(benchmark::State& state) {
  Measure(state, [] { FillIt(*CollectionPool::Shared().AllocList<std::int32_t>()); });
}
BENCHMARK(SharedPoolList)->Threads(1)->Threads(4);

void StaticPoolList(benchmark::State& state) {
  Measure(state, [] { FillIt(*CollectionObjectPool<std::int32_t>::AllocList()); });
}
BENCHMARK(StaticPoolList)->Threads(1)->Threads(4);

void Stream(benchmark::State& state) {
  const std::uint8_t bytes[64] = {};
  Measure(state, [&] { MemoryStreamObjectPool::AllocAutoRelease()->Write(bytes); });
}
BENCHMARK(Stream);

void Writer(benchmark::State& state) {
  Measure(state, [] { StringBuilderObjectPool::AllocAutoRelease()->Write("a text that is longer than a short one"); });
}
BENCHMARK(Writer);

}  // namespace
}  // namespace QuarnCore
