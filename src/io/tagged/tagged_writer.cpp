#include <algorithm>

#include "core/collections/array.h"
#include "core/collections/hash_map.h"
#include "io/codec/object_form.h"
#include "io/output_stream.h"
#include "io/tagged/tagged_values.h"
#include "reflection/access/instance_fields.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::IO {

namespace {

// A structure without a tag arrives as none, which a container of such structures doesn't take.
bool HoldsUntagged(const Type& container) {
  return std::ranges::any_of(container.Arguments(), [](const Type* element) {
    return element->IsValueType() && DataTypeOf(*element) == DataType::NA;
  });
}

bool CanTravel(const Any& value, int32_t levels = kMostNested) {
  if (!value) return true;
  const Type& type = *value.GetType();
  std::string text;
  if (value.TryGet(text)) return IOutputStream::CanPutUTF(text);
  if (levels == 0 || !type.IsData() || HoldsUntagged(type)) return false;
  const bool isContainer = type.List() || type.Map();
  if (isContainer && !Reflection::ReflectionUtil::GetDataType(type.FullName(), nullptr)) return false;
  bool all = true;
  const auto check = [&](const Any& part) { all = all && CanTravel(part, levels - 1); };
  if (const MapOps* map = type.Map()) {
    map->ForEach(value.Address(), [&](const Any& key, const Any& item) { check(key), check(item); });
  } else if (const ListOps* list = type.List(); list && !list->element().IsValueType()) {
    for (int32_t i = 0; i < list->count(value.Address()); ++i) check(list->get(value.Address(), i));
  }
  return all;
}

}  // namespace

DataType DataTypeOf(const Type& type) {
  static const HashMap<const Type*, DataType> simple{
      {&TypeOf<bool>(), DataType::BOOL},         {&TypeOf<uint8_t>(), DataType::U8},
      {&TypeOf<int8_t>(), DataType::S8},         {&TypeOf<uint16_t>(), DataType::U16},
      {&TypeOf<int16_t>(), DataType::S16},       {&TypeOf<uint32_t>(), DataType::U32},
      {&TypeOf<int32_t>(), DataType::S32},       {&TypeOf<uint64_t>(), DataType::U64},
      {&TypeOf<int64_t>(), DataType::S64},       {&TypeOf<float>(), DataType::F32},
      {&TypeOf<double>(), DataType::F64},        {&TypeOf<char16_t>(), DataType::UC},
      {&TypeOf<std::string>(), DataType::UTF},   {&TypeOf<ByteArray>(), DataType::BIN},
      {&TypeOf<DateTime>(), DataType::DATETIME}, {&TypeOf<TimeSpan>(), DataType::TIMESPAN},
  };
  if (const DataType* tag = simple.Find(&type)) return *tag;
  if (type.IsEnum()) return DataType::ENUM;
  if (type.Kind() == TypeKind::Array) return DataType::ARRAY;
  if (IsExternalizable(type)) return DataType::EXT;
  if (type.List()) return DataType::LIST;
  if (type.Map()) return DataType::MAP;
  return type.IsClass() ? DataType::OBJ : DataType::NA;
}

void PutDataOrNone(IOutputStream& output, const Any& value) {
  output.PutData(CanTravel(value) ? value : Any());
}

DataType IOutputStream::PutData(const Any& value) {
  if (value.IsNull()) {
    PutU8(0);
    return DataType::NA;
  }
  return PutData(*value.GetType(), value);
}

DataType IOutputStream::PutData(const Type& type, const Any& value) {
  DataType tag = DataTypeOf(value.IsNull() ? type : *value.GetType());
  if (value.IsNull() && tag != DataType::UTF && tag != DataType::BIN && tag != DataType::EXT) tag = DataType::NA;
  PutU8(static_cast<uint8_t>(tag));
  switch (tag) {
    case DataType::NA:
      break;
    case DataType::U8:
      PutU8(value.As<uint8_t>());
      break;
    case DataType::S8:
      PutS8(value.As<int8_t>());
      break;
    case DataType::U16:
      PutU16(value.As<uint16_t>());
      break;
    case DataType::S16:
      PutS16(value.As<int16_t>());
      break;
    case DataType::U32:
      PutU32(value.As<uint32_t>());
      break;
    case DataType::S32:
      PutS32(value.As<int32_t>());
      break;
    case DataType::U64:
      PutU64(value.As<uint64_t>());
      break;
    case DataType::S64:
      PutS64(value.As<int64_t>());
      break;
    case DataType::F32:
      PutF32(value.As<float>());
      break;
    case DataType::F64:
      PutF64(value.As<double>());
      break;
    case DataType::UTF:
      PutUTF(value.As<Text>());
      break;
    case DataType::EXT:
      PutObj(value);
      break;
    case DataType::UC:
      PutUnicode(value.As<char16_t>());
      break;
    case DataType::ENUM:
      PutEnumData(value);
      break;
    case DataType::BOOL:
      PutBool(value.As<bool>());
      break;
    case DataType::BIN:
      PutBytes(value.As<Ref<ByteArray>>());
      break;
    case DataType::DATETIME:
      PutDateTime(value.As<DateTime>());
      break;
    case DataType::TIMESPAN:
      PutTimeSpan(value.As<TimeSpan>());
      break;
    case DataType::OBJ:
      PutFieldsData(value);
      break;
    case DataType::ARRAY:
      PutArrayData(value);
      break;
    case DataType::LIST:
      PutListData(value);
      break;
    case DataType::MAP:
      PutMapData(value);
      break;
  }
  return tag;
}

void IOutputStream::PutEnumData(const Any& value) {
  const Type& type = *value.GetType();
  const auto number = static_cast<int64_t>(value.Bits());
  const EnumValueInfo* member = type.FindEnumValue(number);
  PutUTF(type.FullName());
  // Combined flags match no single member and travel as their number.
  PutUTF(member ? member->Name : std::to_string(number));
}

void IOutputStream::PutArrayData(const Any& value) {
  const NestingScope nesting(*this);
  const ListOps& array = *value.GetType()->List();
  const int32_t count = array.count(value.Address());
  PutUTF(value.GetType()->FullName());
  PutUTF(array.element().FullName());
  PutVS32(count);
  PutVS32(array.rank());
  for (int32_t i = 0; i < array.rank(); ++i) PutVS32(array.length(value.Address(), i));
  for (int32_t i = 0; i < count; ++i) PutData(array.element(), array.get(value.Address(), i));
}

void IOutputStream::PutListData(const Any& value) {
  const NestingScope nesting(*this);
  const ListOps& list = *value.GetType()->List();
  const int32_t count = list.count(value.Address());
  PutUTF(value.GetType()->FullName());
  PutUTF(list.element().FullName());
  PutVS32(count);
  for (int32_t i = 0; i < count; ++i) PutData(list.element(), list.get(value.Address(), i));
}

void IOutputStream::PutMapData(const Any& value) {
  const NestingScope nesting(*this);
  const MapOps& map = *value.GetType()->Map();
  PutUTF(value.GetType()->FullName());
  PutUTF(map.key().FullName());
  PutUTF(map.value().FullName());
  PutVS32(map.count(value.Address()));
  map.ForEach(value.Address(), [&](const Any& key, const Any& item) {
    PutData(map.key(), key);
    PutData(map.value(), item);
  });
}

void IOutputStream::PutFieldsData(const Any& value) {
  const NestingScope nesting(*this);
  PutUTF(value.GetType()->FullName());
  PutNamedFields(*value.GetType(), value.Address());
}

void IOutputStream::PutNamedFields(const Type& type, const void* owner) {
  for (const FieldInfo& field : Reflection::InstanceFieldsOf(type)) {
    const Any held = field.GetValue(owner);
    // A structure without a tagged form is left out like none: its tag would stop the reader.
    if (held.IsNull() || DataTypeOf(*held.GetType()) == DataType::NA) continue;
    PutUTF(field.Name);
    PutData(field.FieldType(), held);
  }
  PutUTF(".");
}

}  // namespace QuarnCore::IO
