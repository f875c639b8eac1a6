#include "lua/container_members.h"
#include "reflection/type.h"

// The metatables of what compiled code gives to scripts.
namespace QuarnCore::Lua {
namespace {

int Equal(lua_State* L) {
  static const Callee callee{"index", true};
  return Enter(L, callee, [L] {
    const auto* a = static_cast<const Any*>(FindObject(L, 1, ClassOf<Any>()));
    const auto* b = static_cast<const Any*>(FindObject(L, 2, ClassOf<Any>()));
    lua_pushboolean(L, a && b && *a == *b);
    return 1;
  });
}

// As the language shows its own objects, with the name of this one's class.
int Show(lua_State* L) {
  static const Callee callee{"tostring"};
  return Enter(L, callee, [L] {
    lua_pushfstring(L, "%s: %p", KindName(L, 1).c_str(), lua_topointer(L, 1));
    return 1;
  });
}

}  // namespace

void PushHostValueMetatable(lua_State* L, const Type& type) {
  static const char kinds[] = "lmv";  // the address of its letter is the key of each kind's metatable
  const char* const key = type.List() ? &kinds[0] : type.Map() ? &kinds[1] : &kinds[2];
  if (lua_rawgetp(L, LUA_REGISTRYINDEX, key) == LUA_TTABLE) return;
  lua_pop(L, 1);
  lua_createtable(L, 0, 8);
  if (type.List() || type.Map()) AddContainerMembers(L, type);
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
  if (lua_getfield(L, -1, "__tostring") == LUA_TNIL && info.IsObject) {
    lua_pushcfunction(L, &Show);
    lua_setfield(L, -3, "__tostring");
  }
  lua_pop(L, 1);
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
