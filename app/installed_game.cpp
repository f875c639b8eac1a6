/*
 * Checks a game's folder while it fills in the paths and the version, so a finished object stands
 * for a game whose listed files were present. The folder comes first, the streaming folder is
 * derived from it, and the version is read from there after the other checks.
 */
#include "installed_game.h"

#include "core/errors.h"
#include "io/files/cfiles.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/asset_util.h"

namespace Program {

using namespace QuarnCore;
using AssetMgr::AssetConfig;
namespace AssetUtil = AssetMgr::AssetUtil;

namespace {

std::string ExistingFolder(const std::string& folder) {
  if (!IO::CFiles::DirectoryExists(folder)) throw IOError("There is no game folder " + folder);
  return IO::CFiles::FullPath(folder);
}

// Its file must have a text "version" that can name a folder.
std::string ReadVersion(const std::string& file) {
  // Stays empty when the file can't be parsed, so a FormatError ends in the same IOError as an
  // unusable name.
  std::string version;
  try {
    version = AssetUtil::VersionFrom(IO::CFiles::ReadAllBytes(file)).value_or(AssetMgr::VersionData()).version;
  } catch (const FormatError&) {
  }
  // The version must stay a single path component: "1.2.0" passes, while "", "..", and "1/2" are
  // refused.
  const bool isName = !version.empty() && version != "." && version != ".." && version.find('/') == version.npos;
  if (!isName) throw IOError("There is no version in " + file);
  return version;
}

std::string CheckedVersion(const std::string& streamingFolder) {
  const std::string bundles = streamingFolder + "/ab/";
  for (const std::string& file : {bundles + AssetConfig::CLIENT_ROOT_BUNDLE, bundles + AssetConfig::ART_ROOT_BUNDLE,
                                  bundles + AssetConfig::MANIFEST_NAME, bundles + AssetConfig::VERSION_FILE_NAME,
                                  streamingFolder + "/ClientScript/HotUpdate/HotUpdateCtrl.lua"}) {
    if (!IO::CFiles::FileExists(file)) throw IOError("The game lacks " + file);
  }
  AssetUtil::RequireScriptKey(bundles + "lua/startup.ab");
  return ReadVersion(bundles + AssetConfig::VERSION_FILE_NAME);
}

}  // namespace

// Members are initialised in the order of their declaration in the header, and each one here needs
// the one before it. Moving a field there would make a check read a string that is not yet
// constructed.
InstalledGame::InstalledGame(const std::string& folder)
    : Folder(ExistingFolder(folder)),
      StreamingFolder(Folder + "/StreamingAssets"),
      Version(CheckedVersion(StreamingFolder)) {}

}  // namespace Program
