#pragma once

#include <set>
#include <string>

#include "lua/machine.h"

// The parts of the listing for scripts.
namespace Reference {

// What every list and every map can do.
std::string Containers();
// Every bound class with its members, by namespace.
std::string BoundClasses(const QuarnCore::Lua::Machine& scripts);
// What else a script finds by name: functions, values, and tables of numbers.
std::string OtherGlobals(QuarnCore::Lua::Machine& scripts);
// What event scripts see beside that, and the compiled events that they start.
std::string EventScripts();
// The classes that `ISerializable.Create` makes for the game server.
std::string Messages();

}  // namespace Reference
