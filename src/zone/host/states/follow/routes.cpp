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
  return IsWithin(moveAI->OnGround(target->Position()), range);
}

void StateAttackTo::onStart() {
  if (!target) target = Hold(PopNextPos());
  moveAI.emplace(unit, true, holdTimeMS);
  SetOut();
  unit.SetActionStatus(target ? UnitActionStatus::Move : UnitActionStatus::Idle);
}

void StateAttackTo::onUpdate() {
  if (!target) return unit.DoSomething();
  if (Stands()) return unit.SetActionStatus(UnitActionStatus::Idle);
  if (!moveAI->HasTarget()) SetOut();  // it has stood there, and was pushed away
  LastMovingResult = moveAI->Update();
  const bool isThere = TestPopNext();
  if (!isThere && !IsHeldOffLong() && (!LastMovingResult.touched || HasRoomAhead())) return;
  if (isThere || HasNextPos()) {
    target = Hold(PopNextPos());
    detour_.Reset();
    SetOut();
  } else {
    has_come_ = true;
    if (patience_.Update(zone.UpdateIntervalMS())) stand_ = unit.Position();
  }
}

// Those who stand around the target may leave only gaps that it can't get into. So after a long detour beside them it
// goes on. At the last place it would stand for good behind a friend whom it can walk around.
bool StateAttackTo::IsHeldOffLong() {
  const auto* const other = CastByKind<InstanceUnit>(LastMovingResult.touched);
  const bool stands = other && TakesRoom(*other) && other->CurrentActionStatus() != UnitActionStatus::Move;
  return stands && HasNextPos() && IsAtTarget(kAround) && detour_.Update(zone.UpdateIntervalMS());
}

void StateAttackTo::SetOut() {
  if (target) moveAI->FindPath(target->Position());
}

bool StateAttackTo::Stands() {
  if (!stand_) return false;
  // Who is asked to step aside stays there, or a crowd would never rest. That leads half as far; a fight leads farther.
  const bool isLedAway = Vector2::Distance(Vector2(*stand_), Vector2(unit.Position())) > 2 * unit.BodyBlockSize();
  if (isLedAway) patience_.Reset();
  stand_ = unit.Position();
  if (isLedAway || (look_.Update(zone.UpdateIntervalMS()) && HasRoomAhead())) stand_.reset();
  return stand_.has_value();
}

// Looks at one place beside the other: any closer, and it would see gaps that it can't get into.
bool StateAttackTo::HasRoomAhead() const {
  const Vector3 from = unit.Position();
  const Vector3 way = moveAI->OnGround(target->Position()) - from;
  const float width = std::max(2 * unit.BodyBlockSize(), zone.Terrain().GridCell());
  const int32_t places = 1 + TruncateToInt(way.Length() / width);
  for (int32_t i = 1; i <= places; ++i) {
    if (!IsTaken(from + way * (static_cast<float>(i) / static_cast<float>(places)))) return true;
  }
  return false;
}

bool StateAttackTo::IsTaken(const Vector3& place) const {
  const VoxelCylinder there{place, unit.BodyBlockSize(), unit.BodyHeight()};
  const auto takes = [&](const InstanceZonePosition& body) {
    return ZoneSpace::Touches(there, body) && TakesRoom(body);
  };
  return zone.Space().Find<InstanceZonePosition>(ZoneSpace::CellsOf(there), takes) != nullptr;
}

// Who marches to the same place, and has yet to come there, will leave it room.
bool StateAttackTo::TakesRoom(const InstanceZonePosition& body) const {
  const auto* const other = body.AsKind<InstanceUnit>();
  if (!other) return body.IsStaticBlock();
  if (other == &unit || !other->IntersectObj() || other->Group() != unit.Group()) return false;
  const auto* const march = other->States().CurrentAs<StateAttackTo>();
  return !march || march->stand_ || march->target != target;
}

InstanceZonePosition* StateAttackToZoneWayPoint::PopNextPos() {
  if (!paths) return nullptr;
  ZoneWayPoint* const before = std::exchange(prev, paths);
  paths = paths->GetRandomNext(before);
  return prev;
}

bool StateAttackToZoneWayPoint::TestPopNext() const {
  return IsAtTarget(unit.BodyBlockSize());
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
