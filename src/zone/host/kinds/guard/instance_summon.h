#pragma once

#include "zone/host/combat/summoner.h"
#include "zone/host/kinds/guard/instance_guard.h"

namespace QuarnCore::Game3D::Host {

// A guard that dies for good when its life time is over, or with its summoner.
class InstanceSummon : public InstanceGuard, public ISummonedUnit {
 public:
  InstanceSummon(InstanceZone& zone, const Host::AddUnit& add) : InstanceGuard(zone, add) {}

  InstanceUnit* SummonerUnit() const override { return summoner_.get(); }
  void SetSummonerUnit(InstanceUnit* summoner) override { summoner_ = Hold(summoner); }

  void ReleaseReferences() override;
  QUARN_DESCRIBED(InstanceSummon);

 protected:
  void onUpdateAI() override;

 private:
  Ref<InstanceUnit> summoner_;
};

}  // namespace QuarnCore::Game3D::Host
