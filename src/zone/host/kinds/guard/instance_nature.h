#pragma once

#include "zone/host/kinds/guard/pursuit.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// A neutral unit. Guards overlook it and it looks for nobody, but it strikes back at whoever hit or blocked it last.
class InstanceNature : public InstanceUnit {
 public:
  InstanceNature(InstanceZone& zone, const Host::AddUnit& add) : InstanceUnit(zone, add) {}
  void Init(const Host::AddUnit& add) override;

  bool IsNature() const override { return true; }
  InstanceUnit* TracingTarget() const { return pursuit_.Target(); }
  // Whether a chase has started.
  virtual bool followAndAttack(InstanceUnit* target, AttackReason reason);

  void ReleaseReferences() override;
  QUARN_DESCRIBED(InstanceNature);

 protected:
  void onDamaged(InstanceUnit& attacker, AttackSource& attack, int32_t reduceHP) override;
  void onMoveBlockWithObject(InstanceUnit& other) override {
    if (!pursuit_.StrikeFromHere()) followAndAttack(&other, AttackReason::MoveBlocked);
  }
  void onUpdateAI() override;
  void OnResetAI() override;

 private:
  Pursuit pursuit_{*this};
};

}  // namespace QuarnCore::Game3D::Host
