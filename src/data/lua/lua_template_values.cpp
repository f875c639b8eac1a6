/*
 * Converts script values to the types that template fields declare. LuaValueToObject picks the
 * route from the declared type: tables go to the array, map, list or class conversion, other
 * values to TryConvertToPrimitive. Those container conversions call back into it for their
 * elements, so nested types are handled by recursion. Untyped and class conversions register their
 * table with the shared `nesting` member, which turns a table that contains itself into an error.
 */
#include "core/collections/array_list.h"
#include "core/numbers/decimal.h"
#include "data/lua/lua_keys.h"
#include "data/lua/lua_table_meta.h"
#include "data/lua/lua_template_loader.h"
#include "reflection/access/conversions.h"
#include "reflection/access/dynamic_type_factory.h"
#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"
#include "reflection/text/parser.h"

// Script values as values of the types that template classes declare.
namespace QuarnCore::Lua {
namespace {

using Reflection::DynamicTypeFactory;
using ValueTable = LuaTableMeta::ValueTable;

[[noreturn]] void Fail() {
  throw Exception("LuaLoader error:");
}

// The values of a table by position. `count` positions must hold them all.
std::vector<Any> ReadPositions(const Any& table) {
  std::vector<Any> values;
  const auto put = [&](const Any& key, const Any& value) {
    const int32_t position = ToInt32(key);
    // Position 1 goes to index 0. Zero, negative and too large keys are errors, and positions that
    // no entry fills remain none.
    if (position < 1 || static_cast<size_t>(position) > values.size()) {
      throw ArgumentOutOfRangeError("The table has no place for the key " + TextOf(key));
    }
    values[static_cast<size_t>(position) - 1] = value;
  };
  if (Ref<ILuaTable> lua; table.TryGet(lua) && lua) {
    const auto pairs = lua->Pairs();
    const auto length = static_cast<size_t>(lua->Length());
    // Bounds the resize below to twice the number of entries plus one. With 3 entries a length of
    // 7 passes, as 7 / 2 is 3, and leaves the holes as none; a length of 8 fails.
    if (length / 2 > pairs.size()) throw ArgumentError("The table has gaps");  // which may claim any length
    values.resize(length);
    for (const auto& [key, value] : pairs) put(key, value);
  } else if (Ref<ValueTable> held; table.TryGet(held) && held) {
    // The size is the number of entries, so the keys have to be exactly 1 to that count; a gap
    // pushes some key out of range and fails in put.
    values.resize(static_cast<size_t>(held->Count()));
    for (const auto& entry : held->Values()) put(entry.Key, entry.Value);
  } else {
    Fail();
  }
  return values;
}

}  // namespace

Any LuaTemplateLoader::LuaValueToObject(const Any& luaValue) {
  if (!luaValue || luaValue.GetType()->IsString()) return luaValue;
  if (double number = 0; luaValue.TryGet(number)) return Any(Decimal(number));
  if (luaValue.GetType()->IsPrimitive()) return Any(UnionValue::Create(luaValue).ToDecimal());
  Ref<ILuaTable> table;
  // Objects that are neither text, primitive nor table pass through unchanged.
  if (!luaValue.TryGet(table) || !table) return luaValue;
  // The level ends with this call, so a table may appear twice side by side, but not inside
  // itself.
  const Nesting::Level level(nesting, *table);
  auto map = New<HashMap<std::string, Any>>();
  for (const auto& [key, value] : table->Pairs()) map->Put(TextOf(key), LuaValueToObject(value));
  return Any(std::move(map));
}

Any LuaTemplateLoader::LuaValueToObject(const Any& luaValue, const Type& objType) {
  if (!luaValue) return Any();
  if (objType.IsString()) return Any(TextOf(luaValue));
  Any ret;
  if (Ref<ILuaTable> table; luaValue.TryGet(table) && table) {
    // Arrays must be tested before lists: LuaValueToArray uses List() of the same type, so an
    // array type would also pass the list test and be built by adding instead of by a fixed size.
    if (objType.Rank() > 0) return LuaValueToArray(luaValue, objType);
    if (objType.Map()) return LuaValueToMap(*table, objType);
    if (objType.List()) return LuaValueToList(luaValue, objType);
    if (objType.IsClass()) return LuaValueToClass(*table, objType, nullptr);
    // A table given for a simple type stands for its first entry, so {5} can fill an integer
    // field.
    if (TryConvertToPrimitive(table->First().second, objType, ret)) return ret;
  } else if (luaValue.Is<Ref<ValueTable>>()) {
    if (objType.Rank() > 0) return LuaValueToArray(luaValue, objType);
    if (objType.List()) return LuaValueToList(luaValue, objType);
  } else if (TryConvertToPrimitive(luaValue, objType, ret)) {
    return ret;
  }
  Fail();
}

bool LuaTemplateLoader::TryConvertToPrimitive(const Any& luaValue, const Type& objType, Any& ret) {
  ret = Any();
  if (!luaValue) return false;
  // The text is first looked up as an enum description; only if that is unknown does the general
  // conversion get its turn.
  if (objType.IsEnum()) {
    try {
      ret = Reflection::PropertyUtil::GetEnumFromDescription(objType, TextOf(luaValue));
      return true;
    } catch (const ArgumentError&) {
      return CUtils::TryConvertTo(luaValue, objType, ret);
    }
  }
  if (luaValue.GetType()->IsString()) {
    const auto text = luaValue.As<std::string>();
    // Success with none in `ret`: an empty cell for a class type means no object, not a conversion
    // error.
    if (text.empty() && objType.IsClass()) return true;
    // Text that the parser can't read for this type falls through to the general conversion, which
    // is tried for value types only.
    if (Parser::TryStringToObject(text, objType, ret)) return true;
  }
  return luaValue.GetType()->IsValueType() && CUtils::TryConvertTo(luaValue, objType, ret);
}

Any LuaTemplateLoader::LuaValueToFieldValue(const Any& luaValue, const Reflection::IDynamicMemberInfo& dfield) {
  Ref<ILuaTable> table;
  if (dfield.IsDynamicFieldType() && luaValue.TryGet(table) && table) {
    // The field brings its own type info here, so LuaValueToClass doesn't look one up by the
    // declared type.
    return LuaValueToClass(*table, dfield.MemberType(), dfield.DynamicType());
  }
  return LuaValueToObject(luaValue, dfield.MemberType());
}

Any LuaTemplateLoader::LuaValueToClass(ILuaTable& table, const Type& declaredType,
                                       Ref<Reflection::IDynamicTypeInfo> dtype) {
  if (!dtype) dtype = DynamicTypeFactory::Instance().GetTypeInfo(declaredType);
  if (!dtype) Fail();
  const Nesting::Level level(nesting, table);
  Any object = dtype->CreateInstance();
  for (const auto& [key, value] : table.Pairs()) {
    // Positional entries and those without a value are ignored, as are names that match no field.
    // From {Id = 7, 3} only Id is set; the 3 has the key 1.
    if (!key.GetType()->IsString() || !value) continue;
    const auto field = dtype->GetField(key.As<std::string>());
    if (field) field->SetValue(object, LuaValueToFieldValue(value, *field));
  }
  return object;
}

Any LuaTemplateLoader::LuaValueToArray(const Any& table, const Type& declaredType) {
  const std::vector<Any> values = ReadPositions(table);
  const ListOps& ops = *declaredType.List();
  Any array = ops.create(static_cast<int32_t>(values.size()));
  for (size_t i = 0; i < values.size(); ++i) {
    // Holes are not set and keep whatever element the array was created with.
    if (values[i]) ops.set(array.Address(), static_cast<int32_t>(i), LuaValueToObject(values[i], ops.element()));
  }
  return array;
}

Any LuaTemplateLoader::LuaValueToList(const Any& table, const Type& declaredType) {
  const std::vector<Any> values = ReadPositions(table);
  Any list = Reflection::ReflectionUtil::CreateInstance(declaredType);
  const ListOps& ops = *declaredType.List();
  for (const Any& value : values) {
    // A hole still has to add an element, or all later ones would move up. Values at positions 1
    // and 3 give a list of three, with a default element, or none, in the middle.
    if (value) {
      ops.add(list.Address(), LuaValueToObject(value, ops.element()));
    } else {
      ops.add(list.Address(), ops.element().CanCreate() ? ops.element().Create() : Any());
    }
  }
  return list;
}

Any LuaTemplateLoader::LuaValueToMap(ILuaTable& table, const Type& declaredType) {
  Any map = Reflection::ReflectionUtil::CreateInstance(declaredType);
  const MapOps& ops = *declaredType.Map();
  for (const auto& [key, value] : table.Pairs()) {
    // Only text keys are taken and then parsed to the map's key type: for integer keys, ["5"] is
    // read as 5, while a numeric key [5] is skipped.
    if (!key.GetType()->IsString() || !value) continue;
    ops.put(map.Address(), Parser::StringToObject(key.As<std::string>(), ops.key()),
            LuaValueToObject(value, ops.value()));
  }
  return map;
}

}  // namespace QuarnCore::Lua
