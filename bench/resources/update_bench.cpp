// A package of 400 MB, and one of many small files, from a web server on this machine into the cache, beside the usual
// command-line tools.

#include <benchmark/benchmark.h>

#include <chrono>
#include <map>
#include <random>
#include <thread>

#include "engine/platform/device.h"
#include "files/temp_directory.h"
#include "io/files/cfiles.h"
#include "resources/assets/asset_util.h"
#include "resources/hotupdate/pending_plan.h"
#include "resources/zip/zip_archive.h"
#include "support/resources/asset_world.h"
#include "support/resources/web_server.h"

namespace AssetMgr::HotUpdate {
namespace {

using Steady = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

// The constructor writes one random bundle, packs it under many names and describes the archive in
// a package list. The member initializers run before that, in order of declaration: the server
// needs the directory, and the URL needs the server.
struct PublishedPackage {
  // Bundles hold pictures and sounds, which hardly shrink.
  PublishedPackage(int64_t bundles, int64_t bytes) {
    // The default seed gives the same content in every run.
    std::mt19937 random;
    std::string content(bytes, '\0');
    for (char& byte : content) byte = static_cast<char>(random() % 250);
    const std::string bundle = dir.Put("bundle", content);
    IO::ZipWriter zip(dir.path + "all.zip", 1);
    for (int64_t i = 0; i < bundles; ++i) zip.AddFile("resource/art/" + std::to_string(i) + ".ab", bundle);
    zip.Finish();
    size = IO::CFiles::FileLength(dir.path + "all.zip");
    list = PendingPlan::WritePackageList({{url, size, AssetUtil::GetMD5FromFile(dir.path + "all.zip"), 0}});
  }

  static const PublishedPackage& Of(const benchmark::State& state) {
    // The package is built in place on first use and kept for later benchmarks. Only the number of
    // bundles is the key, so two argument sets with the same number but different sizes would
    // share the first package.
    static std::map<int64_t, PublishedPackage> packages;
    return packages.try_emplace(state.range(0), state.range(0), state.range(1)).first->second;
  }

  const TempDirectory dir;
  const Support::WebServer server{dir.path, dir.path};
  const std::string url = server.Url("/all.zip");
  int64_t size = 0;
  std::string list;
};

void Packages(benchmark::internal::Benchmark* benchmark) {
  // 800 bundles of 500,000 bytes make 400 MB, and 20,000 of 4,000 bytes make 80 MB.
  benchmark->ArgNames({"bundles", "bytes"})->Args({800, 500'000})->Args({20'000, 4'000});
  // Real time is needed because much of the work happens outside this thread's CPU time: in sleeps
  // and in child processes.
  benchmark->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);
}

// At 30 frames a second. The digest is taken in the frame in which the extraction begins.
void ForcedUpdate(benchmark::State& state) {
  const PublishedPackage& package = PublishedPackage::Of(state);
  Support::AssetWorld client;
  client.Install({});
  client.Start();
  const int64_t memory = Engine::Device::UsedBytes();
  double longest = 0, digest = 0, last = 0, growth = 0;
  for (auto _ : state) {
    client.BeginUpdate(package.list);
    while (client.Outcomes.empty()) {
      const int extractions = client.ExtractionsBegun;
      const Steady::time_point start = Steady::now();
      client.Step();
      // Sorts the frame by what happened in it. If ExtractionsBegun went from 0 to 1 it is the
      // digest frame, if an outcome arrived it is the last one, and otherwise it counts as an
      // ordinary frame. The reference lets the next line raise the maximum of the chosen kind.
      double& kind = client.ExtractionsBegun > extractions ? digest : client.Outcomes.empty() ? longest : last;
      kind = std::max(kind, Milliseconds(Steady::now() - start).count());
      // Growth is taken against the memory in use after the client has started, in units of a
      // million bytes.
      growth = std::max(growth, static_cast<double>(Engine::Device::UsedBytes() - memory) / 1e6);
      // A step of 10 ms is followed by a sleep of about 23 ms. A step longer than the frame is
      // followed by none.
      std::this_thread::sleep_until(start + std::chrono::microseconds(33'333));
    }
    if (client.AwaitOutcome() != "complete") state.SkipWithError("the update failed");
  }
  state.counters = {
      {"frame_ms", longest}, {"digest_frame_ms", digest}, {"clean_up_frame_ms", last}, {"more_MB", growth}};
  state.SetBytesProcessed(state.iterations() * package.size);
}
BENCHMARK(ForcedUpdate)->Apply(Packages);

void CurlMd5sumUnzipSync(benchmark::State& state) {
  const PublishedPackage& package = PublishedPackage::Of(state);
  const TempDirectory dir;
  // The && chain stops at the first tool that fails, and -f makes curl fail on an HTTP error. The
  // final sync puts the writing to disk into the time. The directory must be empty, since unzip
  // asks before it overwrites, so this relies on the single iteration.
  const std::string commands = "cd " + dir.path + " && curl -sf -o all.zip " + package.url +
                               " && md5sum all.zip >/dev/null && unzip -q all.zip && rm all.zip && sync -f .";
  for (auto _ : state) {
    if (std::system(commands.c_str()) != 0) state.SkipWithError("the tools failed");
  }
  state.SetBytesProcessed(state.iterations() * package.size);
}
BENCHMARK(CurlMd5sumUnzipSync)->Apply(Packages);

}  // namespace
}  // namespace AssetMgr::HotUpdate
