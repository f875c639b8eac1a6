#pragma once

#include <span>

#include "lua/machine_state.h"

// Lists, arrays and maps as scripts see them, whether a class is bound for them or not. Positions count from 0, as in
// the compiled side.
//
//   list[0]  list[0] = x  list:Add(x)  #list  list.Count  for i, x in pairs(list) do ... end
//   map[key]  map.key  map.key = x  map:Put(key, x)  #map  map.Count  for key, x in pairs(map) do ... end
//
// An entry that is present hides a member of the map with the same name. For an absent key `map[key]` is nil, and
// `map:Get(key)` the default of the map's values: 0, false, or nil for texts and objects.
namespace QuarnCore::Lua {

struct ContainerFunction {
  Callee Target;
  int (*Run)(lua_State* L, const Any& self);
};

// Empty for a type that is no container.
std::span<const ContainerFunction> FunctionsOf(const Type& type);
// Completes the metatable on top for containers of the type.
void AddContainerMembers(lua_State* L, const Type& type);

}  // namespace QuarnCore::Lua
