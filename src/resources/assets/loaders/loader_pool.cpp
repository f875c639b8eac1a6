/*
 * Takes loaders through a waiting, a loading and a loaded list until nobody holds them, then
 * empties them for reuse. LoadAsync queues a loader and TryLoad starts it, within a limit for
 * assets. OnUpdate runs the passes that move ended loaders on and recycle unloaded ones. Move
 * keeps the lists, a loader's place and the index by path in step. UnLoad leaves the loaders
 * listed, and the later passes remove them.
 */
#include "resources/assets/loaders/loader_pool.h"

#include <algorithm>

#include "core/text/text_arg.h"
#include "engine/log/engine_log.h"
#include "reflection/type.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/loaders/ab_loader.h"
#include "resources/assets/loaders/loader_mask_util.h"

namespace AssetMgr {

using Loader::ABLoader;
using Loader::BaseLoader;
using Loader::ELoaderState;

QUARN_DESCRIBE(LoaderPool) {
  d.Class("AssetMgr.LoaderPool", Base<Engine::Component>);
}

namespace {

ABLoader* AsBundleLoader(BaseLoader& loader) {
  return typeid(loader) == typeid(ABLoader) ? static_cast<ABLoader*>(&loader) : nullptr;
}

bool HasOwners(BaseLoader& loader) {
  const ABLoader* bundle = AsBundleLoader(loader);
  return bundle && bundle->HasOwners();
}

// As when its bundle is unloaded by its path while a mask holds the asset.
bool LacksItsAsset(const BaseLoader& loader) {
  const Ref<Engine::EngineObject>& asset = loader.loaderData.assetObject;
  // A null asset does not count, as a loader that is still loading has none yet.
  return asset && !Engine::Alive(asset);
}

void LogWrongState(const BaseLoader& loader, const char* list) {
  Engine::EngineLog::Error(FormatText("error state={0} in {1} baseLoader={2}", NameOf(loader.state), list, loader));
}

void TellIfEnded(BaseLoader& loader) {
  if (loader.state == ELoaderState::Complete) {
    loader.loaderData.CallSuccCallback();
  } else if (loader.state == ELoaderState::Error) {
    loader.loaderData.CallFailCallback();
  }
}

}  // namespace

void LoaderPool::LoadAsync(const Ref<BaseLoader>& baseLoader) {
  // An ended loader tells the new requester at once; one that is loading tells it at its end.
  if (baseLoader->state != ELoaderState::Ready) return TellIfEnded(*baseLoader);
  // The priority may have risen since the loader was queued; it then goes to the end of the list
  // for its new priority.
  const bool raised = baseLoader->place_ == Place::Waiting && baseLoader->queuedPrior_ != baseLoader->loaderData.prior;
  if (baseLoader->place_ == Place::None || raised) Move(baseLoader, Place::Waiting);
  TryLoad();
}

Ref<Engine::EngineObject> LoaderPool::Load(const Ref<BaseLoader>& baseLoader) {
  const ELoaderState state = baseLoader->state;
  // Goes straight to the loaded list, past the queue and the loading limit. One that is loading
  // already stays where it is until UpdateLoading finds it ended.
  if (state == ELoaderState::Ready) Move(baseLoader, Place::Loaded);
  // Others may have asked for it too, and are told here. Their errors are not the caller's.
  Engine::Guarded([&] {
    if (state == ELoaderState::Ready || state == ELoaderState::Loading) {
      baseLoader->Load();
    } else {
      TellIfEnded(*baseLoader);
    }
  });
  return baseLoader->loaderData.assetObject;
}

void LoaderPool::UnLoad(uint16_t mask) {
  if (mask == LoaderMaskUtil::NONE) return;
  ForeachAllLoader([mask](BaseLoader& loader) { loader.RemoveMask(mask); });
  // Freed only after the listed loaders have let go of it, or its next owner would hold these
  // assets too.
  LoaderMaskUtil::ReleaseMask(mask);
}

void LoaderPool::UnLoad(const std::string& subPath) {
  if (subPath.empty()) return;
  for (const Ref<BaseLoader>& loader : bySubPath_.Get(subPath)) loader->Unload();
}

void LoaderPool::ClearAfterHotUpdate() {
  if (!isIdle()) throw InvalidOperationError("Cannot clear loaders while asset requests are active");
  for (const Ref<BaseLoader>& loader : _loadedList) {
    ABLoader* bundle = AsBundleLoader(*loader);
    bundle ? bundle->Unload(false) : loader->Unload();
  }
  while (!_loadedList.empty()) Recycle(_loadedList.front());
}

void LoaderPool::ForeachAllLoader(const std::function<void(BaseLoader&)>& action) const {
  if (!action) return;
  for (const Ref<BaseLoader>& loader : AllLoaders()) action(*loader);
}

void LoaderPool::OnUpdate() {
  UpdateWaiting();
  UpdateLoading();
  UpdateLoaded();
  TryLoad();
  // A loader that reads, or whose load has ended, will free its place without help. If there is
  // none, only the queued bundles can get things going.
  const auto waits = [](const Ref<BaseLoader>& loader) { return loader->IsUnderWay() && !loader->IsReading(); };
  if (!_waitingList.empty() && std::ranges::all_of(_loadingList, waits)) StartWaitingBundles();
}

// Callbacks run in this pass and the next one, and change the lists: both go over copies.
void LoaderPool::UpdateWaiting() {
  Loaders unloaded;
  for (const auto& [prior, list] : _waitingList) {
    for (const Ref<BaseLoader>& loader : list) {
      if (loader->state == ELoaderState::Unload) {
        unloaded.push_back(loader);
      } else if (loader->state != ELoaderState::Ready) {
        LogWrongState(*loader, "_waitingList");
      }
    }
  }
  for (const Ref<BaseLoader>& loader : unloaded) {
    // Recycling an earlier one runs its fail callbacks, which may have moved this one already.
    if (loader->place_ == Place::Waiting && loader->state == ELoaderState::Unload) Recycle(loader);
  }
}

void LoaderPool::UpdateLoading() {
  for (const Ref<BaseLoader>& loader : Loaders(_loadingList.begin(), _loadingList.end())) {
    if (loader->place_ == Place::Loading) loader->Update();
    // Update may have run callbacks that took the loader out of this list.
    if (loader->place_ != Place::Loading) continue;
    if (loader->HasEnded()) {
      Move(loader, Place::Loaded);
    } else if (loader->state == ELoaderState::Ready) {
      LogWrongState(*loader, "_loadingList");
    } else if (loader->state == ELoaderState::Unload) {
      // Recycled now, the loader could serve another asset when the old load ends. That end
      // replaces Unload with Complete or Error, and the loader moves on to the loaded list.
      if (loader->IsUnderWay()) {
        Engine::EngineLog::Info("正在加载中的资源需要等待加载完成后再卸载后再删除");
      } else {
        Recycle(loader);
      }
    }
  }
}

void LoaderPool::UpdateLoaded() {
  for (auto next = _loadedList.begin(); next != _loadedList.end();) {
    // Steps on first, since Recycle erases this node; iterators to the other nodes of a list stay
    // valid.
    const Ref<BaseLoader>& loader = *next++;
    if (loader->HasEnded()) {
      if (loader->loaderData.HasMask() || HasOwners(*loader)) continue;
      loader->Unload();
    }
    if (loader->state == ELoaderState::Unload) {
      // Another bundle must get neither its owners nor their masks.
      if (!HasOwners(*loader)) Recycle(loader);
    } else {
      LogWrongState(*loader, "_loadedList");
    }
  }
}

void LoaderPool::TryLoad() {
  while (!_waitingList.empty()) {
    const Ref<BaseLoader> first = _waitingList.begin()->second.front();
    if (first->state == ELoaderState::Unload) {
      Recycle(first);
      continue;
    }
    // The first asset over the limit ends the loop, even with bundles behind it. A bundle at the
    // front is exempt, as the loading assets may be waiting for it.
    if (std::ssize(_loadingList) >= AssetConfig::NUM_LOADING_MAX && !AsBundleLoader(*first)) return;
    // Moved before it starts, so that a request made during LoadAsync, which comes back to
    // TryLoad, does not find it at the front again.
    Move(first, Place::Loading);
    first->LoadAsync();
  }
}

// All places are taken by assets whose bundles wait behind another asset.
void LoaderPool::StartWaitingBundles() {
  for (const Ref<BaseLoader>& loader : AllLoaders()) {
    // Starting one bundle may move others of this copy, so the place and state are checked anew.
    if (loader->place_ != Place::Waiting || loader->state != ELoaderState::Ready || !AsBundleLoader(*loader)) continue;
    Move(loader, Place::Loading);
    loader->LoadAsync();
  }
}

void LoaderPool::OnDestroy() {
  CeaseToBeInstance();
  for (const Ref<BaseLoader>& loader : AllLoaders()) {
    // Comes before Dispose, which empties the path that Move needs. Unlike Recycle, this does not
    // call LoadFail.
    Move(loader, Place::None);
    loader->Unload();
    loader->Dispose();
  }
  _baseLoaderPool.Clear();
}

Ref<BaseLoader> LoaderPool::FindLive(const std::string& subPath, std::type_index kind) const {
  const Loaders* listed = bySubPath_.Find(subPath);
  if (!listed) return nullptr;
  Ref<BaseLoader> furthest;
  for (const Ref<BaseLoader>& candidate : *listed) {
    const BaseLoader& loader = *candidate;
    // An unloaded loader stays listed until it is recycled, so one path can have an old and a new
    // loader side by side.
    if (kind != typeid(loader) || loader.state == ELoaderState::Unload || LacksItsAsset(loader)) continue;
    // Places compare in the order of the enum: Loaded beats Loading, and Loading beats Waiting. In
    // a tie the first listed stays.
    if (!furthest || loader.place_ > furthest->place_) furthest = candidate;
  }
  return furthest;
}

// The copy holds references of its own, so callers may change the lists while they go over it.
LoaderPool::Loaders LoaderPool::AllLoaders() const {
  Loaders all;
  for (const auto& [prior, list] : _waitingList) all.insert(all.end(), list.begin(), list.end());
  all.insert(all.end(), _loadingList.begin(), _loadingList.end());
  all.insert(all.end(), _loadedList.begin(), _loadedList.end());
  return all;
}

LoaderPool::List& LoaderPool::ListOf(const BaseLoader& loader) {
  // queuedPrior_ names the list the loader is in, even when loaderData.prior has risen since. A
  // place of None or Free must not get here, as it would be given the loaded list.
  if (loader.place_ == Place::Waiting) return _waitingList[loader.queuedPrior_];
  return loader.place_ == Place::Loading ? _loadingList : _loadedList;
}

// Taken by value, as the caller may pass the list's own reference, which the erase destroys. A
// waiting loader raised from priority 1 to 3 leaves list 1, which goes if it is now empty, and
// joins the end of list 3.
void LoaderPool::Move(Ref<BaseLoader> loader, Place place) {
  const std::string& subPath = loader->loaderData.subPath;
  if (loader->place_ == Place::None) {
    bySubPath_.TryAdd(subPath, {});
    bySubPath_.At(subPath).push_back(loader);
  } else {
    List& list = ListOf(*loader);
    list.erase(loader->node_);
    if (loader->place_ == Place::Waiting && list.empty()) _waitingList.erase(loader->queuedPrior_);
  }
  loader->place_ = place;
  loader->queuedPrior_ = loader->loaderData.prior;
  if (place == Place::None) {
    Loaders& listed = bySubPath_.At(subPath);
    std::erase(listed, loader);
    if (listed.empty()) bySubPath_.Remove(subPath);
  } else {
    List& list = ListOf(*loader);
    loader->node_ = list.insert(list.end(), loader);
  }
}

void LoaderPool::Recycle(Ref<BaseLoader> loader) {
  const bool unfinished = loader->place_ != Place::Loaded;
  Move(loader, Place::None);
  // Whoever waits for it would wait for ever, and when that is an asset, the pool would never be idle again.
  if (unfinished) {
    Engine::Guarded([&] { loader->LoadFail("Unloaded before it was loaded : " + loader->loaderData.subPath); });
    if (HasOwners(*loader)) {
      loader->Unload();
      // UpdateLoaded recycles it later from the loaded list, so LoadFail is not called a second
      // time.
      return Move(loader, Place::Loaded);  // until they let it go
    }
  }
  // Emptied before it is filed, since the free pool hands it out as it is.
  loader->Dispose();
  _baseLoaderPool.Release(loader);
}

}  // namespace AssetMgr
