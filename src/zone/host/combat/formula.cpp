/*
 * Default hit rule: the attack's fixed value, whatever the units or the earlier decisions.
 */
#include "zone/host/combat/formula.h"

#include "zone/data/records/attack_prop.h"
#include "zone/host/combat/attack_source.h"

namespace QuarnCore::Game3D::Host {

int32_t IFormula::OnHit(InstanceUnit&, AttackSource& source, InstanceUnit&) {
  return source.Attack->Attack;
}

}  // namespace QuarnCore::Game3D::Host
