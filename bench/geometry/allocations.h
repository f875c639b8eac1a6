#pragma once

#include <benchmark/benchmark.h>

#include <cstdint>

// Every allocation of the program so far.
int64_t AllocationCount();

// Reports what the measured loop allocated, on average per iteration.
class CountAllocations {
 public:
  explicit CountAllocations(benchmark::State& state) : state_(state), before_(AllocationCount()) {}
  ~CountAllocations() {
    const auto count = static_cast<double>(AllocationCount() - before_);
    state_.counters["allocations"] = benchmark::Counter(count, benchmark::Counter::kAvgIterations);
  }

 private:
  benchmark::State& state_;
  int64_t before_;
};
