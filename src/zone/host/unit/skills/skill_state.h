#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "zone/data/state/skill_active_state.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::GameData::Zone {
struct PlayerSkillTimeChangedEvent;
}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::Game3D::Host {

// At whom and where a skill is launched.
struct LaunchSkillParam {
  LaunchSkillParam() = default;
  explicit LaunchSkillParam(uint32_t targetUnitID, std::optional<Vector3> targetPos = std::nullopt,
                            bool autoFocusNearTarget = false)
      : TargetUnitID(targetUnitID), SpellTargetPos(targetPos), AutoFocusNearTarget(autoFocusNearTarget) {}

  uint32_t TargetUnitID = 0;
  std::optional<Vector3> SpellTargetPos;
  bool AutoFocusNearTarget = false;
  int32_t SkillID = 0;
  int32_t SkillLv = 1;
  std::vector<uint32_t> TargetUnitIDs;
  bool IsGroup = false;
};

// One skill of a unit: its cooldown, the step of its combo, and whether it is active. A new one is ready.
class SkillState : public std::enable_shared_from_this<SkillState> {
 public:
  using SkillActiveState = Data::SkillActiveState;

  SkillState(InstanceUnit& owner, Ref<SkillTemplate> data, Ref<Zone::LaunchSkill> launch);
  virtual ~SkillState();

  Any Tag;  // free for the game

  const Ref<SkillTemplate>& Data() const { return data_; }
  const Ref<Zone::LaunchSkill>& LaunchSkill() const { return launch_; }
  InstanceUnit& Owner() const { return *owner_; }
  int32_t ID() const { return data_->ID; }

  SkillActiveState ActiveState() const { return current_state; }
  bool IsActive() const {
    return current_state == SkillActiveState::Active || current_state == SkillActiveState::ActiveAndHide;
  }
  bool IsPauseOnDeactive() const { return current_state == SkillActiveState::DeactiveAndPause; }
  // True when that changed it.
  bool TrySetActive(SkillActiveState state);

  // Whether the unit launches it by itself at such targets, when it is ready.
  bool IsAutomaticFor(CastTarget expectTarget) const;
  // Whether it could be launched now: active, affordable and ready.
  virtual bool TryLaunch() const;
  // Ready: not cooling down, or for one that cools down with its actions, not held by them.
  bool IsDone() const;
  // Without a target, true unless the attack is on a `single` one.
  bool checkTargetRange(const InstanceUnit* target, bool single) const;

  // ---- The cooldown ----

  bool IsCD() const { return is_cd; }
  int32_t PassTime() const { return pass_time; }
  int32_t TotalCDTime() const { return total_cd_time; }
  void Update(int32_t intervalMS);
  // For a total below 1, its own.
  void StartCD(int32_t totalMS);
  // It is over with the next update.
  void ClearCD() { pass_time = total_cd_time; }
  // These three leave alone a cooldown that runs with the actions.
  void DecreaseSkillCD(int32_t timeMS);
  void DecreaseSkillCD_Pct(float fraction);
  void SetPassTime(int32_t timeMS);
  // How far it is, for the client, and telling it that.
  Ref<Zone::PlayerSkillTimeChangedEvent> GetTime() const;
  void PostTime() const;
  // What is taken off every total.
  int32_t GetDecreaseTotalTimeMS() const { return decrease_total_timems; }
  void SetDecreaseTotalTimeMS(int32_t timeMS) { decrease_total_timems = timeMS; }

  // ---- The actions ----

  float ActionSpeed() const { return action_speed; }
  void SetFastActionRate(float rate);
  // Which one of a combo was launched last.
  uint8_t ActionIndex() const { return action_step; }
  void SetActionIndex(uint8_t index) { action_step = index; }
  void SetActionIndex(uint8_t index, bool advanceWithoutCoolDown);
  void SetAutoIncreaseActionIndex(bool advance) { auto_increase_action_step = advance; }
  void ClearActionIndex() { action_step = 0; }
  uint8_t NextAction();

  // The state that performs it, between these two.
  Ref<StateSkill> State() const { return state.lock(); }
  void Launch(StateSkill& performer);
  void Stop();

 private:
  int32_t ActionTimeMS() const;
  int32_t Shortened(int32_t totalMS) const;

  const Ref<InstanceUnit> owner_;
  const Ref<SkillTemplate> data_;
  const Ref<Zone::LaunchSkill> launch_;
  WeakRef<StateSkill> state;
  int32_t total_cd_time;
  int32_t decrease_total_timems = 0;
  int32_t pass_time = INT32_MAX / 2;
  int32_t stop_time = 0;
  float action_speed;
  SkillActiveState current_state = SkillActiveState::Active;
  uint8_t action_step = 0;
  bool auto_increase_action_step = true;
  bool increase_action_step_without_cool_down = false;
  bool is_cd = false;
};

}  // namespace QuarnCore::Game3D::Host
