#pragma once

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// Finds the units in the shape of an attack that its launcher may attack. It lives for one query or a few.
class AttackRangeHelper {
 public:
  explicit AttackRangeHelper(InstanceUnit& launcher) : mLauncherUnit(launcher) {}

  Data::AttackShape Shape = Data::AttackShape::Round;
  CastTarget ExpectTarget = CastTarget::Enemy;
  float BodySize = 0;  // the radius of the round shapes
  float FanAngle = 0;
  float Direction = 0;
  float Distance = 0;   // the length of strips
  float StripWide = 0;  // their width, and that of the ring
  float Height = 0;

  // Appends them. A round shape that has moved sweeps the way from `prevPos`.
  void GetShapeAttackable(UnitList& list, AttackReason reason, Weapon weapon, const Vector3& pos,
                          const Vector3& prevPos) const;
  void GetShapeAttackable(UnitList& list, AttackReason reason, Weapon weapon, const Vector3& pos) const {
    GetShapeAttackable(list, reason, weapon, pos, pos);
  }

 private:
  InstanceUnit& mLauncherUnit;
};

}  // namespace QuarnCore::Game3D::Host
