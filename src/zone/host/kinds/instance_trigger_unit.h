#pragma once

#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// A source of skills that takes no part in the fight: it has no body, is no target, and casts whenever it idles.
class InstanceTriggerUnit : public InstanceUnit {
 public:
  InstanceTriggerUnit(InstanceZone& zone, const Host::AddUnit& add) : InstanceUnit(zone, add) {}

  bool IsActive() const override { return false; }
  bool IsAttackable() const override { return false; }
  bool IntersectMap() const override { return false; }
  bool IntersectObj() const override { return false; }
  bool Moveable() const override { return false; }

  QUARN_DESCRIBED(InstanceTriggerUnit);

 protected:
  void onUpdateAI() override;

 private:
  // Whether it has launched a skill at a unit around it.
  bool doSomething2();
  bool tryAutoLaunch(SkillState& skill, InstanceUnit& target);
};

}  // namespace QuarnCore::Game3D::Host
