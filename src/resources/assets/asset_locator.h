#pragma once

#include <string>
#include <unordered_set>
#include <vector>

#include "resources/assets/local_file_list.h"
#include "resources/assets/manifest_data.h"

namespace QuarnCore::Engine {
class BundleManifest;
}

namespace AssetMgr {

// Which bundle holds an asset, where that bundle's file lies, and which others it needs: a picture of the files at the
// moment it was built, which a hot update does not change.
class AssetLocator {
 public:
  enum class Sources { CacheAndPackage, PackageAlone };

  // An error when a root bundle, the index, or the file list of a local index is missing or cannot be read, and for a
  // cache with files of two releases.
  explicit AssetLocator(Sources sources = Sources::CacheAndPackage);

  // Listed as an asset or as a bundle. The others log a miss.
  bool ContainsAsset(const std::string& assetSubPath) const;
  Text GetABSubPathByAssetSubPath(const std::string& assetSubPath) const;
  Text GetABFullPathByABSubPath(const std::string& subPath, bool& isABModeLocalPath) const;
  // Direct and indirect ones.
  std::vector<std::string> GetAllDependencies(const std::string& assetBundleName) const;

  static Ref<Engine::BundleManifest> GetABManifest(const std::string& path);
  static Ref<ByteArray> LoadStreamingAssetManifest();
  static Text LoadStreamingAssetManifestString();

 private:
  struct Root {
    Ref<Engine::BundleManifest> manifest;
    std::unordered_set<std::string> bundles;
  };

  void ReadBundleMode(bool useCache);
  void ReadDevelopmentMode();
  void AddRoot(const std::string& path);

  ManifestData _manifest;
  LocalFileList::Names _localFileHashSet;
  std::vector<Root> _abManifestList;  // the client's before the artists'
};

}  // namespace AssetMgr
