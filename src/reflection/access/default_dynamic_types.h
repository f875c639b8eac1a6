#pragma once

#include "reflection/access/dynamic_type_factory.h"

namespace QuarnCore::Reflection {

// The built-in factory: it goes by the types' own records. It makes no infos of methods.
DynamicTypeFactory& DefaultDynamicTypes();

// A getter or a setter as a data member, for a factory that does list methods.
Ref<IDynamicMethodInfo> NewDefaultMethodInfo(const MethodInfo& field);

}  // namespace QuarnCore::Reflection
