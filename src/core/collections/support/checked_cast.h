#pragma once

#include <concepts>
#include <memory>
#include <type_traits>

#include "core/collections/support/container_errors.h"
#include "core/collections/support/present.h"
#include "core/values.h"

namespace QuarnCore {

// An element as another type: a shared object as one of its other classes, a value of any kind as the kind it holds.
// None stays none; an object or value of another type fails with InvalidCastError.
template <class To, class From>
To CheckedCast(const From& element) {
  if constexpr (requires { element.template As<To>(); }) {
    return element.template As<To>();
  } else if constexpr (std::convertible_to<const From&, To> && !(std::is_arithmetic_v<To> && !std::same_as<To, From>)) {
    return element;
  } else {
    static_assert(kIsRef<To> && kIsRef<From>, "no such element can be of the wanted type");
    return Cast<typename To::element_type>(element);
  }
}

}  // namespace QuarnCore
