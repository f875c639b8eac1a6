/*
 * Counts the damage, healing, kills and deaths of a unit. An incident is logged once, on the
 * statistic of the unit it befell, which then books both sides. The sign of the amount tells
 * damage from healing.
 */
#include "zone/host/unit/unit_statistic.h"

#include "zone/data/messages/actions/requests.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

Ref<Zone::UnitStatisticData> IUnitStatistic::ToUnitStatisticData() const {
  auto data = New<Zone::UnitStatisticData>();
  data->ObjectID = owner_.ID();
  data->DeadCount = DeadCount();
  data->KillUnitCount = KillUnitCount();
  data->KillPlayerCount = KillPlayerCount();
  data->SelfDamage = SelfDamage();
  data->TotalDamage = TotalDamage();
  data->PlayerDamage = PlayerDamage();
  data->TotalHealing = TotalHealing();
  data->PlayerHealing = PlayerHealing();
  return data;
}

// For a unit that hurts itself both calls go to the same statistic, so it counts as dealt and as
// suffered.
void IUnitStatistic::LogDamage(IUnitStatistic& attacker, int32_t reduceHP) {
  onDamage(attacker.owner_, reduceHP);
  attacker.onAttack(owner_, reduceHP);
}

void IUnitStatistic::LogDead(IUnitStatistic& killer) {
  onDead(killer.owner_);
  killer.onKill(owner_);
}

void UnitStatistic::onKill(InstanceUnit& victim) {
  ++m_KillUnitCount;
  if (victim.IsPlayer()) ++m_KillPlayerCount;
  const UnitInfo::UnitType type = victim.Info()->UType;
  // Relies on Get giving 0 for a type that has no kills yet.
  m_KillUnitCountMap.Put(type, m_KillUnitCountMap.Get(type) + 1);
}

void UnitStatistic::onDamage(InstanceUnit&, int32_t reduceHP) {
  // Healing does not lower the damage suffered so far.
  if (reduceHP > 0) m_SelfDamage += reduceHP;
}

void UnitStatistic::onAttack(InstanceUnit& target, int32_t reduceHP) {
  if (reduceHP > 0) {
    m_TotalDamage += reduceHP;
    if (target.IsPlayer()) m_PlayerDamage += reduceHP;
  } else {
    // The amount is 0 or negative here, so subtracting it adds: -30 raises the healing by 30.
    m_TotalHealing -= reduceHP;
    if (target.IsPlayer()) m_PlayerHealing -= reduceHP;
  }
}

std::unique_ptr<IUnitStatistic> NewUnitStatistic(InstanceUnit& owner) {
  return std::make_unique<UnitStatistic>(owner);
}

}  // namespace QuarnCore::Game3D::Host
