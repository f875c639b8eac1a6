/*
 * Keeps the pending plan, the downloads it names and the cache in step, so that a start after a
 * kill finds a state it can go on from. Save checks a list, clears away what it doesn't need,
 * makes sure of the room and replaces the plan file in one move. Packages reads that file back,
 * and the deletions and PackagesOnDisk work from what it gives. Discard and LeaveForNextStart are
 * the two ways to end: one removes everything, the other keeps what the next start can use.
 * ThisRun holds what must not outlive the process.
 */
#include "resources/hotupdate/pending_plan.h"

#include <algorithm>
#include <set>

#include "core/text/encoding.h"
#include "core/text/text_utils.h"
#include "engine/assets/asset.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "files/join_inside.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"
#include "reflection/type.h"
#include "resources/assets/asset_util.h"
#include "resources/assets/json_record.h"
#include "resources/hotupdate/downloads/download_mgr.h"
#include "resources/hotupdate/zip_extraction.h"

namespace AssetMgr::HotUpdate::PendingPlan {

namespace {

constexpr char kAsideSuffix[] = ".new";

// Save sets `hasList` and clears `isLeft`; LeaveForNextStart sets `isLeft`.
struct ThisRun {
  bool hasList = false, isLeft = false;
};

int64_t BytesPresent(const std::string& target) {
  return IO::CFiles::FileLength(IO::CFiles::FileExists(target) ? target : target + AssetConfig::TEMP_FILE_SUFFIX);
}

// Each package once, by its file.
HashMap<std::string, const AssetData*> CheckedTargets(const std::vector<AssetData>& packages) {
  // The values point into `packages`, which must outlive the map and stay unchanged.
  HashMap<std::string, const AssetData*> targets;
  for (const AssetData& package : packages) {
    if (package.subPath.empty()) throw InvalidDataError("The update package has no path");
    const std::string target = AssetConfig::GetLocalFullPath(package.subPath);
    const std::string name = IO::CFiles::FileName(target);
    // Packages carry scripts.
    if (package.md5Hash.empty()) throw InvalidDataError("The update package has no md5Hash : " + name);
    // TryAdd keeps the first entry of a file, so a new package is compared with itself and passes.
    // A repeated one passes if its path is equal and its digest differs at most in letter case.
    targets.TryAdd(target, &package);
    const AssetData& first = *targets.At(target);
    if (first.subPath != package.subPath || !CUtils::StringEqualsIgnoreCase(first.md5Hash, package.md5Hash)) {
      throw InvalidDataError("Two update packages have one file name : " + name);
    }
  }
  return targets;
}

void DeleteDownload(const std::string& target) {
  IO::CFiles::DeleteFile(target);
  IO::CFiles::DeleteFile(target + AssetConfig::TEMP_FILE_SUFFIX);
}

// The downloads of earlier lists that this one doesn't name: nobody will ask for them again, and they take up room.
// Only the earlier plan knows all their names, as addresses can end in anything, and the content that a name had, which
// the stub of an installed package doesn't show.
void DeleteWithdrawn(const HashMap<std::string, const AssetData*>& targets) {
  const std::string partial = AssetConfig::TEMP_FILE_SUFFIX;
  std::set<std::string> kept;
  for (const AssetData& package : Packages()) {
    const std::string target = AssetConfig::GetLocalFullPath(package.subPath);
    const AssetData* const* named = targets.Find(target);
    // A package that keeps its name but gets another digest is withdrawn too, and its old file or
    // stub goes.
    const bool isSame = named && CUtils::StringEqualsIgnoreCase((*named)->md5Hash, package.md5Hash);
    isSame ? void(kept.insert(target)) : DeleteDownload(target);
  }
  for (const std::string& file : IO::CFiles::ListAllFiles(AssetConfig::localRootPath(), false)) {
    std::string name = IO::CFiles::FileName(file);
    const bool isPartial = name.ends_with(partial);
    if (isPartial) name.resize(name.size() - partial.size());
    // Cuts a query off before looking at the ending: "a.zip?v=2" is tested as "a.zip" and counts
    // as a download.
    const bool isDownload = isPartial || name.substr(0, name.find('?')).ends_with(".zip");
    const std::string target = IO::JoinInside(AssetConfig::localRootPath(), name);
    // A stub stays only if the earlier plan has shown that its content is the wanted one. Any
    // other file stays by its name alone, since PackagesOnDisk still checks its digest.
    const bool isNamed = AssetUtil::IsInstalled(file) ? kept.contains(target) : targets.ContainsKey(target);
    if (isDownload && !isNamed) IO::CFiles::DeleteFile(file);
  }
}

// What killed processes were writing.
void DeleteHalfWritten() {
  AssetUtil::DeleteHalfExtractedFiles();
  IO::CFiles::DeleteFile(AssetConfig::pendingPlanPath() + kAsideSuffix);
}

void DeletePlanned() {
  for (const AssetData& package : Packages()) DeleteDownload(AssetConfig::GetLocalFullPath(package.subPath));
  IO::CFiles::DeleteFile(AssetConfig::pendingPlanPath());  // last, so that a start after a kill does the rest
}

void CheckRoom(const HashMap<std::string, const AssetData*>& targets) {
  int64_t needed = 0;
  int64_t largest = 0;
  // Stops at INT64_MAX instead of overflowing, whatever sizes the list gives.
  const auto add = [&](int64_t bytes) { needed += std::min(bytes, INT64_MAX - needed); };
  // With 40 of 100 bytes loaded of one package and nothing of another of 300, 60 + 300 are
  // missing; the largest, 300, comes on top, which makes 660. A package that is fully loaded adds
  // nothing to the sum but can still be the largest.
  for (const auto& target : targets) {
    if (AssetUtil::IsInstalled(target.Key)) continue;
    const int64_t size = std::max<int64_t>(target.Value->size, 0);
    largest = std::max(largest, size);
    add(std::max<int64_t>(size - BytesPresent(target.Key), 0));
  }
  add(largest);
  AssetUtil::RequireFreeBytes(AssetConfig::localRootPath(), needed);
}

// For what the game saves: without its preferences nobody gets in again.
void MakeRoomToPlay() {
  // Goes in two steps: half-loaded packages first, and the whole plan only if 65,536 bytes are
  // still not free.
  const auto hasRoom = [] { return AssetUtil::HasFreeBytes(AssetConfig::localRootPath(), 64 * 1024); };
  if (hasRoom()) return;
  const Ref<DownloadMgr> scheduler = DownloadMgr::instance();
  for (const AssetData& package : Packages()) {
    if (scheduler) scheduler->KillDownload(package.subPath);  // or it would fill the disk again
    IO::CFiles::DeleteFile(AssetConfig::GetLocalFullPath(package.subPath) + AssetConfig::TEMP_FILE_SUFFIX);
  }
  if (!hasRoom()) DeletePlanned();
}

}  // namespace

std::vector<AssetData> ParsePackageList(std::string_view json) {
  std::vector<AssetData> packages;
  for (const std::optional<JsonRecord>& record : JsonRecord::ParseList(json).value_or(JsonRecord::List())) {
    if (!record) throw FormatError("A package of the list is null");
    packages.emplace_back(record->TextOf("path"), record->IntegerOf("size"), record->TextOf("md5Hash"), 0);
  }
  return packages;
}

// Must use the keys that ParsePackageList reads, because Save compares the list it is given with
// the plan read back.
std::string WritePackageList(const std::vector<AssetData>& packages) {
  std::vector<JsonRecord> records;
  for (const AssetData& package : packages) {
    records.emplace_back().Put("path", package.subPath).Put("md5Hash", package.md5Hash).Put("size", package.size);
  }
  return JsonRecord::Write(records);
}

// A damaged plan reads as empty, so DeletePlanned then removes nothing but the plan file.
std::vector<AssetData> Packages() {
  const std::string plan = AssetConfig::pendingPlanPath();
  try {
    if (IO::CFiles::FileExists(plan)) return ParsePackageList(CUtils::ReadAllText(plan));
  } catch (const Exception&) {  // it must not keep the game from starting
  }
  return {};
}

void Check(const std::vector<AssetData>& packages) {
  CheckedTargets(packages);
}

void Save(const std::vector<AssetData>& packages) {
  const auto targets = CheckedTargets(packages);
  Engine::PerEngine<ThisRun>() = {.hasList = true};
  // Needs the old plan, so it comes before the new one is written. The same packages can still
  // complete a half-updated cache; other ones can't.
  if (Packages() != packages) AssetUtil::EmptyUnlessWhole();
  // EmptyUnlessWhole may just have moved this folder away, and CheckRoom asks for the free bytes
  // of its disk.
  IO::CFiles::CreateDir(AssetConfig::localRootPath());
  AssetUtil::DeleteHalfExtractedFiles();
  // Before CheckRoom, so that the room of withdrawn downloads counts as free.
  Engine::Guarded([&] { DeleteWithdrawn(targets); });
  CheckRoom(targets);

  const std::string plan = AssetConfig::pendingPlanPath();
  const std::string aside = plan + kAsideSuffix;
  IO::FileStream file(aside, IO::FileStream::Access::Create);
  file.Write(*Engine::ToBytes(WritePackageList(packages)));
  // The content has to be on the disk before the move; a kill or crash then leaves either the old
  // plan or the complete new one.
  file.Sync();
  file.Dispose();
  if (!AssetUtil::MoveFile(aside, plan)) throw IOError("Could not save pending update plan");
}

void Discard() {
  Engine::Guarded([] {
    AssetUtil::DeleteDownloadTemp();
    AssetUtil::DeleteDownloadZip();
    // DeletePlanned comes after this because it removes the plan file; a kill before that leaves
    // the plan for another try.
    DeleteHalfWritten();
    DeletePlanned();
  });
  AssetUtil::EmptyUnlessWhole();
}

void LeaveForNextStart() {
  // Set before the cleaning, so that retries are refused from here on, however that goes.
  Engine::PerEngine<ThisRun>().isLeft = true;
  Engine::Guarded([] {
    DeleteHalfWritten();
    // Before MakeRoomToPlay, which may then find enough room and spare the rest.
    if (!Engine::PerEngine<ThisRun>().hasList && !PackagesOnDisk().empty()) DeletePlanned();
    MakeRoomToPlay();
  });
  AssetUtil::EmptyUnlessWhole();
}

bool IsLeft() {
  return Engine::PerEngine<ThisRun>().isLeft;
}

std::vector<std::string> PackagesOnDisk() {
  std::vector<std::string> zips;
  try {
    for (const AssetData& package : Packages()) {
      zips.push_back(AssetConfig::GetLocalFullPath(package.subPath));
      // A stub has no content left to check, so its length is enough. One package that is missing
      // or damaged makes the whole result empty, even if the others are fine.
      if (!AssetUtil::IsInstalled(zips.back()) && !AssetUtil::FileHasMD5(zips.back(), package.md5Hash)) return {};
    }
  } catch (const Exception&) {
    return {};
  }
  return zips;
}

}  // namespace AssetMgr::HotUpdate::PendingPlan
