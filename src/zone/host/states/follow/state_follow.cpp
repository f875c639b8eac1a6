/*
 * Keeps a unit near a target by switching between walking and standing. The unit walks until the
 * smaller distance is reached and stands until the larger one is exceeded, so small movements of
 * the target between the two don't make it start and stop. Each update first checks that the
 * target is still active, then runs either the standing or the walking step, and those switch the
 * state. The derived classes set both distances in their constructors and do their work at the
 * target in onUpdateFollowed.
 */
#include "zone/host/states/follow/state_follow.h"

#include <algorithm>

#include "zone/data/settings/config.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

StateFollow::StateFollow(InstanceUnit& owner, InstanceZonePosition& followed, bool beginInMinRange)
    : State(owner), target(Hold(followed)), moveAI(owner, true), begin_in_min_range(beginInMinRange) {}

void StateFollow::SetStartMoveHoldTimeMS(int32_t timeMS) {
  // Zero, a negative time or the present interval changes nothing, so setting the same value again
  // does not restart the count.
  if (timeMS > 0 && timeMS != StartMoveHoldTimeMS()) start_move_hold_time.emplace(timeMS);
}

Vector3 StateFollow::TargetPlace() const {
  return target->Is(ObjectKind::Unit) ? target->Position() : moveAI.OnGround(target->Position());
}

// Sets the state directly and not through changeToHold or changeToMove, so none of the change
// hooks run at the start.
void StateFollow::onStart() {
  const bool near = cheekBeginInRange();
  state = near ? MoveState::Hold : MoveState::Move;
  unit.SetActionStatus(near ? UnitActionStatus::Idle : UnitActionStatus::Move);
  if (!near) moveAI.FindPath(*target);
}

void StateFollow::onUpdate() {
  IsCanNotPass = false;
  // An override that returns false lets the update go on although the target is not active.
  if (!IsActive() && onChangedToIdle()) return;
  if (state == MoveState::Hold) {
    Stand();
  } else {
    Walk();
  }
  // As soon as there is a way again the wait is cleared, so the next lack of one begins with a
  // full wait.
  if (!IsNoWay()) mNoWayHoldTime.Reset(0);
}

bool StateFollow::onChangedToIdle() {
  unit.DoSomething();
  return true;
}

void StateFollow::Stand() {
  // Without a timer the range is checked on each update. With one, onUpdateFollowed goes on
  // between two checks even if the target has left the larger range meanwhile.
  const bool looks = !start_move_hold_time || start_move_hold_time->Update(zone.UpdateIntervalMS());
  if (looks && !CheckTargetInMaxRange()) {
    changeToMove();
  } else {
    onUpdateFollowed();
  }
}

void StateFollow::Walk() {
  if (!moveAI.HasTarget()) moveAI.FindPath(*target);
  const MoveBlockResult step = moveAI.Update();
  // A held step tells nothing new about what is in the way, so the last answer stays. Running into
  // the target itself does not count as being held up.
  if (step.result != MOVE_RESULT_HOLD) is_held_up_ = IsStoppedByBody(step) && step.touched != target.get();
  const bool isStopped = IsNoWay() || step.HasFlag(MOVE_RESULT_BLOCK_MAP);
  // A unit that can't go on makes do with the larger range. With distances 2 and 4 and the target
  // 3 away, it walks on while the way is free, but stands when the map blocks it.
  if (CheckTargetInMinRange() || (isStopped && CheckTargetInMaxRange())) return changeToHold();
  IsCanNotPass = !moveAI.IsNoWay() && !unit.IsMidair() && step.HasFlag(MOVE_RESULT_ARRIVED);
  if (IsNoWay()) WaitForWay();
}

bool StateFollow::IsNoWay() const {
  // Lack of speed counts only while walking; a standing unit does not need any.
  return moveAI.IsNoWay() || (state == MoveState::Move && unit.MoveSpeedSEC() == 0);
}

void StateFollow::WaitForWay() {
  // An ended timer means that no wait is running: this call starts one, and later calls count it
  // down. When it ends, the action or the unit's decision follows, and the next call begins a new
  // wait.
  if (mNoWayHoldTime.IsEnd()) return mNoWayHoldTime.Reset(zone.CFG().AI_MOVE_NOWAY_HOLD_TIME_MS);
  if (!mNoWayHoldTime.Update(zone.UpdateIntervalMS())) return;
  if (mNoWayAction) {
    mNoWayAction(unit, *target);
  } else {
    unit.DoSomething();
  }
}

void StateFollow::changeToHold() {
  // The state is set before the hooks run, so they already see the new one; onInRangeChanged comes
  // first in both directions.
  state = MoveState::Hold;
  unit.SetActionStatus(UnitActionStatus::Idle);
  moveAI.Pause();
  onInRangeChanged();
  onChangedToHold();
}

void StateFollow::changeToMove() {
  state = MoveState::Move;
  unit.SetActionStatus(UnitActionStatus::Move);
  moveAI.FindPath(*target);
  onInRangeChanged();
  onChangedToMove();
}

void StateFollow::Disposing() {
  State::Disposing();
  // Releases whatever the callback has captured.
  mNoWayAction = nullptr;
}

StateFollowZoneObject::StateFollowZoneObject(InstanceUnit& owner, InstanceZoneObject& followed, bool beginInMinRange)
    : StateFollow(owner, followed, beginInMinRange) {}

InstanceZoneObject& StateFollowZoneObject::TargetObject() const {
  // The cast holds because the constructor takes an InstanceZoneObject and the target is never
  // exchanged.
  return static_cast<InstanceZoneObject&>(Target());
}

bool StateFollowZoneObject::IsActive() const {
  return TargetObject().Enable();
}

StateFollowObject::StateFollowObject(InstanceUnit& owner, InstanceZoneObject& followed)
    : StateFollowZoneObject(owner, followed, true) {
  // With a followed body of 1 and an own one of 0.5, it stops at 2 and sets out again beyond 4.
  min_distance = followed.BodySize() + 2 * owner.BodyBlockSize();
  max_distance = 2 * min_distance;
}

StateFollowAndGuard::StateFollowAndGuard(InstanceUnit& owner, InstanceUnit& guarded, float minDistance,
                                         float maxDistance)
    : StateFollowZoneObject(owner, guarded, true) {
  // Distances too small for the bodies are raised. With a guarded body of 1 and an own one of 0.5
  // the least is 2, so a request for 1 and 1.5 gives 2 and 2.
  min_distance = std::max(minDistance, guarded.BodyBlockSize() + 2 * owner.BodyBlockSize());
  max_distance = std::max(maxDistance, min_distance);
}

InstanceUnit& StateFollowAndGuard::TargetUnit() const {
  return static_cast<InstanceUnit&>(Target());
}

StateFollowAndPickObject::StateFollowAndPickObject(InstanceUnit& owner, InstanceZoneObject& object, int32_t timeMS,
                                                   OnPickDone done, Text shown)
    : StateFollowZoneObject(owner, object, false),
      pickTimeMS(timeMS),
      doneEvent(std::move(done)),
      status(std::move(shown)) {
  min_distance = owner.BodyBlockSize();
  max_distance = min_distance + object.BodyBlockSize();
}

void StateFollowAndPickObject::onUpdateFollowed() {
  unit.StartPickProgressObject(TargetObject(), pickTimeMS, doneEvent, status);
}

StateFollowAndPickItem::StateFollowAndPickItem(InstanceUnit& owner, InstanceItem& item)
    : StateFollowZoneObject(owner, item, false) {
  min_distance = owner.BodyBlockSize();
  max_distance = min_distance + item.BodyBlockSize();
}

InstanceItem& StateFollowAndPickItem::TargetItem() const {
  return static_cast<InstanceItem&>(Target());
}

// Another state than these two has interrupted it.
bool StateFollowAndPickItem::IsInVain() const {
  const bool isThere = unit.States().CurrentIs(StateKind::Pick) || unit.States().CurrentState() == this;
  // Before the first attempt the remembered count is empty, which equals no number, so the result
  // is false.
  return isThere && times_before_ == TargetItem().PickTimes();
}

void StateFollowAndPickItem::onStart() {
  // A state that starts again must not be judged by the count from an earlier attempt.
  times_before_.reset();
  StateFollowZoneObject::onStart();
}

void StateFollowAndPickItem::onUpdateFollowed() {
  // Taken before the attempt, so that a pick which changes the count can be told from one that
  // left it as it was.
  times_before_ = TargetItem().PickTimes();
  if (!TargetItem().PickItem(unit)) unit.DoSomething();
}

}  // namespace QuarnCore::Game3D::Host
