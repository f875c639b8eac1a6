#pragma once

#include <set>
#include <string>

#include "schema.h"

namespace ProtocolTool {

// "Tabrine.Core.Data" as C++ writes it.
std::string CppSpace(const std::string& space);
// A class or enumeration as code anywhere below Tabrine::Core may name it.
std::string CppName(const Schema& schema, const std::string& name);
// What a class derives from. Only classes with an id travel, so only they are serializable.
std::string CppBase(const Schema& schema, const Class& each);
// The C++ type of a field of this kind. Map keys are never none, so a text key is a plain string.
std::string CppType(const Schema& schema, const Kind& kind, bool isKey = false);

// Every class and enumeration that the theme's fields name.
std::set<std::string> UsedNames(const Theme& theme);

}  // namespace ProtocolTool
