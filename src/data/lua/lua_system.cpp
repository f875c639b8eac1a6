/*
 * Gives adapters failing defaults for optional services, and derives a table's keys and values
 * from Pairs, so both lists follow the same order.
 */
#include "data/lua/lua_system.h"

namespace QuarnCore::Lua {

Ref<Array<uint8_t>> ILuaAdapter::GetOrLoadFileBytes(const std::string&) {
  throw NotImplementedError("GetOrLoadFileBytes");
}

std::vector<const Type*> ILuaAdapter::GetInnerTypes() {
  throw NotImplementedError("GetInnerTypes");
}

std::vector<Any> ILuaTable::Keys() {
  std::vector<Any> keys;
  // Pairs returns its own vector, so moving out of it leaves the table untouched.
  for (Pair& pair : Pairs()) keys.push_back(std::move(pair.first));
  return keys;
}

std::vector<Any> ILuaTable::Values() {
  std::vector<Any> values;
  for (Pair& pair : Pairs()) values.push_back(std::move(pair.second));
  return values;
}

}  // namespace QuarnCore::Lua
