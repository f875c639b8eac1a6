#pragma once

#include "zone/host/abilities/ability.h"

namespace QuarnCore::Game3D::Host {

// Fills a region with objects, wave after wave.
class AbstractSpawnAbility : public Ability {
 public:
  using Ability::Ability;

  // When it is over and its last object has left the zone.
  Event<ZoneRegion&, AbstractSpawnAbility&, InstanceZoneObject&> OnLastObjectRemoved;

  virtual bool IsSpawnOver() const;
  virtual int32_t AliveCount() const;
  int32_t TotalSpawnCount() const;
  int32_t OnceSpawnCount() const;
  int32_t LimitedSpawnCount() const;
  int32_t LimitedAliveCount() const;
  // Appends those that are still in the zone.
  void getSpawnedObjects(ArrayList<InstanceZoneObject*>& list) const;
};

}  // namespace QuarnCore::Game3D::Host
