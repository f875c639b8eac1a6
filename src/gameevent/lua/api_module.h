#pragma once

#include <string>
#include <vector>

namespace QuarnCore::GameEvent {

class EventManager;

// The text of a script module with one documented function for each declared event class of the namespaces:
// `Api.Roll(...)` for a "Sync" RollEvent, `Task.Roll` for "Async", `Listen.Roll` for "Listen", and `Camera.Task.Roll`
// for "Camera.Async". Classes that fit none of these are left out, with a line in the manager's log.
std::string MakeApiModule(const std::vector<std::string>& namespaces, const std::string& group, EventManager& log);

}  // namespace QuarnCore::GameEvent
