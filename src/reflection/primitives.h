#pragma once

#include <cstdint>
#include <type_traits>

#include "reflection/type.h"

namespace QuarnCore {

// Calls `visit` with std::type_identity<T> for the number type T that `type` describes; false when it is none.
// Booleans and characters are no numbers.
template <class F>
bool VisitNumberType(const Type& type, F&& visit) {
  auto match = [&]<class... T>(std::type_identity<T>... each) {
    return ((&type == &TypeOf<T>() && (visit(each), true)) || ...);
  };
  return match(std::type_identity<int32_t>(), std::type_identity<float>(), std::type_identity<double>(),
               std::type_identity<int64_t>(), std::type_identity<uint32_t>(), std::type_identity<uint8_t>(),
               std::type_identity<int8_t>(), std::type_identity<uint16_t>(), std::type_identity<int16_t>(),
               std::type_identity<uint64_t>());
}

}  // namespace QuarnCore
