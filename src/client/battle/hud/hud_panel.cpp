/*
 * Puts components of one UI package into the scene as world panels, and reads a player's switch
 * from the scripts. The two jobs share no state.
 */
#include "client/battle/hud/hud_panel.h"

#include "client/scripting/lua_mgr.h"
#include "client/scripting/script_values.h"
#include "data/lua/lua_system.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/packages/package.h"
#include "engine/ui/world_panel.h"
#include "lua/references.h"

namespace QuarnCore::Client::Battles {
namespace {

constexpr const char* kHudPackage = "battleMain";

}  // namespace

bool IsHudPackageLoaded() {
  return Engine::Ui::Package::Find(kHudPackage) != nullptr;
}

Ref<Engine::Ui::Group> AddHudPanel(SceneObject& object, std::string component, int32_t sortingOrder) {
  // An object that has a panel already gets that one back with new settings, so it carries one HUD
  // panel at a time.
  const auto panel = object.GetOrAdd<Engine::Ui::WorldPanel>();
  panel->PackageName = kHudPackage;
  panel->ComponentName = std::move(component);
  panel->SortingOrder = sortingOrder;
  const Ref<Engine::Ui::Group> content = panel->Build();
  content->Batching = true;
  content->Pivot = {0.5f, 0.5f};
  content->PivotIsAnchor = true;
  return content;
}

bool GameSetting(const char* name) {
  // Not by CallFunction, which logs an error each time.
  const Ref<Lua::ILuaFunction> function = LuaMgr::Instance().FindFunction("loginCtrl.GetGameSetting");
  std::vector<Any> answer;
  if (function) answer = function->InnerFunction().As<Ref<Lua::Function>>()->Call({});
  // A missing function, an empty answer and a first value that is no table all leave an empty Any
  // here, so the one check below catches them together with a missing field.
  const Any setting = !answer.empty() && IsTable(answer[0]) ? FieldOf(answer[0], name) : Any();
  if (!setting.Is<bool>()) {
    throw InvalidOperationError(std::string("The script function loginCtrl.GetGameSetting gives no boolean ") + name);
  }
  return setting.As<bool>();
}

}  // namespace QuarnCore::Client::Battles
