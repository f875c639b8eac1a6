#pragma once

#include <vector>

#include "lua/references.h"

namespace QuarnCore::Client {

using LuaFunction = Ref<Lua::Function>;

// Calls back into a script. False when there is no function, and after an error of the script, which is logged.
bool CallScript(const LuaFunction& function, const std::vector<Any>& args = {});

}  // namespace QuarnCore::Client
