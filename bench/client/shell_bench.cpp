// What the started client costs while nothing happens, how soon its first script runs, and the word filter beside a
// search for each word in turn.

#include <string>
#include <vector>

#include "allocations.h"
#include "client/startup/first_scene.h"
#include "client/texts/illegal_word_detection.h"
#include "client/time/time_manager.h"
#include "core/numbers/random.h"
#include "support/client/shell_world.h"

namespace {

using namespace QuarnCore;
using namespace QuarnCore::Client;

// It stands first, and runs once, so that it pays for all that a process does once. Packing the game does not count.
void ToTheFirstScript(benchmark::State& state) {
  Support::AssetWorld world;
  world.Install(Support::ShellWorld::WithLeastGame({{"lua/HotUpdate/HotUpdateCtrl.lua", ""}}));
  for (auto _ : state) {
    LoadFirstScene();
    world.Step();
  }
}
BENCHMARK(ToTheFirstScript)->Iterations(1)->Unit(benchmark::kMillisecond);

void IdleFrameWith1000Timers(benchmark::State& state) {
  Support::ShellWorld world;
  world.Launch({{"lua/Startup/StartupCtrl.lua", "function OnFrameUpdate() end"}});
  for (int i = 0; i < 1000; ++i)
    TimeManager::SetCountDown(
        3600, [](int32_t) {}, nullptr);
  world.StepUntil([&] { return world.Loop().FrameCount() > 100; });  // until the start's background work is over
  const CountAllocations allocations(state);
  for (auto _ : state) world.Step();
}
BENCHMARK(IdleFrameWith1000Timers);

constexpr std::string_view kChatLine =
    "meet me at the northern gate after the guild battle, and bring the two new heroes";

std::vector<std::string> TenThousandWords() {
  PseudoRandom random(1);
  std::vector<std::string> words(10'000);
  for (std::string& word : words) {
    for (int left = random.Next(4, 12); left > 0; --left) word += static_cast<char>('a' + random.Next(26));
  }
  return words;
}

void FilterALine(benchmark::State& state) {
  const Engine::TestEngine engine;
  IllegalWordDetection::Init(TenThousandWords(), "*-");
  for (auto _ : state) benchmark::DoNotOptimize(IllegalWordDetection::Filter(kChatLine, "*"));
}
BENCHMARK(FilterALine);

void SearchForEachWord(benchmark::State& state) {
  const std::vector<std::string> words = TenThousandWords();
  for (auto _ : state) {
    for (const std::string& word : words) benchmark::DoNotOptimize(kChatLine.find(word));
  }
}
BENCHMARK(SearchForEachWord);

}  // namespace
