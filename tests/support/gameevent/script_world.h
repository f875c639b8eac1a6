#pragma once

#include <string>

#include "gameevent/lua/lua_event_manager.h"

// A Lua event manager that the factory knows, with a script machine and a script folder of its own.
class ScriptWorld {
 public:
  // `settings` is the inside of the manager's table in the configuration module; scripts lie in "scripts/".
  explicit ScriptWorld(const std::string& name, const std::string& settings = "",
                       const QuarnCore::Text& id = std::nullopt);
  ~ScriptWorld();

  void Write(const std::string& file, const std::string& text) const;
  // Adds a script that only the game's loader finds, under the name that `require` takes.
  void Install(const std::string& name, const std::string& text) const;
  // What the chunk returns, as text.
  std::string Run(const std::string& code) const;
  // Starts a root event of the body, in which `Api` and `Task` are known.
  QuarnCore::Ref<QuarnCore::GameEvent::BaseEvent> Spawn(const std::string& body) const;

  const std::string Root;
  QuarnCore::Ref<QuarnCore::GameEvent::LuaEventManager> Manager;
};
