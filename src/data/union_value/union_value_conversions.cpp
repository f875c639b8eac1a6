#include <cmath>

#include "core/collections/array.h"
#include "core/numbers/decimal.h"
#include "core/numbers/numbers.h"
#include "core/text/number_text.h"
#include "core/text/strict_numbers.h"
#include "core/text/utf16.h"
#include "core/time/date_time.h"
#include "data/union_value/union_value.h"
#include "data/union_value/union_value_containers.h"
#include "reflection/access/conversions.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore {
namespace {

constexpr double kLongEnd = 9223372036854775808.0;

[[noreturn]] void ThrowTooLarge(const std::string& text) {
  throw OverflowError("The number " + text + " is out of range");
}

int64_t RoundToLong(double value) {
  return CUtils::ConvertTo(value, TypeOf<int64_t>()).As<int64_t>();
}

bool IsUnsignedLong(const Type& type) {
  return &type == &TypeOf<uint64_t>() || (type.IsEnum() && !type.IsEnumSigned() && type.EnumBytes() == 8);
}

// A number of any precision from a value that is not a text.
template <class T>
T ToReal(const Any& content) {
  const Type& type = *content.GetType();
  if (&type == &TypeOf<double>()) return static_cast<T>(content.As<double>());
  if (&type == &TypeOf<float>()) return content.As<float>();
  if (&type == &TypeOf<Decimal>()) return static_cast<T>(content.As<Decimal>().ToDouble());
  if (&type == &TypeOf<char16_t>() || !(type.IsPrimitive() || type.IsEnum())) content.ThrowInvalidCast(TypeOf<T>());
  return IsUnsignedLong(type) ? static_cast<T>(content.Bits()) : static_cast<T>(static_cast<int64_t>(content.Bits()));
}

Any ParseMember(const Type& type, const std::string& text) {
  Any member;
  if (!CUtils::TryParseEnum(type, text, member)) {
    throw ArgumentError("\"" + text + "\" is no member of " + type.FullName());
  }
  return member;
}

}  // namespace

std::string UnionValue::ToString() const {
  if (IsNull()) return "null";
  if (IsMap()) return Map()->ToString();
  if (IsArray()) return Arr()->ToString();
  return content_.ToString();
}

TypeKind UnionValue::GetTypeCode() const {
  return TypeKind::Object;
}

int64_t UnionValue::ToInt64() const {
  if (IsNull()) return 0;
  const Type& type = *content_.GetType();
  if (&type == &TypeOf<int64_t>()) return static_cast<int64_t>(content_.Bits());
  if (IsString()) return ParseNumber<int64_t>(content_.As<std::string>());
  if (IsFloat()) return RoundToLong(ToReal<double>(content_));
  if (&type == &TypeOf<Decimal>()) return content_.As<Decimal>().ToInt64();
  if (!type.IsPrimitive() && !type.IsEnum()) content_.ThrowInvalidCast(TypeOf<int64_t>());
  const auto value = static_cast<int64_t>(content_.Bits());
  if (value < 0 && IsUnsignedLong(type)) ThrowTooLarge(ToText(content_.Bits()));
  return value;
}

double UnionValue::ToDouble() const {
  if (IsNull()) return 0;
  return IsString() ? ParseNumber<double>(content_.As<std::string>()) : ToReal<double>(content_);
}

float UnionValue::ToSingle() const {
  if (IsNull()) return 0;
  return IsString() ? ParseNumber<float>(content_.As<std::string>()) : ToReal<float>(content_);
}

bool UnionValue::ToBoolean() const {
  if (IsNull()) throw InvalidOperationError("There is no value");
  return content_.As<bool>();
}

uint64_t UnionValue::ToUInt64() const {
  if (IsInteger()) return IsNative() ? content_.Bits() : static_cast<uint64_t>(ToInt64());
  const float value = ToSingle();
  // The upper half of the range is out of reach for the conversion to a signed number.
  if (value >= kLongEnd) return static_cast<uint64_t>(TruncateToLong(value - kLongEnd)) + (uint64_t{1} << 63);
  return static_cast<uint64_t>(TruncateToLong(value));
}

Decimal UnionValue::ToDecimal() const {
  return Decimal(ToInt64());
}

DateTime UnionValue::ToDateTime() const {
  if (IsDateTime()) return content_.As<DateTime>();
  if (IsString()) return DateTime::Parse(content_.As<std::string>());
  if (!IsMap()) return DateTime();
  const auto part = [this](const char* name) { return GetElement(name).ToInt32(); };
  return DateTime(part("Year"), part("Month"), part("Day"), part("Hour"), part("Minute"), part("Second"));
}

TimeSpan UnionValue::ToTimeSpan() const {
  if (IsNull()) throw InvalidOperationError("There is no value");
  return content_.As<TimeSpan>();
}

Ref<UnionValue::ByteArray> UnionValue::ToBinary() const {
  return content_.As<Ref<ByteArray>>();
}

Any UnionValue::ToEnum() const {
  if (IsEnum()) return content_;
  if (!desc_ || desc_->empty()) throw InvalidCastError("The value names no enumeration");
  const Type* type = Reflection::ReflectionUtil::GetType(*desc_);
  if (!type || !type->IsEnum()) throw ArgumentError("There is no enumeration " + *desc_);
  return ParseMember(*type, ToString());
}

Any UnionValue::ToType(const Type* conversionType) const {
  if (!conversionType) throw ArgumentNullError("conversionType is null");
  const Type& type = *conversionType;
  if (&type == &TypeOf<ByteArray>()) return ToBinary();
  if (&type == &TypeOf<UnionValue>()) return Any(*this);
  if (!IsNull() && type.Accepts(*content_.GetType())) return content_;
  if (type.IsEnum()) return ParseMember(type, ToString());
  if (&type == &TypeOf<bool>()) return ToBoolean();
  if (&type == &TypeOf<char16_t>()) return ToChar();
  if (&type == &TypeOf<int8_t>()) return ToSByte();
  if (&type == &TypeOf<uint8_t>()) return ToByte();
  if (&type == &TypeOf<int16_t>()) return ToInt16();
  if (&type == &TypeOf<uint16_t>()) return ToUInt16();
  if (&type == &TypeOf<int32_t>()) return ToInt32();
  if (&type == &TypeOf<uint32_t>()) return ToUInt32();
  if (&type == &TypeOf<int64_t>() || &type == &TypeOf<uint64_t>()) return ToInt64();
  if (&type == &TypeOf<float>()) return ToSingle();
  if (&type == &TypeOf<double>()) return ToDouble();
  if (&type == &TypeOf<Decimal>()) return ToDecimal();
  if (&type == &TypeOf<DateTime>()) return ToDateTime();
  if (type.IsString()) return ToString();
  if (&type == &TypeOf<void>()) throw NotSupportedError("There are no values of type " + type.FullName());
  return Any(*this);
}

}  // namespace QuarnCore
