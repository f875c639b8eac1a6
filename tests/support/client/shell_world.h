#pragma once

#include "support/client/scripted_world.h"

namespace Support {

// The whole client, from its first scene on.
class ShellWorld : public ScriptedWorld {
 public:
  // These sources, and for what they lack the least that starts without an error: an update script that goes on at
  // once, empty game scripts, the default language and the shared UI packages.
  static FileTree WithLeastGame(FileTree sources);

  // Installs that game and loads the first scene. No frame has run.
  void Load(const FileTree& sources = {});
  // The same, and two frames: the game has started, unless its update script waits for something.
  void Launch(const FileTree& sources = {});
};

}  // namespace Support
