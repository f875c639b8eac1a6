#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <vector>

#include "allocations.h"
#include "io/io_stream.h"

// Reports as "percent" how much longer `work` takes while the stream counts its traffic. Two benchmarks differ by more
// than that from run to run, so the same work is timed in short turns, off and on, and the median pair counts.
template <class Work>
void MeasureStatistics(benchmark::State& state, QuarnCore::IO::IOStream& stream, const Work& work) {
  using Clock = std::chrono::steady_clock;
  int rounds = 1;
  const auto turn = [&](bool on) {
    stream.Statistics = on;
    const auto start = Clock::now();
    for (int i = 0; i < rounds; ++i) work();
    return std::chrono::duration<double, std::micro>(Clock::now() - start).count();
  };
  while (std::min(turn(true), turn(true)) < 200) rounds *= 2;

  std::vector<double> ratios;
  for (auto _ : state) {
    const double off = turn(false);
    ratios.push_back(turn(true) / off);
  }
  const auto median = ratios.begin() + std::ssize(ratios) / 2;
  std::ranges::nth_element(ratios, median);
  state.counters["percent"] = 100 * (*median - 1);
}

// Measures work that passes all bytes of the stream: as it is, or what the statistics add to it.
template <bool kStatistics, class Work>
void MeasureStream(benchmark::State& state, QuarnCore::IO::IOStream& stream, const Work& work) {
  if (kStatistics) return MeasureStatistics(state, stream, work);
  const MeasureBytes measure(state, stream.Length());
  for (auto _ : state) work();
}
