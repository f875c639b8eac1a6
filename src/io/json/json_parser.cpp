#include "io/json/json_parser.h"

#include "core/text/utf16.h"
#include "io/json/json_marks.h"
#include "reflection/access/conversions.h"
#include "reflection/access/reflection_ext.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Json {

const Ref<const JsonFormat>& JsonFormat::Default() {
  static const Ref<const JsonFormat> format = New<const JsonFormat>();
  return format;
}

JsonParser::JsonParser(Ref<const JsonFormat> format)
    : format(std::move(format)), log(Log::LoggerFactory::GetLogger("JsonParser")) {}

Text JsonParser::ToString(const Any& obj) {
  return EncodeObject(obj, obj.GetType());
}

bool JsonParser::TryParse(const Text& text, const Type& type, Any& result) {
  result = DecodeObject(text.value_or(""), &type);
  return true;
}

Ref<Reflection::IDynamicTypeInfo> JsonParser::GetTypeInfo(const Type& type) const {
  return Reflection::DynamicTypeFactory::Instance().GetTypeInfo(type);
}

const Type* JsonParser::GetType(const std::string& name) const {
  return Reflection::ReflectionUtil::GetDataType(name, nullptr);
}

std::string JsonParser::TypeToString(const Type& type) const {
  return type.FullName();
}

std::string JsonParser::CreateStringBuilder() const {
  std::string text;
  text.reserve(256);
  return text;
}

const ITextConverter* JsonParser::ConverterOf(const Type& type) const {
  const ITextConverter* converter = nullptr;
  converters.TryGetConverter(type, converter);
  return converter;
}

const Type& JsonParser::KeyTypeOf(const Any& map, const ITextConverter*& converter) const {
  const Type& key = map.GetType()->Map()->key();
  converter = ConverterOf(key);
  if (!converter) {
    throw Exception("Dictionary Key Type Not Primitive : " + ReflectionExt::ToTypeDefineFullName(*map.GetType()));
  }
  return key;
}

// ---- Writing ----

namespace {

void PutElements(std::string& output, int32_t count, const auto& put) {
  for (int32_t i = 0; i < count; ++i) {
    if (i > 0) output += ',';
    put(i);
  }
}

}  // namespace

std::string JsonParser::EncodeObject(const Any& obj, const Type* decleardType) {
  std::string text = CreateStringBuilder();
  EncodeObject(text, decleardType, nullptr, obj, 0);
  return text;
}

void JsonParser::EncodeObject(std::string& output, const Type* declared, const ITextConverter* converter,
                              const Any& value, int32_t depth) {
  CheckNesting<Exception>(depth);
  if (value.IsNull()) {
    output += "\"\"";
    return;
  }
  const Type& type = *value.GetType();
  if (!converter) converter = ConverterOf(type);
  if (converter) return EncodePrimitive(output, declared, *converter, value);
  output += '{';
  if (&type != declared) output += "\"@t\":\"" + TypeToString(type) + "\",";
  if (type.List()) {
    EncodeList(output, value, depth + 1);
  } else if (type.Map()) {
    EncodeDictionary(output, value, depth + 1);
  } else {
    EncodeFields(output, value, depth + 1);
  }
  output += '}';
}

void JsonParser::EncodePrimitive(std::string& output, const Type* declared, const ITextConverter& converter,
                                 const Any& value) {
  const Type& type = *value.GetType();
  const bool is_typed = &type != declared;
  std::string text;
  if (type.IsString()) {
    text = value.As<std::string>();
    text.insert(0, std::to_string(Utf16::Length(text)) + "+");
  } else {
    const Text encoded = converter.Encode(declared ? *declared : type, value);
    text = encoded ? *encoded : type.IsEnum() ? CUtils::EnumToString(value, ",") : "";
  }
  if (is_typed) output += "{\"@t\":\"" + TypeToString(type) + "\",\"@V\":";
  output.append("\"").append(text) += '"';
  if (is_typed) output += '}';
}

void JsonParser::EncodeList(std::string& output, const Any& list, int32_t depth) {
  const ListOps& ops = *list.GetType()->List();
  if (ops.rank() > 1) throw NotSupportedError("Not Support Array Rank : " + std::to_string(ops.rank()));
  const int32_t count = ops.count(list.Address());
  if (count == 0) {
    output += "\"@c\":\"0\"";
    return;
  }
  if (ops.rank() == 1) output += "\"@c\":\"" + std::to_string(count) + "\",";
  output += ops.rank() == 1 ? "\"@A\":[" : "\"@L\":[";
  const ITextConverter* converter = ConverterOf(ops.element());
  PutElements(output, count,
              [&](int32_t i) { EncodeObject(output, &ops.element(), converter, ops.get(list.Address(), i), depth); });
  output += ']';
}

void JsonParser::EncodeDictionary(std::string& output, const Any& map, int32_t depth) {
  const MapOps& ops = *map.GetType()->Map();
  if (ops.count(map.Address()) == 0) {
    output += "\"@c\":\"0\"";
    return;
  }
  const ITextConverter* key_converter = nullptr;
  const Type& key_type = KeyTypeOf(map, key_converter);
  const ITextConverter* value_converter = ConverterOf(ops.value());
  const char* before = "\"@M\":{";
  ops.ForEach(map.Address(), [&](const Any& key, const Any& value) {
    output += before;
    before = ",";
    EncodePrimitive(output, &key_type, *key_converter, key);
    output += ':';
    EncodeObject(output, &ops.value(), value_converter, value, depth);
  });
  output += '}';
}

void JsonParser::EncodeFields(std::string& output, const Any& value, int32_t depth) {
  const auto info = GetTypeInfo(*value.GetType());
  if (!info) throw NotSupportedError("The type has no fields : " + value.GetType()->FullName());
  const auto& fields = info->GetFields();
  if (fields.Count() == 0) {
    output += "\"@c\":\"0\"";
    return;
  }
  output += "\"@C\":{";
  PutElements(output, fields.Count(), [&](int32_t i) {
    output.append("\"").append(fields[i]->Name()) += "\":";
    EncodeObject(output, &fields[i]->MemberType(), nullptr, fields[i]->GetValue(value), depth);
  });
  output += '}';
}

// ---- The shared parser ----

namespace {

Ref<JsonParser>& Shared() {
  static auto& parser = *new Ref<JsonParser>(New<JsonParser>());
  return parser;
}

}  // namespace

void JsonUtil::SetParser(Ref<JsonParser> parser) {
  std::atomic_store(&Shared(), std::move(parser));
}
std::string JsonUtil::EncodeObject(const Any& obj, const Type* decleardType) {
  return std::atomic_load(&Shared())->EncodeObject(obj, decleardType);
}
Any JsonUtil::DecodeObject(std::string_view text, const Type* type) {
  return std::atomic_load(&Shared())->DecodeObject(text, type);
}

}  // namespace QuarnCore::Json
