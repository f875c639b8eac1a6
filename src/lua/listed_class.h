#pragma once

#include <string>
#include <utility>
#include <vector>

#include "lua/binder.h"

// What a machine shows to its scripts, for whoever writes it down.
namespace QuarnCore::Lua {

// One form of a member; overloads follow each other.
struct ListedMember {
  Role Kind;
  std::string Name;
  std::span<const Parameter> Parameters;  // of a Method, Getter or Setter the object first
  const Parameter* Result;                // null when it is not known, or `Described` is
  const Type* Described;                  // of a member out of a description
};

struct ListedClass {
  std::string Path;
  const ClassInfo* Class;
  std::vector<ListedMember> Members;  // its own: first by kind, then by name
  std::vector<std::pair<std::string, Any>> Constants;
};

// The names of the functions that every list, or every map, has for scripts.
std::vector<std::string> ContainerFunctions(const Type& container);

}  // namespace QuarnCore::Lua
