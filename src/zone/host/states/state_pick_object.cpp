/*
 * Keeps a unit busy with an object until a timer runs out, then asks a callback whether the work
 * counts. onUpdate drives it: a lost target or a finished timer sets mIsDone, and the same update
 * hands the unit on through DoSomething. mIsDone also opens onBlock to the idle state, so it has
 * to be set before the unit is asked to idle.
 */
#include "zone/host/states/state_pick_object.h"

#include "zone/data/messages/events/item_events.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

StatePickObject::StatePickObject(InstanceUnit& owner, InstanceZoneObject& object, int32_t timeMS, Text status,
                                 OnPickDone done, OnPickBlock block)
    : State(owner),
      mTimer(timeMS),
      mPickable(Hold(object)),
      mStatus(std::move(status)),
      mOnDone(std::move(done)),
      mOnBlock(std::move(block)) {
  MarkKind(StateKind::Pick);
}

bool StatePickObject::onBlock(State& newState) {
  if (Force) return false;
  const bool idle = newState.Is(StateKind::Idle);
  if (idle && !mIsDone) return false;
  // A reason that is already there stays, so the name of the next state doesn't replace what Stop
  // or the target check gave.
  if (!idle && !mStopReason) mStopReason = std::string(newState.ClassName());
  if (mOnBlock) mOnBlock(unit, *mPickable);
  return !idle || mIsDone;
}

void StatePickObject::Stop(Text reason) {
  mStopReason = std::move(reason);
  mIsDone = true;
}

void StatePickObject::onStart() {
  unit.SetActionStatus(UnitActionStatus::Pick);
  Announce();
}

void StatePickObject::Announce() {
  unit.PostEvent(New<Zone::UnitStartPickObjectEvent>(unit.ID(), mTimer.TotalTimeMS(), mPickable->ID(), mStatus));
}

void StatePickObject::onUpdate() {
  if (!mPickable->Enable() || (mCheckTargetActive && mCheckTargetActive(unit, *mPickable, mStopReason))) {
    mIsDone = true;
  } else if (!mIsDone) {
    Work();
  }
  if (!mIsDone) return;
  unit.SetActionStatus(UnitActionStatus::Idle);
  unit.DoSomething();
}

void StatePickObject::Work() {
  if (!mTimer.Update(zone.UpdateIntervalMS())) return;
  // Set before the callback, so that idling from inside it passes onBlock. A false answer takes it
  // back and the whole time runs again.
  mIsDone = true;
  if (!mOnDone || mOnDone(unit, *mPickable)) return;
  mIsDone = false;
  mTimer.Reset();
  Announce();
}

void StatePickObject::onStop() {
  unit.PostEvent(New<Zone::UnitStopPickObjectEvent>(unit.ID(), mStopReason));
  mOnDone = nullptr;
  mCheckTargetActive = nullptr;
}

void StatePickObject::Disposing() {
  State::Disposing();
  mOnDone = nullptr;
  mOnBlock = nullptr;
  mCheckTargetActive = nullptr;
}

}  // namespace QuarnCore::Game3D::Host
