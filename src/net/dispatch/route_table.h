#pragma once

#include <initializer_list>
#include <mutex>
#include <vector>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/pools/collection_pool.h"
#include "io/registry/type_codec.h"

namespace QuarnCore::Net {

// The route itself, then those of all registered types below `base`, if there is one.
std::vector<int32_t> RoutesWithSubTypes(const IO::ISerializerFactory& codec, int32_t route, const Type* base);

// The listeners to pushes, by route and in the order of filing. Any thread.
template <class Listener>
class RouteTable {
 public:
  using Lists = HashMap<int32_t, ArrayList<Ref<Listener>>>;

  void Add(const Ref<Listener>& listener, const std::vector<int32_t>& routes) {
    const std::lock_guard guard(lock_);
    for (const int32_t route : routes) {
      lists_.TryAdd(route, {});
      lists_.At(route).Add(listener);
    }
  }

  void Remove(const Ref<Listener>& listener) {
    const std::lock_guard guard(lock_);
    for (auto& entry : lists_) entry.Value.Remove(listener);
  }

  // A copy, so that a delivery runs outside the lock.
  AutoReleaseList<Ref<Listener>> Of(std::initializer_list<int32_t> routes) const {
    auto listeners = CollectionObjectPool<Ref<Listener>>::AllocList();
    const std::lock_guard guard(lock_);
    for (const int32_t route : routes) {
      if (const auto* list = lists_.Find(route)) listeners->AddRange(*list);
    }
    return listeners;
  }

  // Gives what it held.
  Lists Clear() {
    const std::lock_guard guard(lock_);
    return std::exchange(lists_, {});
  }

 private:
  mutable std::mutex lock_;
  Lists lists_;  // a list that becomes empty stays
};

}  // namespace QuarnCore::Net
