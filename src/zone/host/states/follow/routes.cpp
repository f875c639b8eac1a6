#include "zone/host/states/follow/routes.h"

#include <algorithm>

#include "zone/host/flags/zone_way_point.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

bool StateAttackTo::IsDone() const {
  if (!moveAI) return false;
  return !target || (!HasNextPos() && TestPopNext());
}

bool StateAttackTo::TestPopNext() const {
  return IsAtTarget(unit.Info()->GuardRange);
}

bool StateAttackTo::IsAtTarget(float range) const {
  return is_covered_ || IsWithin(moveAI->OnGround(target->Position()), range);
}

void StateAttackTo::onStart() {
  if (!target) target = Hold(PopNextPos());
  moveAI.emplace(unit, true, holdTimeMS);
  SetOut();
  unit.SetActionStatus(target ? UnitActionStatus::Move : UnitActionStatus::Idle);
}

void StateAttackTo::onUpdate() {
  if (!target) return unit.DoSomething();
  if (!moveAI->HasTarget()) moveAI->FindPath(target->Position());  // it has stood there, and was pushed away
  LastMovingResult = moveAI->Update();
  is_covered_ = moveAI->IsAsNearAsItGets(LastMovingResult);
  is_crowded_ = LastMovingResult.touched && !Marches(*LastMovingResult.touched);
  if (!TestPopNext()) return;
  target = Hold(PopNextPos());
  SetOut();
}

void StateAttackTo::SetOut() {
  is_covered_ = is_crowded_ = false;
  if (target) moveAI->FindPath(target->Position());
}

bool StateAttackTo::Marches(const InstanceZonePosition& body) {
  const auto* const other = body.AsKind<InstanceUnit>();
  const auto* const march = other ? other->States().CurrentAs<StateAttackTo>() : nullptr;
  return march && march->IsUnderWay();
}

InstanceZonePosition* StateAttackToZoneWayPoint::PopNextPos() {
  if (!paths) return nullptr;
  ZoneWayPoint* const before = std::exchange(prev, paths);
  paths = paths->GetRandomNext(before);
  return prev;
}

// In a crowd, near is enough.
bool StateAttackToZoneWayPoint::TestPopNext() const {
  return IsAtTarget(IsCrowded() ? unit.Info()->GuardRange : unit.BodyBlockSize());
}

StatePatrolWayPoint::StatePatrolWayPoint(InstanceUnit& owner, ZoneWayPoint* first, int32_t maxHoldMS, int32_t minHoldMS)
    : StateAttackToZoneWayPoint(owner, first),
      hold_max_time_ms(std::max(maxHoldMS, minHoldMS)),
      hold_min_time_ms(std::min(maxHoldMS, minHoldMS)) {}

InstanceZonePosition* StatePatrolWayPoint::PopNextPos() {
  InstanceZonePosition* const next = StateAttackToZoneWayPoint::PopNextPos();
  if (next && hold_max_time_ms > 0) {
    unit.SetActionStatus(UnitActionStatus::Idle);
    hold_time.emplace(zone.RandomN().Next(hold_min_time_ms, hold_max_time_ms));
  }
  return next;
}

void StatePatrolWayPoint::onStart() {
  StateAttackToZoneWayPoint::onStart();
  if (hold_time) unit.SetActionStatus(UnitActionStatus::Idle);
}

void StatePatrolWayPoint::onUpdate() {
  if (!hold_time) return StateAttackToZoneWayPoint::onUpdate();
  if (hold_time->Update(zone.UpdateIntervalMS())) hold_time.reset();
}

bool StateGoToPosition::IsNearEnough() const {
  return LastMovingResult.HasFlag(MOVE_RESULT_BLOCK_OBJ) &&
         (IsWithin(target, unit.Info()->GuardRange) || moveAI.IsAsNearAsItGets(LastMovingResult));
}

bool StateGoToPosition::IsAtEndOfWay() const {
  return moveAI.IsNoWay() || !moveAI.HasTarget() || LastMovingResult.HasFlag(MOVE_RESULT_ARRIVED);
}

void StateGoToPosition::onStart() {
  moveAI.FindPath(target);
  unit.SetActionStatus(UnitActionStatus::Move);
}

void StateGuardInPosition::onUpdate() {
  const MoveBlockResult& step = LastMovingResult = moveAI.Update();
  // One without speed reports every end at once, but it may get its speed back.
  const bool rooted = unit.MoveSpeedSEC() == 0;
  const bool stays = !rooted && (IsAtEndOfWay() || IsNearEnough());
  if (stays && !moveAI.IsShutIn()) moveAI.Pause();
  if (stays || rooted || step.result == MOVE_RESULT_HOLD) unit.SetActionStatus(UnitActionStatus::Idle);
}

void StateBackToPosition::onUpdate() {
  LastMovingResult = moveAI.Update();
  if (!IsAtEndOfWay()) {
    if (!LastMovingResult.HasFlag(RESULTS_MOVE_END)) return;
    if (!IsNearEnough()) return moveAI.FindPath(target);
  }
  isDone = true;
  unit.DoSomething();
}

}  // namespace QuarnCore::Game3D::Host
