#pragma once

#include <iterator>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"

namespace QuarnCore {

// A map in the order in which its keys were added: unlike in a HashMap, a new key comes last also after a removal.
// Removing is linear in the count. A walk sees the entries as they stood when it began.
template <class K, class V>
class ListDictionary {
 public:
  using KeyType = K;
  using ValueType = V;
  using Lookup = typename HashMap<K, V>::Lookup;
  using Entry = typename HashMap<K, V>::Entry;

  int32_t Count() const { return map.Count(); }
  bool IsReadOnly() const { return false; }
  const ArrayList<K>& Keys() const { return keys; }
  ArrayList<V> Values() const {
    ArrayList<V> values(Count());
    for (const K& key : keys) values.Add(map.At(key));
    return values;
  }

  // These are the HashMap's.
  V Get(Lookup key) const { return map.Get(key); }
  V* Find(Lookup key) { return map.Find(key); }
  const V* Find(Lookup key) const { return map.Find(key); }
  V& At(Lookup key) { return map.At(key); }
  const V& At(Lookup key) const { return map.At(key); }
  bool TryGetValue(Lookup key, V& value) const { return map.TryGetValue(key, value); }
  bool ContainsKey(Lookup key) const { return map.ContainsKey(key); }
  bool Contains(const Entry& pair) const {
    const V* value = Find(pair.Key);
    return value && DefaultEquals(*value, pair.Value);
  }

  void Add(K key, V value) {
    map.Add(key, std::move(value));
    keys.Add(std::move(key));
  }
  void Add(Entry pair) { Add(std::move(pair.Key), std::move(pair.Value)); }
  void Put(K key, V val) { TryAddOrUpdate(std::move(key), std::move(val)); }
  // Unlike Put, it fails at the first key that is present; the entries before it stay.
  template <class Map>
  void PutAll(const Map& other) {
    for (const auto& entry : Present(other)) Add(entry.Key, entry.Value);
  }
  bool TryAdd(K key, V val) { return Listed(map.TryAdd(key, std::move(val)), key); }
  bool TryAddOrUpdate(K key, V val) { return Listed(map.TryAddOrUpdate(key, std::move(val)), key); }
  template <class Create>
  bool TryGetOrCreate(Lookup key, V& value, Create&& create) {
    return !Listed(!map.TryGetOrCreate(key, value, create), key);
  }

  bool Remove(Lookup key) {
    const K owned(key);  // the argument may be one of the keys
    return map.Remove(owned) && keys.Remove(owned);
  }
  // The value is not compared.
  bool Remove(const Entry& pair) { return Remove(pair.Key); }
  V RemoveByKey(Lookup key) {
    V value = Get(key);
    Remove(key);
    return value;
  }
  void Clear() {
    keys.Clear();
    map.Clear();
  }

  void CopyTo(Array<Entry>& array, int32_t arrayIndex) const {
    for (const K& key : keys) array[arrayIndex++] = {key, map.At(key)};
  }

  class Iterator {
   public:
    explicit Iterator(const ListDictionary& owner) : entries_(owner.Count()) { owner.CopyTo(entries_, 0); }
    const Entry& operator*() const { return entries_[index_]; }
    Iterator& operator++() {
      ++index_;
      return *this;
    }
    bool operator==(std::default_sentinel_t) const { return index_ == entries_.Length(); }

   private:
    Array<Entry> entries_;
    int32_t index_ = 0;
  };
  Iterator begin() const { return Iterator(*this); }
  std::default_sentinel_t end() const { return {}; }

 private:
  bool Listed(bool added, Lookup key) {
    if (added) keys.Add(K(key));
    return added;
  }

  ArrayList<K> keys;
  HashMap<K, V> map;
};

}  // namespace QuarnCore
