#pragma once

#include "reflection/type.h"

namespace QuarnCore::Reflection {

// The types that every program has: numbers, text, dates, "any object", and the framework's lists and maps.
const Module& BuiltinTypes();

}  // namespace QuarnCore::Reflection
