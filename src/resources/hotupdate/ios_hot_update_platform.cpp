/*
 * Decides by the "platform" text in version.json whether resources belong on iOS. ValidateZip
 * looks into a package and throws; QuarantineIncompatibleCache looks at a cache folder and renames
 * it. Both rest on RequireIos, whose comparison is exact, so "iOS" would be refused as well.
 */
#include "resources/hotupdate/ios_hot_update_platform.h"

#include "core/time/date_time.h"
#include "engine/log/engine_log.h"
#include "io/files/cfiles.h"
#include "io/io_util.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/json_record.h"
#include "resources/zip/zip_archive.h"

namespace AssetMgr {

namespace {

void RequireIos(std::string_view json) {
  const std::optional<JsonRecord> version = JsonRecord::Parse(json);
  if (!version || version->TextOf("platform") != "ios") {
    throw InvalidDataError("iOS 热更包平台不匹配：请使用 iOS 构建的资源包，不能下发 Android 或 Windows 包。");
  }
}

// A version file that is missing, unreadable or malformed counts as not for iOS; errors of other
// kinds pass through.
bool IsForIos(const std::string& versionFile) {
  try {
    RequireIos(CUtils::ReadAllText(versionFile));
    return true;
  } catch (const IOError&) {
  } catch (const InvalidDataError&) {
  } catch (const FormatError&) {
  }
  return false;
}

}  // namespace

void IosHotUpdatePlatform::ValidateZip(const std::string& path) {
  constexpr int64_t kLargestVersionFile = 1 << 20;
  const IO::ZipReader zip(path);
  const IO::ZipEntry* entry = zip.Find("ab/version.json");
  if (!entry) entry = zip.Find("resource/version.json");
  // The size is checked before the text is read into memory; 1,048,576 bytes still pass.
  if (!entry || entry->Size > kLargestVersionFile)
    throw InvalidDataError("iOS 热更包缺少有效的 version.json 平台信息。");
  RequireIos(IO::IOUtil::ReadAllText(*zip.Open(*entry)));
}

bool IosHotUpdatePlatform::QuarantineIncompatibleCache(const std::string& root) {
  const auto holds = [&](const char* name) { return IO::CFiles::FileExists(root + "/" + name); };
  // One of these files is enough to make the folder a cache. A folder with none of them, such as
  // one that holds just downloads, stays where it is.
  const bool isCache = holds(AssetConfig::MANIFEST_NAME) || holds(AssetConfig::CLIENT_ROOT_BUNDLE) ||
                       holds(AssetConfig::VERSION_FILE_NAME);
  if (!isCache || IsForIos(root + "/" + AssetConfig::VERSION_FILE_NAME)) return false;
  const std::string aside = IO::CFiles::FullPath(root) + ".rejected-" + std::to_string(DateTime::UtcNow().Ticks());
  IO::CFiles::Move(root, aside);
  Engine::EngineLog::Warning("已隔离不兼容的 iOS 热更缓存，恢复包内资源。备份：" + aside);
  return true;
}

}  // namespace AssetMgr
