#pragma once

#include <cstdint>
#include <utility>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/collections/value_sorted_collection.h"

namespace QuarnCore {

// A map whose values can also be read in the order of a comparison. Changes cost nothing more than the map's; the first
// sorted read after them sorts once. An owner that changes a stored value in place calls `MarkSort`.
// What needs no order (look-ups, Keys, Values, the walk over entries) follows the map's own.
template <class K, class V>
class ValueSortedMap : public LazilySorted<V> {
 public:
  using Map = HashMap<K, V>;
  using KeyType = K;
  using ValueType = V;
  using Lookup = typename Map::Lookup;
  using Entry = typename Map::Entry;
  using typename LazilySorted<V>::Comparison;

  explicit ValueSortedMap(Comparison comparer) : LazilySorted<V>(std::move(comparer)) {}

  // ---- sorted reads ----

  // Appends the sorted values.
  void GetSortedList(ArrayList<V>& list) { list.AddRange(GetSortedList()); }
  // The sorted values themselves: after a change they keep the old order until the next sorted read.
  const ArrayList<V>& GetSortedList() {
    if (sortDirty) {
      ArrayList<V> values(map.Count());
      values.AddRange(map.Values());
      sort = this->Sorted(std::move(values));
    }
    return sort;
  }
  Array<V> ToSortedArray() { return Array<V>(GetSortedList()); }
  // These visit a copy: the action may change the map.
  template <class Action>
  void ForEachSorted(const Action& action) {
    for (const V& value : ToSortedArray()) action(value);
  }
  template <class Action>
  void ForEachSortedReverse(const Action& action) {
    const Array<V> values = ToSortedArray();
    for (int32_t i = values.Length(); i-- > 0;) action(values[i]);
  }
  bool TryGetFirst(V& first) {
    const ArrayList<V>& sorted = GetSortedList();
    first = sorted.Count() > 0 ? sorted.begin()[0] : V();
    return sorted.Count() > 0;
  }
  bool TryGetLast(V& last) {
    const ArrayList<V>& sorted = GetSortedList();
    last = sorted.Count() > 0 ? sorted.end()[-1] : V();
    return sorted.Count() > 0;
  }
  V First() {
    V first;
    TryGetFirst(first);
    return first;
  }
  V Last() {
    V last;
    TryGetLast(last);
    return last;
  }

  // ---- reads in the map's order ----

  int32_t Count() const { return map.Count(); }
  static constexpr bool IsReadOnly() { return false; }
  V Get(Lookup key) const { return map.Get(key); }
  const V& At(Lookup key) const { return map.At(key); }
  bool TryGetValue(Lookup key, V& value) const { return map.TryGetValue(key, value); }
  bool ContainsKey(Lookup key) const { return map.ContainsKey(key); }
  bool Contains(const Entry& pair) const {
    const V* value = map.Find(pair.Key);
    return value && *value == pair.Value;
  }
  auto Keys() const { return map.Keys(); }
  auto Values() const { return map.Values(); }
  auto begin() const { return map.begin(); }
  auto end() const { return map.end(); }
  template <class Target>
  void CopyTo(Target& array, int32_t arrayIndex) const {
    for (const Entry& pair : map) array[arrayIndex++] = pair;
  }

  // ---- changes ----

  void Add(K key, V value) {
    map.Add(std::move(key), std::move(value));
    sortDirty = true;
  }
  void Add(Entry pair) { Add(std::move(pair.Key), std::move(pair.Value)); }
  void Clear() {
    sortDirty = true;
    map.Clear();
  }
  void Put(K key, V value) { TryAddOrUpdate(std::move(key), std::move(value)); }
  void PutAll(const Map& other) {
    sortDirty = true;
    map.PutAll(other);
  }
  bool Remove(Lookup key) { return Marked(map.Remove(key)); }
  bool Remove(const Entry& pair) { return Contains(pair) && Remove(pair.Key); }
  V RemoveByKey(Lookup key) {
    sortDirty = true;
    return map.RemoveByKey(key);
  }
  bool TryRemove(Lookup key, V& value) { return Marked(map.TryRemove(key, value)); }
  bool TryAdd(K key, V value) { return Marked(map.TryAdd(std::move(key), std::move(value))); }
  bool TryAddOrUpdate(K key, V value) {
    sortDirty = true;
    return map.TryAddOrUpdate(std::move(key), std::move(value));
  }
  template <class Create>
  bool TryGetOrCreate(Lookup key, V& value, Create&& create) {
    return !Marked(!map.TryGetOrCreate(key, value, std::forward<Create>(create)));
  }

 private:
  using LazilySorted<V>::sort;
  using LazilySorted<V>::sortDirty;

  bool Marked(bool changed) {
    sortDirty |= changed;
    return changed;
  }

  Map map;
};

}  // namespace QuarnCore
