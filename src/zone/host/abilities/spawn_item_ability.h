#pragma once

#include "zone/host/abilities/abstract_spawn_ability.h"

namespace QuarnCore::Game3D::Host {

// Spawns ground items, each with a template of its own.
class SpawnItemAbility : public AbstractSpawnAbility {
 public:
  using AbstractSpawnAbility::AbstractSpawnAbility;

  // With a copy of the zone's template; an unknown id is skipped.
  void addItemInfo(int32_t templateID, float percent);
  void clearTemplates() { mSpawnUnitTemplates.Clear(); }
  int32_t SpawnTemplateCount() const override { return mSpawnUnitTemplates.Count(); }

 protected:
  InstanceZoneObject* SpawnObject(const TeamMember* member) override;

 private:
  struct Entry {
    Ref<ItemTemplate> Item;
    float Percent = 0;
  };
  ArrayList<Entry> mSpawnUnitTemplates;
};

}  // namespace QuarnCore::Game3D::Host
