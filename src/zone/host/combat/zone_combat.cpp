/*
 * Carries out attacks on one unit, on a list or on the units that a shape touches. The area
 * attacks collect units from the zone's space and hand them to unitAttack, which goes through
 * unitAttackSingle for each. There the zone decides whether the target may be attacked, and the
 * target's doHitAttack does the rest. Only unitAttackDirect skips that question.
 */
#include "zone/host/combat/zone_combat.h"

#include "zone/host/combat/attack_source.h"
#include "zone/host/combat/collider.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

// Touching the shape is not enough to be hit: unitAttack still drops those that may not be
// attacked, and its count is the result.
template <class Shape, class Touch>
int32_t AttackInShape(InstanceUnit& src, AttackSource& attack, const Shape& shape, Touch touch,
                      CastTarget expectTarget) {
  InstanceZone& zone = src.Parent();
  const auto touched = zone.ObjectPool().AllocList<InstanceUnit*>();
  zone.Space().GetObjectsIn<InstanceUnit>(touch, shape, *touched);
  return zone.Combat().unitAttack(src, attack, *touched, expectTarget);
}

}  // namespace

void ZoneCombat::GetAttackableUnits(const InstanceUnit& src, UnitList& list, CastTarget expectTarget,
                                    AttackReason reason, Weapon weapon) const {
  // Going backwards, a removal moves only entries already checked. Taking out entry 1 of 3 shifts
  // entry 2, which is done, and entry 0 is still next.
  for (int32_t index = list.Count(); index-- > 0;) {
    if (!zone_.IsAttackable(src, *list[index], expectTarget, reason, weapon)) list.RemoveAt(index);
  }
}

// True means that the hit was passed to the target, not that it lost any health.
bool ZoneCombat::unitAttackSingle(InstanceUnit& src, AttackSource& attack, InstanceUnit& target,
                                  CastTarget expectTarget) {
  if (!zone_.IsAttackable(src, target, expectTarget, AttackReason::Attack, attack.Weapon())) return false;
  target.doHitAttack(src, attack);
  return true;
}

int32_t ZoneCombat::unitAttack(InstanceUnit& src, AttackSource& attack, UnitList& list, CastTarget expectTarget) {
  for (int32_t index = list.Count(); index-- > 0;) {
    // The zone is asked right before each hit, not once for the whole list, so a hit that changes
    // a later unit's state can take that unit out.
    if (!unitAttackSingle(src, attack, *list[index], expectTarget)) list.RemoveAt(index);
  }
  return list.Count();
}

int32_t ZoneCombat::unitAttackDirect(InstanceUnit& src, AttackSource& attack, const UnitList& list) {
  for (int32_t index = list.Count(); index-- > 0;) list[index]->doHitAttack(src, attack);
  return list.Count();
}

int32_t ZoneCombat::unitAttackRound(InstanceUnit& src, AttackSource& attack, float range, CastTarget expectTarget) {
  const VoxelCylinder round(src.Position(), range, src.BodyHeight());
  return AttackInShape(src, attack, round, Collider::Cylinder_Touch_HitBody, expectTarget);
}

int32_t ZoneCombat::unitAttackFan(InstanceUnit& src, AttackSource& attack, float direction, float range, float angle,
                                  CastTarget expectTarget) {
  // `angle` is the full width of the fan, half on each side: direction 1.0 with angle 0.5 covers
  // 0.75 to 1.25.
  const VoxelFan fan(src.Position(), range, src.BodyHeight(), direction - angle / 2, direction + angle / 2);
  return AttackInShape(src, attack, fan, Collider::Fan_Touch_HitBody, expectTarget);
}

}  // namespace QuarnCore::Game3D::Host
