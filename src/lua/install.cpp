#include <algorithm>

#include "lua/bound_class.h"
#include "lua/container_members.h"
#include "lua/fields_by_name.h"

namespace QuarnCore::Lua {
namespace {

const char kShownClass = 0;  // its address: the field of a class table's metatable that names the class

const Overloads& OverloadsAt(lua_State* L, int index) {
  return *static_cast<const Overloads*>(lua_touserdata(L, index));
}

int CallMember(lua_State* L) {
  return OverloadsAt(L, lua_upvalueindex(1)).Run(L);
}

// ---- objects: upvalue 1 holds the members by name, functions as such and properties as their overloads ----

// The property that stands for all other members, if the class has one.
const Overloads* OtherMembers(lua_State* L) {
  lua_pushlstring(L, kOtherMembers.data(), kOtherMembers.size());
  lua_rawget(L, lua_upvalueindex(1));
  const auto* others = static_cast<const Overloads*>(lua_touserdata(L, -1));
  lua_pop(L, 1);
  return others;
}

int GetMember(lua_State* L) {
  lua_pushvalue(L, 2);
  const int kind = lua_rawget(L, lua_upvalueindex(1));
  if (const Overloads* others = kind == LUA_TNIL ? OtherMembers(L) : nullptr) return others->Run(L);
  if (kind != LUA_TLIGHTUSERDATA) return 1;
  const Overloads& getter = OverloadsAt(L, -1);
  lua_settop(L, 1);
  return getter.Run(L);
}

int FailToSet(lua_State* L) {
  const char* name = lua_type(L, 2) == LUA_TSTRING ? lua_tostring(L, 2) : luaL_typename(L, 2);
  return luaL_error(L, "'%s' has no member '%s' that can be set", lua_tostring(L, lua_upvalueindex(2)), name);
}

int SetMember(lua_State* L) {
  lua_pushvalue(L, 2);
  if (lua_rawget(L, lua_upvalueindex(1)) != LUA_TLIGHTUSERDATA) {
    const Overloads* others = OtherMembers(L);
    return others ? others->Run(L) : FailToSet(L);
  }
  const Overloads& setter = OverloadsAt(L, -1);
  lua_settop(L, 3);
  lua_remove(L, 2);
  return setter.Run(L);
}

// ---- class tables ----

// Upvalue 1 holds the static properties as their overloads, and constants as such; upvalue 2 the base's table.
int GetStatic(lua_State* L) {
  lua_pushvalue(L, 2);
  const int kind = lua_rawget(L, lua_upvalueindex(1));
  if (kind == LUA_TLIGHTUSERDATA) {
    const Overloads& getter = OverloadsAt(L, -1);
    lua_settop(L, 0);
    return getter.Run(L);
  }
  if (kind != LUA_TNIL || lua_isnil(L, lua_upvalueindex(2))) return 1;
  lua_settop(L, 2);
  lua_gettable(L, lua_upvalueindex(2));
  return 1;
}

// Upvalue 1 holds the setters, upvalue 2 the class's name, upvalue 3 what can be read.
int SetStatic(lua_State* L) {
  luaL_checktype(L, 1, LUA_TTABLE);
  lua_pushvalue(L, 2);
  if (lua_rawget(L, lua_upvalueindex(1)) != LUA_TLIGHTUSERDATA) {
    lua_pushvalue(L, 2);
    if (lua_rawget(L, lua_upvalueindex(3)) != LUA_TNIL) return FailToSet(L);
    lua_settop(L, 3);  // scripts may add to a class what they like
    lua_rawset(L, 1);
    return 0;
  }
  const Overloads& setter = OverloadsAt(L, -1);
  lua_settop(L, 3);
  lua_remove(L, 1);
  lua_remove(L, 1);
  return setter.Run(L);
}

int Construct(lua_State* L) {
  luaL_checkany(L, 1);
  lua_remove(L, 1);
  return OverloadsAt(L, lua_upvalueindex(1)).Run(L);
}

// ---- installing: each role's table, with what it inherits, lies in the registry under its record's address ----

BoundClass* FindBound(lua_State* L, const ClassInfo& info) {
  const auto found = CoreOf(L).Classes.find(&info);
  return found == CoreOf(L).Classes.end() ? nullptr : found->second.get();
}

// The nearest bound classes above this one.
void CollectBases(lua_State* L, const ClassInfo& info, std::vector<BoundClass*>& bases) {
  for (const ClassInfo::BaseClass& base : info.Bases) {
    if (BoundClass* bound = FindBound(L, *base.Class)) {
      bases.push_back(bound);
    } else {
      CollectBases(L, *base.Class, bases);
    }
  }
}

// Described classes know their base themselves, and share its address.
void FindDescribedBase(lua_State* L, ClassInfo& info) {
  if (!info.IsObject || !info.Description || !info.Bases.empty()) return;
  for (const Type* type = info.Description->BaseType(); type; type = type->BaseType()) {
    const ClassInfo* base = FindClass(*type);
    if (!base || !FindBound(L, *base)) continue;
    info.Bases.push_back({const_cast<ClassInfo*>(base), [](void* object) { return object; }});
    return;
  }
}

class Installer {
 public:
  Installer(lua_State* L, BoundClass& bound) : L_(L), bound_(bound) { CollectBases(L, bound.Info, bases_); }

  void Run() {
    for (BoundClass* base : bases_) Install(L_, *base);
    const Type* type = bound_.Info.Description;
    if (type && !FunctionsOf(*type).empty()) {
      ShowContainers(*type);
    } else {
      ShowObjects();
    }
    ShowClass();
  }

 private:
  void ShowContainers(const Type& type) {
    lua_createtable(L_, 0, 8);
    AddContainerMembers(L_, type);
    FinishMetatable(L_, bound_.Info, true);
    lua_pop(L_, 1);
  }

  void ShowObjects() {
    PushInherited(Role::Method);
    const int members = lua_gettop(L_);
    AddOwn(Role::Method);
    AddOwn(Role::Getter);
    PushInherited(Role::Setter);
    const int setters = lua_gettop(L_);
    AddOwn(Role::Setter);

    for (const bool finalized : {true, false}) {
      lua_createtable(L_, 0, 8);
      bool hasGetters = false;
      lua_pushnil(L_);
      while (lua_next(L_, members)) {
        hasGetters = hasGetters || lua_islightuserdata(L_, -1);
        lua_pushvalue(L_, -2);
        lua_insert(L_, -2);
        if (std::string_view(lua_tostring(L_, -2)).starts_with("__")) {
          lua_rawset(L_, -4);
        } else {
          lua_pop(L_, 2);
        }
      }
      lua_pushvalue(L_, members);
      if (hasGetters) lua_pushcclosure(L_, &GetMember, 1);
      lua_setfield(L_, -2, "__index");
      lua_pushvalue(L_, setters);
      PushText(L_, bound_.Path);
      lua_pushcclosure(L_, &SetMember, 2);
      lua_setfield(L_, -2, "__newindex");
      FinishMetatable(L_, bound_.Info, finalized);
    }
    lua_settop(L_, members - 1);
  }

  void ShowClass() {
    PushGlobalTable(L_, bound_.Path);
    const int table = lua_gettop(L_);
    AddOwn(Role::Static);
    lua_pushvalue(L_, table);
    lua_rawsetp(L_, LUA_REGISTRYINDEX, &bound_.Of(Role::Static));

    lua_createtable(L_, 0, 4);
    PushInherited(Role::StaticGetter);
    AddOwn(Role::StaticGetter);
    for (const auto& [name, value] : bound_.Constants) {
      PushText(L_, name);
      PushAny(L_, value);
      lua_rawset(L_, -3);
    }
    if (bases_.empty()) {
      lua_pushnil(L_);
    } else {
      lua_rawgetp(L_, LUA_REGISTRYINDEX, &bases_.front()->Of(Role::Static));
    }
    lua_pushcclosure(L_, &GetStatic, 2);
    lua_setfield(L_, -2, "__index");
    PushInherited(Role::StaticSetter);
    AddOwn(Role::StaticSetter);
    PushText(L_, bound_.Path);
    lua_rawgetp(L_, LUA_REGISTRYINDEX, &bound_.Of(Role::StaticGetter));
    lua_pushcclosure(L_, &SetStatic, 3);
    lua_setfield(L_, -2, "__newindex");
    for (auto& [name, constructor] : bound_.Of(Role::Constructor)) {
      Complete(Role::Constructor, name, constructor);
      lua_pushlightuserdata(L_, &constructor);
      lua_pushcclosure(L_, &Construct, 1);
      lua_setfield(L_, -2, "__call");
    }
    lua_pushlightuserdata(L_, &bound_.Info);
    lua_rawsetp(L_, -2, &kShownClass);
    lua_setmetatable(L_, table);
    lua_settop(L_, table - 1);
  }

  // A new table with what the bases' tables of this role hold, the nearest base winning.
  void PushInherited(Role role) {
    lua_createtable(L_, 0, 0);
    for (auto base = bases_.rbegin(); base != bases_.rend(); ++base) {
      lua_rawgetp(L_, LUA_REGISTRYINDEX, &(*base)->Of(role));
      lua_pushnil(L_);
      while (lua_next(L_, -2)) {
        lua_pushvalue(L_, -2);
        lua_insert(L_, -2);
        lua_rawset(L_, -5);
      }
      lua_pop(L_, 1);
    }
    lua_pushvalue(L_, -1);
    lua_rawsetp(L_, LUA_REGISTRYINDEX, &bound_.Of(role));
  }

  // Adds the class's own members to the table on top: functions as such, properties as their overloads.
  void AddOwn(Role role) {
    const bool isFunction = role == Role::Method || role == Role::Static;
    for (auto& [name, overloads] : bound_.Of(role)) {
      Complete(role, name, overloads);
      PushText(L_, name);
      lua_pushlightuserdata(L_, &overloads);
      if (isFunction) lua_pushcclosure(L_, &CallMember, 1);
      lua_rawset(L_, -3);
    }
  }

  // Adds the other forms that functions of the bases have under the same name.
  void Complete(Role role, const std::string& name, Overloads& overloads) {
    auto& all = overloads.All;
    all.clear();
    for (const Member& member : overloads.Own) all.push_back(&member);
    if (role != Role::Method && role != Role::Static) return;
    for (BoundClass* base : bases_) {
      const auto found = base->Of(role).find(name);
      if (found == base->Of(role).end()) continue;
      for (const Member* form : found->second.All) {
        const auto same = [&](const Member* own) { return HasSameForm(*own, *form, role == Role::Method); };
        if (std::none_of(all.begin(), all.end(), same)) all.push_back(form);
      }
    }
  }

  static bool HasSameForm(const Member& a, const Member& b, bool hasSelf) {
    return a.Parameters.size() == b.Parameters.size() &&
           std::equal(a.Parameters.begin() + (hasSelf && !a.Parameters.empty()), a.Parameters.end(),
                      b.Parameters.begin() + (hasSelf && !a.Parameters.empty()));
  }

  lua_State* const L_;
  BoundClass& bound_;
  std::vector<BoundClass*> bases_;
};

}  // namespace

void Install(lua_State* L, BoundClass& bound) {
  if (bound.Installed) return;
  bound.Installed = true;
  FindDescribedBase(L, bound.Info);
  Installer(L, bound).Run();
}

void PushGlobalTable(lua_State* L, std::string_view path) {
  lua_pushglobaltable(L);
  while (!path.empty()) {
    const size_t end = std::min(path.find_first_of(".+"), path.size());
    PushText(L, path.substr(0, end));
    path.remove_prefix(std::min(end + 1, path.size()));
    lua_pushvalue(L, -1);
    if (lua_rawget(L, -3) != LUA_TTABLE) {
      lua_pop(L, 1);
      lua_createtable(L, 0, 0);
      lua_pushvalue(L, -2);
      lua_pushvalue(L, -2);
      lua_rawset(L, -5);
    }
    lua_replace(L, -3);
    lua_pop(L, 1);
  }
}

const ClassInfo* ShownClass(lua_State* L, int index) {
  if (!lua_getmetatable(L, index)) return nullptr;
  lua_rawgetp(L, -1, &kShownClass);
  const auto* info = static_cast<const ClassInfo*>(lua_touserdata(L, -1));
  lua_pop(L, 2);
  return info;
}

}  // namespace QuarnCore::Lua
