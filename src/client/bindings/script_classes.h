#pragma once

#include <vector>

#include "lua/machine.h"

namespace QuarnCore::Client {

// Everything that the client's scripts see, one function for each module.
std::vector<Lua::BindClasses> ScriptClasses();

}  // namespace QuarnCore::Client
