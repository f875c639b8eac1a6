#pragma once

#include "reflection/type.h"

namespace QuarnCore::GameData::Zone {

// Appends every class and enumeration of the zone's messages, shapes and states, of the editor's messages and of the
// room protocol.
void AddMessageTypes(Module& module);

}  // namespace QuarnCore::GameData::Zone
