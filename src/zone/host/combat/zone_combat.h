#pragma once

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// Attacks on one unit, a list or an area. Each hit is the target's doHitAttack; lists are hit from the last to the
// first.
class ZoneCombat {
 public:
  explicit ZoneCombat(InstanceZone& zone) : zone_(zone) {}

  // Takes those out of the list that may not be attacked.
  void GetAttackableUnits(const InstanceUnit& src, UnitList& list, CastTarget expectTarget, AttackReason reason,
                          Weapon weapon) const;

  bool unitAttackSingle(InstanceUnit& src, AttackSource& attack, InstanceUnit& target, CastTarget expectTarget);
  // These give the number of units hit. This one leaves exactly them in the list.
  int32_t unitAttack(InstanceUnit& src, AttackSource& attack, UnitList& list, CastTarget expectTarget);
  // Without asking who may be attacked.
  int32_t unitAttackDirect(InstanceUnit& src, AttackSource& attack, const UnitList& list);
  int32_t unitAttackRound(InstanceUnit& src, AttackSource& attack, float range, CastTarget expectTarget);
  int32_t unitAttackFan(InstanceUnit& src, AttackSource& attack, float direction, float range, float angle,
                        CastTarget expectTarget);

 private:
  InstanceZone& zone_;
};

}  // namespace QuarnCore::Game3D::Host
