#pragma once

#include "zone/data/state/unit_statistic.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// What a unit has done and suffered.
class IUnitStatistic : public Data::IZoneUnitStatistic {
 public:
  explicit IUnitStatistic(InstanceUnit& owner) : owner_(owner) {}

  InstanceUnit& Owner() const { return owner_; }
  virtual Ref<Zone::UnitStatisticData> ToUnitStatisticData() const;

  // Each tells both sides. A negative amount is healing.
  void LogDamage(IUnitStatistic& attacker, int32_t reduceHP);
  void LogDead(IUnitStatistic& killer);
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
std::unique_ptr<IUnitStatistic> NewUnitStatistic(InstanceUnit& owner);

}  // namespace QuarnCore::Game3D::Host
