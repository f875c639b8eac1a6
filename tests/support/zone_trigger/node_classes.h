#pragma once

#include "core/collections/array_list.h"
#include "reflection/type.h"

namespace QuarnCore::Scripts {

// The classes of the core's and the zone's catalogues that can stand for `kind`, in their order.
ArrayList<const Type*> NodeClasses(const Type& kind);

}  // namespace QuarnCore::Scripts
