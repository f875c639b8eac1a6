/*
 * Times single updates of a running zone, once with guards in battle and once with guards who have
 * nothing to do. Each benchmark first runs its zone for five simulated seconds, and only then
 * starts counting allocations and timing steps.
 */
#include "allocations.h"
#include "step_times.h"
#include "support/zone_host/test_battle.h"

namespace QuarnCore::Game3D::Host {
namespace {

constexpr int32_t kIntervalMS = 33;

struct EventCounter : InstanceZoneListener {
  void OnEventHandler(const EventQueue& events) override { count += events.Count(); }
  int64_t count = 0;
};

void BattleStep(benchmark::State& state) {
  // Declared before the battle so that it outlives the zone, which is given its address.
  EventCounter events;
  // An argument of 200 passes 100 here, while the time per body below is still divided by 200.
  TestBattle battle(TestBattle::Cast::Guards, static_cast<int32_t>(state.range(0) / 2), 1);
  battle.Begin();
  InstanceZone& zone = battle.zone();
  zone.SetListener(&events);
  battle.RunFor(5000, kIntervalMS);

  // Drops the events of the warm-up.
  events.count = 0;
  int64_t spells = 0;
  const CountAllocations allocations(state);
  TimeSteps(state, state.range(0), [&] {
    zone.Update(kIntervalMS);
    spells += zone.Objects().AllSpellsCount();
  });
  // Shown as an average: 50,000 over 10,000 iterations appears as 5.
  state.counters["spells"] = benchmark::Counter(static_cast<double>(spells), benchmark::Counter::kAvgIterations);
  state.counters["events"] = benchmark::Counter(static_cast<double>(events.count), benchmark::Counter::kAvgIterations);
}
BENCHMARK(BattleStep)->ArgName("guards")->Arg(200)->Iterations(10'000)->Unit(benchmark::kMicrosecond);
BENCHMARK(BattleStep)->ArgName("guards")->Arg(50)->Arg(800)->Arg(3200)->Iterations(1000)->Unit(benchmark::kMicrosecond);

// 200 guards of one force, who have nothing to do.
void IdleStep(benchmark::State& state) {
  EventCounter events;
  TestZone t;
  t.Unit(1, TestZone::UnitType::TYPE_MONSTER).BaseSkillID = t.MeleeSkill(1, 1);
  // Rows of 15 with a spacing of 4: guard 16 stands at (6, 6).
  for (int32_t i = 0; i < 200; ++i) t.Add(1, 1, {2.0f + i % 15 * 4, 2.0f + i / 15 * 4, 0});
  InstanceZone& zone = t.zone();
  zone.SetListener(&events);
  t.RunFor(5000, kIntervalMS);
  const CountAllocations allocations(state);
  TimeSteps(state, 200, [&] { zone.Update(kIntervalMS); });
}
BENCHMARK(IdleStep)->Iterations(10'000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace QuarnCore::Game3D::Host
