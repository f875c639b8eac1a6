#pragma once

#include <memory>
#include <vector>

#include "resources/assets/loaders/ab_loader.h"
#include "resources/assets/loaders/asset_loader.h"

namespace AssetMgr::Loader {

// Loads the bundles that an asset's bundle needs, then that bundle, then the asset out of it, and owns those bundles
// until it is disposed. A dependency that fails does not fail the asset.
class AssetLoaderABAgent final : public ILoaderAgent, public std::enable_shared_from_this<AssetLoaderABAgent> {
 public:
  explicit AssetLoaderABAgent(BaseLoader& loader) : ILoaderAgent(loader) {}

  void LoadAsync() override;
  Ref<Engine::EngineObject> Load() override;
  void Update() override;
  void Dispose() override;
  // For each of the bundles; true when all say so.
  bool AddMask(uint16_t mask) override;
  bool RemoveMask(uint16_t mask) override;
  // Not while it waits for its bundles.
  bool IsReading() const override { return _assetBundleRequest != nullptr; }

 private:
  bool FindMainBundle();
  std::vector<std::string> Dependencies() const;
  Ref<ABLoader> Request(const std::string& bundle, int raise, LoadAssetSuccCallback succ, LoadAssetFailCallback fail);
  // A callback that does nothing once the asset's load has ended or this agent was dropped, which a bundle's load can
  // outlast.
  template <class Outcome>
  auto Callback(void (AssetLoaderABAgent::*method)(const std::string&, const Outcome&));
  std::string AssetName() const;

  void LoadDependenciesOneSucc(const std::string& subPath, const Ref<Engine::EngineObject>&);
  void LoadDependenciesOneFail(const std::string& subPath, const std::string& errorMsg);
  void LoadMainAB();
  void LoadMainABSucc(const std::string& subPath, const Ref<Engine::EngineObject>& assetObject);
  void LoadMainABFail(const std::string& subPath, const std::string& errorMsg);

  std::string _mainABSubPath;
  std::vector<Ref<ABLoader>> _bundleLoaders;  // the dependencies, then the main one
  size_t _dependenciesLeft = 0;
  Ref<Engine::LoadRequest> _assetBundleRequest;
};

}  // namespace AssetMgr::Loader
