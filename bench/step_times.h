#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <vector>

// Times one call of `step` for each iteration, and reports the median, the 99th percentile and the worst.
template <class Step>
void TimeSteps(benchmark::State& state, int64_t bodies, Step&& step) {
  std::vector<double> micros;
  micros.reserve(state.max_iterations);
  for (auto _ : state) {
    const auto start = std::chrono::steady_clock::now();
    step();
    micros.push_back(std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
  }
  std::ranges::sort(micros);
  state.counters["median_us"] = micros[micros.size() / 2];
  state.counters["p99_us"] = micros[micros.size() * 99 / 100];
  state.counters["worst_us"] = micros.back();
  state.counters["us_per_body"] = micros[micros.size() / 2] / static_cast<double>(bodies);
}
