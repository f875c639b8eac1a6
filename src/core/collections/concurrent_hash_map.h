#pragma once

#include <cstdint>
#include <mutex>
#include <utility>

#include "core/collections/hash_map.h"

namespace QuarnCore {

// A map that any thread may use. Callbacks run outside its lock.
template <class K, class V>
class ConcurrentHashMap {
 public:
  using Lookup = typename HashMap<K, V>::Lookup;

  int32_t Count() const {
    const std::lock_guard lock(mutex_);
    return map_.Count();
  }
  bool TryGetValue(Lookup key, V& value) const {
    const std::lock_guard lock(mutex_);
    return map_.TryGetValue(key, value);
  }
  bool TryAdd(K key, V value) {
    const std::lock_guard lock(mutex_);
    return map_.TryAdd(std::move(key), std::move(value));
  }
  bool TryRemove(Lookup key, V& value) {
    const std::lock_guard lock(mutex_);
    return map_.TryRemove(key, value);
  }
  // The stored value, or the one that `create(key)` makes. Threads that race may each make one; the first is stored,
  // and all of them get it.
  template <class Create>
  V GetOrAdd(const K& key, const Create& create) {
    V value{};
    if (TryGetValue(key, value)) return value;
    V created = create(key);
    const std::lock_guard lock(mutex_);
    map_.TryGetOrCreate(key, value, [&](const K&) { return std::move(created); });
    return value;
  }

 private:
  mutable std::mutex mutex_;
  HashMap<K, V> map_;
};

}  // namespace QuarnCore
