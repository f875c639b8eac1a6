#pragma once

#include <algorithm>
#include <bit>
#include <concepts>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/function_ref.h"
#include "core/streams/memory_stream.h"
#include "reflection/type.h"

// Single values in a fixed layout, outside the typed streams.
namespace QuarnCore::IO {

namespace FixedLayout {

// The next bytes of the array; an ArgumentOutOfRangeError when it hasn't that many.
std::span<uint8_t> TakeBytes(ByteArray& data, int32_t& pos, int32_t count);
inline void ReadBytes(std::span<uint8_t> bytes, Stream& data) {
  IOUtil::ReadToEnd(data, bytes);
}
void ReadBytes(std::span<uint8_t> bytes, ByteArray& data, int32_t& pos);
uint8_t Enum8Of(const Any& enumData);
void CheckElementCount(const char* operation, const Type& collection, int32_t count);

}  // namespace FixedLayout

// Each operation takes a stream, or an array and a position in it, which it advances. Past the end a stream raises an
// EOFException and an array an ArgumentOutOfRangeError. What is too long for its count is an IOError before anything is
// written.
template <std::endian kOrder>
struct ByteOrder {
  template <class T>
  using GetData = FunctionRef<T(Stream&)>;
  template <class T>
  using PutData = FunctionRef<void(Stream&, const T&)>;

  static bool GetBool(auto&... source) { return Read<uint8_t>(source...) != 0; }
  static uint8_t GetU8(auto&... source) { return Read<uint8_t>(source...); }
  static int8_t GetS8(auto&... source) { return Read<int8_t>(source...); }
  static uint16_t GetU16(auto&... source) { return Read<uint16_t>(source...); }
  static int16_t GetS16(auto&... source) { return Read<int16_t>(source...); }
  static uint32_t GetU32(auto&... source) { return Read<uint32_t>(source...); }
  static int32_t GetS32(auto&... source) { return Read<int32_t>(source...); }
  static uint64_t GetU64(auto&... source) { return Read<uint64_t>(source...); }
  static int64_t GetS64(auto&... source) { return Read<int64_t>(source...); }

  static void PutBool(Stream& data, bool value) { PutU8(data, value); }
  static void PutBool(ByteArray& data, int32_t& pos, bool value) { PutU8(data, pos, value); }
  static void PutU8(Stream& data, uint8_t value) { Write(data, value); }
  static void PutU8(ByteArray& data, int32_t& pos, uint8_t value) { Write(data, pos, value); }
  static void PutS8(Stream& data, int8_t value) { Write(data, value); }
  static void PutS8(ByteArray& data, int32_t& pos, int8_t value) { Write(data, pos, value); }
  static void PutU16(Stream& data, uint16_t value) { Write(data, value); }
  static void PutU16(ByteArray& data, int32_t& pos, uint16_t value) { Write(data, pos, value); }
  static void PutS16(Stream& data, int16_t value) { Write(data, value); }
  static void PutS16(ByteArray& data, int32_t& pos, int16_t value) { Write(data, pos, value); }
  static void PutU32(Stream& data, uint32_t value) { Write(data, value); }
  static void PutU32(ByteArray& data, int32_t& pos, uint32_t value) { Write(data, pos, value); }
  static void PutS32(Stream& data, int32_t value) { Write(data, value); }
  static void PutS32(ByteArray& data, int32_t& pos, int32_t value) { Write(data, pos, value); }
  static void PutU64(Stream& data, uint64_t value) { Write(data, value); }
  static void PutU64(ByteArray& data, int32_t& pos, uint64_t value) { Write(data, pos, value); }
  static void PutS64(Stream& data, int64_t value) { Write(data, value); }
  static void PutS64(ByteArray& data, int32_t& pos, int64_t value) { Write(data, pos, value); }

  // Real numbers are little-endian in both orders.
  static float GetF32(Stream& data) { return std::bit_cast<float>(ByteOrder<std::endian::little>::GetU32(data)); }
  static double GetF64(Stream& data) { return std::bit_cast<double>(ByteOrder<std::endian::little>::GetU64(data)); }
  static void PutF32(Stream& data, float value) {
    ByteOrder<std::endian::little>::PutU32(data, std::bit_cast<uint32_t>(value));
  }
  static void PutF64(Stream& data, double value) {
    ByteOrder<std::endian::little>::PutU64(data, std::bit_cast<uint64_t>(value));
  }

  template <class T>
  static T GetEnum8(Stream& data) {
    return static_cast<T>(GetU8(data));
  }
  // A byte, or an enumeration over one; anything else is an InvalidCastError.
  static void PutEnum8(Stream& data, const Any& enumData) { PutU8(data, FixedLayout::Enum8Of(enumData)); }

  // An unsigned 16-bit count of UTF-8 bytes. None and the empty text are both the count 0, which reads as none.
  static Text GetUTF(Stream& data);
  static Text GetUTF(ByteArray& data, int32_t& pos);
  static void PutUTF(Stream& data, const Text& str);
  static void PutUTF(ByteArray& data, int32_t& pos, const Text& value);

  // A signed 32-bit count. None is written as empty; a negative count reads as none.
  static Ref<ByteArray> GetBytes(Stream& data);
  static Ref<ByteArray> GetBytes(ByteArray& data, int32_t& pos);
  static void PutBytes(Stream& data, const Ref<ByteArray>& value);
  static void PutBytes(ByteArray& data, int32_t& pos, const Ref<ByteArray>& value);
  // Without a count, from or to `value` at `offset`.
  static void Get(ByteArray& data, int32_t& pos, ByteArray& value, int32_t offset, int32_t length);
  static void Put(ByteArray& data, int32_t& pos, ByteArray& value, int32_t offset, int32_t length);

  // An unsigned 16-bit count of elements. None is written as empty.
  template <class T>
  static Ref<ArrayList<T>> GetList(Stream& data, GetData<T> action) {
    const int32_t count = GetU16(data);
    auto list = New<ArrayList<T>>(count);
    for (int32_t i = 0; i < count; ++i) list->Add(action(data));
    return list;
  }
  template <class T>
  static Ref<Array<T>> GetArray(Stream& data, GetData<T> action) {
    return New<Array<T>>(*GetList<T>(data, action));
  }
  template <class T>
  static void PutList(Stream& data, const Ref<ArrayList<T>>& list, std::type_identity_t<PutData<T>> action) {
    PutElements("PutList", data, list, action);
  }
  template <class T>
  static void PutArray(Stream& data, const Ref<Array<T>>& array, std::type_identity_t<PutData<T>> action) {
    PutElements("PutArray", data, array, action);
  }

 private:
  // Turns the order of this machine into ours, and back.
  template <class T>
  static T Ordered(T value) {
    if constexpr (kOrder != std::endian::native) std::ranges::reverse(BytesOf(value));
    return value;
  }
  template <class T>
  static std::span<uint8_t> BytesOf(T& value) {
    return {reinterpret_cast<uint8_t*>(&value), sizeof(T)};
  }
  template <class T>
  static T Read(auto&... source) {
    T value;
    FixedLayout::ReadBytes(BytesOf(value), source...);
    return Ordered(value);
  }
  template <class T>
  static void Write(Stream& data, T value) {
    value = Ordered(value);
    data.Write(BytesOf(value));
  }
  template <class T>
  static void Write(ByteArray& data, int32_t& pos, T value) {
    value = Ordered(value);
    std::ranges::copy(BytesOf(value), FixedLayout::TakeBytes(data, pos, sizeof(T)).begin());
  }
  template <class L>
  static void PutElements(const char* operation, Stream& data, const Ref<L>& items, auto action) {
    if (!items) return PutU16(data, 0);
    FixedLayout::CheckElementCount(operation, TypeOf<L>(), items->Count());
    PutU16(data, static_cast<uint16_t>(items->Count()));
    for (const auto& item : *items) action(data, item);
  }
};

using LittleEdian = ByteOrder<std::endian::little>;
using BigEdian = ByteOrder<std::endian::big>;

// Integers in groups of 7 bits, the lowest first, as the typed streams write them: v is 2v, and -v is 2v + 1. A number
// that is cut short is an EOFException.
struct VLQEdian {
  static void PutVU64(Stream& stream, uint64_t value);
  static void PutVU32(Stream& stream, uint32_t value) { PutVU64(stream, value); }
  static void PutVS64(Stream& stream, int64_t value);
  static void PutVS32(Stream& stream, int32_t value) { PutVS64(stream, value); }
  static uint64_t GetVU64(Stream& stream);
  static uint32_t GetVU32(Stream& stream) { return static_cast<uint32_t>(GetVU64(stream)); }
  static int64_t GetVS64(Stream& stream);
  static int32_t GetVS32(Stream& stream) { return static_cast<int32_t>(GetVS64(stream)); }
};

}  // namespace QuarnCore::IO
