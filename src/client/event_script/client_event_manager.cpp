#include "client/event_script/client_event_manager.h"

#include "client/client_types.h"
#include "data/lua/vexa_adapter.h"
#include "gameevent/managers/event_manager_factory.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Client {

Ref<QuarnCore::GameEvent::EventManager> CreatClientEventManager(const std::string& mgrName, const Text& id) {
  const Ref<Lua::ILuaAdapter> borrowed(Ref<void>(), ClientLua::VexaAdapter::Instance);
  auto manager = New<ClientEventManager>(mgrName, id, borrowed);
  manager->RootPath = "";
  manager->Config = "event_script/ClientConfig";
  manager->CustomMainLua = "event_script/Main.lua";
  return manager;
}

Ref<QuarnCore::GameEvent::EventManager> StartClientEventManager() {
  Reflection::ReflectionUtil::RegistAssembly(ClientTypes());  // before the factory's first use, which looks for events
  const auto factory = QuarnCore::GameEvent::EventManagerFactory::Instance();
  if (!factory->ContainsName("Client")) factory->RegisterName("Client", &CreatClientEventManager);
  auto manager = factory->CreateEventManager("Client", std::nullopt);
  manager->Start();
  return manager;
}

}  // namespace QuarnCore::Client
