#pragma once

#include "lua/member.h"

namespace QuarnCore::Lua {

// A getter or a setter bound under this name stands for every member that the class doesn't have. It finds the name
// behind the object, and a setter the value behind that.
inline constexpr std::string_view kOtherMembers = "*";

// Two of that kind, for a base of many described classes: they reach the fields of the object's own description, so
// that none of those classes needs a table. A field that is not there reads as nil, and cannot be set.
Member FieldGetterByName();
Member FieldSetterByName();

}  // namespace QuarnCore::Lua
