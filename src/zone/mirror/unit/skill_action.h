#pragma once

#include "zone/data/helpers/popup_key_frames.h"
#include "zone/data/templates/unit_action_data.h"
#include "zone/mirror/unit/skill_state.h"

namespace QuarnCore::Game3D::Slave {

// One launch of a skill as the client plays it: its actions one after the other, on a local clock. Between two actions
// lies one tick without any. It is stepped only while its unit lives.
class ISkillAction : public std::enable_shared_from_this<ISkillAction> {
 public:
  virtual ~ISkillAction() = default;

  // What the present action, or its last key frame, allows.
  bool IsControlMoveable = false;
  bool IsControlFaceable = false;
  bool IsCancelableBySkill = false;
  bool IsCancelableByMove = false;
  bool IsNoneBlock = false;
  bool IsNoneTouch = false;
  bool IsFaceToTarget = false;

  const Ref<SkillState>& State() const { return state_; }
  const Ref<Zone::SkillTemplate>& SkillData() const { return state_->Data; }
  const Ref<Zone::UnitLaunchSkillEvent>& LaunchEvent() const { return launch_event; }
  bool IsDone() const { return is_done; }
  float ActionSpeed() const { return launch_event ? launch_event->action_speed : 1; }
  uint8_t ActionStepIndex() const { return launch_event ? launch_event->action_index : 0; }
  // The length of each action of this launch.
  Ref<Array<int32_t>> ActionTimeArray() const;
  int32_t TotalTimeMS() const { return total_time_ms; }
  float ExpirePercent() const { return ShareOf(total_pass_time, total_time_ms); }
  int32_t CurrentActionIndex() const { return current_action_index; }
  // None between two actions.
  const Ref<Zone::UnitActionData>& CurrentAction() const { return current_action; }
  Text CurrentActionName() const { return current_action ? current_action->ActionName : std::nullopt; }

  // Of a single-action skill, the event names an action that the skill has.
  virtual void onLaunch(const Ref<Zone::UnitLaunchSkillEvent>& e) = 0;
  // Skips ahead to where the simulation is.
  void onUnitSkillActionChangeEvent(const Zone::UnitSkillActionChangeEvent& evt);
  void onUpdate(int32_t intervalMS);
  virtual void onStop() { Finish(); }

 protected:
  ISkillAction(LayerUnit& owner, Ref<SkillState> state) : owner_(owner), state_(std::move(state)) {}

  // Queues the actions of the launch and begins the first, which counts as number `firstIndex`.
  void Start(const Ref<Zone::UnitLaunchSkillEvent>& e, int32_t firstIndex);
  void Finish();
  // False when none is left.
  virtual bool nextAction(int32_t index);
  virtual void doKeyFrame(const Zone::UnitActionData::KeyFrame& kf);
  // Once a tick while an action plays, after its key frames.
  virtual void StepAction(int32_t /*intervalMS*/) {}

 private:
  // Of an action or a key frame's change of status.
  template <class Flags>
  void TakeFlags(const Flags& from);
  bool HasOwnTimes() const;

  LayerUnit& owner_;
  const Ref<SkillState> state_;
  Ref<Zone::UnitLaunchSkillEvent> launch_event;
  Ref<Zone::UnitActionData> current_action;
  GameData::Helper::PopupKeyFrames<Zone::UnitActionData::KeyFrame> current_frames;
  int32_t queued_ = 0;     // the place in the skill's actions of the next to play
  int32_t queue_end_ = 0;  // and behind the last
  int32_t current_action_index = 0;
  int32_t current_pass_time = 0;
  int32_t current_action_total_time = 0;
  int32_t total_pass_time = 0;
  int32_t total_time_ms = 0;
  bool is_done = false;
};

// That of a unit which the simulation moves.
class UnitSkillAction : public ISkillAction {
 public:
  UnitSkillAction(LayerUnit& actor, Ref<SkillState> state) : ISkillAction(actor, std::move(state)) {}

  void onLaunch(const Ref<Zone::UnitLaunchSkillEvent>& e) override { Start(e, e->action_index); }
};

}  // namespace QuarnCore::Game3D::Slave
