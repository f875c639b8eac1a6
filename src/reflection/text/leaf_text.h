#pragma once

#include <string_view>

#include "reflection/type.h"

// The text forms of single values that are neither texts nor bytes.
namespace QuarnCore {

// Numbers, booleans, characters, enumerations, dates and time spans.
bool IsLeaf(const Type& type);
// False, and the type's zero (for an enumeration none), when the text is no such value.
bool DecodeLeaf(std::string_view text, const Type& type, Any& value);
// None for an enumeration value that is not exactly one member.
Text EncodeLeaf(const Any& value);

}  // namespace QuarnCore
