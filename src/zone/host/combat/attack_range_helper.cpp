/*
 * Collects the attackable units in an attack's shape. GetShapeAttackable turns the fields into a
 * voxel shape and pairs it with the matching collider test; the zone's space then runs that test
 * and the attack rules on its units. Shapes that return from the switch are done, while those that
 * break out of it fall back to a plain disc.
 */
#include "zone/host/combat/attack_range_helper.h"

#include <algorithm>

#include "zone/host/combat/collider.h"
#include "zone/host/space/object_sorters.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

// A unit that is too big to hide in the hole counts wherever it stands; any other must be clear of the hole.
bool TouchesRing(const InstanceUnit& unit, const VoxelCylinder& outer, float innerRadius) {
  if (!Collider::Cylinder_Touch_HitBody(unit, outer)) return false;
  // The distance is taken in the plane. With a hole of radius 8, a unit of hit size 1 must stand
  // farther than 9 from the centre, while one of hit size 9 cannot fit in and counts even at the
  // centre.
  const float clear = innerRadius + unit.BodyHitSize();
  return innerRadius < unit.BodyHitSize() || Vector2::DistanceSquared(outer.Center, unit.Position()) > clear * clear;
}

void KeepNearest(UnitList& list, const ObjectBodySorterNearest& order) {
  // An empty list has no first element to write to, and a single unit is already the nearest.
  if (list.Count() < 2) return;
  list[0] = *std::min_element(list.begin(), list.end(), [&](auto* x, auto* y) { return order(x, y) < 0; });
  list.RemoveRange(1, list.Count() - 1);
}

}  // namespace

void AttackRangeHelper::GetShapeAttackable(UnitList& list, AttackReason reason, Weapon weapon, const Vector3& pos,
                                           const Vector3& prevPos) const {
  InstanceZone& zone = mLauncherUnit.Parent();
  const auto collect = [&](const auto& shape, auto touches) {
    const auto isHit = [&](const InstanceUnit& unit, const auto& area) {
      // The touch test goes first, so the attack rules are asked only about units within the
      // shape.
      return touches(unit, area) && zone.IsAttackable(mLauncherUnit, unit, ExpectTarget, reason, weapon);
    };
    zone.Space().GetObjectsIn<InstanceUnit>(isHit, shape, list);
  };
  // The strip factories take the same arguments, so a case names only the one it needs.
  const auto strip = [&](auto make) { return make(pos, Direction, StripWide, Distance, Height); };
  const VoxelCylinder disc(pos, BodySize, Height);

  using enum Data::AttackShape;
  switch (Shape) {
    case Round:
      // Without movement there is no way to sweep, and the disc below does.
      if (pos == prevPos) break;
      return collect(VoxelStripe::InitFromPoint(prevPos, pos, BodySize, Height), Collider::Stripe_Touch_HitBody);
    case Fan:
      // The angle is split evenly about Direction: an angle of 1 around direction 2 spans 1.5 to
      // 2.5.
      return collect(VoxelFan(pos, BodySize, Height, Direction - FanAngle / 2, Direction + FanAngle / 2),
                     Collider::Fan_Touch_HitBody);
    case Strip:
      return collect(strip(VoxelStripe::InitFromCenter), Collider::Stripe_Touch_HitBody);
    case StripRay:
      return collect(strip(VoxelStripe::InitFromRay), Collider::Stripe_Touch_HitBody);
    case StripRayTouchEnd:
      collect(strip(VoxelStripe::InitFromRay), Collider::Stripe_Touch_HitBody);
      return KeepNearest(list, {{pos, StripWide / 2}});
    case WideStrip:
      return collect(strip(VoxelStripe::InitFromWideCenter), Collider::Stripe_Touch_HitBody);
    case RectStrip:
      return collect(strip(VoxelRectStripe::InitFromCenter), Collider::RectStripe_Touch_HitBody);
    case RectStripRay:
      return collect(strip(VoxelRectStripe::InitFromRay), Collider::RectStripe_Touch_HitBody);
    case Circle:
      // A ring at least as wide as its radius has no hole: a BodySize of 3 with a StripWide of 3
      // is a full disc.
      if (!(BodySize > StripWide)) break;
      return collect(disc, [&](const InstanceUnit& unit, const VoxelCylinder& outer) {
        return TouchesRing(unit, outer, BodySize - StripWide);
      });
    case LineToTarget:
    case LineToStart:
    // These have no area to search, so nothing is added.
    case Single:
      return;
  }
  collect(disc, Collider::Cylinder_Touch_HitBody);
}

}  // namespace QuarnCore::Game3D::Host
