#pragma once

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// How a unit is hit, dies and comes back. Every death is booked exactly once.
class UnitHealth {
 public:
  explicit UnitHealth(InstanceUnit& unit) : unit_(unit) {}

  // Outside the combat rules; a negative amount heals. Without an attacker the unit itself is the attacker.
  void ReduceHP(int32_t amount, InstanceUnit* attacker, bool sendHit, Ref<Zone::UnitHitEvent> hit = nullptr);
  void Kill(InstanceUnit* killer, bool sendHit, Ref<Zone::UnitHitEvent> hit = nullptr);
  int64_t LastDeadTimeMS() const;

  // For the zone's report of a death.
  void doDead(InstanceUnit& killer);
  void deadDropItems(uint8_t force);

 private:
  InstanceUnit& unit_;
};

}  // namespace QuarnCore::Game3D::Host
