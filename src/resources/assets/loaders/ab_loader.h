#pragma once

#include "resources/assets/loaders/base_loader.h"

namespace QuarnCore::Engine {
class Bundle;
class LoadRequest;
class WebRequest;
}  // namespace QuarnCore::Engine

namespace AssetMgr::Loader {

// Opens one bundle file, unscrambling one that holds scripts, and counts the assets that use it.
class ABLoader final : public BaseLoader {
 public:
  void RetainOwner() { ++assetOwners; }
  // An InvalidOperationError when it has none.
  void ReleaseOwner();
  bool HasOwners() const { return assetOwners > 0; }
  bool IsEncrypt() const;

  // A file that is no bundle succeeds without one, unless it holds scripts.
  void LoadAsync() override;
  Ref<Engine::EngineObject> Load() override;
  void Update() override;
  void LoadSucc() override;
  void Unload() override { Unload(true); }
  void Unload(bool unloadAllLoadedObjects);
  // The owners stay: each gives its count back itself.
  void Dispose() override;
  bool IsReading() const override { return _assetBundleCreateRequest || _hollenWebRequest; }
  std::string ToString() const override { return "AssetMgr.Loader.ABLoader"; }

  Ref<Engine::Bundle> assetBundle;

 private:
  Text FullPath() const;
  void TakeBundle();
  void TakeScriptBytes();
  void LogUnexpectedState() const;
  // Succeeds when there is a bundle.
  void End(const std::string& errorMsg);

  int32_t assetOwners = 0;
  Ref<Engine::LoadRequest> _assetBundleCreateRequest;
  Ref<Engine::WebRequest> _hollenWebRequest;
};

}  // namespace AssetMgr::Loader
