#pragma once

#include <string>
#include <vector>

#include "lua/machine.h"
#include "support/resources/asset_world.h"

namespace Support {

// What the worlds with the client's scripts share. Scripts have `note(...)`, which joins its arguments into one line.
class ScriptedWorld : public AssetWorld {
 public:
  using Texts = std::vector<std::string>;

  ScriptedWorld();
  ~ScriptedWorld();

  // The machine of the scripts' host.
  static QuarnCore::Lua::Machine& Scripts();
  // A script's error is raised.
  static void Run(std::string_view script) { Scripts().DoString(script); }
  // The values of an expression, joined as `note` does.
  static std::string Eval(const std::string& expression);
  // Since the last call, joined by "; ".
  static std::string TakeNotes();
  // The same after as many frames as it takes until there are that many.
  std::string AwaitNotes(int count = 1);
  // Every line of the engine's log that no test has taken.
  std::string WholeLog() const;

 protected:
  static void DefineNotes();
};

}  // namespace Support
