#include <filesystem>

#include "core/text/encoding.h"
#include "core/text/text_bytes.h"
#include "core/text/utf16.h"
#include "files/properties.h"
#include "io/files/file_stream.h"
#include "reflection/access/property_util.h"

namespace QuarnCore {

namespace {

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
  VisitFields(type, !owner, [&](const FieldInfo& field) {
    values.Put(std::string(field.Name), Parser::ObjectToString(field.GetValue(owner)));
  });
}

}  // namespace

bool Properties::TryGetAsChar(std::string_view key, char16_t& value) const {
  const Text* text = Find(key);
  const std::u16string units = Utf16::ToUnits(text ? text->value_or("") : "");
  value = units.size() == 1 ? units[0] : u'\0';
  return units.size() == 1;
}
char16_t Properties::GetAsChar(std::string_view key) const {
  char16_t value;
  if (!TryGetAsChar(key, value) && ContainsKey(key))
    throw FormatError("The value is no single character : " + std::string(key));
  return value;
}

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
  IO::ReplaceFile(file, [&](IO::Stream& output) { output.Write(BytesOfText(bytes)); });
  return saved;
}

}  // namespace QuarnCore
