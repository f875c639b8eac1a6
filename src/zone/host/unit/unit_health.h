#pragma once

#include "zone/data/helpers/drop_item_generator.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// How a unit is hit, dies and comes back. Every death is booked exactly once.
class UnitHealth {
 public:
  explicit UnitHealth(InstanceUnit& unit);

  // The hit works on a copy of the source. The attack's buff and spell follow whatever became of it.
  void doHitAttack(InstanceUnit& attacker, const AttackSource& source);
  // Outside the combat rules; a negative amount heals. Without an attacker the unit itself is the attacker.
  void ReduceHP(int32_t amount, InstanceUnit* attacker, bool sendHit, Ref<Zone::UnitHitEvent> hit = nullptr);
  void Kill(InstanceUnit* killer, bool sendHit, Ref<Zone::UnitHitEvent> hit = nullptr);
  // Its time is over: it dies, and its template's rebirth time counts no more.
  void EndLife();
  bool IsLifeOver() const { return life_over_; }
  int64_t LastDeadTimeMS() const { return mDeadTime; }

  // Tells the unit, the zone and the clients, unless this death was booked before.
  void BookDeath(InstanceUnit& killer, bool crushed);
  // For the zone's report of a death.
  void doDead(InstanceUnit& killer);
  void deadDropItems(uint8_t force);
  // For the state of rebirth; 0 stands for the maximum.
  void doRebirth(int32_t hp, int32_t mp);

 private:
  void LandHit(InstanceUnit& attacker, AttackSource& hit);
  bool IsSpared(const AttackSource& hit, int32_t reduceHP) const;
  void TakeHP(InstanceUnit& attacker, AttackSource& hit, int32_t reduceHP);
  void PostHit(Ref<Zone::UnitHitEvent> evt, InstanceUnit& attacker, int32_t reduceHP);
  void FallDead(InstanceUnit& attacker, const AttackSource& hit);
  void doHitAttackEndEffect(InstanceUnit& attacker, const AttackSource& source);

  InstanceUnit& unit_;
  GameData::Helper::DropItemGenerator mDropItems;
  int64_t mDeadTime = 0;
  bool life_over_ = false;
  bool death_booked_ = false;
};

}  // namespace QuarnCore::Game3D::Host
