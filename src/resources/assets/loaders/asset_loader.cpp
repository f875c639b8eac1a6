/*
 * Puts one loader in front of two ways to get an asset, out of bundles or from a raw file.
 * AssetLoader forwards its calls to an agent, and the agent reports back through Succeed or Fail,
 * which end the loader's load.
 */
#include "resources/assets/loaders/asset_loader.h"

#include "resources/assets/asset_config.h"
#include "resources/assets/loaders/asset_loader_ab_agent.h"
#include "resources/assets/loaders/asset_loader_editor_agent.h"

namespace AssetMgr::Loader {

void ILoaderAgent::Succeed(Ref<Engine::EngineObject> asset) {
  _loaderData.progress = 1;
  _loaderData.assetObject = std::move(asset);
  // Record and state are final before LoadSucc, since that is what tells the loader that the load
  // has ended.
  _state = ELoaderState::Complete;
  _loader.LoadSucc();
}

void ILoaderAgent::Fail(const std::string& errorMsg) {
  _loaderData.progress = 1;
  _state = ELoaderState::Error;
  _loader.LoadFail(errorMsg);
}

// The choice is made once and holds until Dispose, so one load cannot switch between the two ways.
Ref<ILoaderAgent> AssetLoader::LoaderAgent() {
  if (_loaderAgent) return _loaderAgent;
  if (AssetConfig::IsABMode(loaderData.subPath)) return _loaderAgent = New<AssetLoaderABAgent>(*this);
  return _loaderAgent = New<AssetLoaderEditorAgent>(*this);
}

void AssetLoader::LoadAsync() {
  BaseLoader::LoadAsync();
  LoaderAgent()->LoadAsync();
}

Ref<Engine::EngineObject> AssetLoader::Load() {
  BaseLoader::Load();
  return LoaderAgent()->Load();
}

void AssetLoader::Unload() {
  BaseLoader::Unload();
  std::vector<uint16_t> masks = loaderData.RemoveAllMasks();
  // The agent has to be told also when the last mask has gone before.
  if (masks.empty()) masks.push_back(loaderData.mask);
  for (const uint16_t mask : masks) LoaderAgent()->RemoveMask(mask);
}

void AssetLoader::Dispose() {
  BaseLoader::Dispose();
  if (_loaderAgent) std::exchange(_loaderAgent, nullptr)->Dispose();
}

bool AssetLoader::AddMask(uint16_t mask) {
  const bool added = BaseLoader::AddMask(mask);
  // The agent is called on the left of && so that its bundles get the mask even when the loader
  // already had it.
  return LoaderAgent()->AddMask(mask) && added;
}

}  // namespace AssetMgr::Loader
