/*
 * Builds, for each container class, the table of functions through which ListOps and MapOps handle
 * a container they know only as a `void*`. Each function casts that pointer back without a check,
 * so a table may only be used with the very class it was made for.
 */
#pragma once

#include <cstring>

#include "reflection/records/container_ops.h"

// What ListOps and MapOps need of each container class. It is made anew for each, so there is as little of it as can
// be.
namespace QuarnCore {

template <class T>
class ArrayList;
template <class T>
class Array;
template <class T, size_t Rank>
class MultiArray;
template <class K, class V, class C>
class HashMap;

namespace Detail {

// Member functions of a template are compiled only when used, so Grow and Lengths need to fit only
// those classes whose rank makes Code() take their address.
template <class L, int kRank>
struct ListCodeOf {
  using T = typename L::value_type;
  static ListCode::Cells Cells(void* list) {
    T* first = static_cast<L*>(list)->begin();
    return {first, static_cast<int32_t>(static_cast<L*>(list)->end() - first)};
  }
  // The end is read after Add, since adding may move the cells.
  static void* Grow(void* list) {
    static_cast<L*>(list)->Add(T());
    return static_cast<L*>(list)->end() - 1;
  }
  static const int32_t* Lengths(const void* list) { return static_cast<const L*>(list)->Lengths().data(); }
  static void* Make([[maybe_unused]] const int32_t* lengths) {
    if constexpr (kRank == 0) {
      return new L;
    } else if constexpr (kRank == 1) {
      return new L(*lengths);
    } else {
      // Copies as many bytes as Coordinates holds, so `lengths` must have an entry for every
      // dimension; ListOps::create pads it with zeros.
      typename L::Coordinates all;
      std::memcpy(all.data(), lengths, sizeof all);
      return new L(all);
    }
  }
  static void Drop(void* list) { delete static_cast<L*>(list); }

  // The entries left null carry meaning: without `grow` ListOps::add throws, and without `lengths`
  // ListOps::length falls back to the count.
  static constexpr ListCode Code() {
    ListCode code{&kSlotOps<T>, sizeof(T), kRank, &Cells, nullptr, nullptr, &Make, &Drop};
    if constexpr (kRank == 0) code.grow = &Grow;
    if constexpr (kRank > 1) code.lengths = &Lengths;
    return code;
  }
};
template <class L, int kRank>
inline constexpr ListCode kListCode = ListCodeOf<L, kRank>::Code();

template <class M>
inline constexpr MapCode kMapCode{
    &kSlotOps<typename M::KeyType>,
    &kSlotOps<typename M::ValueType>,
    [](const void* map) { return static_cast<const M*>(map)->Count(); },
    [](const void* map, void* context, void (*each)(void*, const void*, const void*)) {
      for (const auto& entry : *static_cast<const M*>(map)) each(context, &entry.Key, &entry.Value);
    },
    [](const void* map, const Any& key) -> const void* {
      return static_cast<const M*>(map)->Find(key.As<typename M::KeyType>());
    },
    [](void* map, const Any& key, bool& added) -> void* {
      // TryAdd leaves the value of a present key alone, so Find then returns either the new
      // default value or the old one, and `added` tells which.
      auto place = key.As<typename M::KeyType>();
      added = static_cast<M*>(map)->TryAdd(place, typename M::ValueType());
      return static_cast<M*>(map)->Find(place);
    },
    [](void* map, const Any& key) { return static_cast<M*>(map)->Remove(key.As<typename M::KeyType>()); },
    [](void* map) { static_cast<M*>(map)->Clear(); },
    [](int32_t capacity) -> void* { return new M(capacity); },
    [](void* map) { delete static_cast<M*>(map); },
};

}  // namespace Detail
}  // namespace QuarnCore
