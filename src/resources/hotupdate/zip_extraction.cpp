#include "resources/hotupdate/zip_extraction.h"

#include <algorithm>

#include "engine/log/engine_log.h"
#include "engine/platform/bridge.h"
#include "engine/platform/device.h"
#include "files/join_inside.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/asset_util.h"
#include "resources/zip/zip_archive.h"

namespace AssetMgr::AssetUtil {

namespace {

constexpr std::string_view kPackageRoot = AssetConfig::AB_ROOT_FOLDER_LOAD;

// What a failed extraction has put in place could fill the disk, and nobody would ever use it.
void DeleteUnlisted(const std::string& cache, const LocalFileList::Names& names, const std::string& fileList) {
  Engine::Guarded([&] {
    const LocalFileList::Names listed = LocalFileList::ReadIfPresent(fileList);
    for (const std::string& name : names) {
      if (!listed.contains(name)) IO::CFiles::DeleteFile(cache + name);
    }
  });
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

void ExtractEntries(const std::string& zipPath, const std::string& outPath, const std::string& fileList) {
  const IO::ZipReader zip(zipPath);
  const std::string cache = IO::JoinInside(outPath, AssetConfig::AB_ROOT_FOLDER_CLIENT) + "/";
  std::vector<Target> targets;
  LocalFileList::Names names;
  for (const IO::ZipEntry& entry : zip.Entries()) {
    if (entry.Name.empty() || entry.IsDirectory()) continue;
    std::string name = entry.Name;
    if (name.starts_with(kPackageRoot)) name.replace(0, kPackageRoot.size(), AssetConfig::AB_ROOT_FOLDER_CLIENT);
    const std::string path = IO::JoinInside(outPath, name);
    if (path.starts_with(cache)) names.insert(path.substr(cache.size()));
    targets.push_back({path, &entry, ""});
  }
  std::vector<uint8_t> piece(256 * 1024);
  const auto extract = [&](Target& target) {
    IO::CFiles::CreateFile(target.path);
    target.aside = IO::WriteAside(target.path, [&](IO::Stream& output) {
      const std::unique_ptr<IO::Stream> content = zip.Open(*target.entry);
      while (const int32_t count = content->Read(piece)) output.Write(std::span(piece).first(count));
    });
  };
  const auto putInPlace = [&](Target& target) {
    if (target.aside.empty()) extract(target);
    IO::PutInPlace(target.aside, target.path);
  };
  // The version comes last, so that a cache never claims one whose files it lacks.
  const auto version = std::ranges::stable_partition(
      targets, [&](const Target& target) { return target.path != cache + AssetConfig::VERSION_FILE_NAME; });
  try {
    // All before the first takes its place: after a failure the next package may be another, which brings only what
    // differs from the files of before. On a nearly full disk each replaced file makes room for the next.
    if (HasRoomFor(targets, outPath)) std::ranges::for_each(targets, extract);
    LocalFileList::Add(fileList, names, [&] { std::for_each(targets.begin(), version.begin(), putInPlace); });
    std::ranges::for_each(version, putInPlace);
  } catch (...) {
    for (const Target& target : targets) IO::CFiles::DeleteFile(target.aside);
    DeleteUnlisted(cache, names, fileList);
    throw;
  }
}

// The paths below the local root that the delete list names.
LocalFileList::Names NamesToDelete(const std::string& deleteList) {
  LocalFileList::Names names;
  for (std::string& line : LocalFileList::ReadLines(deleteList)) {
    if (line.starts_with(kPackageRoot)) line.erase(0, kPackageRoot.size() + 1);
    try {
      names.insert(AssetConfig::GetLocalFullPath(line).substr(AssetConfig::localRootPath().size() + 1));
    } catch (const ArgumentError& refused) {
      Engine::EngineLog::Error(std::string(AssetConfig::DELETE_LIST_NAME) + " : " + refused.Message());
    }
  }
  return names;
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
    // One that lies here now was left by a package whose extraction did not end, and is not this one's.
    IO::CFiles::DeleteFile(IO::JoinInside(outPath, AssetConfig::DELETE_LIST_NAME));
    const bool vanished = !IO::CFiles::FileExists(zipPath);
    DecompressZip(zipPath, outPath, fileList);
    if (vanished) throw IOError("The package has vanished : " + zipPath);
  };
  ThreadHelper::instance()->DoAction(New<ThreadAction>(extract, std::move(onComplete)));
}

int64_t FreeBytes(const std::string& folder) {
  try {
    if (Engine::Device::Settings().Platform != Engine::PlatformKind::Android) return Engine::Device::FreeBytes(folder);
    const Ref<Engine::BridgeObject> volume = Engine::Bridge::Construct("android.os.StatFs", {Any(folder)});
    return Engine::Bridge::Call(volume, "getAvailableBytes").As<int64_t>();
  } catch (const std::exception&) {
    return INT64_MAX;
  }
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

void ApplyDeleteList() {
  const std::string deleteList = AssetConfig::removeFileListPath();
  if (!IO::CFiles::FileExists(deleteList)) return;
  const LocalFileList::Names names = NamesToDelete(deleteList);
  // In this order no listed file is ever missing.
  LocalFileList::Remove(AssetConfig::localFileListPath(), names);
  for (const std::string& name : names) IO::CFiles::DeleteFile(AssetConfig::localRootPath() + "/" + name);
  IO::CFiles::DeleteFile(deleteList);
}

}  // namespace AssetMgr::AssetUtil
