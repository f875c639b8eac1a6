#include "lua/references.h"

#include "lua/machine_state.h"

namespace QuarnCore::Lua {
namespace {

int Measure(lua_State* L) {
  lua_pushinteger(L, luaL_len(L, 1));
  return 1;
}

}  // namespace

Reference::Reference(lua_State* L, int index)
    : core_(CoreOf(L).shared_from_this()),
      value_(lua_topointer(L, index)),
      slot_((lua_pushvalue(L, index), luaL_ref(L, LUA_REGISTRYINDEX))) {}

Reference::~Reference() {
  core_->Release(slot_);
}

void Reference::Push(lua_State* L) const {
  if (&CoreOf(L) != core_.get()) throw NotSupportedError("The value belongs to another script machine");
  lua_rawgeti(L, LUA_REGISTRYINDEX, slot_);
}

const Type& Reference::RuntimeType() const {
  return TypeOf<Reference>();
}

Any Table::Get(const Any& key) const {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, 3);
  Push(L);
  PushAny(L, key);
  IndexTop(L);
  return ReadAny(L, -1);
}

void Table::Set(const Any& key, const Any& value) {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, 4);
  Push(L);
  PushAny(L, key);
  PushAny(L, value);
  StoreTop(L);
}

int64_t Table::Length() const {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, 2);
  lua_pushcfunction(L, &Measure);
  Push(L);
  Protect(L, 1, 1);
  return lua_tointeger(L, -1);
}

std::vector<std::pair<Any, Any>> Table::Pairs() const {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, 3);
  Push(L);
  std::vector<std::pair<Any, Any>> pairs;
  lua_pushnil(L);
  while (lua_next(L, -2)) {
    pairs.emplace_back(ReadAny(L, -2), ReadAny(L, -1));
    lua_pop(L, 1);
  }
  return pairs;
}

const Type& Table::RuntimeType() const {
  return TypeOf<Table>();
}

std::vector<Any> Function::Call(std::span<const Any> arguments) const {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, static_cast<int>(arguments.size()) + 1);
  const int top = lua_gettop(L);
  Push(L);
  for (const Any& argument : arguments) PushAny(L, argument);
  Protect(L, static_cast<int>(arguments.size()), LUA_MULTRET);
  Reserve(L, 1);  // many results may have taken all of it
  std::vector<Any> results;
  for (int index = top + 1; index <= lua_gettop(L); ++index) results.push_back(ReadAny(L, index));
  return results;
}

const Type& Function::RuntimeType() const {
  return TypeOf<Function>();
}

const Type& HostFunction::RuntimeType() const {
  return TypeOf<HostFunction>();
}

}  // namespace QuarnCore::Lua
