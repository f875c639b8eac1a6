/*
 * Supplies the steps that a look needs from each shape: placing it, asking whether the grid
 * changed near it, gathering candidates from the cells around it, and testing one unit exactly.
 * The base trigger calls them in about that order. The round shapes share the two grid steps and
 * differ in the test, while the box uses its rectangle for the grid.
 */
#include "zone/host/space/view_shapes.h"

#include "zone/host/combat/collider.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {
// The cells give candidates only. Whether a unit is enabled, selected and inside the shape is
// decided later, in ViewTrigger::Check.
bool AnyUnit(const InstanceUnit&) {
  return true;
}
}  // namespace

template <class Shape>
bool RoundViewTrigger<Shape>::IsNearChanged() const {
  return Zone().Space().IsNearChanged(shape_.Center.X, shape_.Center.Y, shape_.Radius);
}

template <class Shape>
void RoundViewTrigger<Shape>::CollectNear(UnitList& list) const {
  Zone().Space().template Collect<InstanceUnit>(ZoneSpace::CellsOf(shape_), AnyUnit, list);
}

template class RoundViewTrigger<BoundingSphere>;
template class RoundViewTrigger<VoxelCylinder>;
template class RoundViewTrigger<VoxelFan>;

bool ViewTriggerSphereCenter::TestInView(const InstanceUnit& unit) const {
  return Collider::Sphere_Touch_BlockBody(unit, shape_);
}
bool ViewTriggerSphereBody::TestInView(const InstanceUnit& unit) const {
  return Collider::Sphere_Touch_HitBody(unit, shape_);
}
bool ViewTriggerCylinderCenter::TestInView(const InstanceUnit& unit) const {
  return Collider::Cylinder_Touch_BlockBody(unit, shape_);
}
bool ViewTriggerCylinderBody::TestInView(const InstanceUnit& unit) const {
  return Collider::Cylinder_Touch_HitBody(unit, shape_);
}
bool ViewTriggerFanCenter::TestInView(const InstanceUnit& unit) const {
  return Collider::Fan_Touch_Position(unit, shape_);
}
bool ViewTriggerFanBody::TestInView(const InstanceUnit& unit) const {
  return Collider::Fan_Touch_BlockBody(unit, shape_);
}
bool ViewTriggerBoxCenter::TestInView(const InstanceUnit& unit) const {
  return Collider::Box_Touch_BlockBody(unit, box);
}

void ViewTriggerFanCenter::MoveTo(const Vector3& pos) {
  // Both angles are derived anew at each move, which is how a changed Direction takes effect. With
  // a Direction of 1.0 and a half angle of 0.5 the fan runs from 0.5 to 1.5.
  shape_.Center = pos;
  shape_.StartAngle = Direction - angleRange;
  shape_.EndAngle = Direction + angleRange;
}

ViewTriggerBoxCenter::ViewTriggerBoxCenter(InstanceZone& zone, const Vector3& pos, float width, float depth,
                                           float height)
    : ViewTrigger(zone), mSizeW(width), mSizeH(depth), mHeight(height) {
  // Fills the box at once, so Box() is usable before the first update.
  MoveTo(pos);
}

void ViewTriggerBoxCenter::MoveTo(const Vector3& pos) {
  // The position is the middle in X and Y but the bottom in Z. A box of width 4, depth 2 and
  // height 3 at (10, 10, 0) gets Min (8, 9, 0) and Max (12, 11, 3).
  box.Min = {pos.X - mSizeW / 2, pos.Y - mSizeH / 2, pos.Z};
  box.Max = {box.Min.X + mSizeW, box.Min.Y + mSizeH, pos.Z + mHeight};
}

bool ViewTriggerBoxCenter::IsNearChanged() const {
  return Zone().Space().IsNearChanged(box.Min.X, box.Min.Y, box.Max.X, box.Max.Y);
}

void ViewTriggerBoxCenter::CollectNear(UnitList& list) const {
  Zone().Space().Collect<InstanceUnit>(ZoneSpace::CellsOf(box), AnyUnit, list);
}

}  // namespace QuarnCore::Game3D::Host
