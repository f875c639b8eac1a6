#pragma once

#include <functional>
#include <list>
#include <map>
#include <string>
#include <vector>

#include "core/collections/hash_map.h"
#include "reflection/described.h"
#include "resources/assets/loaders/base_loader_pool.h"
#include "resources/assets/scene_singleton.h"

namespace AssetMgr {

// Schedules every load of the asset layer. A loader is in exactly one of three lists: waiting, by priority; loading, at
// most NUM_LOADING_MAX of them beside bundles; or loaded, where it stays while a mask or an owner holds it. The lists
// move on once a frame. Main thread only; callbacks may make further requests.
class LoaderPool final : public SceneSingleton<LoaderPool> {
 public:
  // The live loader of that kind and sub path, or an unused one, which is in no list yet.
  template <class T>
  Ref<T> GetLoader(const std::string& subPath) {
    Ref<Loader::BaseLoader> live = FindLive(subPath, typeid(T));
    return live ? StaticCast<T>(std::move(live)) : _baseLoaderPool.Get<T>();
  }

  // For a loader that has got a request. When its load has ended, the callbacks run here and now.
  void LoadAsync(const Ref<Loader::BaseLoader>& baseLoader);
  Ref<Engine::EngineObject> Load(const Ref<Loader::BaseLoader>& baseLoader);

  // Takes the mask from every loader and gives it back; 0 does nothing.
  void UnLoad(uint16_t mask);
  void UnLoad(const std::string& subPath);
  // Drops every loader; objects taken from bundles live on. An InvalidOperationError unless the pool is idle.
  void ClearAfterHotUpdate();

  bool isIdle() const { return _waitingList.empty() && _loadingList.empty(); }
  // Waiting, loading, then loaded ones.
  void ForeachAllLoader(const std::function<void(Loader::BaseLoader&)>& action) const;
  const BaseLoaderPool& FreeLoaders() const { return _baseLoaderPool; }

  QUARN_DESCRIBED(LoaderPool);

 private:
  using Place = Loader::BaseLoader::Place;
  using List = std::list<Ref<Loader::BaseLoader>>;
  using Loaders = std::vector<Ref<Loader::BaseLoader>>;

  void OnCreate() override { BecomeInstance("LoaderPool"); }
  void OnUpdate() override;
  void OnDestroy() override;

  void UpdateWaiting();
  void UpdateLoading();
  void UpdateLoaded();
  void TryLoad();
  void StartWaitingBundles();

  Ref<Loader::BaseLoader> FindLive(const std::string& subPath, std::type_index kind) const;
  Loaders AllLoaders() const;
  // To the end of a list, or with Place::None out of all.
  void Move(Ref<Loader::BaseLoader> loader, Place place);
  List& ListOf(const Loader::BaseLoader& loader);
  void Recycle(Ref<Loader::BaseLoader> loader);

  BaseLoaderPool _baseLoaderPool;
  std::map<uint8_t, List, std::greater<>> _waitingList;  // by priority; none of them is empty
  List _loadingList;
  List _loadedList;
  HashMap<std::string, Loaders> bySubPath_;  // all of the three lists
};

}  // namespace AssetMgr
