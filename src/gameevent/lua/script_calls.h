#pragma once

#include "data/lua/lua_system.h"
#include "data/union_value/union_value.h"

// Calls into event scripts. A missing function gives nothing; an error leaves as a FixedException that holds it.
namespace QuarnCore::GameEvent {

Any SafeCallFunction(const Ref<Lua::ILuaFunction>& fn, std::initializer_list<Any> args);
// An array is one argument for each element, Null is none, and any other value is one.
UnionValue SafeCallWithValue(const Ref<Lua::ILuaFunction>& fn, const UnionValue& v);

}  // namespace QuarnCore::GameEvent
