#pragma once

#include <span>

#include "zone/data/scene/scene_data.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

// A folder of the game-data root and the class of what its files hold.
struct DataFolder {
  std::string_view name;
  const Type& (*kind)();
  bool forClients = true;
};

// In the order they are loaded.
inline constexpr DataFolder kDataFolders[] = {
    {"units", &TypeOf<UnitInfo>},
    {"skills", &TypeOf<SkillTemplate>},
    {"spells", &TypeOf<SpellTemplate>},
    {"buffs", &TypeOf<BuffTemplate>},
    {"auras", &TypeOf<AuraTemplate>},
    {"items", &TypeOf<ItemTemplate>},
    {"unit_events", &TypeOf<UnitEventTemplate>, false},
    {"scenes", &TypeOf<SceneData>},
};
// All but the scenes, which are loaded when they are needed.
inline constexpr auto kTemplateFolders = std::span(kDataFolders).first<std::size(kDataFolders) - 1>();

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
