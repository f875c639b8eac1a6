/*
 * Each call on these collections takes the read or write lock for its own length and hands out
 * copies, so no reference into the collection outlives the lock. Two calls in a row are two
 * separate holds, and another thread may change the collection between them. `GetOrAdd` and the
 * predicate form of `Remove` therefore do their looking and changing under one hold.
 */
#pragma once

#include <vector>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "gameevent/locks/lockers.h"

// Collections for any thread. Callbacks run under the lock, and must not touch the same collection. Errors are those of
// the inner collection, and leave the lock free.
namespace QuarnCore::GameEvent {

// The base depends on the template's parameters, so the using declarations are needed for the bare
// names `LockRead` and `LockWrite` to be found.
template <class K, class V>
class SafeDictionary : public ReadWriteLockable<HashMap<K, V>> {
 public:
  using ReadWriteLockable<HashMap<K, V>>::LockRead;
  using ReadWriteLockable<HashMap<K, V>>::LockWrite;

  // The guard is a temporary that lives to the end of the full expression, so the result is copied
  // before the lock is left. The other one-line methods rely on this too.
  int32_t Count() { return LockRead().Data().Count(); }
  bool ContainsKey(const K& key) { return LockRead().Data().ContainsKey(key); }
  // An absent key is a KeyNotFoundError here, and the default value for `Get`.
  V operator[](const K& key) { return LockRead().Data().At(key); }
  V Get(const K& key) { return LockRead().Data().Get(key); }
  bool TryGetValue(const K& key, V& value) { return LockRead().Data().TryGetValue(key, value); }
  std::vector<K> Keys() {
    std::vector<K> keys;
    Foreach([&](const K& key, const V&) { keys.push_back(key); });
    return keys;
  }
  std::vector<V> Values() {
    std::vector<V> values;
    Foreach([&](const K&, const V& value) { values.push_back(value); });
    return values;
  }
  template <class Action>
  void Foreach(Action action) {
    const auto reading = LockRead();
    for (const auto& entry : reading.Data()) action(entry.Key, entry.Value);
  }

  void Add(K key, V value) { LockWrite().Data().Add(std::move(key), std::move(value)); }
  void AddOrUpdate(K key, V value) { LockWrite().Data().Put(std::move(key), std::move(value)); }
  // Of several threads that ask for one missing key, one runs the factory.
  template <class Factory>
  V GetOrAdd(const K& key, Factory factory) {
    // Writers wait for the upgrader, so a key found absent here is still absent once the write
    // lock is held, and needs no second look. One thread at a time has this mode, so calls queue
    // even for keys that are present, while plain readers go on.
    const Locker<SafeDictionary, LockMode::Upgrade> looking(*this);
    if (const V* found = looking.Data().Find(key)) return *found;
    const auto writing = LockWrite();
    // If the factory throws, nothing has been added, and both guards are released, the write lock
    // first.
    V value = factory(key);
    writing.Data().Add(key, value);
    return value;
  }

  V RemoveByKey(const K& key) { return LockWrite().Data().RemoveByKey(key); }
  void Remove(const K& key) { RemoveByKey(key); }
  template <std::predicate<const K&, const V&> Predicate>
  void Remove(Predicate predicate) {
    const auto writing = LockWrite();
    // The keys are gathered first, as removing inside the loop would change the map while it is
    // walked. A predicate that throws leaves the map whole.
    std::vector<K> keys;
    for (const auto& entry : writing.Data()) {
      if (predicate(entry.Key, entry.Value)) keys.push_back(entry.Key);
    }
    for (const K& key : keys) writing.Data().Remove(key);
  }
  void Clear() { LockWrite().Data().Clear(); }

  void Dispose() override {
    // This throws while the lock is in use, and keeps the data then. Once it succeeds no thread
    // can enter, so clearing needs no guard.
    ReadWriteLock::Dispose();
    this->InnerData.Clear();
  }
};

// `Dispose` is the plain one of the lock here: it bars entry but leaves the items in place.
template <class V>
class SafeList : public ReadWriteLockable<ArrayList<V>> {
 public:
  using ReadWriteLockable<ArrayList<V>>::LockRead;
  using ReadWriteLockable<ArrayList<V>>::LockWrite;

  int32_t Count() { return LockRead().Data().Count(); }
  V operator[](int32_t index) { return LockRead().Data()[index]; }
  // The copy lets a caller walk the items without holding the lock, unlike `Foreach`.
  std::vector<V> ToArray() {
    const auto reading = LockRead();
    return std::vector<V>(reading.Data().begin(), reading.Data().end());
  }
  template <class Action>
  void Foreach(Action action) {
    const auto reading = LockRead();
    for (const V& value : reading.Data()) action(value);
  }

  void Set(int32_t index, V value) { LockWrite().Data()[index] = std::move(value); }
  void Add(V value) { LockWrite().Data().Add(std::move(value)); }
  bool Remove(const V& value) { return LockWrite().Data().Remove(value); }
  void RemoveAt(int32_t index) { LockWrite().Data().RemoveAt(index); }
  void Clear() { LockWrite().Data().Clear(); }
};

}  // namespace QuarnCore::GameEvent
