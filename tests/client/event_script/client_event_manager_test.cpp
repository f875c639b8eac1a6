/*
 * Starts the client's event manager against a script host that knows a single file, and checks
 * what the main script stores in the manager: a value returned by one event, and a second event
 * that has succeeded.
 */
#include "client/event_script/client_event_manager.h"

#include <gtest/gtest.h>

#include "data/lua/vexa_adapter.h"
#include "gameevent/lua/bindings.h"

namespace QuarnCore::Client {
namespace {

TEST(ClientEventManagerTest, MainScriptGetsTheManagerAndTheClientsEvents) {
  using ClientLua::VexaAdapter;
  // The host is static. It is taken out here and put back at the end, where the last
  // ReStartMainState makes the main state anew under the restored host.
  const ClientLua::VexaHost before = std::exchange(VexaAdapter::Host, {});
  VexaAdapter::Host.Classes = {&QuarnCore::GameEvent::BindGameEvents};
  VexaAdapter::Host.LoadScript = [](const std::string& path) -> Text {
    if (path != "lua/event_script/Main.lua") return std::nullopt;
    return R"(function SetCurrentEventManager(manager)
      local id = manager:CallSharpApi {Rpc = 'EventScript.Client.Events.GetActorUUIDEvent'}
      manager:PutObject('uuid', manager:GetEventOutput(id).Output[1])
      manager:PutObject('reset', manager:StartEvent(manager:CreateEvent 'EventScript.Client.Events.ResetLocationEvent'))
    end)";
  };
  VexaAdapter adapter;
  adapter.ReStartMainState();

  const auto manager = StartClientEventManager();
  EXPECT_EQ(manager->GetObject<Text>("uuid"), "SADADSADFKJ");
  EXPECT_TRUE(manager->GetObject<Ref<QuarnCore::GameEvent::BaseEvent>>("reset")->IsSuccessed());

  manager->Dispose();
  VexaAdapter::Host = before;
  adapter.ReStartMainState();
}

}  // namespace
}  // namespace QuarnCore::Client
