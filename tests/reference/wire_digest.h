#pragma once

#include <string>
#include <vector>

#include "reflection/type.h"

namespace Reference {

// All that the zone's data registers as stored or sent, in its order.
const std::vector<const QuarnCore::Type*>& ZoneDataTypes();

// An object as its constructor makes it. For an abstract class one of the first class of the zone's data that stands
// for it, or none.
QuarnCore::Any NewSample(const QuarnCore::Type& type);

// The class's own fields, then those of its bases; private ones too.
std::vector<const QuarnCore::FieldInfo*> InstanceFields(const QuarnCore::Type& type);

// Eight digits that change with the bytes in which objects of the class travel: with the order, the forms and the
// conditions of its fields. Empty for a class that doesn't write itself.
std::string WireDigest(const QuarnCore::Type& type);

}  // namespace Reference
