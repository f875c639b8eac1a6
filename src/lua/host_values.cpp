#include "lua/machine_state.h"
#include "reflection/type.h"

// Lists, arrays and maps as scripts see them, and the other host values that are no objects. Positions count from 0, as
// in the compiled side.
//
//   list[0]  list[0] = x  list:Add(x)  #list  list.Count  for i, x in pairs(list) do ... end
//   map.key  map.key = x  map:Get(key)  map:ContainsKey(key)  #map  map.Count  for k, x in pairs(map) do ... end
//
// A map's own names hide keys that read the same; `Get` finds those.
namespace QuarnCore::Lua {
namespace {

const Callee kGet{"index", true};
const Callee kSet{"index", true};
const Callee kPairs{"pairs"};
const Callee kNext{"next"};

const Any& Self(lua_State* L) {
  const auto* self = static_cast<const Any*>(FindObject(L, 1, ClassOf<Any>()));
  if (!self) throw BadArgument{1, "list or map expected, got " + KindName(L, 1)};
  return *self;
}

// A script may call a list's function on a map, or the other way round.
const ListOps& ListOf(const Any& self) {
  if (const ListOps* list = self.GetType()->List()) return *list;
  throw BadArgument{1, "list expected, got " + self.GetType()->FullName()};
}

const MapOps& MapOf(const Any& self) {
  if (const MapOps* map = self.GetType()->Map()) return *map;
  throw BadArgument{1, "map expected, got " + self.GetType()->FullName()};
}

int32_t CountOf(const Any& value) {
  const MapOps* map = value.GetType()->Map();
  return map ? map->count(value.Address()) : ListOf(value).count(value.Address());
}

int Length(lua_State* L) {
  return Enter(L, kGet, [L] {
    lua_pushinteger(L, CountOf(Self(L)));
    return 1;
  });
}

int Equal(lua_State* L) {
  return Enter(L, kGet, [L] {
    const auto* a = static_cast<const Any*>(FindObject(L, 1, ClassOf<Any>()));
    const auto* b = static_cast<const Any*>(FindObject(L, 2, ClassOf<Any>()));
    lua_pushboolean(L, a && b && *a == *b);
    return 1;
  });
}

int Add(lua_State* L) {
  static const Callee callee{"Add", true};
  return Enter(L, callee, [L] {
    const Any& list = Self(L);
    const ListOps& ops = ListOf(list);
    ops.add(list.Address(), ReadAs(L, 2, ops.element()));
    return 0;
  });
}

int GetEntry(lua_State* L) {
  static const Callee callee{"Get", true};
  return Enter(L, callee, [L] {
    const Any& map = Self(L);
    const MapOps& ops = MapOf(map);
    PushAny(L, ops.get(map.Address(), ReadAs(L, 2, ops.key())));
    return 1;
  });
}

int ContainsKey(lua_State* L) {
  static const Callee callee{"ContainsKey", true};
  return Enter(L, callee, [L] {
    const Any& map = Self(L);
    const MapOps& ops = MapOf(map);
    const Any key = ReadAs(L, 2, ops.key());
    bool found = false;
    ops.ForEach(map.Address(), [&](const Any& each, const Any&) { found = found || each == key; });
    lua_pushboolean(L, found);
    return 1;
  });
}

// The named members of lists (upvalue 1 of the index function) come before entries.
int GetListItem(lua_State* L) {
  lua_settop(L, 2);
  if (lua_type(L, 2) == LUA_TSTRING) {
    if (std::string_view(lua_tostring(L, 2)) == "Count" || std::string_view(lua_tostring(L, 2)) == "Length") {
      return Length(L);
    }
    lua_rawget(L, lua_upvalueindex(1));
    return 1;
  }
  return Enter(L, kGet, [L] {
    const Any& list = Self(L);
    PushAny(L, ListOf(list).get(list.Address(), static_cast<int32_t>(ReadInteger(L, 2, 4))));
    return 1;
  });
}

int SetListItem(lua_State* L) {
  return Enter(L, kSet, [L] {
    const Any& list = Self(L);
    const ListOps& ops = ListOf(list);
    const auto index = static_cast<int32_t>(ReadInteger(L, 2, 4));
    ops.set(list.Address(), index, ReadAs(L, 3, ops.element()));
    return 0;
  });
}

int GetMapItem(lua_State* L) {
  lua_settop(L, 2);
  if (lua_type(L, 2) == LUA_TSTRING) {
    if (std::string_view(lua_tostring(L, 2)) == "Count") return Length(L);
    lua_pushvalue(L, 2);
    if (lua_rawget(L, lua_upvalueindex(1)) != LUA_TNIL) return 1;
    lua_settop(L, 2);
  }
  return GetEntry(L);
}

int SetMapItem(lua_State* L) {
  return Enter(L, kSet, [L] {
    const Any& map = Self(L);
    const MapOps& ops = MapOf(map);
    const Any key = ReadAs(L, 2, ops.key());
    ops.put(map.Address(), key, ReadAs(L, 3, ops.value()));
    return 0;
  });
}

// Walks the pairs that upvalue 1 holds one behind the other, from the position in upvalue 2.
int NextPair(lua_State* L) {
  const lua_Integer position = lua_tointeger(L, lua_upvalueindex(2));
  lua_pushinteger(L, position + 2);
  lua_replace(L, lua_upvalueindex(2));
  lua_rawgeti(L, lua_upvalueindex(1), position);
  lua_rawgeti(L, lua_upvalueindex(1), position + 1);
  return 2;
}

int Pairs(lua_State* L) {
  return Enter(L, kPairs, [L] {
    const Any value = Self(L);
    lua_createtable(L, 2 * CountOf(value), 0);
    const int pairs = lua_gettop(L);
    lua_Integer next = 0;
    auto add = [&](const Any& key, const Any& element) {
      PushAny(L, key);
      lua_rawseti(L, pairs, ++next);
      PushAny(L, element);
      lua_rawseti(L, pairs, ++next);
    };
    if (const MapOps* map = value.GetType()->Map()) {
      map->ForEach(value.Address(), add);
    } else {
      const ListOps& list = ListOf(value);
      for (int32_t i = 0; i < list.count(value.Address()); ++i) add(Any(i), list.get(value.Address(), i));
    }
    lua_pushinteger(L, 1);
    lua_pushcclosure(L, &NextPair, 2);
    return 1;
  });
}

constexpr luaL_Reg kListMembers[] = {{"Add", &Add}, {nullptr, nullptr}};
constexpr luaL_Reg kMapMembers[] = {{"Get", &GetEntry}, {"ContainsKey", &ContainsKey}, {nullptr, nullptr}};
constexpr luaL_Reg kMetamethods[] = {{"__len", &Length}, {"__pairs", &Pairs}, {nullptr, nullptr}};

void AddMembers(lua_State* L, const luaL_Reg* members, lua_CFunction get, lua_CFunction set) {
  luaL_setfuncs(L, kMetamethods, 0);
  lua_createtable(L, 0, 4);
  luaL_setfuncs(L, members, 0);
  lua_pushcclosure(L, get, 1);
  lua_setfield(L, -2, "__index");
  lua_pushcfunction(L, set);
  lua_setfield(L, -2, "__newindex");
}

}  // namespace

void PushHostValueMetatable(lua_State* L, const Type& type) {
  const void* key = type.List() ? static_cast<const void*>(kListMembers) : type.Map() ? kMapMembers : kMetamethods;
  if (lua_rawgetp(L, LUA_REGISTRYINDEX, key) == LUA_TTABLE) return;
  lua_pop(L, 1);
  lua_createtable(L, 0, 8);
  if (type.List()) AddMembers(L, kListMembers, &GetListItem, &SetListItem);
  if (type.Map()) AddMembers(L, kMapMembers, &GetMapItem, &SetMapItem);
  lua_pushcfunction(L, &Equal);
  lua_setfield(L, -2, "__eq");
  lua_pushcfunction(L, &DropBox);
  lua_setfield(L, -2, "__gc");
  lua_pushstring(L, type.List() ? "list" : type.Map() ? "map" : "host value");
  lua_setfield(L, -2, "__name");
  lua_pushvalue(L, -1);
  lua_rawsetp(L, LUA_REGISTRYINDEX, key);
}

int DropBox(lua_State* L) {
  Box* box = BoxAt(L, 1);
  if (!box) return 0;
  box->Mark = nullptr;
  if (box->Destroy) {
    box->Destroy(box->Place());
  } else {
    box->Owner().~Owner();
  }
  return 0;
}

void FinishMetatable(lua_State* L, const ClassInfo& info, bool finalized) {
  if (finalized) {
    lua_pushcfunction(L, &DropBox);
    lua_setfield(L, -2, "__gc");
  }
  PushText(L, info.Name);
  lua_setfield(L, -2, "__name");
  lua_pushvalue(L, -1);
  lua_rawsetp(L, LUA_REGISTRYINDEX, finalized ? static_cast<const void*>(&info) : &info.Bases);
}

void PushMetatable(lua_State* L, const ClassInfo& info, bool finalized) {
  if (lua_rawgetp(L, LUA_REGISTRYINDEX, finalized ? static_cast<const void*>(&info) : &info.Bases) == LUA_TTABLE)
    return;
  lua_pop(L, 1);
  lua_createtable(L, 0, 2);  // of a class that nobody bound
  FinishMetatable(L, info, finalized);
}

}  // namespace QuarnCore::Lua
