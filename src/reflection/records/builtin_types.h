#pragma once

#include "reflection/type.h"

namespace QuarnCore::Reflection {

// The types that every program has: numbers, text, dates, "any object", and the framework's lists and maps.
const std::vector<const Type& (*)()>& BuiltinTypes();

}  // namespace QuarnCore::Reflection
