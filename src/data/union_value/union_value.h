#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "core/collections/support/key_comparer.h"
#include "core/function_ref.h"
#include "core/values.h"
#include "reflection/any.h"

namespace QuarnCore {

template <class T>
class Array;
class UnionValueArray;
class UnionValueMap;
enum class TypeKind : uint8_t;

// The dynamic value that scripts, events and battles pass around: nothing, a number, a boolean, a text, an enumeration
// value, a date, a time span, bytes, a map, an array, or any other object.
//
// The content keeps its exact kind: a 32-bit 5, a 64-bit 5 and 5.0 are three values. Maps, arrays, bytes and objects
// are shared by all copies, and equal only to themselves. Copying a number allocates nothing.
class UnionValue {
 public:
  enum class InnerType : uint8_t {
    Null = 0,
    Integer = 1,
    Boolean = 2,
    Float = 3,
    DateTime = 4,
    TimeSpan = 5,
    Enum = 6,
    Binary = 7,
    String = 8,
    UnionValueMap = 9,
    UnionValueArray = 10,
    External = 11,
    Invalid = 12,
  };
  enum class PrimitiveType : uint8_t { None = 0, Boolean = 1, Float = 2, Integer = 3 };

  // A bare number: a 64-bit integer, a 64-bit float or a boolean.
  struct PrimitiveData {
    double DoubleValue = 0;
    int64_t LongValue = 0;
    PrimitiveType Type = PrimitiveType::None;

    PrimitiveData() = default;
    PrimitiveData(PrimitiveType type, double doubleValue, int64_t longValue)
        : DoubleValue(doubleValue), LongValue(longValue), Type(type) {}
    PrimitiveData(double value) : PrimitiveData(PrimitiveType::Float, value, 0) {}
    PrimitiveData(int64_t value) : PrimitiveData(PrimitiveType::Integer, 0, value) {}
    PrimitiveData(int32_t value) : PrimitiveData(int64_t{value}) {}
    PrimitiveData(bool value) : PrimitiveData(PrimitiveType::Boolean, 0, value) {}

    bool IsInteger() const { return Type == PrimitiveType::Integer; }
    bool IsBoolean() const { return Type == PrimitiveType::Boolean; }
    bool IsFloat() const { return Type == PrimitiveType::Float; }
    Any Value() const;
  };

  using ByteArray = Array<uint8_t>;

  // Holds nothing.
  static const UnionValue Null;
  // The longest array that a map becomes.
  static constexpr int32_t MaxConvertArraySize = 65535;

  // ---- Making ----

  constexpr UnionValue() = default;
  // Integers become 64-bit ones and floats 64-bit ones; `Create` keeps the width.
  template <std::integral T>
  requires(!std::same_as<T, bool> && (std::signed_integral<T> || sizeof(T) < 8)) UnionValue(T value)
      : content_(static_cast<int64_t>(value)) {}
  template <std::same_as<bool> T>
  UnionValue(T value) : content_(value) {}
  UnionValue(double value) : content_(value) {}
  UnionValue(float value) : content_(static_cast<double>(value)) {}
  UnionValue(const char* text) : content_(text ? Any(text) : Any()) {}
  UnionValue(std::string_view text) : content_(text) {}
  UnionValue(std::string text) : content_(std::move(text)) {}
  template <class T>
  requires std::is_enum_v<T> UnionValue(T value) : content_(value) {}
  UnionValue(const DateTime& value);
  UnionValue(const TimeSpan& value);
  UnionValue(const Ref<ByteArray>& bytes);
  UnionValue(const Ref<UnionValueMap>& map);
  UnionValue(const Ref<UnionValueArray>& array);
  // Nothing when there is none.
  template <class T>
  UnionValue(const std::optional<T>& value) : UnionValue(value ? UnionValue(*value) : UnionValue()) {}

  // `object` as it is, with a text that goes with it: for a value that is to become an enumeration value, the full name
  // of its type.
  UnionValue(Any object, Text description);
  UnionValue(const PrimitiveData& number, Text description) : UnionValue(number.Value(), std::move(description)) {}

  static UnionValue NewMap();
  static UnionValue NewArray();
  // A map for single reads and writes from any thread.
  static UnionValue NewConcurrentMap();
  // A NotImplementedError.
  static UnionValue NewConcurrentArray();
  // The object, whatever it is.
  static UnionValue Create(Any object) { return UnionValue(std::move(object), std::nullopt); }
  static UnionValue Create(const PrimitiveData& number) { return Create(number.Value()); }
  // The object when it is native, else Null.
  static UnionValue ToUnionValue(const Any& object) { return IsNativeObj(object) ? Create(object) : UnionValue(); }

  // ---- What it holds ----

  const Any& Value() const { return content_; }
  Text Desc() const { return desc_ ? Text(*desc_) : std::nullopt; }
  // The content when it is a 64-bit integer, a 64-bit float or a boolean.
  std::optional<PrimitiveData> PrimitiveValue() const;

  bool IsNull() const { return content_.IsNull(); }
  bool IsMap() const;
  bool IsArray() const;
  bool IsInteger() const { return IsIntegerType(content_.GetType()); }
  bool IsBoolean() const { return content_.GetType() == &TypeOf<bool>(); }
  bool IsFloat() const { return content_.GetType() == &TypeOf<double>() || content_.GetType() == &TypeOf<float>(); }
  bool IsEnum() const;
  bool IsString() const { return content_.GetType() == &TypeOf<std::string>(); }
  bool IsBinary() const;
  bool IsDateTime() const { return content_.GetType() == &TypeOf<DateTime>(); }
  bool IsTimeSpan() const { return content_.GetType() == &TypeOf<TimeSpan>(); }
  bool IsPrimitive() const { return IsInteger() || IsFloat() || IsBoolean(); }
  // Anything but a map, an array and an external object.
  bool IsNative() const { return IsNativeObj(content_); }
  bool IsExternal() const { return !IsNative() && !IsArray() && !IsMap(); }
  // An Exception for a character, which is native but of no kind.
  InnerType InnerTypeCode() const;

  static bool IsNativeObj(const Any& object) { return object.IsNull() || IsNativeType(*object.GetType()); }
  static bool IsNativeType(const Type& type);
  // Characters and booleans are no integers; neither is no type. Decimal numbers are, though they are not native.
  static bool IsIntegerType(const Type* type);

  // ---- Conversions ----
  //
  // Between numbers, to the nearest (ties to even); texts are parsed; Null is 0 and "null". What can't be converted is
  // an InvalidCastError, a bad text a FormatError, and what the target can't hold an OverflowError.

  TypeKind GetTypeCode() const;  // Object, whatever it holds: see InnerTypeCode
  std::string ToString() const;
  int64_t ToInt64() const;
  int32_t ToInt32() const { return static_cast<int32_t>(ToInt64()); }  // the low 32 bits
  double ToDouble() const;
  float ToSingle() const;
  // Only a boolean is one.
  bool ToBoolean() const;
  char16_t ToChar() const { return static_cast<char16_t>(ToInt32()); }
  int8_t ToSByte() const { return static_cast<int8_t>(ToInt32()); }
  uint8_t ToByte() const { return static_cast<uint8_t>(ToInt32()); }
  int16_t ToInt16() const { return static_cast<int16_t>(ToInt32()); }
  uint16_t ToUInt16() const { return static_cast<uint16_t>(ToInt32()); }
  uint32_t ToUInt32() const { return static_cast<uint32_t>(ToInt64()); }
  // Integers keep their bits.
  uint64_t ToUInt64() const;
  // Of the nearest integer.
  Decimal ToDecimal() const;
  // A date; a text of one; a map with "Year", "Month", "Day", "Hour", "Minute" and "Second"; the zero date for others.
  DateTime ToDateTime() const;
  TimeSpan ToTimeSpan() const;
  // Bytes, or none for Null.
  Ref<ByteArray> ToBinary() const;
  // An enumeration value, or the member that the text names of the type that `Desc` names.
  Any ToEnum() const;
  // The content as that type. UnionValue itself and "any object" give the value as it is.
  Any ToType(const Type* conversionType) const;

  // ---- Comparing ----

  // Equal content and equal description.
  bool operator==(const UnionValue& other) const;
  // Maps and arrays by what they hold, in order.
  bool DeepEquals(const UnionValue& other) const;
  int32_t GetHashCode() const;
  // Numbers and booleans by value, enumeration values by number, all others by their texts.
  int32_t CompareTo(const UnionValue& other) const;
  int32_t CompareTo(const Any& other) const;

  // ---- Elements ----

  // The held map or array, or none.
  Ref<UnionValueMap> Map() const;
  Ref<UnionValueArray> Arr() const;
  // 0 for all but maps and arrays.
  int32_t ElementCount() const;
  // The element under a key of a map or at a position of an array; Null, or the given value, when there is none. A
  // negative position is an ArgumentOutOfRangeError.
  UnionValue GetElement(const UnionValue& key) const;
  UnionValue GetElement(const UnionValue& key, const UnionValue& defaultValue) const;
  UnionValue operator[](const UnionValue& key) const { return GetElement(key); }
  // An array grows up to the position. Does nothing for what has no such element.
  void SetElement(const UnionValue& key, const UnionValue& value);
  // False for a stored Null.
  bool ContainsKey(const UnionValue& key) const { return !GetElement(key).IsNull(); }
  bool ContainsValue(const UnionValue& value) const;

  using ElementAction = FunctionRef<void(const UnionValue& key, const UnionValue& value)>;
  using ElementPredicate = FunctionRef<bool(const UnionValue& key, const UnionValue& value)>;
  // Keys of an array are its positions. Adding to a map from inside fails with an InvalidOperationError.
  void ForEachElement(ElementAction action) const;
  // Stops at the first element that fails.
  bool TrueForEachElement(ElementPredicate predicate) const;

  // ---- Maps and arrays into each other ----

  // The elements under the keys `startIndex`, `startIndex` + 1, ...; Null for all but arrays.
  UnionValue TryArrayToMap(int32_t startIndex) const;
  // An array of a map's values, placed by key, whatever the map's order. Null unless the keys are exactly `startIndex`
  // and those that follow it; with `force`, other keys are left out and gaps are Null. No position lies beyond key
  // MaxConvertArraySize - 1.
  UnionValue TryMapToArray(bool force, int32_t startIndex, bool removeEmptyEnd) const;
  // A float within 0.00001 of its truncated 32-bit value as an integer.
  bool TryFloatToInt(UnionValue& ret) const;

  template <class D>
  static void Describe(D& d) {
    d.Struct("QuarnCore.UnionValue");
  }

 private:
  Any content_;
  std::shared_ptr<const std::string> desc_;
};

// Unlike other keys, Null is one too.
template <>
struct KeyComparer<UnionValue> {
  using Lookup = const UnionValue&;

  static bool IsMissing(Lookup) { return false; }
  static size_t Hash(Lookup key) { return static_cast<uint32_t>(key.GetHashCode()); }
  static bool Equals(const UnionValue& stored, Lookup key) { return stored == key; }
};

}  // namespace QuarnCore
