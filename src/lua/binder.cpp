#include "lua/binder.h"

#include "lua/bound_class.h"

namespace QuarnCore::Lua {

void ClassTable::Add(Role role, std::string_view name, const Member& member) {
  auto& names = bound_.Of(role);
  auto found = names.find(name);
  if (found == names.end()) {
    found = names.try_emplace(std::string(name)).first;
    const bool hasSelf = role == Role::Method || role == Role::Getter || role == Role::Setter;
    found->second.Target = {role == Role::Constructor ? bound_.Path : std::string(name), hasSelf};
  }
  // Functions are overloaded, properties replaced.
  if (role == Role::Getter || role == Role::Setter || role == Role::StaticGetter || role == Role::StaticSetter) {
    found->second.Own.clear();
  }
  found->second.Own.push_back(member);
}

void ClassTable::AddConstant(std::string_view name, Any value) {
  bound_.Constants.emplace_back(name, std::move(value));
}

ClassTable Binder::Start(ClassInfo& info, std::string_view fullName) {
  auto& bound = core_.Classes[&info];
  if (!bound) bound = New<BoundClass>(info);
  bound->Path = fullName;
  info.Name = fullName;
  info.IsBound = true;
  if (info.Description) NoteDescription(info);
  return ClassTable(*bound);
}

void Binder::AddEnum(const Type& type) {
  lua_State* L = core_.Current;
  PushGlobalTable(L, type.FullName());
  for (const EnumValueInfo& value : type.EnumValues()) {
    PushText(L, value.Name);
    lua_pushinteger(L, value.Value);
    lua_rawset(L, -3);
  }
  lua_pop(L, 1);
}

}  // namespace QuarnCore::Lua
