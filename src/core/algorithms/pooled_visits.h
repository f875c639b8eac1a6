#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>

#include "core/collections/array_list.h"
#include "core/collections/support/present.h"
#include "core/collections/value_sorted_map.h"
#include "core/numbers/random.h"
#include "core/numbers/random_utils.h"
#include "core/pools/collection_pool.h"

// Visits over a copy of a collection, and picks from it. The copy is a borrowed list, so none of them allocates once
// the pools are warm.
namespace QuarnCore {

namespace Detail {
template <class Sequence>
auto Snapshot(const Sequence& sequence) {
  return CollectionObjectPool<ElementOf<Sequence>>::AllocList(Present(sequence));
}
}  // namespace Detail

namespace CollectionsExt {

// Calls the action with each element that is there at the start; the action may change the collection. An action that
// returns a bool stops the visit with true: the element it stopped at is returned, or the default of its type.
template <class Sequence, class Action>
auto WritableForEach(const Sequence& list, const Action& action) {
  using T = ElementOf<Sequence>;
  const auto snapshot = Detail::Snapshot(list);
  if constexpr (std::is_same_v<std::invoke_result_t<const Action&, T&>, bool>) {
    for (T& element : *snapshot) {
      if (action(element)) return T(std::move(element));
    }
    return T();
  } else {
    for (T& element : *snapshot) action(element);
  }
}

// The same with the entries of a map.
template <class Map, class Action>
void WritableForEachDictionary(const Map& map, const Action& action) {
  const auto snapshot = Detail::Snapshot(map);
  for (auto& entry : *snapshot) action(entry);
}

}  // namespace CollectionsExt

namespace CUtils {

// One draw; none, and the default value, for an empty collection. For collections without positions.
template <class Collection>
requires(!requires(const Collection& it) { it.begin()[0]; }) auto GetRandomInArray(IRandom& random,
                                                                                   const Collection& collection) {
  return GetRandomInArray(random, *QuarnCore::Detail::Snapshot(collection));
}

}  // namespace CUtils

namespace CollectionsUtil {

// Appends every value that ties with the first sorted value; false when there is none.
template <class K, class V>
bool TryGetFirstList(ValueSortedMap<K, V>& map, ArrayList<V>& first) {
  const Array<V> sorted = map.ToSortedArray();
  for (int32_t i = 0; i < sorted.Length() && map.Compare(sorted[0], sorted[i]) == 0; ++i) first.Add(sorted[i]);
  return sorted.Length() > 0;
}

// Appends every value that ties with the last sorted value, that one first; false when there is none.
template <class K, class V>
bool TryGetLastList(ValueSortedMap<K, V>& map, ArrayList<V>& last) {
  const Array<V> sorted = map.ToSortedArray();
  const int32_t end = sorted.Length() - 1;
  for (int32_t i = end; i >= 0 && map.Compare(sorted[end], sorted[i]) == 0; --i) last.Add(sorted[i]);
  return sorted.Length() > 0;
}

// One of the values tied for the first place, by one draw; false and the default when there is none.
template <class K, class V>
bool TryGetRandomFirst(ValueSortedMap<K, V>& map, IRandom& random, V& first) {
  const auto tied = CollectionObjectPool<V>::AllocList();
  const bool found = TryGetFirstList(map, *tied);
  first = CUtils::GetRandomInArray(random, *tied);
  return found;
}
template <class K, class V>
bool TryGetRandomLast(ValueSortedMap<K, V>& map, IRandom& random, V& last) {
  const auto tied = CollectionObjectPool<V>::AllocList();
  const bool found = TryGetLastList(map, *tied);
  last = CUtils::GetRandomInArray(random, *tied);
  return found;
}

}  // namespace CollectionsUtil

}  // namespace QuarnCore
