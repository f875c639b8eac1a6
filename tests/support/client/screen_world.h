#pragma once

#include <string>
#include <vector>

#include "core/event.h"
#include "lua/machine.h"
#include "support/resources/asset_world.h"

namespace Support {

// An engine with the asset layer and a script machine that knows windows, widgets, sound, SDKs, red dots and the
// developer tools. It answers for the shell. Scripts have `note(...)`, which joins its arguments into one line.
class ScreenWorld : public AssetWorld {
 public:
  using Texts = std::vector<std::string>;

  ScreenWorld();
  ~ScreenWorld();

  void Run(std::string_view script) { Scripts.DoString(script); }
  // Since the last call, joined by "; ".
  std::string TakeNotes();
  // Every line of the engine's log that no test has taken.
  std::string WholeLog() const;

  QuarnCore::Lua::Machine Scripts;
  QuarnCore::Event<std::string, std::vector<QuarnCore::Any>> Bus;
};

}  // namespace Support
