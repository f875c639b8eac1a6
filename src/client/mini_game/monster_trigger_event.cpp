/*
 * Passes frames and contacts from the engine to Lua: the update function is looked up once at the
 * start, while the global functions for contacts are called by name each time.
 */
#include "client/mini_game/monster_trigger_event.h"

#include "client/events/event_manager.h"
#include "client/scripting/lua_mgr.h"
#include "data/lua/lua_system.h"
#include "engine/frame/frame_time.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Runner {

QUARN_DESCRIBE(MonsterTriggerEvent) {
  d.Class("MonsterTriggerEvent", Base<Engine::Component>);
}

void MonsterTriggerEvent::OnStart() {
  mUpdateFunc = LuaMgr::Instance().FindFunction("MiniGameUpdate");
}

void MonsterTriggerEvent::OnUpdate() {
  // The local reference keeps the function alive through its own call, even if the script destroys
  // this component and OnDestroy clears the field.
  if (const auto update = mUpdateFunc) update->Call({Engine::FrameTime::Seconds()});
}

void MonsterTriggerEvent::OnOverlap(const Engine::Overlap& overlap) {
  using Stage = Engine::Overlap::Stage;
  const Any other = overlap.Other;
  if (overlap.IsTrigger && overlap.When == Stage::Enter) {
    return EventManager::Fire("MonsterEvolutionTriggerEnter", {EventManager::SimpleParam("info", other)});
  }
  const std::string stage = overlap.When == Stage::Enter ? "Enter" : overlap.When == Stage::Stay ? "Stay" : "Exit";
  // The Enter of a trigger has returned above, so this can build "LuaTriggerStay" but not
  // "LuaTriggerEnter".
  LuaMgr::Instance().CallFunction((overlap.IsTrigger ? "LuaTrigger" : "LuaCollision") + stage, {other});
}

}  // namespace QuarnCore::Client::Runner
