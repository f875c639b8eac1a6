#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <list>

#include "client/battle/pools/object_pool.h"

namespace QuarnCore::Client::Battles {

// Released values by key, several to a key. When it is full, the one that was released longest ago leaves. It is meant
// for few values, and searches them.
template <class K, class V>
class LRUCache : public ICleanable, public std::enable_shared_from_this<LRUCache<K, V>> {
 public:
  static constexpr int32_t DefaultCapacity = 20;

  LRUCache() = default;
  LRUCache(std::function<void(const V&)> onRemove, int32_t capacity)
      : OnRemove(std::move(onRemove)), _capacity(capacity) {}

  // Is told of each value that leaves other than by `Get`. Without it, such values are dropped.
  std::function<void(const V&)> OnRemove;

  int32_t Count() const { return static_cast<int32_t>(_list.size()); }
  bool Contain(const V& v) const { return std::ranges::find(_list, v, &Entry::value) != _list.end(); }
  int32_t Capacity() const { return _capacity; }
  void SetCapacity(int32_t capacity) { TrimTo(_capacity = capacity); }

  // Nothing happens for a value that is here already.
  void Release(K k, V v) {
    if (Contain(v)) return;
    _list.push_front({std::move(k), std::move(v)});
    TrimTo(_capacity);
  }

  // Takes out the key's latest value; none when it has none.
  V Get(const K& k) {
    const auto found = std::ranges::find(_list, k, &Entry::key);
    return found == _list.end() ? V() : Take(found);
  }

  void Clear() override { TrimTo(0); }
  // Clears one that a Ref holds; it then waits in its ObjectPool, as new.
  void Dispose() {
    Clear();
    OnRemove = nullptr;
    _capacity = DefaultCapacity;
    ObjectPool<LRUCache>::Release(this->shared_from_this());
  }

 private:
  struct Entry {
    K key;
    V value;
  };

  V Take(typename std::list<Entry>::iterator entry) {
    V value = std::move(entry->value);
    _list.erase(entry);
    return value;
  }

  void TrimTo(int32_t count) {
    while (Count() > std::max(count, 0)) {
      const V oldest = Take(std::prev(_list.end()));
      if (OnRemove) OnRemove(oldest);
    }
  }

  std::list<Entry> _list;  // the latest first
  int32_t _capacity = DefaultCapacity;
};

}  // namespace QuarnCore::Client::Battles
