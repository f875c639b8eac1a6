#include "zone/host/kinds/player/state_player_attack_to.h"

#include "zone/host/combat/collider.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

void StatePlayerAttackTo::onStart() {
  moveAI.emplace(unit, true, 0);
  moveAI->IsNoWayAutoFindNear = false;
  if (target) moveAI->FindPathToPoint(*target);
  unit.SetActionStatus(target ? UnitActionStatus::Move : UnitActionStatus::Idle);
}

void StatePlayerAttackTo::onUpdate() {
  // The walk takes no target at which the unit stands already.
  if (target && moveAI->HasTarget() && !IsAsNearAsItGets(moveAI->Update())) return;
  target.reset();
  unit.DoSomething();
}

bool StatePlayerAttackTo::IsAsNearAsItGets(const MoveBlockResult& step) const {
  if (step.HasFlag(MOVE_RESULT_ARRIVED)) return true;
  if (step.HasFlag(MOVE_RESULT_MIN_STEP) && step.HasFlag(MOVE_RESULT_NO_WAY)) return true;
  const auto covers = [&](const InstanceZonePosition* body) {
    return body && Collider::Intersects(body->Position(), *target, body->BodyBlockSize());
  };
  return step.HasFlag(MOVE_RESULT_BLOCK_OBJ) && (covers(&unit) || covers(step.touched));
}

}  // namespace QuarnCore::Game3D::Host
