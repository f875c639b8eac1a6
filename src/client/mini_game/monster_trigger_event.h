#pragma once

#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Lua {
class ILuaFunction;
}

namespace QuarnCore::Client::Runner {

// Gives the game's scripts their frames, by the global "MiniGameUpdate" as it was at the start, and tells them the
// other collider of whatever its object touches: by the event "MonsterEvolutionTriggerEnter", and the globals
// "LuaTriggerStay", "LuaTriggerExit", "LuaCollisionEnter", "LuaCollisionStay" and "LuaCollisionExit".
class MonsterTriggerEvent final : public Engine::Component {
 public:
  QUARN_DESCRIBED(MonsterTriggerEvent);

 private:
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override { mUpdateFunc = nullptr; }  // it may hold this component
  void OnOverlap(const Engine::Overlap& overlap) override;
  void OnOverlapStay(const Engine::Overlap& overlap) override { OnOverlap(overlap); }

  Ref<Lua::ILuaFunction> mUpdateFunc;
};

}  // namespace QuarnCore::Client::Runner
