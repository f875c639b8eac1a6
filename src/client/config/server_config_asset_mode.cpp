/*
 * Finds the configuration file by walking up from the data path, then scans its text for one
 * setting. `Read` chooses the file, and `ReadAssetMode` goes through the pattern's tokens.
 */
#include "client/config/server_config_asset_mode.h"

#include "core/errors.h"
#include "core/text/encoding.h"
#include "core/text/pattern.h"
#include "io/files/cfiles.h"

namespace QuarnCore::Client {
namespace {

// Strings and comments match too, so that nothing inside them does.
constexpr std::string_view kAssetModeTokens = R"((?sx)
    '(?:\\.|[^'\\])*+' | "(?:\\.|[^"\\])*+"
  | --\[(=*)\[.*?\]\1\] | --[^\r\n]*
  | \[(=*)\[.*?\]\2\]
  | \basset_mode\s*=\s*(['"])[^'"\r\n]*\3(?=\s*(?:[,\};]|\z))
  | \basset_mode\s*=)";

// None above the root.
Text ServerConfigAbove(std::string path, int32_t folders) {
  // From "/a/b/c", two steps give "/a/server_config.lua". From "/a", one step gives
  // "/server_config.lua" and a second gives none.
  for (; folders > 0; --folders) {
    if (path.size() <= 1) return std::nullopt;
    path.erase(path.rfind('/'));
  }
  return path + "/server_config.lua";
}

bool ReadAssetMode(const std::string& file) {
  Text value;
  for (const std::string& token : Pattern(kAssetModeTokens).Find(CUtils::ReadAllText(file))) {
    if (!token.starts_with("asset_mode")) continue;
    // Only the pattern's last alternative ends in "=". It matches when no complete literal
    // follows, as in `asset_mode = "a" .. b`.
    if (token.ends_with('=')) throw FormatError(file + ": asset_mode must be a quoted source or bundles literal");
    if (value) throw FormatError(file + ": asset_mode must be declared once");
    // Both quotes are the same character, so the search finds the opening one: in `asset_mode =
    // "source"` the value starts at 14 and is 21 - 1 - 14 = 6 long.
    const size_t start = token.find(token.back()) + 1;
    value = token.substr(start, token.size() - 1 - start);
  }
  if (!value || value == "source") return false;
  if (value == "bundles") return true;
  throw FormatError(file + ": asset_mode must be source or bundles");
}

}  // namespace

bool ServerConfigAssetMode::Read(const std::string& dataPath, bool isEditor, bool fallback) {
  const std::string fullPath = IO::CFiles::FullPath(dataPath);
  Text file = ServerConfigAbove(fullPath, isEditor ? 2 : 3);
  if (!file) return fallback;
  if (!isEditor && !IO::CFiles::FileExists(*file)) file = ServerConfigAbove(fullPath, 1);
  return IO::CFiles::FileExists(*file) ? ReadAssetMode(*file) : fallback;
}

}  // namespace QuarnCore::Client
