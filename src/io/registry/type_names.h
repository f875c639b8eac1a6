#pragma once

#include "reflection/type.h"

namespace QuarnCore::IO {

// The type that a name read from bytes stands for at a place declared as `expect`, if it has one: the data type of that
// name when it fits there, else the declared type. Without either, "Can not resolve type : " and the name.
const Type& ResolveName(const Text& name, const Type* expect);

}  // namespace QuarnCore::IO
