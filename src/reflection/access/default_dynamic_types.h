#pragma once

#include "reflection/access/dynamic_type_factory.h"

namespace QuarnCore::Reflection {

// A getter or a setter as a data member, for a factory that does list methods.
Ref<IDynamicMethodInfo> NewDefaultMethodInfo(const MethodInfo& field);

}  // namespace QuarnCore::Reflection
