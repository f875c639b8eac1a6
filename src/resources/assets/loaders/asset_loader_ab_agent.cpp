/*
 * Loads an asset out of its bundle, after the bundles that it depends on. In the asynchronous way
 * LoadAsync requests the dependencies, their callbacks count down, the last one starts the main
 * bundle, and Update waits for the asset itself. Load takes the same order in one go. Bundles are
 * noted in _bundleLoaders with one owner per request, which Dispose gives back, and masks are
 * passed on through the same list.
 */
#include "resources/assets/loaders/asset_loader_ab_agent.h"

#include "core/text/text_arg.h"
#include "engine/bundles/bundle.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/asset_locator.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/loaders/loader_pool.h"

namespace AssetMgr::Loader {

namespace {

// A bundle's request carries no user data.
void LogBundleFailure(const std::string& step, const std::string& subPath, const std::string& errorMsg) {
  Engine::EngineLog::Error(step + " subPath=" + subPath + ", userData=, errorMsg=" + errorMsg);
}

}  // namespace

// Wraps a method as a bundle callback. It holds the agent weakly, as a bundle's request can
// outlast the agent and must not keep it alive. Outcomes that arrive in another state than Loading
// are dropped, for instance after Load has already finished the asset or after Dispose.
template <class Outcome>
auto AssetLoaderABAgent::Callback(void (AssetLoaderABAgent::*method)(const std::string&, const Outcome&)) {
  return [weak = weak_from_this(), method](const std::string& subPath, const Any&, const Outcome& outcome) {
    const auto self = weak.lock();
    if (!self || self->_state != ELoaderState::Loading) return;
    // The error of one asset's requester must not keep the bundle from telling the other assets.
    Engine::Guarded([&] { ((*self).*method)(subPath, outcome); });
  };
}

bool AssetLoaderABAgent::FindMainBundle() {
  // A damaged index can name a bundle that it does not list; the load must end all the same.
  Engine::Guarded([&] {
    _mainABSubPath = AssetMgr::instance()->assetLoactor()->GetABSubPathByAssetSubPath(_loaderData.subPath).value_or("");
  });
  // An asset that the index does not know leaves the path empty, which both ways of loading turn
  // into a failure.
  return !_mainABSubPath.empty();
}

std::vector<std::string> AssetLoaderABAgent::Dependencies() const {
  return AssetMgr::instance()->assetLoactor()->GetAllDependencies(_mainABSubPath);
}

std::string AssetLoaderABAgent::AssetName() const {
  return AssetConfig::GAME_ASSETS_ROOT_LOWER + _loaderData.subPath;
}

// Adds an entry and an owner even when the same bundle was requested before. Dispose releases once
// per entry, so the counts stay balanced.
Ref<ABLoader> AssetLoaderABAgent::Request(const std::string& bundle, int raise, LoadAssetSuccCallback succ,
                                          LoadAssetFailCallback fail) {
  const Ref<ABLoader> loader = LoaderPool::instance()->GetLoader<ABLoader>(bundle);
  _bundleLoaders.push_back(loader);
  loader->RetainOwner();
  // At a prior of 10, dependencies ask with 12 and the main bundle with 11. Higher priorities go
  // first, so they pass assets that wait at 10.
  const auto prior = static_cast<uint8_t>(_loaderData.prior + raise);  // wraps past 255
  loader->loaderData.AddData(bundle, nullptr, prior, {}, std::move(succ), std::move(fail));
  // Hands over the masks held at this moment; later ones arrive through AddMask.
  for (const uint16_t mask : _loaderData.maskSet) loader->AddMask(mask);
  return loader;
}

void AssetLoaderABAgent::LoadAsync() {
  // Has to be set before any request, because callbacks are ignored in other states.
  _state = ELoaderState::Loading;
  if (!FindMainBundle()) return Fail("Asset is missing from the manifest: " + _loaderData.subPath);
  const std::vector<std::string> dependencies = Dependencies();
  if (dependencies.empty()) return LoadMainAB();
  // The full count is set before the first request, since a bundle that is already loaded can
  // answer inside it. With three dependencies counted one by one, an immediate first answer would
  // reach 0 and start the main bundle too early.
  _dependenciesLeft = dependencies.size();
  for (const std::string& bundle : dependencies) {
    const Ref<ABLoader> loader = Request(bundle, 2, Callback(&AssetLoaderABAgent::LoadDependenciesOneSucc),
                                         Callback(&AssetLoaderABAgent::LoadDependenciesOneFail));
    // This also starts other loads that wait. The error of one of their requesters must lose no dependency.
    Engine::Guarded([&] { LoaderPool::instance()->LoadAsync(loader); });
  }
}

void AssetLoaderABAgent::LoadDependenciesOneSucc(const std::string&, const Ref<Engine::EngineObject>&) {
  if (--_dependenciesLeft == 0) LoadMainAB();
}

// A failed dependency still counts as ended. The asset is then tried without it, and the log is
// the only trace.
void AssetLoaderABAgent::LoadDependenciesOneFail(const std::string& subPath, const std::string& errorMsg) {
  LogBundleFailure("LoadDependenciesOneFail", subPath, errorMsg);
  if (--_dependenciesLeft == 0) LoadMainAB();
}

void AssetLoaderABAgent::LoadMainAB() {
  LoaderPool::instance()->LoadAsync(Request(_mainABSubPath, 1, Callback(&AssetLoaderABAgent::LoadMainABSucc),
                                            Callback(&AssetLoaderABAgent::LoadMainABFail)));
}

void AssetLoaderABAgent::LoadMainABSucc(const std::string&, const Ref<Engine::EngineObject>& assetObject) {
  const Ref<Engine::Bundle> bundle = As<Engine::Bundle>(assetObject);
  // ABLoader succeeds without a bundle for a file that is none, so success alone does not prove
  // that there is one.
  if (!bundle) {
    return Fail(
        "LoadMainABSucc error assetBundle is null subPath={subPath}, userData={userData}, assetObject={assetObject}\"");
  }
  _assetBundleRequest = bundle->LoadAsync(AssetName(), Required(_loaderData.assetType));
  if (!_assetBundleRequest) Fail("assetBundle.LoadAssetAsync return a null result");
}

void AssetLoaderABAgent::LoadMainABFail(const std::string& subPath, const std::string& errorMsg) {
  LogBundleFailure("LoadMainABFail", subPath, errorMsg);
  Fail("LoadMainABFail errorMsg=" + errorMsg);
}

void AssetLoaderABAgent::Update() {
  // Until the main bundle has opened there is no request to follow.
  if (!_assetBundleRequest) return;
  if (!_assetBundleRequest->IsDone()) {
    _loaderData.progress = _assetBundleRequest->Progress();
  } else if (_state == ELoaderState::Loading) {
    // The request is taken out before the load ends, so a later Update does nothing. Its result
    // may be null and still succeeds, whereas Load fails on a null asset.
    Succeed(std::exchange(_assetBundleRequest, nullptr)->Result());
  } else {
    Engine::EngineLog::Error("AssetLoaderABAgent error unexpected _state=" + std::string(NameOf(_state)));
  }
}

Ref<Engine::EngineObject> AssetLoaderABAgent::Load() {
  _state = ELoaderState::Loading;
  if (!FindMainBundle()) {
    Fail("_mainABSubPath is null");
    return nullptr;
  }
  const Ref<LoaderPool> pool = LoaderPool::instance();
  // Dependencies need no callbacks: a missing one does not stop the load, just as in the
  // asynchronous way.
  for (const std::string& bundle : Dependencies()) pool->Load(Request(bundle, 0, nullptr, nullptr));
  const Ref<Engine::Bundle> bundle = As<Engine::Bundle>(
      pool->Load(Request(_mainABSubPath, 0, nullptr, Callback(&AssetLoaderABAgent::LoadMainABFail))));

  // If it stayed, the next Update after its end would log an unexpected state, as _state is no
  // longer Loading.
  _assetBundleRequest = nullptr;  // of an asynchronous load that ends here
  const Ref<Engine::EngineObject> asset = bundle ? bundle->Load(AssetName(), Required(_loaderData.assetType)) : nullptr;
  if (asset) {
    Succeed(asset);
  } else if (bundle) {
    Fail(FormatText("assetBundle.LoadAsset error return asset is null assetPath={0}, assetBundle={1}", AssetName(),
                    bundle));
  } else {
    Fail("LoadMainABSucc error assetBundle is null _mainABSubPath=" + _mainABSubPath);
  }
  return asset;
}

// &= evaluates the call for each loader, where && would stop at the first false and leave later
// bundles without the mask. With no bundles requested yet the result is true.
bool AssetLoaderABAgent::AddMask(uint16_t mask) {
  bool all = true;
  for (const Ref<ABLoader>& loader : _bundleLoaders) all &= loader->AddMask(mask);
  return all;
}

bool AssetLoaderABAgent::RemoveMask(uint16_t mask) {
  bool all = true;
  for (const Ref<ABLoader>& loader : _bundleLoaders) all &= loader->RemoveMask(mask);
  return all;
}

void AssetLoaderABAgent::Dispose() {
  // The list is emptied as it is walked, so a second Dispose releases nothing twice. Masks are not
  // touched here; AssetLoader::Unload takes them back through RemoveMask.
  for (const Ref<ABLoader>& loader : std::exchange(_bundleLoaders, {})) loader->ReleaseOwner();
  _assetBundleRequest = nullptr;
  _state = ELoaderState::Ready;
}

}  // namespace AssetMgr::Loader
