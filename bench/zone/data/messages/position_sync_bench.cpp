/*
 * Measures packing the position changes of a crowd into one sync event and unpacking them, with a
 * plain copy of the records as the yardstick. Each benchmark builds its own crowd, whose
 * constructor already encodes once, so decoding has data from the start.
 */
#include <benchmark/benchmark.h>

#include <vector>

#include "allocations.h"
#include "zone/data/messages/sync/position_sync.h"

namespace QuarnCore::GameData::Zone {

namespace {

// 300 units that all moved and turned.
struct Crowd {
  Crowd() {
    for (uint32_t id = 0; id < deltas.size(); ++id) {
      // IDs run from 1 to 300.
      deltas[id].Begin(id + 1);
      deltas[id].SetPosition({static_cast<float>(id), 2, 3});
      deltas[id].SetDirection(1);
      dirty.push_back(&deltas[id]);
    }
    Encode();
  }
  void Encode() {
    batch.Init(static_cast<int32_t>(dirty.size()), 1000);
    batch.SetUnitList(dirty);
  }

  std::vector<UnitSyncPos> deltas{300};
  // Points into deltas, so that vector must not be resized, and a copied Crowd would still refer
  // to the original's records.
  std::vector<const UnitSyncPos*> dirty;
  SyncPosEvent batch;
};

void Measure(benchmark::State& state, const auto& work) {
  const CountAllocations counted(state);
  for (auto _ : state) work();
}

void EncodeDeltas(benchmark::State& state) {
  Crowd crowd;
  Measure(state, [&] { crowd.Encode(); });
}
BENCHMARK(EncodeDeltas);

void DecodeDeltas(benchmark::State& state) {
  Crowd crowd;
  Measure(state, [&] { crowd.batch.TryLoadFromRaw(); });
}
BENCHMARK(DecodeDeltas);

// What one would do instead in one process: copy the records.
void CopyDeltas(benchmark::State& state) {
  Crowd crowd;
  // The new vector is made in each iteration, so its allocation counts too.
  Measure(state, [&] { benchmark::DoNotOptimize(std::vector<UnitSyncPos>(crowd.deltas).data()); });
}
BENCHMARK(CopyDeltas);

}  // namespace

}  // namespace QuarnCore::GameData::Zone
