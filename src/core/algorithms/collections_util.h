#pragma once

#include <cstdint>
#include <map>
#include <type_traits>
#include <utility>

#include "core/collections/hash_map.h"
#include "core/collections/support/checked_cast.h"
#include "core/collections/support/container_errors.h"
#include "core/collections/support/present.h"
#include "core/text/compare.h"

namespace QuarnCore::CollectionsUtil {

// Calls the action with every element, then clears. When an action fails, the collection keeps all its elements.
// An action that changes the collection makes the next step fail with InvalidOperationError.
template <class Collection, class Action>
void RunAndClear(Collection& list, const Action& action) {
  auto& items = Present(list);
  if constexpr (requires { items[0]; }) {
    const int32_t count = items.Count();
    for (int32_t i = 0; i < count; ++i) {
      auto item = items[i];
      action(item);
      if (items.Count() != count) ContainerErrors::ChangedDuringWalk();
    }
  } else {
    for (auto& item : items) action(item);
  }
  items.Clear();
}

// The value under the key; `create(key)` makes and stores a missing one.
template <IHashMap Map, class Create>
typename Map::ValueType GetOrAdd(Map& map, typename Map::Lookup key, Create&& create) {
  typename Map::ValueType value{};
  map.TryGetOrCreate(key, value, std::forward<Create>(create));
  return value;
}

// The value under the key; a missing one is made by default construction: for a Ref, a new object.
template <IHashMap Map>
typename Map::ValueType GetOrNew(Map& map, typename Map::Lookup key) {
  using V = typename Map::ValueType;
  return GetOrAdd(map, key, [](const auto&) {
    if constexpr (kIsRef<V>) {
      return New<typename V::element_type>();
    } else {
      return V();
    }
  });
}

// The key type's own order; texts come in the order of names.
template <class K>
struct KeyOrder : std::less<K> {};
template <>
struct KeyOrder<std::string> : TextLess {};

// Every entry in an ordered map. The comparison gives a number, negative when the first key goes before the second.
template <class Map>
auto ToSorted(const Map& map) {
  using Source = std::remove_cvref_t<decltype(Present(map))>;
  std::map<typename Source::KeyType, typename Source::ValueType, KeyOrder<typename Source::KeyType>> sorted;
  for (const auto& [key, value] : Present(map)) sorted.emplace(key, value);
  return sorted;
}
template <class Map, class Comparison>
auto ToSorted(const Map& map, const Comparison& comparison) {
  using Source = std::remove_cvref_t<decltype(Present(map))>;
  const auto before = [comparison](const auto& a, const auto& b) { return comparison(a, b) < 0; };
  std::map<typename Source::KeyType, typename Source::ValueType, decltype(before)> sorted(before);
  for (const auto& [key, value] : Present(map)) {
    if (!sorted.emplace(key, value).second) ContainerErrors::DuplicateKey();
  }
  return sorted;
}

// Adds, or puts, every entry with key and value cast to the map's types. The entries before a failing one stay.
template <class K, class V, class Map>
void ConvertAddAll(HashMap<K, V>& map, const Map& add) {
  for (const auto& [key, value] : Present(add)) map.Add(CheckedCast<K>(key), CheckedCast<V>(value));
}
template <class K, class V, class Map>
void ConvertPutAll(HashMap<K, V>& map, const Map& add) {
  for (const auto& [key, value] : Present(add)) map.Put(CheckedCast<K>(key), CheckedCast<V>(value));
}

}  // namespace QuarnCore::CollectionsUtil
