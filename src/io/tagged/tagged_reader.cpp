#include <vector>

#include "io/codec/object_form.h"
#include "io/input_stream.h"
#include "io/registry/type_names.h"
#include "io/tagged/tagged_values.h"
#include "reflection/access/conversions.h"
#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::IO {

namespace {

int64_t Product(const ArrayList<int32_t>& lengths) {
  int64_t product = 1;
  for (const int32_t length : lengths) {
    if (length < 0 || product > INT32_MAX) return -1;
    product *= length;
  }
  return product;
}

// The container type of that name, or null.
const Type* FindNamed(const Text& name, TypeKind kind) {
  const Type* type = name ? Reflection::ReflectionUtil::GetDataType(*name, nullptr) : nullptr;
  return type && type->Kind() == kind ? type : nullptr;
}

}  // namespace

Any IInputStream::GetData(const Type* expect, DataType& type) {
  type = static_cast<DataType>(GetU8());
  switch (type) {
    case DataType::NA:
      return Any();
    case DataType::U8:
      return Any(GetU8());
    case DataType::S8:
      return Any(GetS8());
    case DataType::U16:
      return Any(GetU16());
    case DataType::S16:
      return Any(GetS16());
    case DataType::U32:
      return Any(GetU32());
    case DataType::S32:
      return Any(GetS32());
    case DataType::U64:
      return Any(GetU64());
    case DataType::S64:
      return Any(GetS64());
    case DataType::F32:
      return Any(GetF32());
    case DataType::F64:
      return Any(GetF64());
    case DataType::UTF:
      return Any(GetUTF());
    case DataType::EXT:
      return Any(ReadObject(expect && IsExternalizable(*expect) ? expect : &TypeOf<IExternalizable>(), nullptr));
    case DataType::UC:
      return Any(GetUnicode());
    case DataType::ENUM:
      return GetEnumData(expect);
    case DataType::BOOL:
      return Any(GetBool());
    case DataType::BIN:
      return Any(GetBytes());
    case DataType::DATETIME:
      return Any(GetDateTime());
    case DataType::TIMESPAN:
      return Any(GetTimeSpan());
    case DataType::OBJ:
      return GetFieldsData(expect);
    case DataType::ARRAY:
      return GetArrayData(expect);
    case DataType::LIST:
      return GetListData(expect);
    case DataType::MAP:
      return GetMapData(expect);
  }
  type = DataType::NA;
  return Any();
}

Any IInputStream::GetEnumData(const Type* expect) {
  const Text type_name = GetUTF();
  const Text member_name = GetUTF();
  const Type& type = ResolveName(type_name, expect);
  if (!type.IsEnum()) throw ArgumentError("Type provided must be an Enum : " + type.FullName());
  Any value;
  if (!member_name || !CUtils::TryParseEnum(type, *member_name, true, value)) {
    throw ArgumentError("Requested value '" + member_name.value_or(std::string()) + "' was not found in " +
                        type.FullName());
  }
  return value;
}

Any IInputStream::GetArrayData(const Type* expect) {
  const NestingScope nesting(*this);
  GetUTF();  // the array type, which its element type tells as well
  const Text element_name = GetUTF();
  const int32_t total = GetVS32();
  const auto lengths = GetList<int32_t>(&IInputStream::GetVS32);
  const int32_t rank = lengths ? lengths->Count() : 0;
  if (rank < 1 || total < 0 || total != Product(*lengths)) {
    throw IOError("Array size mismatch : " + std::to_string(total));
  }
  Demand(total);  // each element has a tag

  const Type* place = expect && expect->Kind() == TypeKind::Array ? expect : nullptr;
  const Type& element = place ? place->List()->element() : ResolveName(element_name, nullptr);
  const Type& type = place && place->Rank() == rank ? *place : Reflection::ReflectionUtil::GetArrayType(element, rank);
  // The array is made behind its elements: arrays inside one another could each claim room for all the bytes left.
  std::vector<Any> items;
  DataType tag;
  for (int32_t i = 0; i < total; ++i) items.push_back(GetData(&element, tag));
  const ListOps& array = *type.List();
  Any value = array.create({lengths->begin(), static_cast<size_t>(rank)});
  for (int32_t i = 0; i < total; ++i) array.set(value.Address(), i, items[i]);
  return value;
}

Any IInputStream::GetListData(const Type* expect) {
  const NestingScope nesting(*this);
  const Text type_name = GetUTF();
  const Text element_name = GetUTF();
  const int32_t count = GetDataCount(1);
  const Type* type = expect && expect->Kind() == TypeKind::List ? expect : FindNamed(type_name, TypeKind::List);
  Any value =
      type ? type->Create() : Reflection::ReflectionUtil::CreateGenericArrayList(ResolveName(element_name, nullptr));
  const ListOps& list = *value.GetType()->List();
  DataType tag;
  for (int32_t i = 0; i < count; ++i) list.add(value.Address(), GetData(&list.element(), tag));
  return value;
}

Any IInputStream::GetMapData(const Type* expect) {
  const NestingScope nesting(*this);
  const Text type_name = GetUTF();
  GetUTF();  // the key and value types, which the map type tells as well
  GetUTF();
  const int32_t count = GetDataCount(2);
  const Type* type = expect && expect->Kind() == TypeKind::Map ? expect : FindNamed(type_name, TypeKind::Map);
  if (!type) throw Exception("Can not resolve type : " + type_name.value_or(std::string()));
  const MapOps& map = *type->Map();
  Any value = map.create(0);
  DataType tag;
  for (int32_t i = 0; i < count; ++i) {
    const Any key = GetData(&map.key(), tag);
    map.add(value.Address(), key, GetData(&map.value(), tag));
  }
  return value;
}

Any IInputStream::GetFieldsData(const Type* expect) {
  const NestingScope nesting(*this);
  const Text type_name = GetUTF();
  const Type& type = ResolveName(type_name, expect);
  if (type.IsPrimitive()) throw Exception("OBJ type is IsPrimitive : " + type.FullName());
  if (DataTypeOf(type) != DataType::OBJ) throw Exception("OBJ type has no fields : " + type.FullName());
  Any value = type.Create();
  GetNamedFields(type, value.Address());
  return value;
}

void IInputStream::GetNamedFields(const Type& type, void* owner) {
  for (;;) {
    const std::string name = GetUTF().value_or(std::string());
    if (name == ".") return;
    const FieldInfo* field = Reflection::PropertyUtil::GetField(type, name);
    DataType tag;
    const Any item = field && !field->IsStatic ? GetData(&field->FieldType(), tag) : Any();
    // An IOError also passes through a node of a script around this object, which names other errors after itself.
    if (item.IsNull()) throw IOError("Can not read field '" + name + "' in '" + type.FullName() + "'");
    field->SetValue(owner, item);
  }
}

// The counts of tagged lists and maps have no limit but the bytes left, of which each element takes some.
int32_t IInputStream::GetDataCount(int32_t least) {
  const int32_t count = GetVS32();
  if (count < 0) throw IOError("Collection count below zero : " + std::to_string(count));
  Demand(int64_t{count} * least);
  return count;
}

}  // namespace QuarnCore::IO
