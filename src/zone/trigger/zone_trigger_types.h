#pragma once

namespace QuarnCore {

struct Module;

// The nodes that work on a zone. With them, new events of scenes and units start with their default nodes. A program
// registers them before it reads game data.
const Module& ZoneTriggerTypes();

}  // namespace QuarnCore
