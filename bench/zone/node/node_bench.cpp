#include <benchmark/benchmark.h>

#include "allocations.h"
#include "support/zone_host/test_battle.h"
#include "support/zone_node/test_node.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/host/runtime/zone_host_factory.h"

namespace QuarnCore::Game3D::Host {
namespace {

constexpr int32_t kIntervalMS = 33, kUnits = 200;

// Gives the node a zone in which the battle is under way.
struct ReadyMade : SimpleZoneHostFactory {
  explicit ReadyMade(EditorScene& zone) : SimpleZoneHostFactory(GameEditorRoot()), zone(zone) {}
  Ref<EditorScene> CreateEditorScene(const Ref<Editor::EditorTemplates>&, const Ref<Editor::SceneData>&) override {
    return Hold(zone);
  }
  EditorScene& zone;
};

struct CountingPlayer : HostPlayer {
  using HostPlayer::HostPlayer;
  void Deliver(std::span<const uint8_t> step) override { bytes += std::ssize(step); }
  int64_t bytes = 0;
};

// A whole step of 200 fighting units, so many of them players, up to the frames that a host would write. Without
// clients it is the zone alone. The zones on 8 cores are reckoned from this one thread.
void NodeStep(benchmark::State& state) {
  const auto clients = static_cast<int32_t>(state.range(0));
  TestBattle battle(TestBattle::Cast::Guards, (kUnits - clients) / 2, 1);
  battle.Begin();
  const InForce<ReadyMade> factory(battle.zone());
  ZoneNodeConfig config;
  config.CLIENT_IDLE_TIME_SEC = 3600;
  const auto node = New<SteppedNode>(New<QuietServer<>>(), battle.DataRoot, config);
  node->SetEnableAOI(state.range(1) != 0);
  node->Start(battle.Scene, nullptr);

  std::vector<Ref<CountingPlayer>> players;
  for (int32_t i = 0; i < clients; ++i) {
    const auto player = players.emplace_back(New<CountingPlayer>(std::to_string(i)));
    const auto fight = [player](auto&) {
      player->from_client(New<Zone::UnitReadyAction>());
      player->from_client(New<Zone::UnitGuardAction>(0, true));
    };
    node->PlayerEnter(player, node->Templates()->GetUnit(TestBattle::kHero), static_cast<uint8_t>(1 + i % 2), 1,
                      battle.zone().Objects().AllUnits()[i]->Position(), fight, nullptr);
  }
  for (int32_t passed = 0; passed < 5000; passed += kIntervalMS) node->UpdateZone(kIntervalMS);
  if (node->PlayerCount() != clients || !node->errors.empty()) state.SkipWithError("The players have not all entered");

  for (const auto& player : players) player->bytes = 0;
  {
    const CountAllocations allocations(state);
    for (auto _ : state) node->UpdateZone(kIntervalMS);
  }
  double bytes = 0;
  for (const auto& player : players) bytes += static_cast<double>(player->bytes) / clients;
  state.counters["bytes_per_client"] = benchmark::Counter(bytes, benchmark::Counter::kAvgIterations);
  state.counters["zones_on_8_cores"] = benchmark::Counter(8.0 / 30, benchmark::Counter::kIsIterationInvariantRate);
  node->Stop();
  node->Update();
}
BENCHMARK(NodeStep)
    ->ArgNames({"clients", "aoi"})
    ->Args({0, 1})
    ->Args({50, 1})
    ->Args({50, 0})
    ->Iterations(3000)
    ->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace QuarnCore::Game3D::Host
