#pragma once

#include <concepts>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "io/serializable.h"

namespace QuarnCore::IO {

// What a field becomes in the clone of a record: values are copied, objects clone themselves, containers are made anew
// with their elements treated alike, and none stays none. What an Any refers to is shared.
template <class F>
F DeepCopy(const F& value);

namespace Detail {

template <class T>
struct Copier {
  static Ref<T> Copy(const T& object) {
    if constexpr (requires {
                    { object.Clone() } -> std::convertible_to<Ref<T>>;
                  }) {
      return object.Clone();
    } else {
      return Cast<T>(object.CloneObject());
    }
  }
};
template <class L>
struct ListCopier {
  static Ref<L> Copy(const L& list) {
    auto copy = New<L>(list);
    if constexpr (kIsRef<typename L::value_type>) {
      for (auto& item : *copy) item = DeepCopy(item);
    }
    return copy;
  }
};
template <class T>
struct Copier<ArrayList<T>> : ListCopier<ArrayList<T>> {};
template <class T>
struct Copier<Array<T>> : ListCopier<Array<T>> {};
template <class T, size_t Rank>
struct Copier<MultiArray<T, Rank>> : ListCopier<MultiArray<T, Rank>> {};
template <class K, class V, class C>
struct Copier<HashMap<K, V, C>> {
  static Ref<HashMap<K, V, C>> Copy(const HashMap<K, V, C>& map) {
    auto copy = New<HashMap<K, V, C>>(map);
    if constexpr (kIsRef<V>) {
      for (auto& entry : *copy) entry.Value = DeepCopy(entry.Value);
    }
    return copy;
  }
};

}  // namespace Detail

template <class F>
F DeepCopy(const F& value) {
  if constexpr (kIsRef<F>) {
    return value ? Detail::Copier<typename F::element_type>::Copy(*value) : nullptr;
  } else {
    return value;
  }
}

}  // namespace QuarnCore::IO
