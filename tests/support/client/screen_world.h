#pragma once

#include "support/client/scripted_world.h"

namespace Support {

// An engine with the scripts' host and all the client's classes, but no start-up object: no script runs by itself, the
// network is not pumped, and the test starts the asset layer if it needs it.
class ScreenWorld : public ScriptedWorld {
 public:
  ScreenWorld();
};

}  // namespace Support
