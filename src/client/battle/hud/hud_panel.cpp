#include "client/battle/hud/hud_panel.h"

#include "client/scripting/lua_mgr.h"
#include "client/scripting/script_values.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/packages/package.h"
#include "engine/ui/world_panel.h"

namespace QuarnCore::Client::Battles {
namespace {

constexpr const char* kHudPackage = "battleMain";

}  // namespace

bool IsHudPackageLoaded() {
  return Engine::Ui::Package::Find(kHudPackage) != nullptr;
}

Ref<Engine::Ui::Group> AddHudPanel(SceneObject& object, std::string component, int32_t sortingOrder) {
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
  const Any settings = LuaMgr::Instance().CallFunction("loginCtrl.GetGameSetting");
  const Any setting = IsTable(settings) ? FieldOf(settings, name) : Any();
  if (!setting.Is<bool>()) {
    throw InvalidOperationError(std::string("The script function loginCtrl.GetGameSetting gives no boolean ") + name);
  }
  return setting.As<bool>();
}

}  // namespace QuarnCore::Client::Battles
