#include "resources/hotupdate/zip_extraction.h"

#include <algorithm>

#include "core/text/encoding.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/platform/bridge.h"
#include "engine/platform/device.h"
#include "files/join_inside.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"
#include "io/io_util.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/asset_util.h"
#include "resources/assets/local_file_list.h"
#include "resources/zip/zip_archive.h"

namespace AssetMgr::AssetUtil {

namespace {

constexpr std::string_view kPackageRoot = AssetConfig::AB_ROOT_FOLDER_LOAD;
// Of the stub of a package. To shrink takes no room, and no cut download or crash leaves a single byte.
constexpr int64_t kStubLength = 1;

// The job is gone when it has ended, or its worker has.
struct LastExtraction {
  std::weak_ptr<int> job;
};

// What a failed extraction has put in place could fill the disk, and nobody would ever use it.
void DeleteUnlisted(const std::string& cache, const LocalFileList::Names& names, const std::string& fileList) {
  Engine::Guarded([&] {
    const LocalFileList::Names listed = LocalFileList::ReadIfPresent(fileList);
    for (const std::string& name : names) {
      if (!listed.contains(name)) IO::CFiles::DeleteFile(cache + name);
    }
  });
}

// Unlimited when the system does not tell.
int64_t FreeBytes(const std::string& folder) {
  try {
    if (Engine::Device::Settings().Platform != Engine::PlatformKind::Android) return Engine::Device::FreeBytes(folder);
    const Ref<Engine::BridgeObject> volume = Engine::Bridge::Construct("android.os.StatFs", {Any(folder)});
    return Engine::Bridge::Call(volume, "getAvailableBytes").As<int64_t>();
  } catch (const std::exception&) {
    return INT64_MAX;
  }
}

struct Target {
  std::string path;
  const IO::ZipEntry* entry;
  std::string aside;  // where the new content waits
};

// Whether the disk can hold the new files beside those that they replace.
bool HasRoomFor(const std::vector<Target>& targets, const std::string& folder) {
  constexpr int64_t kBlock = 4096;  // at most that much is lost at a file's end
  int64_t bytes = 0;
  for (const Target& target : targets) bytes += target.entry->Size + kBlock;
  return FreeBytes(folder) > bytes;
}

// Each replaced file makes room for the next.
void RequireRoomOneByOne(const std::vector<Target>& targets, const std::string& folder) {
  int64_t taken = 0, most = 0;
  for (const Target& target : targets) {
    most = std::max(most, taken + target.entry->Size);
    taken += target.entry->Size - IO::CFiles::FileLength(target.path);
  }
  RequireFreeBytes(folder, most);
}

// The paths below the local root that a package's delete list names.
LocalFileList::Names NamesToDelete(IO::Stream& deleteList) {
  LocalFileList::Names names;
  const Ref<ByteArray> bytes = IO::IOUtil::ReadAllBytes(deleteList);
  for (std::string& line : LocalFileList::LinesOf(CUtils::DecodeUTF8(*bytes))) {
    if (line.starts_with(kPackageRoot)) line.erase(0, kPackageRoot.size() + 1);
    try {
      names.insert(AssetConfig::GetLocalFullPath(line).substr(AssetConfig::localRootPath().size() + 1));
    } catch (const ArgumentError& refused) {
      Engine::EngineLog::Error(std::string(AssetConfig::DELETE_LIST_NAME) + " : " + refused.Message());
    }
  }
  return names;
}

void ExtractEntries(const std::string& zipPath, const std::string& outPath, const std::string& fileList) {
  const IO::ZipReader zip(zipPath);
  const std::string cache = IO::JoinInside(outPath, AssetConfig::AB_ROOT_FOLDER_CLIENT) + "/";
  const std::string version = cache + AssetConfig::VERSION_FILE_NAME,
                    comingVersion = cache + AssetConfig::COMING_VERSION_NAME;
  std::vector<Target> targets;
  LocalFileList::Names come, gone;
  for (const IO::ZipEntry& entry : zip.Entries()) {
    if (entry.Name.empty() || entry.IsDirectory()) continue;
    if (entry.Name == AssetConfig::DELETE_LIST_NAME) {
      gone = NamesToDelete(*zip.Open(entry));
      gone.erase(AssetConfig::VERSION_FILE_NAME);  // which is not the package's to delete
      continue;
    }
    std::string name = entry.Name;
    if (name.starts_with(kPackageRoot)) name.replace(0, kPackageRoot.size(), AssetConfig::AB_ROOT_FOLDER_CLIENT);
    const std::string path = IO::JoinInside(outPath, name);
    if (path.starts_with(cache)) come.insert(path.substr(cache.size()));
    targets.push_back({path == version ? comingVersion : path, &entry, ""});
  }
  std::vector<uint8_t> piece(256 * 1024);
  const auto extract = [&](Target& target, bool waits) {
    IO::CFiles::CreateFile(target.path);
    const auto write = [&](IO::Stream& output) {
      const std::unique_ptr<IO::Stream> content = zip.Open(*target.entry);
      while (const int32_t count = content->Read(piece)) output.Write(std::span(piece).first(count));
    };
    target.aside = IO::WriteAside(target.path, write, waits);
  };
  const auto putInPlace = [&](Target& target) {
    if (target.aside.empty()) extract(target, true);
    IO::PutInPlace(target.aside, target.path);
  };
  const auto last =
      std::ranges::stable_partition(targets, [&](const Target& target) { return target.path != comingVersion; });
  try {
    // With room for them all, an error before the first takes its place changes nothing.
    const bool fitBeside = HasRoomFor(targets, outPath);
    if (!fitBeside) RequireRoomOneByOne(targets, outPath);
    std::for_each(fitBeside ? targets.begin() : last.begin(), targets.end(),
                  [&](Target& target) { extract(target, false); });
    IO::SyncDisk(outPath);  // once for them all, since each wait takes as long, and for the package itself
    // From the first step in here to the last move the cache has no version. The old one waits for a package that
    // brings none, also over a kill.
    LocalFileList::Change(fileList, come, gone, [&] {
      if (IO::CFiles::FileExists(version)) IO::CFiles::Move(version, comingVersion);
      std::for_each(targets.begin(), last.begin(), putInPlace);
    });
    for (const std::string& name : gone) IO::CFiles::DeleteFile(cache + name);
    std::ranges::for_each(last, putInPlace);
    if (IO::CFiles::FileExists(comingVersion)) IO::CFiles::Move(comingVersion, version);
  } catch (...) {
    for (const Target& target : targets) IO::CFiles::DeleteFile(target.aside);
    DeleteUnlisted(cache, come, fileList);
    throw;
  }
}

}  // namespace

void DecompressZip(const std::string& zipPath, const std::string& outPath, const std::string& fileList) {
  if (!IO::CFiles::FileExists(zipPath)) {
    return Engine::EngineLog::Error("DecompressZip error zipPath not exists zipPath=" + zipPath);
  }
  try {
    ExtractEntries(zipPath, outPath, fileList);
  } catch (...) {
    Engine::EngineLog::Error("DecompressZip error=" + ErrorText(std::current_exception()));
    throw;
  }
}

void DecompressZipAsync(const std::string& zipPath, const std::string& outPath, ThreadAction::Completion onComplete) {
  const auto extract = [zipPath, outPath, fileList = AssetConfig::localFileListPath()] {
    if (IsInstalled(zipPath)) return;
    const bool vanished = !IO::CFiles::FileExists(zipPath);
    DecompressZip(zipPath, outPath, fileList);
    if (vanished) throw IOError("The package has vanished : " + zipPath);
    IO::FileStream(zipPath, IO::FileStream::Access::Write).SetLength(kStubLength);
  };
  auto job = std::make_shared<int>();
  Engine::PerEngine<LastExtraction>().job = job;
  auto ended = [job = std::move(job), onComplete = std::move(onComplete)](const std::exception_ptr& error) mutable {
    job.reset();
    if (onComplete) onComplete(error);
  };
  ThreadHelper::instance()->DoAction(New<ThreadAction>(extract, std::move(ended)));
}

bool IsInstalled(const std::string& zipPath) {
  return IO::CFiles::FileLength(zipPath) == kStubLength;
}

bool IsExtracting() {
  return !Engine::PerEngine<LastExtraction>().job.expired();
}

bool EmptyUnlessWhole() {
  const std::string cache = AssetConfig::localRootPath(), old = cache + ".old";
  // A kill in the middle of this leaves a folder that the next start knows.
  const auto deleteOld = [&] { Engine::Guarded([&] { IO::CFiles::Delete(old); }); };
  deleteOld();
  if (IsExtracting() || CacheIsWhole()) return false;
  IO::CFiles::Move(cache, old);
  deleteOld();
  if (const Ref<AssetMgr> assets = AssetMgr::instance()) assets->MarkResourcesUpdated();
  UpdateResVersion();
  return true;
}

bool HasFreeBytes(const std::string& folder, int64_t bytes) {
  return FreeBytes(folder) >= bytes;
}

void RequireFreeBytes(const std::string& folder, int64_t bytes) {
  if (!HasFreeBytes(folder, bytes)) throw IOError("Win32 IO returned 112. Insufficient disk space for update");
}

std::string ExtractionFolder() {
  return AssetConfig::localRootPath() + "/../";
}

void DeleteHalfExtractedFiles() {
  Engine::Guarded([] {
    for (const std::string& file : IO::CFiles::ListAllFiles(ExtractionFolder(), IO::IsLeftByReplaceFile)) {
      IO::CFiles::DeleteFile(file);
    }
  });
}

}  // namespace AssetMgr::AssetUtil
