#pragma once

#include <concepts>
#include <cstddef>
#include <memory>

namespace QuarnCore::Concurrent {

// Whether a value holds no object. A flag, a number or an enumeration always holds one.
template <class T>
bool IsEmptyValue(const T& value) {
  if constexpr (std::convertible_to<std::nullptr_t, T> && requires { !value; }) {
    return !value;
  } else if constexpr (requires { value.has_value(); }) {
    return !value.has_value();
  } else {
    return false;
  }
}

// Both empty, or equal by the first one's own test: objects behind a reference compare by content if they can.
template <class T>
bool IsSameValue(const T& a, const T& b) {
  return a == b;
}
template <class T>
bool IsSameValue(const std::shared_ptr<T>& a, const std::shared_ptr<T>& b) {
  if constexpr (std::equality_comparable<T>) {
    return a == b || (a && b && *a == *b);
  } else {
    return a == b;
  }
}

}  // namespace QuarnCore::Concurrent
