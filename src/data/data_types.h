#pragma once

#include "reflection/type.h"

namespace QuarnCore {

// The types of this folder that names in files and streams may mean. Registered at start-up.
const Module& DataTypes();

}  // namespace QuarnCore
