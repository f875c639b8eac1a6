#pragma once

#include "zone/data/scene/scene_data.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

// All that is loaded, as the factory's editor events get it. It shares the records with their source.
struct EditorTemplatesData {
  template <class T>
  using Sequence = const ArrayList<Ref<T>>&;
  using TemplateDataComparer = Zone::TemplateDataComparer;

  Ref<Config> CFG;
  Ref<ICommonConfig> ExtCFG;
  Ref<TerrainDefinitionMap> TerrainDefinitions;
  Ref<UnitActionDefinitionMap> UnitActionDefinitions;
  TemplateManager::Map<UnitInfo> Units;
  TemplateManager::Map<SkillTemplate> Skills;
  TemplateManager::Map<SpellTemplate> Spells;
  TemplateManager::Map<BuffTemplate> Buffs;
  TemplateManager::Map<AuraTemplate> Auras;
  TemplateManager::Map<ItemTemplate> Items;
  TemplateManager::Map<UnitEventTemplate> UnitEvents;
  TemplateManager::Map<SceneData> Scenes;

  // Of two with one id the later counts.
  EditorTemplatesData(const TemplateManager& templates, Sequence<SceneData> scenes);
  EditorTemplatesData(Ref<Config> cfg, Ref<ICommonConfig> extCfg, Ref<TerrainDefinitionMap> terrain,
                      Ref<UnitActionDefinitionMap> actions, Sequence<UnitInfo> units, Sequence<SkillTemplate> skills,
                      Sequence<SpellTemplate> spells, Sequence<BuffTemplate> buffs, Sequence<AuraTemplate> auras,
                      Sequence<ItemTemplate> items, Sequence<UnitEventTemplate> unitEvents, Sequence<SceneData> scenes);

  int32_t FileCount() const { return AllTemplates(false).Count(); }
  // Kind by kind, the scenes last; or sorted.
  ArrayList<Ref<ITemplateData>> AllTemplates(bool sort) const;
  // From the first kind that `type` is, or is a base of; false for others. An unknown id is a KeyNotFoundError.
  bool GetObjectByType(const Type& type, int32_t templateID, Ref<ITemplateData>& data) const;
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
