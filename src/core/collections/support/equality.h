#pragma once

#include <type_traits>

#include "core/collections/support/present.h"
#include "core/values.h"

namespace QuarnCore {

// Whether objects of the class are equal by what they hold: it defines both == and `size_t Hash() const`.
template <class T>
constexpr bool IsEqualByValue() {
  if constexpr (std::is_void_v<T>) {
    return false;
  } else {
    static_assert(sizeof(T) > 0, "objects are compared by what their class defines, so it must be complete here");
    return requires(const T& object) {
      object.Hash();
      object == object;
    };
  }
}

// The equality of elements and keys everywhere: values by ==, where a not-a-number equals itself; shared objects by
// identity, unless their class is equal by value; none equals only none.
template <class T>
bool DefaultEquals(const T& a, const T& b) {
  if constexpr (std::is_floating_point_v<T>) {
    return a == b || (a != a && b != b);
  } else if constexpr (kIsRef<T>) {
    if constexpr (IsEqualByValue<typename T::element_type>()) {
      return a == b || (a && b && *a == *b);
    } else {
      return a == b;
    }
  } else {
    return a == b;
  }
}

}  // namespace QuarnCore
