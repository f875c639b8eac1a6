#pragma once

#include <span>
#include <string>

#include "lua/listed_class.h"

// How the listing for scripts names the types of what they pass and get.
namespace Reference {

// "Outer+Inner" as a script writes it.
std::string ScriptPath(std::string_view fullName);
std::string JoinTexts(const std::vector<std::string>& texts, std::string_view separator);

std::string LuaType(const QuarnCore::Type& type);
std::string LuaType(const QuarnCore::Lua::Parameter& parameter);

// "(integer, string?): Ui.Widget"
std::string CallText(const QuarnCore::Lua::ListedMember& member);
// The type of a property.
std::string PropertyType(const QuarnCore::Lua::ListedMember& member);

}  // namespace Reference
