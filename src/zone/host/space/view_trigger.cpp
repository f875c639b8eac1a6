/*
 * Runs the look of a trigger: LookUpdate places the shape and decides whether a look is due, Check
 * drops those who no longer belong and then takes in newcomers. Every report can run foreign code
 * that changes the list or disposes the trigger, so the loops read their state anew. The list is
 * changed before a report, and a listener thus sees the new state.
 */
#include "zone/host/space/view_trigger.h"

#include <algorithm>

#include "zone/data/settings/config.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

ViewTrigger::ViewTrigger(InstanceZone& zone) : zone_(zone), mCheckRate(zone.CFG().AI_VIEW_TRIGGER_CHECK_TIME_MS) {}
ViewTrigger::~ViewTrigger() = default;

void ViewTrigger::Disposing() {
  // The list is emptied directly, so disposal reports nobody as leaving. Being disabled also makes
  // a later AddViewed do nothing.
  mEnable = false;
  mViewd.Clear();
  ClearAll(OnObjectEnterView, OnObjectLeaveView, OnSelect);
}

void ViewTrigger::SetEnable(bool enable) {
  if (enable == mEnable || IsDisposed()) return;
  mEnable = enable;
  // Also needed when enabling: a look that was under way when a listener disabled the trigger may
  // have added units afterwards.
  ClearViewd();
}

void ViewTrigger::LookUpdate(const Vector3& pos) {
  MoveTo(pos);
  // When enabled, the timer stands first in the condition, so it advances at every step and not
  // just when nothing near has changed.
  if (!mEnable) {
    ClearViewd();
  } else if (mCheckRate.Update(zone_.UpdateIntervalMS()) || IsNearChanged()) {
    Check();
  }
}

void ViewTrigger::Check() {
  // Leavers go first, which makes room for newcomers in the same look. With a maximum of 2 and A
  // and B in view, A can leave and C enter at once. Selection is asked again, so a changed answer
  // also removes a unit.
  ClearViewd([this](InstanceUnit& unit) { return !unit.Enable() || !onSelect(unit) || !TestInView(unit); });
  // Gathered before any unit is reported as entering, so a listener that moves units between cells
  // doesn't disturb this walk.
  const auto near = zone_.ObjectPool().AllocList<InstanceUnit*>();
  CollectNear(*near);
  for (InstanceUnit* unit : *near) {
    if (IsDisposed() || mViewd.Count() >= mMaxViewd) return;
    // Selection comes last, so in this loop listeners are asked only about units inside the shape
    // that are not yet in view.
    if (!unit->Enable() || !TestInView(*unit) || IsViewed(*unit) || !onSelect(*unit)) continue;
    mViewd.Add(Hold(*unit));
    onObjectEnterView(*unit);
  }
}

void ViewTrigger::ClearViewd() {
  while (mViewd.Count() > 0) {
    const int32_t last = mViewd.Count() - 1;
    // Keeps the unit alive through its report, after the list has let go of it.
    const Ref<InstanceUnit> leaving = std::move(mViewd[last]);
    mViewd.RemoveAt(last);
    onObjectLeaveView(*leaving);
  }
}

// Any report may change the list.
void ViewTrigger::ClearViewd(FunctionRef<bool(InstanceUnit&)> leaves) {
  // Runs backwards and cuts the index to the present count. If reports shrink the list to 3 while
  // the index is 5, the next unit is the one at 2.
  for (int32_t index = mViewd.Count(); (index = std::min(index, mViewd.Count())) > 0;) {
    InstanceUnit& unit = *mViewd[--index];
    if (!leaves(unit)) continue;
    const Ref<InstanceUnit> leaving = Hold(unit);
    // The test may itself have led a listener to take the unit out. Remove then fails, and no
    // second leave is reported.
    if (mViewd.Remove(leaving)) onObjectLeaveView(unit);
  }
}

void ViewTrigger::AddViewed(InstanceUnit& unit) {
  if (mEnable) mViewd.Add(Hold(unit));
}

void ViewTrigger::ForgetViewed(InstanceUnit& unit) {
  mViewd.Remove(Hold(unit));
}

bool ViewTrigger::IsViewed(const InstanceUnit& unit) const {
  return std::any_of(mViewd.begin(), mViewd.end(), [&](const auto& seen) { return seen.get() == &unit; });
}

InstanceUnit* ViewTrigger::GetRandomViewed(IRandom& random) const {
  return CUtils::GetRandomInArray(random, mViewd).get();
}

void ViewTrigger::GetRandomViewedList(IRandom& random, UnitList& ret) const {
  // Appends without emptying `ret` first.
  for (const auto& unit : mViewd) ret.Add(unit.get());
  CUtils::RandomList(random, ret);
}

InstanceUnit* ViewTrigger::ForEachViewd(FunctionRef<bool(InstanceUnit&)> predicate) const {
  for (int32_t index = 0; index < mViewd.Count(); ++index) {
    if (InstanceUnit* unit = mViewd[index].get(); predicate(*unit)) return unit;
  }
  return nullptr;
}

bool ViewTrigger::onSelect(InstanceUnit& unit) {
  // A refusal by the listener is final and the event isn't asked. Without an answer from the event
  // the unit is accepted.
  return (!mViewListener || mViewListener->Select(*this, unit)) && OnSelect(*this, unit).value_or(true);
}

void ViewTrigger::onObjectEnterView(InstanceUnit& unit) {
  if (mViewListener) mViewListener->OnObjectEnterView(*this, unit);
  OnObjectEnterView(*this, unit);
}

void ViewTrigger::onObjectLeaveView(InstanceUnit& unit) {
  if (mViewListener) mViewListener->OnObjectLeaveView(*this, unit);
  OnObjectLeaveView(*this, unit);
}

}  // namespace QuarnCore::Game3D::Host
