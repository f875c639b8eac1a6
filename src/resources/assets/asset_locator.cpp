#include "resources/assets/asset_locator.h"

#include "engine/bundles/bundle.h"
#include "engine/log/engine_log.h"
#include "engine/web/web_request.h"
#include "io/files/cfiles.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/asset_util.h"

namespace AssetMgr {

using Engine::EngineLog;

AssetLocator::AssetLocator(Sources sources) {
  EngineLog::Info("AssetLocator Init");
  AssetConfig::isABMode() ? ReadBundleMode(sources == Sources::CacheAndPackage) : ReadDevelopmentMode();
}

void AssetLocator::ReadBundleMode(bool useCache) {
  EngineLog::Info("AssetLocator InitisABMode111");
  EngineLog::Info("AssetLocator InitisABMode==");
  if (useCache && !AssetUtil::CacheIsWhole()) {
    throw IOError("An update has not ended: the version and local_list.bin do not agree in " +
                  AssetConfig::localRootPath());
  }
  const auto cached = [useCache](const std::string& path) { return useCache && IO::CFiles::FileExists(path); };
  const auto rootPath = [&](const std::string& name, const std::string& told) {
    const std::string local = AssetConfig::GetLocalFullPath(name);
    EngineLog::Info(told + local);
    return cached(local) ? local : AssetConfig::GetStreamingAssetsFullPath(name);
  };
  const std::string client = rootPath(AssetConfig::CLIENT_ROOT_BUNDLE, "AssetLocator InitisABModeclientABRoot==");
  const std::string art = rootPath(AssetConfig::ART_ROOT_BUNDLE, "AssetLocator InitisABModeartABRoot==");
  AddRoot(client);
  AddRoot(art);

  const std::string localIndex = AssetConfig::localManifestPath();
  EngineLog::Info("AssetLocator localManifestPath" + localIndex);
  if (cached(localIndex)) {
    EngineLog::Info("AssetLocator InitisABMode555");
    _localFileHashSet = LocalFileList::Read(AssetConfig::localFileListPath());
    _manifest.FromBytes(IO::CFiles::ReadAllBytes(localIndex));
  } else {
    EngineLog::Info("AssetLocator InitisABMode999");
    _manifest.FromBytes(LoadStreamingAssetManifest());
  }
  EngineLog::Info("AssetLocator InitisABMode333");
}

void AssetLocator::ReadDevelopmentMode() {
  EngineLog::Info("AssetLocator InitisABMode222");
  AddRoot(AssetConfig::GetEditorFullPath(AssetConfig::ART_ROOT_BUNDLE));
  _manifest.FromBytes(IO::CFiles::ReadAllBytes(AssetConfig::editorManifestPath()));
}

void AssetLocator::AddRoot(const std::string& path) {
  const Ref<Engine::BundleManifest> manifest = GetABManifest(path);
  const std::vector<std::string> bundles = manifest->AllBundles();
  _abManifestList.push_back({manifest, {bundles.begin(), bundles.end()}});
}

Ref<Engine::BundleManifest> AssetLocator::GetABManifest(const std::string& path) {
  Ref<Engine::BundleManifest> manifest;
  if (const Ref<Engine::Bundle> root = Engine::Bundle::FromFile(path)) {
    manifest = root->Manifest();
    root->Unload(false);
  }
  if (!manifest) throw IOError("There is no root bundle at " + path);
  return manifest;
}

Ref<ByteArray> AssetLocator::LoadStreamingAssetManifest() {
  const std::string path = AssetConfig::streamingAssetManifestPath();
  EngineLog::Info("AssetLocator FromBytes=path=" + path);
  return AssetUtil::ReadStreamingAssetBytes(path);
}

Text AssetLocator::LoadStreamingAssetManifestString() {
  const Ref<Engine::WebRequest> request = AssetUtil::Fetch(AssetConfig::streamingAssetManifestPath());
  if (!request->Failed()) return request->BodyText();
  EngineLog::Error("LoadStreamingAssetManifest error=" + request->Error());
  return std::nullopt;
}

bool AssetLocator::ContainsAsset(const std::string& assetSubPath) const {
  return _manifest.ContainsAsset(assetSubPath) || _manifest.ContainsAB(assetSubPath);
}

Text AssetLocator::GetABSubPathByAssetSubPath(const std::string& assetSubPath) const {
  Text bundle = _manifest.GetABPathByAssetPath(assetSubPath);
  if (bundle && !bundle->empty()) return bundle;
  EngineLog::Info("GetABSubPathByAssetSubPath  we can't find assetSubPath assetSubPath=" + assetSubPath);
  return std::nullopt;
}

Text AssetLocator::GetABFullPathByABSubPath(const std::string& subPath, bool& isABModeLocalPath) const {
  isABModeLocalPath = false;
  if (!AssetConfig::isABMode()) return AssetConfig::GetEditorFullPath(subPath);
  if (!_manifest.ContainsAB(subPath)) {
    EngineLog::Info("GetABFullPathByABSubPath error: we can't find subPath=" + subPath);
    return std::nullopt;
  }
  isABModeLocalPath = _localFileHashSet.contains(subPath);
  // A bundle is no URL, whatever letters its name begins with.
  return isABModeLocalPath ? AssetConfig::localRootPath() + "/" + subPath
                           : AssetConfig::GetStreamingAssetsFullPath(subPath);
}

std::vector<std::string> AssetLocator::GetAllDependencies(const std::string& assetBundleName) const {
  for (const Root& root : _abManifestList) {
    if (root.bundles.contains(assetBundleName)) return root.manifest->AllDependencies(assetBundleName);
  }
  EngineLog::Error("GetAllDependencies error we can not find assetBundleName=" + assetBundleName);
  return {};
}

}  // namespace AssetMgr
