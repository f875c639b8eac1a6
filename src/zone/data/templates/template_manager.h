#pragma once

#include "core/collections/hash_map.h"
#include "zone/data/settings/config.h"
#include "zone/data/settings/terrain_definition.h"
#include "zone/data/settings/unit_action_definition.h"
#include "zone/data/templates/aura_template.h"
#include "zone/data/templates/buff_template.h"
#include "zone/data/templates/item_template.h"
#include "zone/data/templates/skill_template.h"
#include "zone/data/templates/spell_template.h"
#include "zone/data/templates/unit_event_template.h"
#include "zone/data/templates/unit_info.h"

namespace QuarnCore::GameData {
class ZoneDataFactory;
}
namespace QuarnCore::GameData::Zone::ZoneEditor {
class EditorTemplates;
}

namespace QuarnCore::GameData::Zone {

// All that a zone needs beside its scene: constants, templates by id, and their records by serial number.
//
// One thread fills it; afterwards any may read it. Only the records of the mirror's scene change later, without a lock.
class TemplateManager {
 public:
  template <class T>
  using Map = HashMap<int32_t, Ref<T>>;
  template <class T>
  using Values = decltype(std::declval<const Map<T>&>().Values());

  // Set by a host that runs as the editor.
  static inline bool IsEditor = false;
  static ZoneDataFactory& DataFactory();

  TemplateManager();
  TemplateManager(const TemplateManager&) = delete;
  TemplateManager& operator=(const TemplateManager&) = delete;
  virtual ~TemplateManager();

  // ---- Settings ----

  Ref<Config> CFG = New<Config>();
  Ref<ICommonConfig> ExtConfig;
  Ref<TerrainDefinitionMap> TerrainDefinition = New<TerrainDefinitionMap>();
  Text ResourceVersion;

  // A record of another class is an InvalidCastError.
  template <class T>
  Ref<T> ExtConfigAs() const {
    return Cast<T>(ExtConfig);
  }
  const Ref<UnitActionDefinitionMap>& UnitActionDefinition() const { return mUnitActionDefinition; }
  void SetUnitActionDefinition(Ref<UnitActionDefinitionMap> value);
  // The last of the definition for that state, or none.
  Ref<UnitActionDefinitionMap::UnitAction> GetDefinedUnitAction(Data::UnitActionStatus act) const {
    return mUnitActionMap.Get(act);
  }

  // ---- Templates ----

  // Ignores none, and what is of none of the seven kinds. A second one of a kind and id is a DuplicateKeyError.
  virtual void AddTemplateData(const Ref<ITemplateData>& info);
  // `type` is one of the kinds, or derives from one.
  virtual bool IsTemplateLoaded(const Type& type, int32_t templateID, Ref<ITemplateData>& found) const;

  // None for an unknown id.
  virtual Ref<UnitInfo> GetUnit(int32_t id) const { return mUnits.Get(id); }
  virtual Ref<SkillTemplate> GetSkill(int32_t id) const { return mSkills.Get(id); }
  virtual Ref<SpellTemplate> GetSpell(int32_t id) const { return mSpells.Get(id); }
  virtual Ref<BuffTemplate> GetBuff(int32_t id) const { return mBuffs.Get(id); }
  virtual Ref<AuraTemplate> GetAura(int32_t id) const { return mAuras.Get(id); }
  virtual Ref<ItemTemplate> GetItem(int32_t id) const { return mItems.Get(id); }
  virtual Ref<UnitEventTemplate> GetUnitEvent(int32_t id) const { return mUnitEvents.Get(id); }

  // In the order they were added.
  virtual Values<UnitInfo> AllUnits() const { return mUnits.Values(); }
  virtual Values<SkillTemplate> AllSkills() const { return mSkills.Values(); }
  virtual Values<SpellTemplate> AllSpells() const { return mSpells.Values(); }
  virtual Values<BuffTemplate> AllBuffs() const { return mBuffs.Values(); }
  virtual Values<AuraTemplate> AllAuras() const { return mAuras.Values(); }
  virtual Values<ItemTemplate> AllItems() const { return mItems.Values(); }
  virtual Values<UnitEventTemplate> AllUnitEvents() const { return mUnitEvents.Values(); }

  void GetAllUnits(ArrayList<Ref<UnitInfo>>& list) const { list.AddRange(mUnits.Values()); }
  void GetAllSkills(ArrayList<Ref<SkillTemplate>>& list) const { list.AddRange(mSkills.Values()); }
  void GetAllSpells(ArrayList<Ref<SpellTemplate>>& list) const { list.AddRange(mSpells.Values()); }
  void GetAllBuffs(ArrayList<Ref<BuffTemplate>>& list) const { list.AddRange(mBuffs.Values()); }
  void GetAllAuras(ArrayList<Ref<AuraTemplate>>& list) const { list.AddRange(mAuras.Values()); }
  void GetAllItems(ArrayList<Ref<ItemTemplate>>& list) const { list.AddRange(mItems.Values()); }
  void GetAllUnitEvents(ArrayList<Ref<UnitEventTemplate>>& list) const { list.AddRange(mUnitEvents.Values()); }
  // Appends them kind by kind. `sort` then sorts the whole list with TemplateDataComparer.
  void GetAllTemplates(ArrayList<Ref<ITemplateData>>& list, bool sort) const;
  ArrayList<Ref<ITemplateData>> AllTemplates(bool sort) const;

  // ---- Serial numbers ----

  // Among the registered records of exactly that class, then among those of the scene; or none.
  template <class T>
  Ref<T> GetSnData(uint32_t sn) const {
    if (Ref<ISNData> found = FindSnData(TypeOf<T>(), sn)) return StaticCast<T>(std::move(found));
    return As<T>(mSceneDataSnMap.Get(sn));
  }
  // Registers the records in and below `data`. A number that its class has already stays with the first.
  void RegistSnData(const Any& data) { Rehash(data, false); }
  void ClearSnData();

 protected:
  friend class ZoneEditor::EditorTemplates;

  // These give the number of records that they added. With `error`, a number that is taken fails.
  int32_t Rehash(const Any& data, bool error);
  // Forgets all but the scene's records first.
  int32_t RehashAll(bool error);
  int32_t RehashAllScene(const Any& scenes, bool error) { return Rehash(scenes, error); }
  // Replaces the scene's records. Their numbers must differ whatever their classes.
  int32_t RehashScene(const Any& scene);

 private:
  using SnMap = HashMap<uint32_t, Ref<ISNData>>;

  // Offers the map of each kind in turn, until `visit` answers true.
  template <class Self, class Visit>
  static bool AnyMap(Self& self, const Visit& visit);
  Ref<ISNData> FindSnData(const Type& type, uint32_t sn) const;

  Ref<UnitActionDefinitionMap> mUnitActionDefinition = New<UnitActionDefinitionMap>();
  HashMap<Data::UnitActionStatus, Ref<UnitActionDefinitionMap::UnitAction>> mUnitActionMap;
  Map<UnitInfo> mUnits;
  Map<SkillTemplate> mSkills;
  Map<SpellTemplate> mSpells;
  Map<BuffTemplate> mBuffs;
  Map<AuraTemplate> mAuras;
  Map<ItemTemplate> mItems;
  Map<UnitEventTemplate> mUnitEvents;
  HashMap<const Type*, SnMap> mTemplatesDataSnMap;
  SnMap mSceneDataSnMap;
};

}  // namespace QuarnCore::GameData::Zone
