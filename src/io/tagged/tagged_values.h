#pragma once

#include "io/data_type.h"
#include "reflection/type.h"

namespace QuarnCore::IO {

// The tag that values of a type travel under; NA for a structure that has no tagged form.
DataType DataTypeOf(const Type& type);

}  // namespace QuarnCore::IO
