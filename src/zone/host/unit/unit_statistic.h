/*
 * Keeps the tallies of what a unit has done and suffered. Callers report through the Log methods,
 * and these lead to the on... hooks, which a derived class turns into whatever it wants to count.
 * UnitStatistic is the plain set of counters: its hooks write the fields, and its getters hand
 * them out unchanged. A kind of unit that needs other rules overrides the hooks and leaves the
 * reporting code alone.
 */
#pragma once

#include <memory>

#include "core/collections/hash_map.h"
#include "zone/data/state/unit_statistic.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// What a unit has done and suffered.
class IUnitStatistic : public Data::IZoneUnitStatistic {
 public:
  // The owner is kept as a plain reference, so the record must not outlive its unit.
  explicit IUnitStatistic(InstanceUnit& owner) : owner_(owner) {}

  InstanceUnit& Owner() const { return owner_; }
  virtual Ref<Zone::UnitStatisticData> ToUnitStatisticData() const;

  // Each tells both sides. A negative amount is healing.
  void LogDamage(IUnitStatistic& attacker, int32_t reduceHP);
  void LogDead(IUnitStatistic& killer);
  // One-sided, unlike the two above: there is no second unit to tell, so it goes straight to its
  // own hook.
  void LogUseItem(const ItemTemplate& item) { onUseItem(item); }

  virtual void onDead(InstanceUnit& killer) = 0;
  virtual void onKill(InstanceUnit& victim) = 0;
  virtual void onDamage(InstanceUnit& attacker, int32_t reduceHP) = 0;
  virtual void onAttack(InstanceUnit& target, int32_t reduceHP) = 0;
  virtual void onUseItem(const ItemTemplate& item) = 0;

 private:
  InstanceUnit& owner_;
};

// Plain counts; what a unit has unless its kind makes another.
class UnitStatistic : public IUnitStatistic {
 public:
  using IUnitStatistic::IUnitStatistic;

  int32_t DeadCount() const override { return m_DeadCount; }
  int32_t KillPlayerCount() const override { return m_KillPlayerCount; }
  int32_t KillUnitCount() const override { return m_KillUnitCount; }
  int64_t SelfDamage() const override { return m_SelfDamage; }
  int64_t TotalDamage() const override { return m_TotalDamage; }
  int64_t PlayerDamage() const override { return m_PlayerDamage; }
  int64_t TotalHealing() const override { return m_TotalHealing; }
  int64_t PlayerHealing() const override { return m_PlayerHealing; }
  int32_t GetKillUnitCount(UnitInfo::UnitType type) const override { return m_KillUnitCountMap.Get(type); }

  // The killer doesn't matter here; a death counts the same whoever caused it.
  void onDead(InstanceUnit&) override { ++m_DeadCount; }
  void onKill(InstanceUnit& victim) override;
  void onDamage(InstanceUnit& attacker, int32_t reduceHP) override;
  void onAttack(InstanceUnit& target, int32_t reduceHP) override;
  void onUseItem(const ItemTemplate&) override {}

 private:
  int32_t m_DeadCount = 0;
  int32_t m_KillPlayerCount = 0;
  int32_t m_KillUnitCount = 0;
  // The sums are 64 bits wide because the amounts added are 32-bit: two hits of 2,000,000,000
  // already pass the 2,147,483,647 that an int32_t holds.
  int64_t m_SelfDamage = 0;
  int64_t m_TotalDamage = 0;
  int64_t m_PlayerDamage = 0;
  int64_t m_TotalHealing = 0;
  int64_t m_PlayerHealing = 0;
  HashMap<UnitInfo::UnitType, int32_t> m_KillUnitCountMap;
};

std::unique_ptr<IUnitStatistic> NewUnitStatistic(InstanceUnit& owner);

}  // namespace QuarnCore::Game3D::Host
