/*
 * Runs a unit's countdown lines and tells the clients when one has switched on or off. Built-in
 * and registered lines share one group, so an index is enough to reach either. Update advances the
 * running lines and compares them with mMultiTimeLineSync, the last state sent.
 */
#include "zone/host/unit/unit_time_lines.h"

#include "zone/data/messages/events/unit_events.h"
#include "zone/host/states/life_states.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

// The built-in lines go in first and in order, so a Line value such as Stun is also that line's
// index in the group.
UnitTimeLines::UnitTimeLines(InstanceUnit& unit) : unit_(unit), mMultiTimeLineGroup(int32_t{kBuiltIn}) {
  for (MultiTimeLine& line : built_in_) mMultiTimeLineGroup.Add(&line);
}

// The new line's index is the count before it is added. A forward_list doesn't move its elements,
// so the pointers in the group stay good as more lines are registered.
MultiTimeLine& UnitTimeLines::RegistMultiTimeLine(int32_t& index) {
  index = mMultiTimeLineGroup.Count();
  mMultiTimeLineGroup.Add(&registered_.emplace_front());
  return registered_.front();
}

// The countdown is added whether or not the unit takes on the stun state.
UnitTimeLines::Countdown UnitTimeLines::SetStunTimeMS(int32_t timeMS) {
  unit_.changeState(New<StateStun>(unit_));
  return AddTimeLineTask(Stun, timeMS);
}

void UnitTimeLines::Update(int32_t intervalMS) {
  // A newly registered line makes the counts differ, so the list is sent again even if the line is
  // off.
  bool changed = mMultiTimeLineSync.Count() != mMultiTimeLineGroup.Count();
  for (int32_t index = mMultiTimeLineGroup.Count(); index-- > 0;) {
    MultiTimeLine& line = GetTimeLine(index);
    // Advancing comes before the comparison, so a line that runs out in this step is reported in
    // this step.
    if (line.Enable()) line.Update(intervalMS);
    changed = changed || line.Enable() != mMultiTimeLineSync[index];
  }
  if (!changed) return;
  mMultiTimeLineSync.Clear();
  for (const MultiTimeLine* line : mMultiTimeLineGroup) mMultiTimeLineSync.Add(line->Enable());
  unit_.PostEvent(DescribeLines());
}

Ref<Zone::UnitSyncMultiTimeLine> UnitTimeLines::DescribeLines() const {
  auto evt = New<Zone::UnitSyncMultiTimeLine>(unit_.ID());
  evt->timelines = New<ArrayList<bool>>(mMultiTimeLineSync);
  return evt;
}

Ref<Zone::UnitSyncMultiTimeLine> UnitTimeLines::GetSyncLines() const {
  return mMultiTimeLineSync.Contains(true) ? DescribeLines() : nullptr;
}

}  // namespace QuarnCore::Game3D::Host
