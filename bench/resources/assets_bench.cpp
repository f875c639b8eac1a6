/*
 * Measures two costs that grow with the amount of content: parsing a serialized manifest, and
 * queueing asset requests while many bundles are loaded. The first builds its bytes once and
 * parses them into a fresh object in each iteration. The second times only the request calls, and
 * drains and unloads each round with the clock stopped.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/asset.h"
#include "reflection/type.h"
#include "resources/assets/loaders/loader_pool.h"
#include "resources/assets/manifest_data.h"
#include "support/resources/asset_world.h"

namespace AssetMgr {
namespace {

std::string AssetPath(int64_t bundle, int64_t asset) {
  return "battle/effect/" + std::to_string(bundle) + "/" + std::to_string(asset) + ".txt";
}

void ReadManifestOf50000Assets(benchmark::State& state) {
  ManifestData index;
  for (int bundle = 0; bundle < 5000; ++bundle) {
    const std::string name = "battle/effect/" + std::to_string(bundle) + ".ab";
    index.PutAB(name);
    for (int asset = 0; asset < 10; ++asset) index.PutAsset(AssetPath(bundle, asset), name);
  }
  const Ref<ByteArray> bytes = index.ToBytes();
  for (auto _ : state) benchmark::DoNotOptimize(ManifestData().FromBytes(bytes));
}
BENCHMARK(ReadManifestOf50000Assets)->Unit(benchmark::kMillisecond);

// Two new assets of each loaded bundle are asked for at mixed priorities. The rate does not fall with more bundles.
void RequestsWithBundlesLoaded(benchmark::State& state) {
  const int64_t bundles = state.range(0);
  Support::FileTree sources;
  // Three assets for each bundle: i = 7 gives asset 1 of bundle 2.
  for (int64_t i = 0; i < 3 * bundles; ++i) sources[AssetPath(i / 3, i % 3)] = "content";
  Support::AssetWorld client;
  client.Install(sources);
  client.Start();
  // Asset 2 brings its bundle in before the timing starts, which leaves assets 0 and 1 for the
  // timed requests.
  for (int64_t bundle = 0; bundle < bundles; ++bundle) client.LoadText(AssetPath(bundle, 2));
  for (auto _ : state) {
    const uint16_t mask = LoaderMaskUtil::GetMask();
    for (int64_t i = 0; i < 2 * bundles; ++i) {
      client.Assets().LoadAssetAsync(
          AssetPath(i / 2, i % 2), TypeOf<Engine::TextFile>(), mask, i % 7, {}, [](auto&, auto&, auto&) {}, nullptr);
    }
    // Loading and unloading stay out of the time. The pool must be idle before the round's mask is
    // unloaded, so that the next round starts without requests left over.
    state.PauseTiming();
    while (!LoaderPool::instance()->isIdle()) client.Step();
    client.Assets().UnLoad(mask);
    client.Step();
    state.ResumeTiming();
  }
  state.SetItemsProcessed(state.iterations() * 2 * bundles);
}
BENCHMARK(RequestsWithBundlesLoaded)->Arg(500)->Arg(5000)->Iterations(10)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace AssetMgr
