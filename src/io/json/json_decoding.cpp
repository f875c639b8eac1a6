#include "core/text/strict_numbers.h"
#include "io/json/json_marks.h"
#include "io/json/json_parser.h"
#include "reflection/access/or_default.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Json {

using Reflection::ReflectionUtil;

Any JsonParser::DecodeObject(std::string_view text, const Type* type) {
  JsonReader reader(text);
  return DecodeObject(reader, type, nullptr, 0);
}

Any JsonParser::DecodeObject(JsonReader& reader, const Type* declared, const ITextConverter* converter, int32_t depth) {
  CheckNesting<Exception>(depth);
  char16_t found;
  reader.MoveToAny(REGION_BEGIN, found);
  if (found == u'[') throw reader.DumpError();
  if (found == u'"') {
    reader.Move(-1);
    return DecodePrimitive(reader, declared, converter);
  }

  int32_t count = 0;
  Any result;
  std::string key;
  const auto is_known = [&] { return declared && declared->Kind() != TypeKind::Object; };
  const auto require = [&](bool fits) -> const Type& {
    if (!declared || !fits) throw InvalidCastError(key + " does not fit its type");
    return *declared;
  };
  while (reader.TryReadFieldKey(key)) {
    if (key == "@t") {
      declared = DecodeType(reader, declared);
    } else if (key == "@c") {
      count = ParseNumber<int32_t>(reader.ReadFieldValue());
    } else if (key == "@V") {
      result = DecodePrimitive(reader, declared, nullptr);
    } else if (key == "@A") {
      result = DecodeArray(reader, require(declared && declared->Rank() == 1), count, depth + 1);
    } else if (key == "@L") {
      result = DecodeList(reader, require(declared && declared->List() && declared->Rank() == 0), depth + 1);
    } else if (key == "@M") {
      result = DecodeDictionary(reader, require(declared && declared->Map()), depth + 1);
    } else if (key == "@C" && is_known()) {
      result = DecodeFields(reader, *declared, depth + 1);
    } else {
      const std::string skipped = JsonNode::DumpJsonNode(reader);
      if (key == "@C") log->Warn("已删除无用的类型:\n" + skipped);
    }
    if (reader.TryEndRegion(END_OF_OBJECT)) break;
  }
  return result.IsNull() && is_known() ? ReflectionUtil::CreateInstance(*declared) : result;
}

const Type* JsonParser::DecodeType(JsonReader& reader, const Type* declared) const {
  const std::string name = reader.ReadFieldValue();
  if (declared && name == TypeToString(*declared)) return declared;
  const Type* named = GetType(name);
  if (!named) return declared;
  if (declared && !declared->Accepts(*named)) {
    throw InvalidCastError(name + " does not fit a place of type " + declared->FullName());
  }
  return named;
}

Any JsonParser::DecodePrimitive(JsonReader& reader, const Type* declared, const ITextConverter* converter) {
  if (!converter && declared) converter = ConverterOf(*declared);
  reader.MoveToChar(u'"');
  std::string text;
  if (declared && declared->IsString()) {
    if (reader.TryReadCounted(text)) return converter->Decode(*declared, text);
    if (text.find('+') != std::string::npos) throw reader.DumpError();  // what stands before it is no length
    return Any();
  }
  reader.ReadToChar(u'"', text);
  return converter ? converter->Decode(*declared, text) : Any();
}

Any JsonParser::DecodeArray(JsonReader& reader, const Type& type, int32_t count, int32_t depth) {
  const ListOps& ops = *type.List();
  reader.ClaimRoom(count);
  const Any array = ops.create(count);
  const ITextConverter* converter = ConverterOf(ops.element());
  reader.MoveToChar(u'[');
  int32_t index = 0;
  do {
    const Any element = DecodeObject(reader, &ops.element(), converter, depth);
    ops.set(array.Address(), index++, OrDefault(element, ops.element()));
  } while (!reader.TryEndRegion(END_OF_ARRAY));
  return array;
}

Any JsonParser::DecodeList(JsonReader& reader, const Type& type, int32_t depth) {
  const ListOps& ops = *type.List();
  const Any list = ReflectionUtil::CreateInstance(type);
  const ITextConverter* converter = ConverterOf(ops.element());
  reader.MoveToChar(u'[');
  do {
    const Any element = DecodeObject(reader, &ops.element(), converter, depth);
    ops.add(list.Address(), OrDefault(element, ops.element()));
  } while (!reader.TryEndRegion(END_OF_ARRAY));
  return list;
}

Any JsonParser::DecodeDictionary(JsonReader& reader, const Type& type, int32_t depth) {
  const MapOps& ops = *type.Map();
  const Any map = ReflectionUtil::CreateInstance(type);
  const ITextConverter* key_converter = nullptr;
  const Type& key_type = KeyTypeOf(map, key_converter);
  const ITextConverter* value_converter = ConverterOf(ops.value());
  reader.MoveToChar(u'{');
  do {
    const Any key = DecodePrimitive(reader, &key_type, key_converter);
    const Any value = DecodeObject(reader, &ops.value(), value_converter, depth);
    ops.add(map.Address(), key, OrDefault(value, ops.value()));
  } while (!reader.TryEndRegion(END_OF_OBJECT));
  return map;
}

Any JsonParser::DecodeFields(JsonReader& reader, const Type& type, int32_t depth) {
  const auto info = GetTypeInfo(type);
  if (!info) throw NotSupportedError("The type has no fields : " + type.FullName());
  const Any object = info->CreateInstance();
  reader.MoveToChar(u'{');
  std::string name;
  while (reader.TryReadFieldKey(name)) {
    if (const auto field = info->GetField(name)) {
      const Any value = DecodeObject(reader, &field->MemberType(), nullptr, depth);
      if (!value.IsNull() || field->Field().Slot->nullable) field->SetValue(object, value);
    } else {
      log->Warn("已删除无用的字段:\n" + JsonNode::DumpJsonNode(reader));
    }
    if (reader.TryEndRegion(END_OF_OBJECT)) break;
  }
  return object;
}

}  // namespace QuarnCore::Json
