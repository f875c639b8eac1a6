#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "core/errors.h"
#include "data/union_value/union_value.h"

// Script numbers, booleans and texts as the keys of template tables.
namespace QuarnCore::Lua {

inline std::string TextOf(const Any& value) {
  return UnionValue::Create(value).ToString();
}

inline int32_t ToInt32(const Any& value) {
  const int64_t number = UnionValue::Create(value).ToInt64();
  if (!std::in_range<int32_t>(number)) throw OverflowError(TextOf(value) + " is no 32-bit integer");
  return static_cast<int32_t>(number);
}

}  // namespace QuarnCore::Lua
