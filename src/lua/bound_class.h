#pragma once

// What one machine shows of one class. Only the files of this folder include it.

#include <deque>
#include <map>

#include "lua/binder.h"
#include "lua/machine_state.h"

namespace QuarnCore::Lua {

// The members that share a name.
struct Overloads {
  Callee Target;
  std::deque<Member> Own;
  std::vector<const Member*> All;  // own, then those of the bases

  int Run(lua_State* L) const;
};

struct BoundClass {
  explicit BoundClass(ClassInfo& info) : Info(info) {}

  using Names = std::map<std::string, Overloads, std::less<>>;

  ClassInfo& Info;
  std::string Path;
  Names Members[static_cast<int>(Role::Constructor) + 1];
  std::vector<std::pair<std::string, Any>> Constants;
  std::deque<std::vector<Parameter>> Parameters;  // of described members
  bool Installed = false;

  Names& Of(Role role) { return Members[static_cast<int>(role)]; }
};

// Makes the tables of the class, its bases' first.
void Install(lua_State* L, BoundClass& bound);
// What a member out of a description answers; null for other members.
const Type* DescribedResult(const Member& member);
// The table that a dotted path of globals names; made when missing.
void PushGlobalTable(lua_State* L, std::string_view path);
// The class that a global table shows, or null.
const ClassInfo* ShownClass(lua_State* L, int index);

}  // namespace QuarnCore::Lua
