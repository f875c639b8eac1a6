#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::GameEvent {

// The events and messages of this folder. The manager factory registers them before its scan.
const Module& EventTypes();

}  // namespace QuarnCore::GameEvent
