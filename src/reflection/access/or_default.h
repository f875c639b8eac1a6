#pragma once

#include "reflection/any.h"
#include "reflection/type.h"

namespace QuarnCore {

// What a place of that type takes for `value`: one that can't hold none gets the type's default instead.
inline Any OrDefault(Any value, const Type& type) {
  return value.IsNull() && type.IsValueType() ? type.Create() : value;
}

}  // namespace QuarnCore
