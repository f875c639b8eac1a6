#pragma once

#include "resources/assets/loaders/base_loader.h"

namespace AssetMgr::Loader {

// The way by which an AssetLoader gets its asset. It fills the loader's record and ends the loader's load.
class ILoaderAgent {
 public:
  virtual ~ILoaderAgent() = default;
  virtual void LoadAsync() = 0;
  virtual Ref<Engine::EngineObject> Load() = 0;
  virtual void Update() = 0;
  virtual void Dispose() = 0;
  virtual bool AddMask(uint16_t mask) = 0;
  virtual bool RemoveMask(uint16_t mask) = 0;
  virtual bool IsReading() const = 0;

 protected:
  explicit ILoaderAgent(BaseLoader& loader) : _loader(loader), _loaderData(loader.loaderData) {}

  void Succeed(Ref<Engine::EngineObject> asset);
  void Fail(const std::string& errorMsg);

  BaseLoader& _loader;
  LoaderData& _loaderData;
  ELoaderState _state = ELoaderState::Ready;
};

// Loads one asset, out of its bundle or from its raw file, as AssetConfig::IsABMode decides.
class AssetLoader final : public BaseLoader {
 public:
  void LoadAsync() override;
  Ref<Engine::EngineObject> Load() override;
  void Update() override { LoaderAgent()->Update(); }
  void Unload() override;
  void Dispose() override;
  // Its bundles get the mask too.
  bool AddMask(uint16_t mask) override;
  bool IsReading() const override { return _loaderAgent && _loaderAgent->IsReading(); }
  std::string ToString() const override { return "AssetMgr.Loader.AssetLoader"; }

  // Made at its first use.
  Ref<ILoaderAgent> LoaderAgent();

 private:
  Ref<ILoaderAgent> _loaderAgent;
};

// Scenes are not loaded through the pool.
class SceneLoader {};

}  // namespace AssetMgr::Loader
