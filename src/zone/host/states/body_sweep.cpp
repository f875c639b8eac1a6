/*
 * Strikes the units along a mover's path and remembers their ids, so that later calls pass them
 * over.
 */
#include "zone/host/states/body_sweep.h"

#include <algorithm>

#include "zone/host/combat/collider.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

// A caller can also use this beforehand to exempt a unit from the sweep.
void BodySweep::Spare(const InstanceUnit& unit) {
  body_hited.push_back(unit.ID());
}

bool BodySweep::Strike(const InstanceUnit& mover, const Vector3& from, float radius, InstanceUnit& attacker,
                       AttackSource& attack, CastTarget expectTarget) {
  InstanceZone& zone = mover.Parent();
  const auto touched = zone.ObjectPool().AllocList<InstanceUnit*>();
  const auto isNew = [&](const InstanceUnit& other, const VoxelStripe& way) {
    return Collider::Stripe_Touch_HitBody(other, way) && std::ranges::find(body_hited, other.ID()) == body_hited.end();
  };
  zone.Space().GetObjectsIn(isNew, VoxelStripe::InitFromPoint(from, mover.Position(), radius, mover.BodyHeight()),
                            *touched);
  zone.Combat().unitAttack(attacker, attack, *touched, expectTarget);
  // Noted without asking whether the attack did anything. The ids are never cleared, so a fresh
  // sweep needs a new object.
  for (const InstanceUnit* struck : *touched) Spare(*struck);
  return touched->Count() > 0;
}

}  // namespace QuarnCore::Game3D::Host
