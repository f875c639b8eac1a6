#pragma once

#include "io/data_type.h"
#include "reflection/type.h"

namespace QuarnCore::IO {

class IOutputStream;

// The tag that values of a type travel under; NA for a structure that has no tagged form.
DataType DataTypeOf(const Type& type);

// For what goes to a peer. A value that it could not read, such as a unit of the zone, a position, or a list of either,
// is written as none, and so is a text that is too long.
void PutDataOrNone(IOutputStream& output, const Any& value);

}  // namespace QuarnCore::IO
