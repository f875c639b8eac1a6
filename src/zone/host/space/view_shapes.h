/*
 * Declares the concrete shapes of a view trigger. Each one stores its geometry, moves it when
 * LookUpdate passes a new position, and answers the base's questions about the grid and about
 * single units. The Body kinds derive from the Center kinds and replace only the exact test, so
 * both gather the same candidates.
 */
#pragma once

#include "zone/host/space/view_trigger.h"

namespace QuarnCore::Game3D::Host {

// Sees nothing.
class ViewTriggerBlind : public ViewTrigger {
 public:
  explicit ViewTriggerBlind(InstanceZone& zone) : ViewTrigger(zone) {}
  // Check is emptied as well, because the base's version would drop units put in with AddViewed,
  // as TestInView fails for them. Here they stay until they are cleared or forgotten, or the
  // trigger is disabled or disposed.
  void LookUpdate(const Vector3&) override {}
  void Check() override {}

 protected:
  void MoveTo(const Vector3&) override {}
  bool IsNearChanged() const override { return false; }
  bool TestInView(const InstanceUnit&) const override { return false; }
  void CollectNear(UnitList&) const override {}
};

// What the shapes with a centre and a radius share.
template <class Shape>
class RoundViewTrigger : public ViewTrigger {
 protected:
  // The shape arrives with its centre already set, so the trigger has a place before its first
  // update.
  RoundViewTrigger(InstanceZone& zone, const Shape& shape) : ViewTrigger(zone), shape_(shape) {}
  void MoveTo(const Vector3& pos) override { shape_.Center = pos; }
  // Final, like CollectNear: the cells follow from centre and radius alone, so derived kinds have
  // only the placing and the test to vary.
  bool IsNearChanged() const final;
  void CollectNear(UnitList& list) const final;

  Shape shape_;
};
// The bodies of IsNearChanged and CollectNear are in the .cpp, which instantiates them for these
// three shapes. A further shape has to be added there too, or it will not link.
extern template class RoundViewTrigger<BoundingSphere>;
extern template class RoundViewTrigger<VoxelCylinder>;
extern template class RoundViewTrigger<VoxelFan>;

// A Center kind tests a unit's blocking body, a Body kind the one that is hit; the fans its feet, and its blocking
// body.

class ViewTriggerSphereCenter : public RoundViewTrigger<BoundingSphere> {
 public:
  ViewTriggerSphereCenter(InstanceZone& zone, const Vector3& pos, float radius)
      : RoundViewTrigger(zone, {pos, radius}) {}
  BoundingSphere Sphere() const { return shape_; }

 protected:
  bool TestInView(const InstanceUnit& unit) const override;
};
class ViewTriggerSphereBody : public ViewTriggerSphereCenter {
 public:
  using ViewTriggerSphereCenter::ViewTriggerSphereCenter;

 protected:
  bool TestInView(const InstanceUnit& unit) const override;
};

class ViewTriggerCylinderCenter : public RoundViewTrigger<VoxelCylinder> {
 public:
  ViewTriggerCylinderCenter(InstanceZone& zone, const Vector3& pos, float radius, float height)
      : RoundViewTrigger(zone, {pos, radius, height}) {}
  VoxelCylinder Cylinder() const { return shape_; }

 protected:
  bool TestInView(const InstanceUnit& unit) const override;
};
class ViewTriggerCylinderBody : public ViewTriggerCylinderCenter {
 public:
  using ViewTriggerCylinderCenter::ViewTriggerCylinderCenter;

 protected:
  bool TestInView(const InstanceUnit& unit) const override;
};

// Opens by `halfAngle` to each side of its Direction.
class ViewTriggerFanCenter : public RoundViewTrigger<VoxelFan> {
 public:
  // The angles start as for a Direction of 0: a half angle of 0.5 gives a fan from -0.5 to 0.5.
  ViewTriggerFanCenter(InstanceZone& zone, const Vector3& pos, float range, float halfAngle, float height)
      : RoundViewTrigger(zone, {pos, range, height, -halfAngle, halfAngle}), angleRange(halfAngle) {}

  // Takes effect with the next update.
  float Direction = 0;
  VoxelFan Fan() const { return shape_; }
  // The shape changes at once, and with it the cells that are searched, but units are only taken
  // in or dropped at the next look.
  void SetLookRange(float range) { shape_.Radius = range; }

 protected:
  void MoveTo(const Vector3& pos) override;
  bool TestInView(const InstanceUnit& unit) const override;

 private:
  // Kept beside the shape, since MoveTo needs it to derive both angles from Direction.
  float angleRange;
};
class ViewTriggerFanBody : public ViewTriggerFanCenter {
 public:
  using ViewTriggerFanCenter::ViewTriggerFanCenter;

 protected:
  bool TestInView(const InstanceUnit& unit) const override;
};

// Stands on its position, which is the centre of its base.
class ViewTriggerBoxCenter : public ViewTrigger {
 public:
  ViewTriggerBoxCenter(InstanceZone& zone, const Vector3& pos, float width, float depth, float height);
  BoundingBox Box() const { return box; }

 protected:
  // The constructor calls this, and a virtual call made there can't reach a derived class. Being
  // final, it has no override that could be missed.
  void MoveTo(const Vector3& pos) final;
  bool IsNearChanged() const override;
  bool TestInView(const InstanceUnit& unit) const override;
  void CollectNear(UnitList& list) const override;

 private:
  // Along X, Y and Z in that order. MoveTo rebuilds both corners from them, so moving doesn't add
  // up rounding errors in the size.
  float mSizeW, mSizeH, mHeight;
  BoundingBox box;
};

}  // namespace QuarnCore::Game3D::Host
