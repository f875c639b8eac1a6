#pragma once

#include <benchmark/benchmark.h>

#include <cstdint>

namespace QuarnCore {

// Heap allocations of this program so far.
std::int64_t HeapAllocations();

// Reports the heap allocations made while it lives as the counter "allocations" of a benchmark.
class CountAllocations {
 public:
  explicit CountAllocations(benchmark::State& state) : state_(state) {}
  ~CountAllocations() { state_.counters["allocations"] = static_cast<double>(HeapAllocations() - before_); }

 private:
  benchmark::State& state_;
  const std::int64_t before_ = HeapAllocations();
};

}  // namespace QuarnCore
