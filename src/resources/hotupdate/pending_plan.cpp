#include "resources/hotupdate/pending_plan.h"

#include <algorithm>

#include "core/text/encoding.h"
#include "core/text/text_utils.h"
#include "engine/assets/asset.h"
#include "engine/platform/bridge.h"
#include "engine/platform/device.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"
#include "reflection/type.h"
#include "resources/assets/asset_util.h"
#include "resources/assets/json_record.h"
#include "resources/hotupdate/zip_extraction.h"

namespace AssetMgr::HotUpdate::PendingPlan {

namespace {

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

int64_t BytesPresent(const std::string& target) {
  return IO::CFiles::FileLength(IO::CFiles::FileExists(target) ? target : target + AssetConfig::TEMP_FILE_SUFFIX);
}

// Each package once, by its file.
HashMap<std::string, const AssetData*> CheckedTargets(const std::vector<AssetData>& packages) {
  HashMap<std::string, const AssetData*> targets;
  for (const AssetData& package : packages) {
    if (package.subPath.empty()) throw InvalidDataError("The update package has no path");
    const std::string target = AssetConfig::GetLocalFullPath(package.subPath);
    const std::string name = IO::CFiles::FileName(target);
    // Packages carry scripts.
    if (package.md5Hash.empty()) throw InvalidDataError("The update package has no md5Hash : " + name);
    targets.TryAdd(target, &package);
    const AssetData& first = *targets.At(target);
    if (first.subPath != package.subPath || !CUtils::StringEqualsIgnoreCase(first.md5Hash, package.md5Hash)) {
      throw InvalidDataError("Two update packages have one file name : " + name);
    }
  }
  return targets;
}

void CheckRoom(const HashMap<std::string, const AssetData*>& targets) {
  int64_t needed = 0;
  int64_t largest = 0;
  const auto add = [&](int64_t bytes) { needed += std::min(bytes, INT64_MAX - needed); };
  for (const auto& target : targets) {
    const int64_t size = std::max<int64_t>(target.Value->size, 0);
    largest = std::max(largest, size);
    add(std::max<int64_t>(size - BytesPresent(target.Key), 0));
  }
  add(largest);
  if (FreeBytes(AssetConfig::localRootPath()) < needed) {
    throw IOError("Win32 IO returned 112. Insufficient disk space for update");
  }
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

std::string WritePackageList(const std::vector<AssetData>& packages) {
  std::vector<JsonRecord> records;
  for (const AssetData& package : packages) {
    records.emplace_back().Put("path", package.subPath).Put("md5Hash", package.md5Hash).Put("size", package.size);
  }
  return JsonRecord::Write(records);
}

void Save(const std::vector<AssetData>& packages) {
  IO::CFiles::CreateDir(AssetConfig::localRootPath());
  const auto targets = CheckedTargets(packages);
  AssetUtil::DeleteHalfExtractedFiles();
  CheckRoom(targets);

  const std::string plan = AssetConfig::pendingPlanPath();
  const std::string aside = plan + ".new";
  IO::FileStream file(aside, IO::FileStream::Access::Create);
  file.Write(*Engine::ToBytes(WritePackageList(packages)));
  file.Sync();
  file.Dispose();
  if (!AssetUtil::MoveFile(aside, plan)) throw IOError("Could not save pending update plan");
}

std::vector<std::string> PackagesOnDisk() {
  const std::string plan = AssetConfig::pendingPlanPath();
  if (!IO::CFiles::FileExists(plan)) return {};
  try {
    std::vector<std::string> zips;
    for (const AssetData& package : ParsePackageList(CUtils::ReadAllText(plan))) {
      zips.push_back(AssetConfig::GetLocalFullPath(package.subPath));
      if (!AssetUtil::FileHasMD5(zips.back(), package.md5Hash)) return {};
    }
    return zips;
  } catch (const Exception&) {
    return {};  // a damaged plan must not keep the game from starting
  }
}

}  // namespace AssetMgr::HotUpdate::PendingPlan
