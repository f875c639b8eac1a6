/*
 * Measures copying, building and reading UnionValues, with heap allocations given as an average
 * per iteration. Each benchmark notes the allocation total after its setup, runs the loop, and
 * passes that total to CountAllocations.
 */
#include <benchmark/benchmark.h>

#include "data/union_value_containers.h"
#include "io/allocations.h"

namespace QuarnCore {
namespace {

// Must be called after the loop, when the iteration count is final. A total that rose by 3000 over
// 1000 iterations is reported as 3.
void CountAllocations(benchmark::State& state, int64_t before) {
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(Allocations() - before), benchmark::Counter::kAvgIterations);
}

void CopyNumber(benchmark::State& state) {
  UnionValue from = 5, to;
  const int64_t before = Allocations();
  for (auto _ : state) {
    benchmark::DoNotOptimize(from);
    to = from;
    benchmark::DoNotOptimize(to);
  }
  CountAllocations(state, before);
}
BENCHMARK(CopyNumber);

void BuildRecord(benchmark::State& state) {
  static const char* const kColumns[] = {"id", "name", "level", "star", "hp", "attack", "defence", "speed"};
  const int64_t before = Allocations();
  for (auto _ : state) {
    // The record is made and destroyed within the iteration, so both are timed.
    UnionValue record = UnionValue::NewMap();
    for (const char* column : kColumns) record.SetElement(column, 7);
    benchmark::DoNotOptimize(record);
  }
  CountAllocations(state, before);
}
BENCHMARK(BuildRecord);

void ReadRecord(benchmark::State& state) {
  UnionValue record = UnionValue::NewMap();
  for (int32_t i = 0; i < 20; ++i) record.SetElement("column" + std::to_string(i), i);
  const UnionValue key = "column13";
  // Read after the record and the key exist, so their allocations do not count.
  const int64_t before = Allocations();
  for (auto _ : state) benchmark::DoNotOptimize(record[key].ToInt32());
  CountAllocations(state, before);
}
BENCHMARK(ReadRecord);

}  // namespace
}  // namespace QuarnCore
