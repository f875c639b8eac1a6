#include "client/bindings/script_classes.h"
#include "client/events/event_manager.h"
#include "core/collections/array.h"
#include "lua/binder.h"

namespace QuarnCore::Client {
namespace {

using ScriptHandler = std::function<void(const std::string& eventName, const Ref<Array<Any>>& data)>;

bool SubscribeScript(const std::string& eventName, ScriptHandler handler) {
  RequireArgument(handler, "fn");
  EventManager::SubscribeLua(eventName, [handler](const std::string& name, const std::vector<Any>& data) {
    handler(name, New<Array<Any>>(data));
  });
  return true;
}

void UnsubscribeScript(Lua::Arguments& arguments) {
  if (EventManager::UnsubscribeLua(arguments.Get<std::string>(0))) arguments.Return(true);
}

bool FireFromScript(const std::string& eventName, const Ref<Lua::Table>& tbl) {
  RequireArgument(tbl, "tbl");
  const auto payload = New<HashMap<Any, Any>>();
  for (const auto& [key, value] : tbl->Pairs()) payload->Put(key, value);
  EventManager::Fire(eventName, {payload});
  return true;
}

}  // namespace

void BindEventBus(Lua::Binder& binder) {
  binder.Class<EventManager>("EventManager")
      .Static("Subscribe", &SubscribeScript)
      .Static("Unsubscribe", &UnsubscribeScript)
      .Static("Fire", &FireFromScript)
      .StaticProperty("defaultParam", &EventManager::defaultParam);
  binder.Class<GameEvent>("GameEvent")
      .StaticField("SYS_GAME_START", &GameEvent::SYS_GAME_START)
      .StaticField("SYS_NOTWORK_DISCONNECTED", &GameEvent::SYS_NOTWORK_DISCONNECTED)
      .StaticField("EVENT_SYS_NOTWORK_KICKED", &GameEvent::EVENT_SYS_NOTWORK_KICKED)
      .StaticField("SYS_ON_APPLICATION_PAUSE", &GameEvent::SYS_ON_APPLICATION_PAUSE)
      .StaticField("SYS_ON_APPLICATION_FOCUS", &GameEvent::SYS_ON_APPLICATION_FOCUS)
      .StaticField("SYS_ON_APPLICATION_QUIT", &GameEvent::SYS_ON_APPLICATION_QUIT);
}

}  // namespace QuarnCore::Client
