/*
 * Compares loading a folder of game data from its twins with loading it from XML. Both variants
 * read the same folder, which is filled once with random templates from a fixed seed. A global
 * switch selects the form, so each variant sets it before its loop.
 */
#include <benchmark/benchmark.h>

#include "support/zone_data/game_data_folder.h"
#include "support/zone_data/random_records.h"

namespace QuarnCore::GameData::Zone {
namespace {

using ZoneEditor::EditorTemplates;

constexpr int32_t kEachKind = 1000;

template <class T>
void AddRandom(GameDataFolder& folder, RandomRecords& random) {
  for (int32_t id = 1; id <= kEachKind; ++id) {
    const auto made = random.Make<T>();
    // Replaces whatever ID the random record has, so IDs run from 1 to 1,000 without duplicates
    // within a kind.
    made->ID = id;
    folder.AddWithTwin(made);
  }
}

// 5,000 templates with every optional record set, which is several times what designers fill in.
struct LargeRoot : GameDataFolder {
  LargeRoot() {
    RandomRecords random(1);
    AddRandom<UnitInfo>(*this, random);
    AddRandom<SkillTemplate>(*this, random);
    AddRandom<SpellTemplate>(*this, random);
    AddRandom<BuffTemplate>(*this, random);
    AddRandom<ItemTemplate>(*this, random);
  }
};

void LoadRoot(benchmark::State& state, bool fromTwins) {
  static const LargeRoot root;
  EditorTemplates::DEFAULT_LOAD_FROM_BIN = fromTwins;
  for (auto _ : state) benchmark::DoNotOptimize(root.Load());
  // The 5 is the number of AddRandom calls in LargeRoot and has to change with them.
  state.SetItemsProcessed(state.iterations() * 5 * kEachKind);
}
BENCHMARK_CAPTURE(LoadRoot, Twins, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LoadRoot, Xml, false)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace QuarnCore::GameData::Zone
