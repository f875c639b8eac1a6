#pragma once

namespace QuarnCore::GameEvent {

// Makes the events and messages of this folder known by name. The manager factory calls it before its scan.
void RegisterEventTypes();

}  // namespace QuarnCore::GameEvent
