#pragma once

#include <memory>

#include "core/collections/hash_map.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

class UnitCartridgeMeta;

// A unit's own view of the templates: the copies prepared for its owner, and else the zone's. None for an unknown id.
class UnitCartridge {
 public:
  explicit UnitCartridge(InstanceUnit& owner);
  virtual ~UnitCartridge();

  InstanceUnit& Owner() const { return owner_; }
  // Prepares the copies anew, from the levels of the owner's functions by name.
  virtual void RefreshFuncTables(const Ref<HashMap<Text, int32_t>>& ownerFuncs);

  virtual Ref<UnitInfo> GetUnit(int32_t id) const;
  virtual Ref<SkillTemplate> GetSkill(int32_t id) const;
  virtual Ref<SpellTemplate> GetSpell(int32_t id) const;
  virtual Ref<BuffTemplate> GetBuff(int32_t id, int32_t level) const;
  virtual Ref<AuraTemplate> GetAura(int32_t id) const;
  virtual Ref<ItemTemplate> GetItem(int32_t id) const;
  // Of the zone's template, a copy for each caller.
  virtual Ref<Zone::UnitEventTemplate> GetUnitEvent(int32_t id) const;

 private:
  InstanceUnit& owner_;
  std::unique_ptr<UnitCartridgeMeta> Meta;
};

}  // namespace QuarnCore::Game3D::Host
