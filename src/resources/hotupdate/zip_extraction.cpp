#include "resources/hotupdate/zip_extraction.h"

#include <algorithm>

#include "engine/log/engine_log.h"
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

void ExtractEntries(const std::string& zipPath, const std::string& outPath, const std::string& fileList) {
  const IO::ZipReader zip(zipPath);
  const std::string cache = IO::JoinInside(outPath, AssetConfig::AB_ROOT_FOLDER_CLIENT) + "/";
  std::vector<std::pair<std::string, const IO::ZipEntry*>> targets;
  LocalFileList::Names names;
  for (const IO::ZipEntry& entry : zip.Entries()) {
    if (entry.Name.empty() || entry.IsDirectory()) continue;
    std::string name = entry.Name;
    if (name.starts_with(kPackageRoot)) name.replace(0, kPackageRoot.size(), AssetConfig::AB_ROOT_FOLDER_CLIENT);
    const std::string& target = targets.emplace_back(IO::JoinInside(outPath, name), &entry).first;
    if (target.starts_with(cache)) names.insert(target.substr(cache.size()));
  }
  std::vector<uint8_t> piece(256 * 1024);
  const auto extract = [&](const auto& target) {
    IO::CFiles::CreateFile(target.first);
    IO::ReplaceFile(target.first, [&](IO::Stream& output) {
      const std::unique_ptr<IO::Stream> content = zip.Open(*target.second);
      while (const int32_t count = content->Read(piece)) output.Write(std::span(piece).first(count));
    });
  };
  // The version comes last, so that a cache never claims one whose files it lacks.
  const auto version = std::ranges::stable_partition(
      targets, [&](const auto& target) { return target.first != cache + AssetConfig::VERSION_FILE_NAME; });
  try {
    std::for_each(targets.begin(), version.begin(), extract);
    LocalFileList::Add(fileList, names);
    std::ranges::for_each(version, extract);
  } catch (...) {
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
