#include <benchmark/benchmark.h>

#include "client/scenes/hex/path_finder.h"
#include "step_times.h"
#include "support/client/battle_world.h"

namespace QuarnCore::Client {
namespace {

using Support::BattleWorld;

// Two hundred units in close combat, who outlast the run. Each strikes about once a second.
void Crowd(Game3D::Host::TestZone& data) {
  for (const int32_t id : {BattleWorld::kKnight, BattleWorld::kWolf}) data.Unit(id).HealthPoint = 100'000'000;
  for (const int32_t id : {BattleWorld::kSlash, BattleWorld::kBite}) data.Skill(id).CoolDownMS = 1000;
  for (int32_t i = 2; i < 200; ++i) {
    const Geometry::Vector3 place(static_cast<float>(12 + i % 20 * 2), static_cast<float>(20 + i / 20 * 3), 0);
    data.SceneUnit("unit" + std::to_string(i), i % 2 ? BattleWorld::kWolf : BattleWorld::kKnight, 1 + i % 2, place);
  }
}

// Simulation, mirror, views, head bars, numbers, and a script that hears of every hit.
void BattleFrame(benchmark::State& state) {
  BattleWorld world(Crowd);
  world.Run("hits = 0 EventManager.Subscribe('Event.Battle.UnitHitEvent', function() hits = hits + 1 end)");
  world.Enter();
  world.Frames(100);
  world.Run("hits = 0");
  TimeSteps(state, 200, [&] { world.Step(1, 0.033f); });
  state.counters["hits"] = benchmark::Counter(std::stod(world.Eval("hits")), benchmark::Counter::kAvgIterations);
}
BENCHMARK(BattleFrame)->Iterations(3000)->Unit(benchmark::kMicrosecond);

// From the event to the end of the first frame, the end of the battle before it included.
void EnterBattle(benchmark::State& state) {
  BattleWorld world(Crowd);
  world.Enter();
  TimeSteps(state, 200, [&] { world.Enter(); });
}
BENCHMARK(EnterBattle)->Iterations(100)->Unit(benchmark::kMillisecond);

// The end is a wall, so all of the map is searched.
void HexSearch(benchmark::State& state) {
  PathFind::Map map({100, 100});
  map.GetCell({99, 99}).IsWall = true;
  for (auto _ : state) {
    benchmark::DoNotOptimize(PathFind::PathFinder::FindPathOnMap(map.GetCell({0, 0}), map.GetCell({99, 99}), map));
  }
}
BENCHMARK(HexSearch)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace QuarnCore::Client
