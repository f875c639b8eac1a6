/*
 * Compares reading random 4 KB files out of one loaded MPQ archive with reading the same files
 * singly from disk, on one thread and on four. Both variants share one fixture, built on first
 * use, and look files up by the same path strings.
 */
#include <benchmark/benchmark.h>
#include <random>

#include "core/collections/array.h"
#include "files/temp_directory.h"
#include "io/files/cfiles.h"
#include "resources/archives/mpq_file_system.h"
#include "support/resources/archive_bytes.h"

namespace QuarnCore::MPQ {
namespace {

// The same 5,000 files of 4 KB, in an archive and by themselves.
struct ManyFiles {
  ManyFiles() {
    std::vector<Support::ArchivedFile> files;
    for (int i = 0; i < 5000; ++i) {
      const std::string name = "ui/" + std::to_string(i / 100) + "/" + std::to_string(i) + ".png";
      // Put returns the path that also becomes the archive key, so one string works for both kinds
      // of read.
      files.push_back({dir.Put(name, std::string(4096, 'x')), std::string(4096, 'x')});
      paths.push_back(files.back().key);
    }
    fs.LoadMPQ(dir.Put("all.mpq", Support::ArchiveBytes(files)));
  }

  // Declared first so that it is destroyed last, after the file system that loaded an archive from
  // it.
  TempDirectory dir;
  std::vector<std::string> paths;
  MPQFileSystem fs;
};

void RandomReads(benchmark::State& state, bool archived) {
  static const ManyFiles files;
  // Seeds start at 1 because this generator turns seed 0 into 1, which would give threads 0 and 1
  // the same sequence.
  std::minstd_rand random(state.thread_index() + 1);
  for (auto _ : state) {
    const std::string& path = files.paths[random() % files.paths.size()];
    benchmark::DoNotOptimize(archived ? files.fs.GetData(path) : IO::CFiles::ReadAllBytes(path));
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK_CAPTURE(RandomReads, archive, true)->Threads(1)->Threads(4);
BENCHMARK_CAPTURE(RandomReads, plain_files, false)->Threads(1)->Threads(4);

}  // namespace

}  // namespace QuarnCore::MPQ
