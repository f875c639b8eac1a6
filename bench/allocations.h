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

 protected:
  benchmark::State& state_;

 private:
  const int64_t before_;
};

// Reports that beside the bytes that each iteration moves, in all and by the second.
class MeasureBytes : public CountAllocations {
 public:
  MeasureBytes(benchmark::State& state, int64_t bytes) : CountAllocations(state), bytes_(bytes) {}
  ~MeasureBytes() {
    state_.SetBytesProcessed(state_.iterations() * bytes_);
    state_.counters["bytes"] = static_cast<double>(bytes_);
  }

 private:
  const int64_t bytes_;
};
