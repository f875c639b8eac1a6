#pragma once

#include <string>

#include "schema.h"

namespace ProtocolTool {

// The C++ of one theme: "client/guild" becomes protocol/client/guild.h and guild.cpp.
std::string MakeHeader(const Schema& schema, const Theme& theme);
std::string MakeSource(const Schema& schema, const Theme& theme);
// The list of all themes' classes, which the registry is built from.
std::string MakeRegistry(const Schema& schema);

}  // namespace ProtocolTool
