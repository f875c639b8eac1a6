#pragma once

#include "gameevent/lua/lua_event_manager.h"

namespace QuarnCore::Client {

// The manager of kind "Client". Its scripts call its `Update`; the client does not.
class ClientEventManager : public QuarnCore::GameEvent::LuaEventManager {
 public:
  using LuaEventManager::LuaEventManager;
};

// Over the client's script adapter, which outlives the manager's run, with "event_script/Main.lua" as main script.
Ref<QuarnCore::GameEvent::EventManager> CreatClientEventManager(const std::string& mgrName, const Text& id);

// Registers the client's events and the kind, makes the manager and starts it. The caller disposes it before the script
// machine closes; after that another may be started.
Ref<QuarnCore::GameEvent::EventManager> StartClientEventManager();

}  // namespace QuarnCore::Client
