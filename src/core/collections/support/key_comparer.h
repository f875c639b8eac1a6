#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "core/collections/support/equality.h"
#include "core/values.h"

namespace QuarnCore {

namespace Detail {
// Drawn anew for each process, so that nobody can choose keys that collide. No order depends on them.
struct HashSeeds {
  HashSeeds();
  uint64_t first, second;
};
extern const HashSeeds kHashSeeds;

// Folds the full product, so that every bit of both words reaches every bit of the result.
inline uint64_t Mix(uint64_t a, uint64_t b) {
  const auto product = static_cast<unsigned __int128>(a) * b;
  return static_cast<uint64_t>(product) ^ static_cast<uint64_t>(product >> 64);
}
}  // namespace Detail

// What a map makes of its comparer's hash; the highest bits choose the chain.
inline uint32_t SpreadHash(size_t hash) {
  return static_cast<uint32_t>(Detail::Mix(hash ^ Detail::kHashSeeds.first, 0x9E3779B97F4A7C15u) >> 32);
}

size_t HashText(std::string_view text);

// How a HashMap hashes and compares keys of type K. `Lookup` is what its operations take to search with.
//  - numbers, enumerations and pointers: by value;
//  - text: by content, searched with a std::string_view and no copy;
//  - references: by identity, unless the class defines value equality (`Hash` and ==);
//  - other types: by == and their own `size_t Hash() const`, else std::hash.
template <class K>
struct KeyComparer {
  using Lookup = std::conditional_t<std::is_scalar_v<K>, K, const K&>;

  static bool IsMissing(Lookup key) {
    if constexpr (std::is_pointer_v<K>) {
      return key == nullptr;
    } else if constexpr (requires { key.IsNull(); }) {
      return key.IsNull();
    } else {
      return false;
    }
  }
  static size_t Hash(Lookup key) {
    if constexpr (std::is_integral_v<K> || std::is_enum_v<K>) {
      return static_cast<size_t>(key);
    } else if constexpr (std::is_floating_point_v<K>) {
      return key == key ? std::hash<K>()(key) : 0;
    } else if constexpr (std::is_pointer_v<K>) {
      return reinterpret_cast<uintptr_t>(key);
    } else if constexpr (requires { key.Hash(); }) {
      return static_cast<size_t>(key.Hash());
    } else {
      return std::hash<K>()(key);
    }
  }
  static bool Equals(const K& stored, Lookup key) { return DefaultEquals<K>(stored, key); }
};

template <>
struct KeyComparer<std::string_view> {
  using Lookup = std::string_view;

  static bool IsMissing(Lookup) { return false; }
  static size_t Hash(Lookup key) { return HashText(key); }
  static bool Equals(std::string_view stored, Lookup key) { return stored == key; }
};

template <>
struct KeyComparer<std::string> : KeyComparer<std::string_view> {};

template <>
struct KeyComparer<Text> {
  using Lookup = std::optional<std::string_view>;

  static bool IsMissing(const Lookup& key) { return !key; }
  static size_t Hash(const Lookup& key) { return HashText(*key); }
  static bool Equals(const Text& stored, const Lookup& key) { return *stored == *key; }
};

template <class T>
struct KeyComparer<Ref<T>> {
  using Lookup = const Ref<T>&;

  static bool IsMissing(Lookup key) { return key == nullptr; }
  static size_t Hash(Lookup key) {
    if constexpr (IsEqualByValue<T>()) {
      return static_cast<size_t>(key->Hash());
    } else {
      return reinterpret_cast<uintptr_t>(key.get());
    }
  }
  static bool Equals(const Ref<T>& stored, Lookup key) { return DefaultEquals(stored, key); }
};

}  // namespace QuarnCore
