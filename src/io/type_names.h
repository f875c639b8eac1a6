#pragma once

#include <string_view>

#include "reflection/type.h"

namespace QuarnCore::IO {

// Type names that come from bytes. They create only what is described as data.
struct TypeNames {
  // The data type of that name when it fits `expected`, else `expected` itself; null when both are missing.
  static const Type* FindData(std::string_view name, const Type* expected);
};

}  // namespace QuarnCore::IO
