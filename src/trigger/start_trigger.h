#pragma once

namespace QuarnCore {

// Makes the nodes that need no zone known to names in files and streams, and all that StartData does.
void StartTrigger();

}  // namespace QuarnCore
