#include "zone/data/loader/editor_templates_data.h"

#include "core/algorithms/sort.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

namespace {

template <class Map, class Templates>
void PutById(Map& map, const Templates& templates) {
  for (const auto& each : templates) map.Put(each->TemplateID(), each);
}

// Offers the map of each kind in turn, until `visit` answers true.
template <class Visit>
bool AnyKindOf(const EditorTemplatesData& all, const Visit& visit) {
  return visit(all.Units) || visit(all.Skills) || visit(all.Spells) || visit(all.Buffs) || visit(all.Auras) ||
         visit(all.Items) || visit(all.UnitEvents) || visit(all.Scenes);
}

}  // namespace

EditorTemplatesData::EditorTemplatesData(const TemplateManager& templates, Sequence<SceneData> scenes)
    : CFG(templates.CFG),
      ExtCFG(templates.ExtConfig),
      TerrainDefinitions(templates.TerrainDefinition),
      UnitActionDefinitions(templates.UnitActionDefinition()) {
  PutById(Units, templates.AllUnits());
  PutById(Skills, templates.AllSkills());
  PutById(Spells, templates.AllSpells());
  PutById(Buffs, templates.AllBuffs());
  PutById(Auras, templates.AllAuras());
  PutById(Items, templates.AllItems());
  PutById(UnitEvents, templates.AllUnitEvents());
  PutById(Scenes, scenes);
}

EditorTemplatesData::EditorTemplatesData(Ref<Config> cfg, Ref<ICommonConfig> extCfg, Ref<TerrainDefinitionMap> terrain,
                                         Ref<UnitActionDefinitionMap> actions, Sequence<UnitInfo> units,
                                         Sequence<SkillTemplate> skills, Sequence<SpellTemplate> spells,
                                         Sequence<BuffTemplate> buffs, Sequence<AuraTemplate> auras,
                                         Sequence<ItemTemplate> items, Sequence<UnitEventTemplate> unitEvents,
                                         Sequence<SceneData> scenes)
    : CFG(std::move(cfg)),
      ExtCFG(std::move(extCfg)),
      TerrainDefinitions(std::move(terrain)),
      UnitActionDefinitions(std::move(actions)) {
  PutById(Units, units);
  PutById(Skills, skills);
  PutById(Spells, spells);
  PutById(Buffs, buffs);
  PutById(Auras, auras);
  PutById(Items, items);
  PutById(UnitEvents, unitEvents);
  PutById(Scenes, scenes);
}

ArrayList<Ref<ITemplateData>> EditorTemplatesData::AllTemplates(bool sort) const {
  ArrayList<Ref<ITemplateData>> all;
  AnyKindOf(*this, [&](const auto& map) {
    all.AddRange(map.Values());
    return false;
  });
  if (sort) StableSort(all, TemplateDataComparer());
  return all;
}

bool EditorTemplatesData::GetObjectByType(const Type& type, int32_t templateID, Ref<ITemplateData>& data) const {
  data = nullptr;
  return AnyKindOf(*this, [&]<class T>(const TemplateManager::Map<T>& map) {
    if (type.Accepts(TypeOf<T>())) data = map.At(templateID);
    return data != nullptr;
  });
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
