/*
 * Steps one launch through its actions. Start picks the stretch of the skill's queue to play and
 * the total length, and nextAction takes the next action from it with its key frames, length and
 * flags. onUpdate moves the clocks, runs the frames that are due and drops an action whose time is
 * up. A change event from the simulation can push the launch on early.
 */
#include "zone/mirror/unit/skill_action.h"

#include "core/numbers/numbers.h"
#include "core/pools/collection_pool.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Game3D::Slave {

template <class Flags>
void ISkillAction::TakeFlags(const Flags& from) {
  IsControlMoveable = from.IsControlMoveable;
  IsControlFaceable = from.IsControlFaceable;
  IsCancelableBySkill = from.IsCancelableBySkill;
  IsCancelableByMove = from.IsCancelable;
  IsNoneBlock = from.IsNoneBlock;
  IsNoneTouch = from.IsNoneTouch;
  IsFaceToTarget = from.IsFaceToTarget;
}

bool ISkillAction::HasOwnTimes() const {
  return launch_event && launch_event->action_time_array && launch_event->action_time_array->Length() > 0;
}

Ref<Array<int32_t>> ISkillAction::ActionTimeArray() const {
  if (HasOwnTimes()) return launch_event->action_time_array;
  if (launch_event && SkillData()->IsSingleAction) return New<Array<int32_t>>(Array<int32_t>{total_time_ms});
  return SkillData()->ActionQueueTimeArray();
}

void ISkillAction::Start(const Ref<Zone::UnitLaunchSkillEvent>& e, int32_t firstIndex) {
  const Zone::SkillTemplate& skill = *SkillData();
  launch_event = e;
  // A single-action skill plays only the action named: index 2 gives the stretch from 2 up to 3.
  // Other skills play the queue from 0 to its end.
  queued_ = skill.IsSingleAction ? e->action_index : 0;
  queue_end_ = skill.IsSingleAction ? queued_ + 1 : skill.ActionQueue->Count();
  total_time_ms = HasOwnTimes()          ? e->TotalActionTimeMS()
                  : skill.IsSingleAction ? (*skill.ActionQueue)[queued_]->TotalTimeMS
                                         : skill.ActionQueueTimeMS();
  current_action_index = firstIndex;
  nextAction(firstIndex);
}

void ISkillAction::Finish() {
  is_done = true;
  total_pass_time = total_time_ms;
}

bool ISkillAction::nextAction(int32_t index) {
  current_action = queued_ < queue_end_ ? (*SkillData()->ActionQueue)[queued_++] : nullptr;
  if (!current_action) return false;
  current_action_index = index;
  current_pass_time = 0;
  if (current_action->KeyFrames) current_frames.AddRange(current_action->KeyFrames);
  if (!HasOwnTimes()) {
    current_action_total_time = current_action->TotalTimeMS;
  } else if (SkillData()->IsSingleAction) {
    // One action is the whole launch here, so the launch's total is its length and the index is
    // not looked up in the event's times.
    current_action_total_time = total_time_ms;
  } else if (index < launch_event->action_time_array->Length()) {
    current_action_total_time = (*launch_event->action_time_array)[index];
  }
  TakeFlags(*current_action);
  return true;
}

void ISkillAction::doKeyFrame(const Zone::UnitActionData::KeyFrame& kf) {
  if (kf.ChangeStatus) TakeFlags(*kf.ChangeStatus);
}

void ISkillAction::onUpdate(int32_t intervalMS) {
  const Ref<ISkillAction> self = shared_from_this();  // a subscriber may make the unit drop it
  // Cut to whole milliseconds: at speed 1.5 a tick of 33 gives 49. In 64 bits the sums below
  // cannot overflow before they are clamped.
  const int64_t step = TruncateToInt(ActionSpeed() * static_cast<float>(intervalMS));
  total_pass_time = std::min(ClampToInt(total_pass_time + step), total_time_ms);
  current_pass_time = ClampToInt(current_pass_time + step);
  // nextAction sets current_pass_time back to 0, so a new action starts at its beginning and does
  // not take this tick's step.
  if (!current_action && nextAction(current_action_index + 1)) {
    owner_.invokeSkillActionStart(self);
    // A subscriber may have stopped or replaced this launch, which must then do no more.
    if (owner_.CurrentSkillAction() != self) return;
  }
  if (!current_action) return Finish();

  if (current_frames.Count() > 0) {
    const auto due = owner_.ObjectPool().AllocList<Ref<Zone::UnitActionData::KeyFrame>>();
    current_frames.PopKeyFrames(current_pass_time, *due);
    for (const auto& frame : *due) doKeyFrame(*frame);
  }
  StepAction(intervalMS);
  if (current_pass_time < current_action_total_time) return;
  current_action = nullptr;
  if (queued_ == queue_end_) Finish();
}

void ISkillAction::onUnitSkillActionChangeEvent(const Zone::UnitSkillActionChangeEvent& evt) {
  // From 0 to an event of 2 it passes through 1 without announcing it. An event at or behind the
  // present index moves nothing, but the action is announced again.
  while (current_action_index < evt.ActionIndex) {
    if (!nextAction(current_action_index + 1)) return Finish();
  }
  if (!is_done) owner_.invokeSkillActionStart(shared_from_this());
}

}  // namespace QuarnCore::Game3D::Slave
