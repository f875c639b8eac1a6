/*
 * Keeps free loaders in one queue for each concrete kind: Release files at the back, and Take
 * hands out from the front or gives null when that queue is empty.
 */
#include "resources/assets/loaders/base_loader_pool.h"

#include "engine/log/engine_log.h"

namespace AssetMgr {

using Loader::BaseLoader;

Ref<BaseLoader> BaseLoaderPool::Take(std::type_index kind) {
  std::deque<Ref<BaseLoader>>& free = _list[kind];
  if (free.empty()) return nullptr;
  Ref<BaseLoader> loader = std::move(free.front());
  free.pop_front();
  loader->place_ = BaseLoader::Place::None;
  return loader;
}

void BaseLoaderPool::Release(const Ref<BaseLoader>& loader) {
  BaseLoader& released = *loader;
  if (released.place_ == BaseLoader::Place::Free) {
    return Engine::EngineLog::Error("Internal error. Trying to destroy BaseLoader that is already released to pool.");
  }
  released.place_ = BaseLoader::Place::Free;
  // typeid of the dereferenced loader gives its dynamic kind, the key that Get looks under.
  _list[typeid(released)].push_back(loader);
}

void BaseLoaderPool::Clear() {
  // Take looks up a key that is there already, so the map gains no entry during this loop.
  for (const auto& [kind, free] : _list) {
    while (!free.empty()) Take(kind);
  }
}

int32_t BaseLoaderPool::countInactive() const {
  size_t count = 0;
  for (const auto& [kind, free] : _list) count += free.size();
  return static_cast<int32_t>(count);
}

}  // namespace AssetMgr
