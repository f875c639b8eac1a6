/*
 * Converts script values to UnionValue and back. Towards UnionValue, tables and the system call
 * each other for nested tables, and a finished map becomes an array where its keys allow it.
 * Towards Lua, maps and arrays are built up as new raw tables, element by element. Both directions
 * recurse under a Nesting::Level on the system's one nesting record.
 */
#include <cmath>

#include "data/lua/vexa_table.h"
#include "data/union_value/union_value_containers.h"

// Between script values and dynamic values.
namespace ClientLua {

using namespace QuarnCore;

UnionValue VexaSystem::InnerObjectToUnionValue(const Any& obj) {
  if (UnionValue::IsNativeObj(obj)) {
    UnionValue value = UnionValue::Create(obj);
    if (!value.IsFloat()) return value;
    // A NaN becomes the empty value. Other floats turn into integers where TryFloatToInt accepts
    // them, and stay floats otherwise.
    if (std::isnan(value.ToDouble())) return UnionValue();
    UnionValue integer;
    return value.TryFloatToInt(integer) ? integer : value;
  }
  if (const auto table = CastToLuaTable(obj)) return table->ToUnionValue();
  if (const auto function = CastToLuaFunction(obj)) return UnionValue::Create(Any(function));
  return UnionValue::Create(obj);
}

UnionValue VexaTable::ToUnionValue() {
  const Nesting::Level level(system_->nesting, Open().Identity());
  UnionValue map = UnionValue::NewMap();
  for (const auto& [key, value] : Open().Pairs()) {
    UnionValue name = system_->InnerObjectToUnionValue(key);
    // Keys still float at this point are forced to integers. The bound 2^62 is half the reach of a
    // signed 64-bit integer, so the conversion can't overflow; greater keys stay floats.
    if (name.IsFloat() && std::abs(name.ToDouble()) < 0x1p62) name = name.ToInt64();
    map.SetElement(name, system_->InnerObjectToUnionValue(value));
  }
  UnionValue array = map.TryMapToArray(false, 1, true);
  return array.IsArray() ? array : map;
}

Any VexaSystem::UnionValueToInnerObject(const UnionValue& value) {
  if (value.IsNative()) return value.Value();
  if (Ref<Lua::Reference> raw; value.Value().TryGet(raw)) {
    // A reference means something only within the state that made it, so one from elsewhere is
    // refused here.
    if (!Svr->Owns(*raw)) throw NotSupportedError("The Lua value belongs to another state");
    return value.Value();
  }
  if (value.Value().Is<Ref<Lua::HostFunction>>()) return value.Value();
  if (Ref<Lua::ILuaFunction> function; value.Value().TryGet(function)) {
    // The raw function goes through this method again, so that it meets the ownership test above.
    return UnionValueToInnerObject(UnionValue::Create(function->InnerFunction()));
  }
  // A wrapped table is converted and built anew: Lua gets a copy, and writes to it don't reach the
  // wrapped table.
  if (Ref<Lua::ILuaTable> table; value.Value().TryGet(table)) return UnionValueToInnerObject(table->ToUnionValue());
  if (!value.IsMap() && !value.IsArray()) throw NotSupportedError(value.Value().GetType()->FullName());

  const Nesting::Level level(nesting, value.Value().Address());
  const auto table = Svr->CreateTable();
  value.ForEachElement([&](const UnionValue& key, const UnionValue& element) {
    if (key.IsString()) {
      table->Set(key.Value(), UnionValueToInnerObject(element));
    } else if (key.IsPrimitive()) {
      // Adding the bool shifts arrays by one, since Lua sequences begin at 1: array index 0 is
      // stored under 1, while key 0 of a map stays 0.
      table->Set(Any(key.ToInt64() + value.IsArray()), UnionValueToInnerObject(element));
    } else {
      throw ArgumentError("A Lua table has no place for the key " + key.ToString());
    }
  });
  return Any(table);
}

}  // namespace ClientLua
