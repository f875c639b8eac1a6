#pragma once

#include "core/collections/hash_map.h"
#include "data/union_value/union_value_containers.h"

// Dynamic values for archives that store an object as named entries, each an object of its own type.
namespace QuarnCore {

using KeyedArchive = HashMap<std::string, Any>;

// "TypeCode", "Value" and "Desc"; nothing for an external object. An enumeration value is the name of its member, and
// "Desc" that of its type.
void WriteMembers(const UnionValue& value, KeyedArchive& archive);
// "InnerMap": the entries in order, each an array of its key and its value.
void WriteMembers(const UnionValueMap& map, KeyedArchive& archive);
// "InnerArray": the elements.
void WriteMembers(const UnionValueArray& array, KeyedArchive& archive);

// An unknown "TypeCode" and a missing container are InvalidDataErrors, a repeated key a DuplicateKeyError. An archive
// without a "TypeCode", as an external object leaves it, gives Null.
UnionValue ReadValueMembers(const KeyedArchive& archive);
Ref<UnionValueMap> ReadMapMembers(const KeyedArchive& archive);
Ref<UnionValueArray> ReadArrayMembers(const KeyedArchive& archive);

}  // namespace QuarnCore
