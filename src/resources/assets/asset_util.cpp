/*
 * Gathers the stateless helpers for files, digests, gzip and script bundles, along with the lookup
 * of the resource version. Several of them turn an exception into a log entry, an empty text or
 * none, so callers test the result instead of catching. The one piece of shared state is the
 * version kept per engine: GetResVersion fills it at first need, and UpdateResVersion has to run
 * after the version file changes, or the old value stays. Script bundles pass IsAB before any
 * decryption, so plain ones need no key.
 */
#include "resources/assets/asset_util.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "core/text/md5.h"
#include "core/text/number_text.h"
#include "core/text/text_utils.h"
#include "core/type_names.h"
#include "engine/bundles/bundle_format.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "engine/web/web_request.h"
#include "io/files/cfiles.h"
#include "io/files/gzip.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/json_record.h"
#include "resources/assets/local_file_list.h"
#include "resources/assets/m_encrypt.h"

namespace AssetMgr::AssetUtil {

namespace {

using Engine::EngineLog;
namespace CFiles = IO::CFiles;

// An empty text means that no version has been found yet, which is why there is no separate flag.
struct ResourceVersion {
  std::string _resVersion;
};

// The suffix is compared in exact letter case: a pass for ".zip" leaves "a.ZIP" alone.
void DeleteInLocalRoot(std::string_view suffix) {
  for (const std::string& file : CFiles::ListAllFiles(AssetConfig::localRootPath(), false)) {
    if (file.ends_with(suffix)) CFiles::Delete(file);
  }
}

// Three runs of digits joined by points, anywhere in the name.
bool HoldsVersionNumber(std::string_view name) {
  // Taking an unsigned char matters, as std::isdigit is undefined for negative values, which a
  // plain char beyond ASCII can have.
  const auto digit = [](unsigned char letter) { return std::isdigit(letter) != 0; };
  const std::vector<std::string_view> parts = CUtils::Split(name, '.');
  for (size_t at = 0; at + 2 < parts.size(); ++at) {
    const std::string_view before = parts[at], middle = parts[at + 1], behind = parts[at + 2];
    // back() and front() are undefined on an empty part, so this test has to come before the next
    // line.
    if (before.empty() || middle.empty() || behind.empty()) continue;
    // The outer parts need a digit just next to the point, the middle one throughout.
    // "v1.20.3-beta" gives "v1", "20" and "3-beta" and matches; "v1.x.3" does not.
    if (digit(before.back()) && std::all_of(middle.begin(), middle.end(), digit) && digit(behind.front())) return true;
  }
  return false;
}

}  // namespace

// An exception_ptr can be examined only by throwing it again, so `error` must hold an exception.
// What does not derive from std::exception has its text made by MessageOf.
std::string ErrorText(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& known) {
    return TypeNameOf(known) + ": " + known.what() + "\n" + EngineLog::StackTraceOf(known);
  } catch (...) {
    return MessageOf(error);
  }
}

std::string GetMD5(const Ref<ByteArray>& bytes) {
  return CMD5::CalculateMD5(bytes);
}

std::string GetMD5(IO::Stream& stream) {
  return CMD5::CalculateMD5(stream);
}

// Only an IOError becomes the empty text; other errors reach the caller.
std::string GetMD5FromFile(const std::string& filePath) {
  try {
    return CMD5::OfFile(filePath);
  } catch (const IOError&) {
    return {};
  }
}

// An empty expected digest is refused first. An unreadable file also yields an empty text, and the
// two would otherwise compare as equal.
bool FileHasMD5(const std::string& filePath, std::string_view md5Hash) {
  return !md5Hash.empty() && CFiles::FileExists(filePath) &&
         CUtils::StringEqualsIgnoreCase(GetMD5FromFile(filePath), md5Hash);
}

Ref<ByteArray> Compress(const IO::MemoryStream& ms) {
  try {
    IO::MemoryStream content(ms.ToArray()), packed;
    IO::IOUtil::Zip(content, packed);
    return packed.ToArray();
  } catch (const std::exception& error) {
    QuarnCore::Hollen3D::Debugger::LogException(error);
    return nullptr;
  }
}

Ref<IO::MemoryStream> Decompress(const Ref<ByteArray>& bytes) {
  try {
    IO::MemoryStream packed(bytes);
    const auto content = New<IO::MemoryStream>();
    IO::IOUtil::Unzip(packed, *content);
    // Unzip has left the position behind the last byte written, so without this a reader would
    // find nothing.
    content->SetPosition(0);
    return content;
  } catch (const std::exception& error) {
    QuarnCore::Hollen3D::Debugger::LogException(error);
    return nullptr;
  }
}

// Starts at kilobytes and divides while the value is 1024 or more: 1536 bytes give "1.5kb", and
// 1048576 go over 1024 to "1MB". GB is the last unit, so larger sizes just grow in it. The
// rounding to two decimals comes after the unit is chosen, hence 1048575 bytes read "1024kb".
std::string ToBefittingByte(int64_t size) {
  constexpr const char* kUnits[] = {"kb", "MB", "GB"};
  float value = static_cast<float>(size) / 1024;
  size_t unit = 0;
  for (; value >= 1024 && unit + 1 < std::size(kUnits); ++unit) value /= 1024;
  return ToText(std::nearbyint(double{value} * 100) / 100) + kUnits[unit];
}

std::string ToStreamingAssetsUrl(const std::string& path) {
  const bool isUrl = path.starts_with("jar:") || path.starts_with("file://") || path.starts_with("http");
  return isUrl ? path : "file://" + path;
}

Ref<Engine::WebRequest> Fetch(const std::string& url) {
  return Engine::WebRequest::Get(url)->Send()->Wait();
}

Ref<ByteArray> ReadStreamingAssetBytes(const std::string& path) {
  constexpr std::string_view kFile = "file://";
  if (path.starts_with('/')) return CFiles::ReadAllBytes(path);
  if (CUtils::StringStartWithIgnoreCase(path, kFile)) return CFiles::ReadAllBytes(path.substr(kFile.size()));
  const Ref<Engine::WebRequest> request = Fetch(ToStreamingAssetsUrl(path));
  if (!request->Failed()) return request->Bytes();
  EngineLog::Error("ReadStreamingAssetBytes path=" + path + ", error=" + request->Error());
  return nullptr;
}

bool MoveFile(const std::string& sourceFileName, const std::string& destFileName) {
  try {
    CFiles::Move(sourceFileName, destFileName);
    return true;
  } catch (const IOError&) {
    EngineLog::Error("MoveTempToReal error sourceFileName=" + sourceFileName + ",destFileName=" + destFileName +
                     ", exception=" + ErrorText(std::current_exception()));
    return false;
  }
}

void Save2Local(const std::string& subPath, const Ref<ByteArray>& bytes) {
  CFiles::WriteAllBytes(AssetConfig::GetLocalFullPath(subPath), *bytes);
}

void RemoveLocalFile(std::span<const std::string> removeList) {
  try {
    // The loop stands inside the try, so files before the failing one are gone and those after it
    // remain.
    for (const std::string& subPath : removeList) CFiles::DeleteFile(AssetConfig::GetLocalFullPath(subPath));
  } catch (const Exception&) {
    EngineLog::Error("RemoveLocalFile error=" + ErrorText(std::current_exception()));
  }
}

void CopyFolder(const std::string& srcDir, const std::string& destDir, std::span<const std::string> ignoreSuffixList,
                bool isCopyMeta) {
  CFiles::CreateDir(srcDir);
  const auto wanted = [&](const std::string& file) {
    const auto ends = [&](const std::string& suffix) { return file.ends_with(suffix); };
    // The ignore list counts for ".meta" files too: with that suffix on it they are left out even
    // when isCopyMeta is true.
    return (isCopyMeta || !ends(".meta")) && std::none_of(ignoreSuffixList.begin(), ignoreSuffixList.end(), ends);
  };
  CFiles::DirectoryCopy(srcDir, destDir, true, wanted, nullptr, true);
}

void DeleteDownloadZip() {
  DeleteInLocalRoot(".zip");
}

void DeleteDownloadTemp() {
  DeleteInLocalRoot(AssetConfig::TEMP_FILE_SUFFIX);
}

// With an appVersion of "1.2.0", the folders "1.1.0" and "1.2.0_old" go, while "1.2.0" and "logs"
// stay.
void DeleteOldVersionAssets(const std::string& rootDir, const std::string& appVersion) {
  for (const std::string& folder : CFiles::ListDirectories(rootDir)) {
    const std::string name = CFiles::FileName(folder);
    if (name != appVersion && HoldsVersionNumber(name)) CFiles::Delete(folder);
  }
}

// An object without a "version" member gives a VersionData with an empty text rather than none.
// GetResVersion treats both alike.
std::optional<VersionData> VersionFrom(const Ref<ByteArray>& json) {
  const std::optional<JsonRecord> record = json ? JsonRecord::Parse(Engine::AsText(*json)) : std::nullopt;
  return record ? std::optional(VersionData{record->TextOf("version")}) : std::nullopt;
}

std::optional<VersionData> GetLocalVersionData() {
  const std::string path = AssetConfig::localVersionPath();
  try {
    return VersionFrom(CFiles::FileExists(path) ? CFiles::ReadAllBytes(path) : nullptr);
  } catch (const FormatError& error) {  // it stops each start, so whoever is to mend that must know the file
    throw FormatError("There is no version in " + path + " : " + error.Message());
  }
}

// An unreadable packaged file counts as no version, whereas GetLocalVersionData lets an IOError
// through. A FormatError leaves both.
std::optional<VersionData> GetStreamingAssetsVersionData() {
  try {
    return VersionFrom(ReadStreamingAssetBytes(AssetConfig::streamingAssetVersionPath()));
  } catch (const IOError&) {
    return std::nullopt;
  }
}

// `version` refers to the stored text itself, so each assignment also caches. A source that
// answers with an empty text is passed over like a missing one: with no local file and "1.4.2" in
// the package, the result is "1.4.2" and the application's version is not asked.
std::string GetResVersion() {
  std::string& version = Engine::PerEngine<ResourceVersion>()._resVersion;
  if (version.empty()) version = GetLocalVersionData().value_or(VersionData()).version;
  if (version.empty()) version = GetStreamingAssetsVersionData().value_or(VersionData()).version;
  if (version.empty()) version = AssetMgrBridge::appVersion();
  return version;
}

void UpdateResVersion() {
  // GetResVersion searches only while the text is empty, so it must be cleared first. The search
  // follows at once, and a malformed version file throws here.
  Engine::PerEngine<ResourceVersion>()._resVersion.clear();
  GetResVersion();
}

// Neither on the disk nor on the list, as before any update, counts as whole; one without the
// other does not. A file named COMING_VERSION_NAME makes the answer false even when the two agree.
bool CacheIsWhole() {
  const bool isThere = CFiles::FileExists(AssetConfig::localVersionPath());
  const LocalFileList::Names listed = LocalFileList::ReadIfPresent(AssetConfig::localFileListPath());
  return isThere == listed.contains(AssetConfig::VERSION_FILE_NAME) &&
         !CFiles::FileExists(AssetConfig::GetLocalFullPath(AssetConfig::COMING_VERSION_NAME));
}

// The first form catches "lua/main" and the second "res/lua/main" as well as full paths;
// "xlua/main" matches neither.
bool IsEncryptAB(std::string_view path) {
  return path.starts_with(ENCRYPT_AB_LUA) || path.find(ENCRYPT_AB_LUA2) != std::string_view::npos;
}

bool IsAB(std::span<const uint8_t> bytes) {
  // The length is tested first because std::equal gets no end for the second range and would read
  // past a short one.
  return bytes.size() > 11 && std::equal(Engine::BundleSignature.begin(), Engine::BundleSignature.end(), bytes.begin());
}

Ref<ByteArray> PlainScriptBundle(const Ref<ByteArray>& bytes) {
  // A plain bundle comes back as the same reference, without the key being asked for.
  return IsAB(*bytes) ? bytes : MEncrypt::Decrypt(bytes, AssetConfig::ENCRYPT_KEY());
}

// A wrong key shows in the decrypted bytes lacking the bundle signature. A bundle that is not
// there passes, as there is nothing to open.
void RequireScriptKey(const std::string& bundle) {
  if (!CFiles::FileExists(bundle)) return;
  const auto bytes = CFiles::ReadAllBytes(bundle);
  const auto opens = [&] {
    try {
      return IsAB(*PlainScriptBundle(bytes));
    } catch (const ArgumentError&) {  // no key at all
      return false;
    }
  };
  if (!opens()) throw IOError("TABRINE_SCRIPT_KEY does not open the scripts in " + bundle);
}

}  // namespace AssetMgr::AssetUtil
