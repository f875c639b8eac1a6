#pragma once

#include <string>
#include <string_view>

#include "client/battle/vocabulary.h"
#include "core/errors.h"
#include "engine/ui/widgets/group.h"

// What words and head bars share: both are components of the UI package "battleMain", shown in the scene.
namespace QuarnCore::Client::Battles {

// Keeping the package loaded is the scripts' task.
bool IsHudPackageLoaded();

// Shows the component with its middle at the object, which disposes it in the end.
Ref<Engine::Ui::Group> AddHudPanel(SceneObject& object, std::string component, int32_t sortingOrder);

// An InvalidOperationError when the component has no such child.
template <class T>
Ref<T> HudChild(Engine::Ui::Group& component, const std::string& name) {
  if (Ref<T> child = component.Find<T>(name)) return child;
  throw InvalidOperationError(component.Url() + " has no fitting child " + name);
}

// A switch of the player's, from the script function "loginCtrl.GetGameSetting". An error when it is no boolean.
bool GameSetting(const char* name);

}  // namespace QuarnCore::Client::Battles
