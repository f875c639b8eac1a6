#pragma once

#include "zone/host/combat/summoner.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/unit_statistic.h"

namespace QuarnCore::Game3D::Host {

// The companion of a unit. It keeps near its master, dies with it, and is reborn only to one who lives. It uses its
// skills on those around it whenever it idles. A forced order may lead it away from its master for as long as that
// takes. It is never a target, and never in the way.
class InstancePet : public InstanceUnit, public ISummonedUnit {
 public:
  static constexpr KindOf<InstancePet> kKind{ObjectKind::Pet};
  InstancePet(InstanceZone& zone, const Host::AddUnit& add);

  // Without one it stays where it is.
  virtual InstanceUnit* Master() const { return mMaster.get(); }
  virtual void SetMaster(InstanceUnit* master);
  InstanceUnit* SummonerUnit() const override { return Master(); }
  void SetSummonerUnit(InstanceUnit* summoner) override { SetMaster(summoner); }

  bool IntersectMap() const override { return BodyBlockSize() > 0; }
  bool IntersectObj() const override { return false; }
  bool IsActive() const override { return false; }
  bool IsAttackable() const override { return false; }
  bool StartRebirth(int32_t hp, int32_t mp) override;

  // Both do nothing without a master.
  void followMaster();
  void transportToMaster();

  void ReleaseReferences() override;
  QUARN_DESCRIBED(InstancePet);

 protected:
  virtual void OnPetUpdate();
  void onUpdateAI() override { OnPetUpdate(); }
  void Disposing() override;

 private:
  void KeepUpWith(const InstanceUnit& master);
  bool IsUnderForcedOrder() const;
  Vector3 PlaceNear(const InstanceUnit& master);
  void doSomething2();
  bool tryAutoLaunch(SkillState& skill, InstanceUnit& target);

  Ref<InstanceUnit> mMaster;
  Ref<State> mFollowMaster;
};

// For a game whose pets deal their damage and healing in their master's name. A plain pet counts for itself.
class PetUnitStatistic : public UnitStatistic {
 public:
  explicit PetUnitStatistic(InstancePet& pet) : UnitStatistic(pet), owner(pet) {}
  void onAttack(InstanceUnit& target, int32_t reduceHP) override;

 private:
  InstancePet& owner;
};

}  // namespace QuarnCore::Game3D::Host
