/*
 * Holds one dynamic value as an Any plus an optional shared description, and classifies, compares
 * and hashes it. Kinds are told apart by comparing the exact type of the content, and
 * InnerTypeCode builds its answer from those tests. Equality, hash and ordering are separate
 * notions: == looks at content and description, DeepEquals also walks into maps and arrays, and
 * CompareTo goes by number or by text. Values that are equal under == must keep hashing alike,
 * because UnionValue serves as a map key.
 */
#include "data/union_value/union_value.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "core/collections/array.h"
#include "core/text/utf16.h"
#include "core/time/date_time.h"
#include "data/union_value/union_value_containers.h"
#include "reflection/type.h"

namespace QuarnCore {

namespace {

bool DeepEqual(const UnionValue& a, const UnionValue& b, int32_t depth) {
  // Settles shared containers and equal plain values at once. Past this point the descriptions of
  // two containers no longer matter, only their elements do.
  if (a == b) return true;
  if (a.ElementCount() != b.ElementCount()) return false;
  // Bounds the recursion, which would otherwise not end for containers that hold themselves.
  CheckNesting<InvalidOperationError>(depth);
  const auto equal = [&](const UnionValue& mine, const UnionValue& theirs) {
    return DeepEqual(mine, theirs, depth + 1);
  };
  if (a.IsArray() && b.IsArray()) {
    const auto mine = a.Arr(), theirs = b.Arr();
    return std::equal(mine->begin(), mine->end(), theirs->begin(), theirs->end(), equal);
  }
  // An empty array and an empty map both count 0 elements but differ here; so do two plain values
  // that failed ==.
  if (!a.IsMap() || !b.IsMap()) return false;
  const auto theirs = b.Map();
  // Both maps are walked in step, so order matters: {1: x, 2: y} does not equal {2: y, 1: x}.
  auto entry = theirs->begin();
  return a.TrueForEachElement([&](const UnionValue& key, const UnionValue& value) {
    if (entry == nullptr || !equal(key, entry->Key) || !equal(value, entry->Value)) return false;
    ++entry;
    return true;
  });
}

}  // namespace

// Initialized at compile time, so initializers of other static objects can already use it.
constinit const UnionValue UnionValue::Null;

Any UnionValue::PrimitiveData::Value() const {
  switch (Type) {
    case PrimitiveType::Integer:
      return Any(LongValue);
    case PrimitiveType::Float:
      return Any(DoubleValue);
    case PrimitiveType::Boolean:
      // A boolean lives in LongValue as 0 or 1; any other number there reads as false.
      return Any(LongValue == 1);
    case PrimitiveType::None:
      break;
  }
  return Any();
}

UnionValue::UnionValue(const DateTime& value) : content_(value) {}
UnionValue::UnionValue(const TimeSpan& value) : content_(value) {}
UnionValue::UnionValue(const Ref<ByteArray>& bytes) : content_(bytes) {}
UnionValue::UnionValue(const Ref<UnionValueMap>& map) : content_(map) {}
UnionValue::UnionValue(const Ref<UnionValueArray>& array) : content_(array) {}

// The description is allocated only when there is one, and copies of the value share it. An empty
// text still counts as a description.
UnionValue::UnionValue(Any object, Text description)
    : content_(std::move(object)), desc_(description ? New<const std::string>(std::move(*description)) : nullptr) {}

UnionValue UnionValue::NewMap() {
  return New<QuarnCore::UnionValueMap>();
}
UnionValue UnionValue::NewArray() {
  return New<QuarnCore::UnionValueArray>();
}
UnionValue UnionValue::NewConcurrentMap() {
  return QuarnCore::UnionValueMap::NewConcurrent();
}
UnionValue UnionValue::NewConcurrentArray() {
  throw NotImplementedError("There are no concurrent arrays");
}

// ---- What it holds ----

std::optional<UnionValue::PrimitiveData> UnionValue::PrimitiveValue() const {
  // Stricter than IsInteger and IsFloat: a 32-bit integer or a 32-bit float made by `Create` gives
  // none.
  const Type* type = content_.GetType();
  if (type == &TypeOf<int64_t>()) return content_.As<int64_t>();
  if (type == &TypeOf<double>()) return content_.As<double>();
  if (type == &TypeOf<bool>()) return content_.As<bool>();
  return std::nullopt;
}

bool UnionValue::IsMap() const {
  return content_.GetType() == &TypeOf<QuarnCore::UnionValueMap>();
}
bool UnionValue::IsArray() const {
  return content_.GetType() == &TypeOf<QuarnCore::UnionValueArray>();
}
bool UnionValue::IsEnum() const {
  // The null test comes first because empty content has no type to ask.
  return !IsNull() && content_.GetType()->IsEnum();
}
bool UnionValue::IsBinary() const {
  return content_.GetType() == &TypeOf<ByteArray>();
}

UnionValue::InnerType UnionValue::InnerTypeCode() const {
  if (IsNull()) return InnerType::Null;
  if (IsMap()) return InnerType::UnionValueMap;
  if (IsArray()) return InnerType::UnionValueArray;
  // Must stay ahead of the integer test: a Decimal passes IsInteger but is not native, so it
  // reports External.
  if (IsExternal()) return InnerType::External;
  if (IsInteger()) return InnerType::Integer;
  if (IsBoolean()) return InnerType::Boolean;
  if (IsFloat()) return InnerType::Float;
  if (IsEnum()) return InnerType::Enum;
  if (IsString()) return InnerType::String;
  if (IsBinary()) return InnerType::Binary;
  if (IsDateTime()) return InnerType::DateTime;
  if (IsTimeSpan()) return InnerType::TimeSpan;
  throw Exception("What the fuck?");
}

bool UnionValue::IsNativeType(const Type& type) {
  return type.IsPrimitive() || type.IsString() || type.IsEnum() || &type == &TypeOf<DateTime>() ||
         &type == &TypeOf<TimeSpan>() || &type == &TypeOf<ByteArray>();
}

bool UnionValue::IsIntegerType(const Type* type) {
  if (!type || !type->IsPrimitive()) return type == &TypeOf<Decimal>();
  return type != &TypeOf<bool>() && type != &TypeOf<char16_t>() && type != &TypeOf<double>() &&
         type != &TypeOf<float>();
}

// ---- Comparing ----

bool UnionValue::operator==(const UnionValue& other) const {
  // Comparing the pointers first covers two missing descriptions and a shared one; the texts are
  // compared only when both exist.
  return content_ == other.content_ && (desc_ == other.desc_ || (desc_ && other.desc_ && *desc_ == *other.desc_));
}

bool UnionValue::DeepEquals(const UnionValue& other) const {
  return DeepEqual(*this, other, 0);
}

int32_t UnionValue::GetHashCode() const {
  const size_t content = content_.Hash();
  // Folds the high half into the low one before cutting to 32 bits: 0x100000002 becomes 2 ^ 1 = 3,
  // and 3 * 397 = 1191.
  uint32_t hash = static_cast<uint32_t>(content ^ content >> 32) * 397;
  if (desc_) hash ^= static_cast<uint32_t>(HashText(*desc_));
  return static_cast<int32_t>(hash);
}

int32_t UnionValue::CompareTo(const UnionValue& other) const {
  if (IsPrimitive() && other.IsPrimitive()) {
    // Integers beyond 2^53 are rounded here: 9007199254740993 and 9007199254740992 compare as 0,
    // though == tells them apart.
    const double a = ToDouble(), b = other.ToDouble();
    // NaN comes before every number and ties with itself: for a = NaN and b = 1 this is 0 - 1 =
    // -1.
    if (std::isnan(a) || std::isnan(b)) return std::isnan(b) - std::isnan(a);
    return (a > b) - (a < b);
  }
  if (IsEnum() && other.IsEnum()) {
    if (content_.GetType() != other.content_.GetType()) {
      throw ArgumentError("Values of two enumerations cannot be compared");
    }
    const uint64_t a = content_.Bits(), b = other.content_.Bits();
    if (!content_.GetType()->IsEnumSigned()) return (a > b) - (a < b);
    // Signed enumerations need the cast so that -1 comes before 0; as an unsigned number it would
    // be the largest.
    return (static_cast<int64_t>(a) > static_cast<int64_t>(b)) - (static_cast<int64_t>(a) < static_cast<int64_t>(b));
  }
  // Mixed kinds end up here too, so the integer 10 comes before the text "9". Comparing UTF-16
  // units puts characters above U+FFFF before those from U+E000 to U+FFFF, unlike UTF-8 bytes.
  // Only the sign of the result has a meaning.
  return Utf16::ToUnits(ToString()).compare(Utf16::ToUnits(other.ToString()));
}

int32_t UnionValue::CompareTo(const Any& other) const {
  UnionValue value;
  if (!other.TryGet(value)) value = ToUnionValue(other);
  // An object that is not native, or no object, gives -1 even when this value is Null. A wrapped
  // UnionValue that is Null is compared as usual.
  return value.IsNull() && !other.Is<UnionValue>() ? -1 : CompareTo(value);
}

}  // namespace QuarnCore
