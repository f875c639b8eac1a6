#include <benchmark/benchmark.h>

#include "allocations.h"
#include "core/time/clock.h"
#include "gameevent/kinds/waits.h"
#include "support/gameevent/script_world.h"

using namespace QuarnCore;
using namespace QuarnCore::GameEvent;

namespace {

constexpr int kWaiting = 1000;

void MeasureUpdates(benchmark::State& state, EventManager& manager) {
  manager.Update();
  const CountAllocations counted(state);
  for (auto _ : state) manager.Update();
}

void WaitingEvents(benchmark::State& state) {
  const auto manager = New<EventManager>("Bench", std::nullopt);
  for (int i = 0; i < kWaiting; ++i) manager->StartEvent(New<DelaySecEvent>(1e6f));
  manager->Start();
  MeasureUpdates(state, *manager);
  manager->Dispose();
}
BENCHMARK(WaitingEvents)->Unit(benchmark::kMicrosecond);

// Each script waits for a delay, which is an event too.
void WaitingScripts(benchmark::State& state) {
  ScriptWorld world("Bench");
  world.Manager->Logger()->SetLevelFlag(Log::LoggerLevel::RELEASE);
  world.Manager->Start();
  for (int i = 0; i < kWaiting; ++i) world.Spawn("Task.Sleep(1e6)");
  MeasureUpdates(state, *world.Manager);
}
BENCHMARK(WaitingScripts)->Unit(benchmark::kMicrosecond);

// What one would write without event trees: every coroutine is resumed in each frame to look at the time.
void WaitingCoroutinesByHand(benchmark::State& state) {
  ScriptWorld world("Bench");
  world.Manager->Logger()->SetLevelFlag(Log::LoggerLevel::RELEASE);
  world.Manager->Start();
  world.Run("local all, now = {}, 0 for i = 1, " + std::to_string(kWaiting) + R"( do
      all[i] = coroutine.wrap(function() while now < 1e18 do coroutine.yield() end end)
    end
    function frame() now = now + 1 for i = 1, #all do all[i]() end end)");
  for (auto _ : state) world.Manager->CallFunction("frame", {});
}
BENCHMARK(WaitingCoroutinesByHand)->Unit(benchmark::kMicrosecond);

// The counters tell what is left after the purge: the events, and how much the script heap has grown since round one.
void TenThousandScripts(benchmark::State& state) {
  ManualClock clock;
  ScriptWorld world("Bench");
  world.Manager->Logger()->SetLevelFlag(Log::LoggerLevel::RELEASE);
  world.Manager->Start();
  const auto round = [&] {
    world.Spawn("for i = 1, 10000 do Task.StartEvent(function() Task.Sleep(1) end) end");
    for (int frame = 0; frame < 4; ++frame, clock.AdvanceMS(6000)) world.Manager->Update();
    return std::stod(world.Run("collectgarbage() return collectgarbage('count')"));
  };
  const double warm = round();
  for (auto _ : state) state.counters["grown_kb"] = round() - warm;
  state.counters["events_left"] = static_cast<double>(BaseEvent::STotalEvents().size());
}
BENCHMARK(TenThousandScripts)->Unit(benchmark::kMillisecond);

}  // namespace
