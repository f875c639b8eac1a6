#pragma once

namespace QuarnCore {

// Makes all nodes of scripts known to names in files and streams, and has new events of scenes and units start with
// their default nodes. The program calls it before it reads game data; further calls do nothing.
void StartZoneTrigger();

}  // namespace QuarnCore
