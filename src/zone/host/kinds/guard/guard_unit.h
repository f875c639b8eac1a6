#pragma once

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The orders that every guard takes. A path without a start is over at once.
class IGuardUnit {
 public:
  virtual void AttackTo(ZoneWayPoint* start) = 0;
  virtual void SetOrginPosition(float x, float y, float z) = 0;
  virtual void PatrolWith(ZoneWayPoint* start, int32_t holdMinTimeMS, int32_t holdMaxTimeMS) = 0;
  // Whether a chase has started.
  virtual bool FollowAndAttack(InstanceUnit* target, AttackReason reason) = 0;
  virtual void GuardUnit(InstanceUnit& vip) = 0;

 protected:
  ~IGuardUnit() = default;
};

}  // namespace QuarnCore::Game3D::Host
