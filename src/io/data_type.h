#pragma once

#include <bit>
#include <cstdint>
#include <type_traits>

namespace QuarnCore::IO {

// The tag in front of a self-described value.
enum class DataType : uint8_t {
  NA = 0,
  U8 = 1,
  S8 = 2,
  U16 = 3,
  S16 = 4,
  U32 = 5,
  S32 = 6,
  U64 = 7,
  S64 = 8,
  F32 = 9,
  F64 = 10,
  UTF = 11,
  EXT = 12,
  UC = 13,
  ENUM = 14,
  BOOL = 15,
  BIN = 16,
  DATETIME = 17,
  TIMESPAN = 18,
  OBJ = 100,
  ARRAY = 101,
  LIST = 102,
  MAP = 103,
};

// The tag of a number, a boolean or a character; NA for anything else.
template <class T>
constexpr DataType NumberKindOf() {
  if (std::is_same_v<T, bool>) return DataType::BOOL;
  if (std::is_same_v<T, char16_t>) return DataType::UC;
  if (std::is_floating_point_v<T>) return sizeof(T) == 4 ? DataType::F32 : DataType::F64;
  if (!std::is_integral_v<T>) return DataType::NA;
  // The integers stand by width from U8 on, the unsigned one first.
  return static_cast<DataType>(1 + 2 * std::countr_zero(sizeof(T)) + std::is_signed_v<T>);
}

}  // namespace QuarnCore::IO
