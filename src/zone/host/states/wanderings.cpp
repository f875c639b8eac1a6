/*
 * Moves a unit between random places until its time is up. The base class runs the loop, and the
 * derived classes differ in where FindTargetPos looks and which states onBlock lets in. The timer
 * is set in the constructor and onStart leaves it alone, so a wander that is started again has
 * only its remaining time.
 */
#include "zone/host/states/wanderings.h"

#include <cmath>

#include "zone/host/states/state_damage.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

StateWander::StateWander(InstanceUnit& owner, int32_t timeMS, UnitActionStatus shown)
    : State(owner), mExpire(timeMS), shown_(shown), mMoveAI(owner, false) {}

void StateWander::onStart() {
  mMoveAI.FindPath(FindTargetPos());
  unit.SetActionStatus(shown_);
}

void StateWander::onUpdate() {
  if (mExpire.Update(zone.UpdateIntervalMS())) return unit.DoSomething();
  mLastResult = mMoveAI.Update();
  if (mLastResult.HasFlag(RESULTS_MOVE_END)) mMoveAI.FindPath(FindTargetPos());
}

// The sign of the range is dropped: -5 searches as far as 5.
StateIdleMove::StateIdleMove(InstanceUnit& owner, const Vector3& centre, int32_t timeMS, float range)
    : StateWander(owner, timeMS, UnitActionStatus::Move), mOrginPos(centre), mRange(std::abs(range)) {}

const VoxelLayer* StateIdleMove::FindTargetPos() {
  return zone.Terrain().FindNearRandomMoveableNode(mOrginPos, mRange);
}

StateMoveNoneControllable::StateMoveNoneControllable(InstanceUnit& owner, int32_t timeMS, UnitActionStatus shown)
    : StateWander(owner, timeMS, shown) {
  MarkKind(StateKind::NoneControllable);
}

// A hit gets in at once but takes this state along as its follower, so the wander can go on
// afterwards. Otherwise it yields to death, a counter skill or the end of its time.
bool StateMoveNoneControllable::onBlock(State& newState) {
  if (auto* damage = newState.AsKind<StateDamage>()) {
    damage->SetNextNoneControllable(shared_from_this());
    return true;
  }
  return newState.Is(StateKind::Dead) || newState.IsCounterSkill() || mExpire.IsEnd();
}

StateEscape::StateEscape(InstanceUnit& owner, int32_t timeMS, float distance)
    : StateMoveNoneControllable(owner, timeMS, UnitActionStatus::Escape),
      mDistance(distance > 0 ? distance : owner.Info()->GuardRange) {}

const VoxelLayer* StateEscape::FindTargetPos() {
  return unit.FindNearRandomMoveableNode(mDistance);
}

const VoxelLayer* StateChaos::FindTargetPos() {
  return unit.FindNearRandomMoveableNode(unit.Info()->GuardRange);
}

}  // namespace QuarnCore::Game3D::Host
