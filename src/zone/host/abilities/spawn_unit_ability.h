#pragma once

#include "zone/host/abilities/abstract_spawn_ability.h"

namespace QuarnCore::Game3D::Host {

// Spawns units. A guard among them has its post where it appears, and may be sent along a path once it is activated.
// A full zone makes the attempt fail.
class SpawnUnitAbility : public AbstractSpawnAbility {
 public:
  SpawnUnitAbility(InstanceZone& zone, const Ref<Editor::SpawnUnitAbilityData>& data);

  void addUnitInfo(Ref<UnitInfo> info, int32_t level, float percent);
  // With a copy of the zone's template; an unknown id is skipped.
  void addUnitInfo(int32_t templateID, int32_t level, float percent);
  void addUnits(const ArrayList<int32_t>& templateIDs, int32_t level);
  void clearTemplates() { mSpawnUnitTemplates.Clear(); }
  // The way point of that name, or none. Without hold times guards march along the path, with them they patrol it.
  ZoneWayPoint* setStartPath(InstanceZone& zone, const Text& name, int32_t holdMinTimeMS, int32_t holdMaxTimeMS);

  int32_t SpawnTemplateCount() const override { return mSpawnUnitTemplates.Count(); }
  // Those in the zone that live.
  int32_t AliveCount() const override;
  std::optional<uint8_t> Side() const override { return mUnitForce; }

 protected:
  InstanceZoneObject* SpawnObject(const TeamMember* member) override;
  void OnObjectSpawned(InstanceZoneObject& object) override;

 private:
  struct Entry {
    Ref<UnitInfo> Unit;
    int32_t Level = 0;
    float Percent = 0;
  };

  void SendAlongPathWhenActivated(InstanceUnit& guard) const;

  const Ref<Editor::SpawnUnitAbilityData> metaData;
  ArrayList<Entry> mSpawnUnitTemplates;
  ZoneWayPoint* mStartPath = nullptr;
  int32_t mStartPathMinHoldTimeMS = 0;
  int32_t mStartPathMaxHoldTimeMS = 0;
};

}  // namespace QuarnCore::Game3D::Host
