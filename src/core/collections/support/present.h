#pragma once

#include <type_traits>
#include <utility>

#include "core/collections/support/container_errors.h"
#include "core/values.h"

namespace QuarnCore {

// Whether a value stands for nothing. A number, a flag or a text that is always there never does.
template <class T>
bool IsNone(const T& value) {
  if constexpr (requires { value.has_value(); }) {
    return !value.has_value();
  } else if constexpr (requires { value.IsNull(); }) {
    return value.IsNull();
  } else if constexpr (kIsRef<T> || std::is_pointer_v<T>) {
    return value == nullptr;
  } else {
    return false;
  }
}

// The collection that a helper was given, itself or behind a Ref. A null Ref fails with NullReferenceError.
template <class T>
auto& Present(T& collection) {
  if constexpr (kIsRef<std::remove_const_t<T>>) {
    return *collection;
  } else {
    return collection;
  }
}

template <class Sequence>
using ElementOf = std::remove_cvref_t<decltype(*Present(std::declval<const Sequence&>()).begin())>;

// Reports an empty std::function or function pointer where a callback is needed.
template <class Callback>
void RequireCallback(const Callback& callback) {
  if constexpr (std::is_pointer_v<Callback> || requires { callback.operator bool(); }) {
    if (!callback) FailNullReference();
  }
}

}  // namespace QuarnCore
