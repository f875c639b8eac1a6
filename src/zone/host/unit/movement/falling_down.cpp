/*
 * Starts a jump under a gravity lent to the unit, and gives the zone's back just once, on the
 * first update that finds the unit out of midair or when told to end.
 */
#include "zone/host/unit/movement/falling_down.h"

#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

FallingDown::FallingDown(InstanceUnit& unit, float speedZ, float gravity) : startZ(unit.Z()), unit_(unit) {
  unit.SetGravity(gravity);
  unit.Body().Jump(speedZ);
}

float FallingDown::Gravity() const {
  return unit_.Gravity();
}

bool FallingDown::Update() {
  if (!unit_.IsMidair()) End();
  return is_end_;
}

void FallingDown::End() {
  if (!std::exchange(is_end_, true)) unit_.SetGravity(unit_.Parent().Gravity());
}

}  // namespace QuarnCore::Game3D::Host
