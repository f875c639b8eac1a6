#pragma once

#include <deque>
#include <typeindex>
#include <unordered_map>

#include "resources/assets/loaders/base_loader.h"

namespace AssetMgr {

// The loaders that wait for their next use.
class BaseLoaderPool {
 public:
  // The one of that kind that has been free longest, or a new one.
  template <class T>
  Ref<T> Get() {
    if (Ref<Loader::BaseLoader> free = Take(typeid(T))) return StaticCast<T>(std::move(free));
    ++countAll_;
    return New<T>();
  }
  // One that is free already is logged, and not filed a second time.
  void Release(const Ref<Loader::BaseLoader>& loader);
  void Clear();

  int32_t countAll() const { return countAll_; }
  int32_t countInactive() const;
  int32_t countActive() const { return countAll() - countInactive(); }

 private:
  Ref<Loader::BaseLoader> Take(std::type_index kind);

  std::unordered_map<std::type_index, std::deque<Ref<Loader::BaseLoader>>> _list;
  int32_t countAll_ = 0;
};

}  // namespace AssetMgr
