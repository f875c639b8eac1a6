/*
 * Measures the steady cost of queues, timers, log calls and events that run over and over. Each
 * benchmark prepares its objects first, creates the allocation counter after that, and then loops,
 * so "allocations" leaves the preparation out. The two queues also run some rounds beforehand, to
 * let their storage grow to its working size.
 */
#include <benchmark/benchmark.h>

#include <functional>
#include <memory>
#include <vector>

#include "allocations.h"
#include "core/log/logger.h"
#include "core/threading/message_queue.h"
#include "core/time/time_interval.h"
#include "core/time/time_task_queue.h"

namespace QuarnCore {
namespace {

// 100 items appended and handled.
void HandOffQueue(benchmark::State& state) {
  MessageQueue<std::function<void()>> queue;
  std::int64_t handled = 0;
  // Each round empties what it filled, so the queue never holds more than 100 items between the
  // two halves.
  const auto hand_over = [&] {
    for (int i = 0; i < 100; ++i) queue.Enqueue([&handled] { ++handled; });
    queue.ProcessMessages([](auto& message) { message(); });
  };
  for (int i = 0; i < 3; ++i) hand_over();
  const CountAllocations count(state);
  for (auto _ : state) hand_over();
}
BENCHMARK(HandOffQueue);

// Each step adds a one-shot task, which fires in the same step, beside 5000 periodic ones of which 500 come due.
void TimedTaskQueue(benchmark::State& state) {
  SingleThreadCollectionPool pool;
  TimeTaskQueue queue(pool);
  std::int64_t fired = 0;
  const auto fire = [&fired](TimeTaskMS&) { ++fired; };
  // The period of 330 is ten steps of 33, and the offsets 1, 34, 67 up to 298 spread the tasks
  // evenly over those ten steps: 5000 / 10 = 500 in each. Changing the step in Update without
  // these numbers would bunch the tasks.
  for (int i = 0; i < 5000; ++i) queue.AddTimeTask(330, 33 * (i % 10) + 1, 0, fire);
  const auto step = [&] {
    // A delay of 10 is shorter than the step of 33, so the Update that follows already fires it
    // and the queue does not grow.
    queue.AddTimeDelayMS(10, fire);
    queue.Update(33);
  };
  // A hundred steps are ten full periods, so every periodic task has fired and been queued again
  // before counting starts.
  for (int i = 0; i < 100; ++i) step();
  const CountAllocations count(state);
  for (auto _ : state) step();
}
BENCHMARK(TimedTaskQueue)->Unit(benchmark::kMicrosecond);

void FiveHundredObjectsWithTenTimers(benchmark::State& state) {
  struct Unit {
    std::vector<std::unique_ptr<TimeInterval>> timers;
  };
  std::vector<Unit> units(500);
  std::int64_t fired = 0;
  for (Unit& unit : units) {
    for (int i = 0; i < 10; ++i) {
      // Intervals run from 100 to 1000. With updates of 33, the shortest takes about three of them
      // and the longest about thirty, so most updates of a timer fire nothing.
      unit.timers.push_back(std::make_unique<TimeInterval>(100 * (i + 1)));
      unit.timers.back()->Handler.Subscribe([&fired] { ++fired; });
    }
  }
  const CountAllocations count(state);
  for (auto _ : state) {
    for (Unit& unit : units) {
      for (auto& timer : unit.timers) timer->Update(33);
    }
  }
}
BENCHMARK(FiveHundredObjectsWithTenTimers)->Unit(benchmark::kMicrosecond);

void LogLineBelowItsLevel(benchmark::State& state) {
  Log::BlankLogger log;
  log.SetLevelFlag(Log::LoggerLevel::RELEASE);
  const CountAllocations count(state);
  // The arguments are evaluated at every call, whatever the level; only the work inside the logger
  // can be spared.
  for (auto _ : state) log.DebugFormat("took {0} of {1} ms", state.iterations(), 0.5);
}
BENCHMARK(LogLineBelowItsLevel);

void RaiseEvent(benchmark::State& state) {
  Event<int> event;
  std::int64_t sum = 0;
  // The argument is the number of subscribers, and 0 shows what raising an event costs when nobody
  // listens.
  for (int i = 0; i < state.range(0); ++i) event.Subscribe([&sum](int by) { sum += by; });
  const CountAllocations count(state);
  for (auto _ : state) event(1);
}
BENCHMARK(RaiseEvent)->Arg(0)->Arg(1)->Arg(4);

}  // namespace
}  // namespace QuarnCore
