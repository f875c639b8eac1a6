#pragma once

#include <benchmark/benchmark.h>

#include <cstdint>

// Every heap allocation of the program so far.
int64_t Allocations();

// Reports what was allocated while it lives, on average per iteration.
class CountAllocations {
 public:
  explicit CountAllocations(benchmark::State& state) : state_(state), before_(Allocations()) {}
  ~CountAllocations() {
    const auto count = static_cast<double>(Allocations() - before_);
    state_.counters["allocations"] = benchmark::Counter(count, benchmark::Counter::kAvgIterations);
  }

 private:
  benchmark::State& state_;
  const int64_t before_;
};
