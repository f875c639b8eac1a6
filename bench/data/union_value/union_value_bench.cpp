/*
 * Measures copying a number, building a small record and reading one field of a UnionValue map.
 * Each benchmark creates its allocation counter after its own setup and just before the loop, so
 * only the loop's allocations are reported.
 */
#include <benchmark/benchmark.h>

#include "allocations.h"
#include "data/union_value/union_value_containers.h"

namespace QuarnCore {
namespace {

void CopyNumber(benchmark::State& state) {
  UnionValue from = 5, to;
  const CountAllocations count(state);
  for (auto _ : state) {
    // Makes the compiler treat the value as unknown, or it could replace the copy by a constant.
    benchmark::DoNotOptimize(from);
    to = from;
    benchmark::DoNotOptimize(to);
  }
}
BENCHMARK(CopyNumber);

void BuildRecord(benchmark::State& state) {
  static const char* const kColumns[] = {"id", "name", "level", "star", "hp", "attack", "defence", "speed"};
  const CountAllocations count(state);
  for (auto _ : state) {
    UnionValue record = UnionValue::NewMap();
    for (const char* column : kColumns) record.SetElement(column, 7);
    benchmark::DoNotOptimize(record);
  }
}
BENCHMARK(BuildRecord);

void ReadRecord(benchmark::State& state) {
  UnionValue record = UnionValue::NewMap();
  for (int32_t i = 0; i < 20; ++i) record.SetElement("column" + std::to_string(i), i);
  // Made once outside the loop, so that the read does not include turning a text into a key. The
  // field found holds 13.
  const UnionValue key = "column13";
  const CountAllocations count(state);
  for (auto _ : state) benchmark::DoNotOptimize(record[key].ToInt32());
}
BENCHMARK(ReadRecord);

}  // namespace
}  // namespace QuarnCore
