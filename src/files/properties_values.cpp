#include <charconv>
#include <filesystem>

#include "core/text/encoding.h"
#include "core/text/parser.h"
#include "core/text/utf16.h"
#include "files/properties.h"
#include "io/file_stream.h"
#include "reflection/property_util.h"

namespace QuarnCore {

namespace {

enum class Reading { Done, Malformed, TooLarge };

template <std::integral T>
Reading ReadNumber(std::string_view text, T& value) {
  text = CUtils::Trim(text);
  const bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);
  uint64_t digits = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), digits);
  if (error == std::errc::invalid_argument || end != text.data() + text.size()) return Reading::Malformed;
  const uint64_t most = static_cast<uint64_t>(std::numeric_limits<T>::max());
  const uint64_t limit = !negative ? most : std::is_signed_v<T> ? most + 1 : 0;
  if (error != std::errc() || digits > limit) return Reading::TooLarge;
  value = static_cast<T>(negative ? -digits : digits);
  return Reading::Done;
}

template <std::floating_point T>
Reading ReadNumber(std::string_view text, T& value) {
  const bool hex = CUtils::StringStartWithIgnoreCase(text, "0x");  // which the data files' form would take
  return !hex && TryParseValue(text, value) ? Reading::Done : Reading::Malformed;
}

Reading ReadNumber(std::string_view text, char16_t& value) {
  const std::u16string units = Utf16::ToUnits(text);
  if (units.size() != 1) return Reading::Malformed;
  value = units[0];
  return Reading::Done;
}

template <class Visit>
void VisitFields(const Type& type, bool of_class, const Visit& visit) {
  for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(type, false)) {
    if (field->IsStatic == of_class) visit(*field);
  }
}

void Load(const Properties& values, const Type& type, void* owner, const Properties::NotExist& notExist) {
  VisitFields(type, !owner, [&](const FieldInfo& field) {
    const Text* text = values.Find(field.Name);
    if (!text) {
      if (notExist) notExist(field);
    } else if (!field.IsConstant) {
      Any value = Parser::StringToObject(*text, field.FieldType());
      if (value.IsNull() && field.FieldType().IsValueType()) value = field.FieldType().Create();
      field.SetValue(owner, value);
    }
  });
}

void Save(Properties& values, const Type& type, const void* owner) {
  VisitFields(type, !owner,
              [&](const FieldInfo& field) { values.Put(field.Name, Parser::ObjectToString(field.GetValue(owner))); });
}

}  // namespace

template <class T>
bool Properties::TryGetNumber(std::string_view key, T& value) const {
  value = 0;
  const Text* text = Find(key);
  return text && *text && ReadNumber(**text, value) == Reading::Done;
}

template <class T>
T Properties::GetNumber(std::string_view key) const {
  const Text* text = Find(key);
  T value = 0;
  if (!text) return value;
  const Reading reading = *text ? ReadNumber(**text, value) : Reading::Malformed;
  if (reading == Reading::TooLarge) throw OverflowError("Value is too large or too small : " + **text);
  if (reading == Reading::Malformed) throw FormatError("Value is not in the right format : " + text->value_or(""));
  return value;
}

#define QUARN_NUMBER(T)                                        \
  template T Properties::GetNumber<T>(std::string_view) const; \
  template bool Properties::TryGetNumber<T>(std::string_view, T&) const
QUARN_NUMBER(char16_t);
QUARN_NUMBER(uint8_t);
QUARN_NUMBER(int8_t);
QUARN_NUMBER(int16_t);
QUARN_NUMBER(uint16_t);
QUARN_NUMBER(int32_t);
QUARN_NUMBER(uint32_t);
QUARN_NUMBER(int64_t);
QUARN_NUMBER(uint64_t);
QUARN_NUMBER(float);
QUARN_NUMBER(double);
#undef QUARN_NUMBER

void Properties::LoadFields(Object& cfg, const NotExist& notExist) const {
  Load(*this, cfg.RuntimeType(), &cfg, notExist);
}
void Properties::SaveFields(const Object& cfg) {
  Save(*this, cfg.RuntimeType(), &cfg);
}
void Properties::LoadStaticFields(const Type& type, const NotExist& notExist) const {
  Load(*this, type, nullptr, notExist);
}
void Properties::SaveStaticFields(const Type& type) {
  Save(*this, type, nullptr);
}

std::optional<Properties> Properties::LoadStaticFieldsFromFile(const std::string& file, const Type& type,
                                                               const NotExist& notExist) {
  return LoadStaticFieldsFromFile(file, type, PropertiesFormat::Default(), notExist);
}
std::optional<Properties> Properties::LoadStaticFieldsFromFile(const std::string& file, const Type& type,
                                                               const PropertiesFormat& format,
                                                               const NotExist& notExist) {
  if (!std::filesystem::is_regular_file(file)) return std::nullopt;
  Properties loaded = ParseText(CUtils::ReadAllText(file), format);
  loaded.LoadStaticFields(type, notExist);
  return loaded;
}

Properties Properties::SaveStaticFieldsToFile(const std::string& file, const Type& type) {
  Properties saved;
  saved.SaveStaticFields(type);
  for (const Entry& entry : saved) {
    if (entry.Value.value_or("").find_first_of("\r\n") != std::string::npos) {
      throw ArgumentError("A value with a line break can not be saved : " + entry.Key);
    }
  }
  const std::string bytes = CUtils::UTF8.GetBytes(saved.ToString());
  IO::ReplaceFile(file, [&](IO::Stream& output) {
    output.Write({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
  });
  return saved;
}

}  // namespace QuarnCore
