/*
 * Runs the simple states of a unit: spawning, idling, walking, jumping and riding. When one is
 * over it calls unit.DoSomething(), unless the EndMoveAction of a walk has already chosen what
 * follows.
 */
#include "zone/host/states/basic_states.h"

#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void StateSpawn::onStart() {
  unit.SetActionStatus(UnitActionStatus::Spawn);
  if (const auto& effect = unit.Info()->SpawnEffect)
    zone.PostEffect(unit.ID(), unit.Position(), unit.Direction(), effect);
}

void StateSpawn::onUpdate() {
  if (timer.Update(zone.UpdateIntervalMS())) unit.DoSomething();
}

void StateIdle::onUpdate() {
  unit.SetActionStatus(UnitActionStatus::Idle);
}

void StateMove::onUpdate() {
  unit.SetActionStatus(UnitActionStatus::Move);
  unit.FaceTo(target.X, target.Y);
  // Has to exist before the move, and lasts until the method returns.
  const KeepOffLedges keeps(unit.Body(), StopOnTouchMap ? unit.CurrentLayer() : nullptr);
  mLastMoveResult = unit.Movement().MoveBlockTo(Vector2(target), unit.MoveSpeedSEC(), zone.UpdateIntervalMS(), true);
  if (mLastMoveResult.HasFlag(RESULTS_MOVE_END) || (StopOnTouchMap && mLastMoveResult.HasFlag(MOVE_RESULT_BLOCK_MAP))) {
    End();
  } else if (mLastMoveResult.HasFlag(MOVE_RESULT_MIN_STEP)) {
    moveEnd = true;
    // With a limit of 10, the eleventh short step in a row ends the walk. One longer step starts
    // the count again.
    if (++minStepTime > MinStepCheckCount) End();
  } else {
    minStepTime = 0;
  }
}

void StateMove::End() {
  // Set before the callback runs, so that it sees IsMoveEnd() as true.
  moveEnd = true;
  if (!EndMoveAction || !EndMoveAction(*this)) unit.DoSomething();
}

void StateMove::Disposing() {
  State::Disposing();
  EndMoveAction = nullptr;
}

bool StateJump::onBlock(State& newState) {
  // Refused even after landing. The non-controllable kind may break in at any time, others only
  // once the fall is over.
  if (newState.Is(StateKind::Controllable)) return false;
  return newState.Is(StateKind::NoneControllable) || !falldown || falldown->IsEnd();
}

void StateJump::onStart() {
  unit.SetActionStatus(UnitActionStatus::Jump);
  falldown = unit.StartJump(speedz, gravity);
}

void StateJump::onUpdate() {
  if (moveSpeed != 0) unit.Movement().MoveAirTo(direction, moveSpeed, zone.UpdateIntervalMS());
  if (!falldown || falldown->IsEnd()) unit.DoSomething();
}

void StateRide::Cancel() {
  // Must come first, or onBlock() would still refuse the state that follows.
  isCancel = true;
  unit.DoSomething();
}

void StateRide::onUpdate() {
  unit.SetActionStatus(UnitActionStatus::Ride);
}

}  // namespace QuarnCore::Game3D::Host
