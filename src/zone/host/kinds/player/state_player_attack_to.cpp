#include "zone/host/kinds/player/state_player_attack_to.h"

#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

void StatePlayerAttackTo::onStart() {
  if (!moveAI) {
    moveAI.emplace(unit, true, 0);
    moveAI->IsNoWayAutoFindNear = false;
  }
  if (target) moveAI->FindPathToPoint(*target);
  unit.SetActionStatus(target ? UnitActionStatus::Move : UnitActionStatus::Idle);
}

void StatePlayerAttackTo::onUpdate() {
  // One that is rooted goes on later. Its walk would report every end at once.
  if (unit.MoveSpeedSEC() == 0) return unit.SetActionStatus(UnitActionStatus::Idle);
  // The walk takes no target at which the unit stands already.
  if (target && moveAI->HasTarget() && !IsOver(moveAI->Update())) return;
  target.reset();
  unit.DoSomething();
}

bool StatePlayerAttackTo::IsOver(const MoveBlockResult& step) const {
  if (step.HasFlag(MOVE_RESULT_ARRIVED)) return true;
  if (step.HasFlag(MOVE_RESULT_MIN_STEP) && step.HasFlag(MOVE_RESULT_NO_WAY)) return true;
  return moveAI->IsAsNearAsItGets(step);
}

}  // namespace QuarnCore::Game3D::Host
