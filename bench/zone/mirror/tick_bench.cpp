#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "support/zone_mirror/test_mirror.h"

namespace QuarnCore::Game3D::Slave {
namespace {

// 300 units and 50 spells, all of which the simulation moves in every tick.
void MirrorTick(benchmark::State& state) {
  constexpr uint32_t kUnits = 300, kSpells = 50;
  TestMirror mirror;
  mirror.Enter(state.range(0) ? Zone::SyncMode::MoveByClient_PreSkillByClient : Zone::SyncMode::ForceByServer);
  const auto place = [](uint32_t id, int64_t tick) { return Vector3(id % 30 + tick % 40 * 0.1f, id / 30 * 4.0f, 0); };
  for (uint32_t id = 1; id <= kUnits; ++id) mirror.Add(id, place(id, 0));
  for (uint32_t id = 1; id <= kSpells; ++id) mirror.AddSpell(kUnits + id, 1, place(id, 0), id);

  std::vector<Zone::UnitSyncPos> records(kUnits + kSpells);
  std::vector<const Zone::UnitSyncPos*> listed;
  for (const auto& record : records) listed.push_back(&record);
  std::vector<double> seconds;
  for (auto _ : state) {
    for (uint32_t id = 1; id <= records.size(); ++id) {
      records[id - 1].Begin(id);
      records[id - 1].SetPosition(place(id, seconds.size()));
      records[id - 1].SetDirection(seconds.size() % 6);
      records[id - 1].SetUnitMainState(UnitActionStatus::Move);
    }
    const auto batch = New<Zone::SyncPosEvent>();
    batch->Init(static_cast<int32_t>(listed.size()), 0);
    batch->SetUnitList(listed);

    const auto start = std::chrono::steady_clock::now();
    mirror.zone->ProcessMessage(batch);
    mirror.Tick();
    seconds.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    state.SetIterationTime(seconds.back());
  }
  std::ranges::sort(seconds);
  state.counters["p99_us"] = 1e6 * seconds[seconds.size() * 99 / 100];
}
BENCHMARK(MirrorTick)->ArgName("eased")->Arg(0)->Arg(1)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace QuarnCore::Game3D::Slave
