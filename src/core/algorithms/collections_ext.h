#pragma once

#include <cstdint>
#include <mutex>
#include <type_traits>
#include <utility>

#include "core/arrays/array_utils.h"
#include "core/collections/concurrent_hash_map.h"
#include "core/collections/hash_map.h"
#include "core/collections/queue.h"
#include "core/collections/stack.h"
#include "core/collections/support/checked_cast.h"
#include "core/collections/support/present.h"

// Helpers over collections of any kind, each given itself or behind a Ref. The operations on linked lists are in
// core/collections/linked_list.h, the visits over a copy in core/algorithms/pooled_visits.h.
namespace QuarnCore::CollectionsExt {

// The first element, or the default of its type.
template <class Sequence>
auto First(const Sequence& sequence) {
  const auto& items = Present(sequence);
  using T = std::remove_cvref_t<decltype(*items.begin())>;
  const auto first = items.begin();
  return first == items.end() ? T() : T(*first);
}

template <class Collection>
bool IsNullOrEmpty(const Collection& collection) {
  if constexpr (kIsRef<Collection>) {
    return !collection || IsNullOrEmpty(*collection);
  } else {
    return collection.begin() == collection.end();
  }
}

// Calls the action with each entry while the map is walked: the action must not change it.
template <class Map, class Action>
void ForEachDictionary(Map& map, const Action& action) {
  for (auto& entry : Present(map)) action(entry);
}

using CUtils::AddRange;
using CUtils::ToGenericList;
// Every key and value as another type; see CheckedCast.
template <class K, class V, class Map>
HashMap<K, V> ToGenericMap(const Map& src) {
  HashMap<K, V> map;
  for (const auto& [key, value] : Present(src)) map.Add(CheckedCast<K>(key), CheckedCast<V>(value));
  return map;
}

// `src` receives the elements in the order of the other.
template <class Target, class Map>
void PutAll(Target& src, const Map& map) {
  for (const auto& [key, value] : Present(map)) Present(src).Put(key, value);
}
// Fails at the first key that is present already; the entries before it stay.
template <class Target, class Map>
void AddAll(Target& src, const Map& map) {
  for (const auto& [key, value] : Present(map)) Present(src).Add(key, value);
}

template <class T>
void Clear(Stack<T>& stack) {
  stack.Clear();
}

// These give the default and false when there is nothing.
template <class T>
bool TryDequeue(Queue<T>& queue, T& item) {
  const bool found = queue.Count() > 0;
  item = found ? queue.Dequeue() : T();
  return found;
}
template <class T>
bool TryPeek(Stack<T>& stack, T& item) {
  const bool found = stack.Count() > 0;
  item = found ? stack.Peek() : T();
  return found;
}
template <class T>
bool TryTake(Stack<T>& stack, T& item) {
  const bool found = stack.Count() > 0;
  item = found ? stack.Pop() : T();
  return found;
}

// The same under the lock of the queue or stack.
template <class T>
bool SynchronizedTryDequeue(Queue<T>& queue, T& item) {
  const std::lock_guard lock(queue.SyncRoot);
  return TryDequeue(queue, item);
}
template <class T>
bool SynchronizedTryPeek(Stack<T>& stack, T& item) {
  const std::lock_guard lock(stack.SyncRoot);
  return TryPeek(stack, item);
}
template <class T>
bool SynchronizedTryTake(Stack<T>& stack, T& item) {
  const std::lock_guard lock(stack.SyncRoot);
  return TryTake(stack, item);
}

// True: found. False: this call ran `create`, also when another thread's value was stored first and is the one given.
template <class K, class V, class Create>
bool TryGetOrCreate(ConcurrentHashMap<K, V>& map, const K& key, V& value, const Create& create) {
  bool found = true;
  value = map.GetOrAdd(key, [&](const K& missing) {
    found = false;
    return create(missing);
  });
  return found;
}

}  // namespace QuarnCore::CollectionsExt
