#pragma once

#include <exception>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "core/streams/memory_stream.h"
#include "resources/assets/names.h"

namespace QuarnCore::Engine {
class WebRequest;
}

namespace AssetMgr {

struct VersionData {
  std::string version;
};

// The file operations that the hot update, the loaders and the client shell share. The extraction of packages stands in
// resources/hotupdate/zip_extraction.h.
namespace AssetUtil {

// An error in full: its class, its message and its stack trace.
std::string ErrorText(const std::exception_ptr& error);

// ---- Digests: 32 lower-case hexadecimal digits ----

std::string GetMD5(const Ref<ByteArray>& bytes);
std::string GetMD5(IO::Stream& stream);
// Empty when the file cannot be read.
std::string GetMD5FromFile(const std::string& filePath);
// The file is there and has that digest, in either letter case.
bool FileHasMD5(const std::string& filePath, std::string_view md5Hash);

// ---- gzip; a failure is logged and gives none ----

Ref<ByteArray> Compress(const IO::MemoryStream& ms);
Ref<IO::MemoryStream> Decompress(const Ref<ByteArray>& bytes);

// "0.98kb", "1MB", "2.5GB".
std::string ToBefittingByte(int64_t size);

// ---- The installed package ----

std::string ToStreamingAssetsUrl(const std::string& path);
// A file that cannot be read is an IOError; a failed read from inside the package is logged and gives none.
Ref<ByteArray> ReadStreamingAssetBytes(const std::string& path);
// Sends a GET and waits for its end.
Ref<Engine::WebRequest> Fetch(const std::string& url);

// ---- Files ----

// Replaces the destination in one step. A failure is logged, and leaves both as they were.
bool MoveFile(const std::string& sourceFileName, const std::string& destFileName);
void Save2Local(const std::string& subPath, const Ref<ByteArray>& bytes);
// An error is logged and ends the pass.
void RemoveLocalFile(std::span<const std::string> removeList);
// Leaves out files with one of the suffixes, and those with ".meta" unless they are asked for.
void CopyFolder(const std::string& srcDir, const std::string& destDir, std::span<const std::string> ignoreSuffixList,
                bool isCopyMeta);

// Those directly in the local root.
void DeleteDownloadZip();
void DeleteDownloadTemp();
// The folders in `rootDir` that have a version number in their name, except the one of `appVersion`. Any thread.
void DeleteOldVersionAssets(const std::string& rootDir, const std::string& appVersion);

// ---- The resource version; a "version.json" that is no JSON is a FormatError ----

// None for no file and for "null".
std::optional<VersionData> VersionFrom(const Ref<ByteArray>& json);
std::optional<VersionData> GetLocalVersionData();
std::optional<VersionData> GetStreamingAssetsVersionData();
// The local one, else the packaged one, else the application's. It is kept until `UpdateResVersion`.
std::string GetResVersion();
void UpdateResVersion();
// Whether the files of the local cache are those of one release: its version is on its list and on the disk, or on
// neither. An update takes it away while it replaces files, and a list that was lost lacks it.
bool CacheIsWhole();

// ---- Bundles ----

inline constexpr std::string_view ENCRYPT_AB_LUA = "lua/";
inline constexpr std::string_view ENCRYPT_AB_LUA2 = "/lua/";
// Whether the bundle holds scripts, and so may be scrambled.
bool IsEncryptAB(std::string_view path);
// Whether the bytes begin as a plain bundle does.
bool IsAB(std::span<const uint8_t> bytes);
// A script bundle as it is, or unscrambled with the deployment's key; without a key that is an ArgumentError.
Ref<ByteArray> PlainScriptBundle(const Ref<ByteArray>& bytes);
// An IOError when there is such a script bundle, which that key does not open. All of a game open with the same one.
void RequireScriptKey(const std::string& bundle);

}  // namespace AssetUtil
}  // namespace AssetMgr
