/*
 * Runs the cooldown and the combo of one skill on a clock, pass_time, that counts up from the last
 * launch or restart. Launch binds the performing state and sets the clock to zero, Update moves it
 * on and ends a timed cooldown once the total is reached, and Stop notes when the performer ended.
 * A skill that cools down with its actions asks its performer instead whether it is ready.
 * NextAction reads the same clock to decide whether a combo continues.
 */
#include "zone/host/unit/skills/skill_state.h"

#include <algorithm>

#include "zone/data/messages/events/player_events.h"
#include "zone/host/combat/collider.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// The parameter is moved from before the total and the speed are worked out, so these read data_,
// which has to stay declared ahead of them.
SkillState::SkillState(InstanceUnit& owner, Ref<SkillTemplate> data, Ref<Zone::LaunchSkill> launch)
    : owner_(Hold(owner)),
      data_(std::move(data)),
      launch_(std::move(launch)),
      total_cd_time(data_->ToUnitSkillTotalTime(owner.FastCastRate())),
      action_speed(data_->ActionSpeedRate + owner.SkillActionSpeedRate()) {}

SkillState::~SkillState() = default;

bool SkillState::TrySetActive(SkillActiveState active) {
  if (std::exchange(current_state, active) == active) return false;
  Owner().Skills().MarkActivesChanged();
  return true;
}

bool SkillState::IsAutomaticFor(CastTarget expectTarget) const {
  return IsActive() && launch_->AutoLaunch && data_->ExpectTarget == expectTarget;
}

bool SkillState::TryLaunch() const {
  const InstanceUnit& unit = Owner();
  const SkillTemplate& skill = *data_;
  if (!IsActive() || !IsDone() || unit.CurrentMP() < skill.CostMP || unit.CurrentHP() < skill.CostHP) return false;
  // Without mana its percentage is not a number, which is not below any cost.
  return !(unit.CurrentHP_Pct() < skill.CostHP_Pct) && !(unit.CurrentMP_Pct() < skill.CostMP_Pct);
}

bool SkillState::IsDone() const {
  if (!data_->IsCoolDownWithAction) return !is_cd;
  const Ref<StateSkill> performer = State();
  return !performer || performer->IsDone() || performer->IsCancelableBySkill();
}

bool SkillState::checkTargetRange(const InstanceUnit* target, bool single) const {
  if (!target) return !single;
  return !data_->AttackMustBeInRange || Collider::Cylinder_Touch_HitBody(*target, Owner().Caster().ReachOf(*data_));
}

// ---- The cooldown ----

void SkillState::Update(int32_t intervalMS) {
  if (IsPauseOnDeactive()) return;
  // The clock runs on past the total while the skill is idle, so the sum is clamped instead of
  // overflowing.
  pass_time = ClampToInt(int64_t{pass_time} + intervalMS);
  if (is_cd && pass_time >= total_cd_time && !data_->IsCoolDownWithAction) {
    is_cd = false;
    stop_time = pass_time;
  }
}

int32_t SkillState::Shortened(int32_t totalMS) const {
  return std::max(0, ClampToInt(int64_t{totalMS} - decrease_total_timems));
}

Ref<Zone::PlayerSkillTimeChangedEvent> SkillState::GetTime() const {
  return New<Zone::PlayerSkillTimeChangedEvent>(Owner().ID(), ID(), pass_time, total_cd_time);
}

void SkillState::PostTime() const {
  Owner().PostEvent(GetTime());
}

void SkillState::StartCD(int32_t totalMS) {
  // A total from the caller counts in full, while the skill's own is shortened: with 5000 of its
  // own and 1000 taken off, StartCD(0) runs 4000 but StartCD(3000) runs 3000.
  total_cd_time = totalMS > 0 ? totalMS : Shortened(data_->ToUnitSkillTotalTime(Owner().FastCastRate()));
  pass_time = 0;
  is_cd = true;
  PostTime();
}

void SkillState::DecreaseSkillCD(int32_t timeMS) {
  if (!data_->IsCoolDownWithAction) pass_time = ClampToInt(int64_t{pass_time} + timeMS);
}

void SkillState::DecreaseSkillCD_Pct(float fraction) {
  // A share of the whole total, not of what is left: at 4000 of 8000, a fraction of 0.25 adds 2000
  // and leaves 2000.
  DecreaseSkillCD(TruncateToInt(static_cast<float>(total_cd_time) * fraction));
}

void SkillState::SetPassTime(int32_t timeMS) {
  if (data_->IsCoolDownWithAction || timeMS == pass_time) return;
  pass_time = timeMS;
  PostTime();
  if (pass_time < total_cd_time) is_cd = true;
}

// ---- The actions ----

void SkillState::SetFastActionRate(float rate) {
  action_speed = std::max(0.0f, data_->ActionSpeedRate + rate + Owner().SkillActionSpeedRate());
}

void SkillState::SetActionIndex(uint8_t index, bool advanceWithoutCoolDown) {
  action_step = index;
  increase_action_step_without_cool_down = advanceWithoutCoolDown;
}

int32_t SkillState::ActionTimeMS() const {
  const auto& actions = *data_->ActionQueue;
  if (!data_->IsSingleAction) return data_->ActionQueueTimeMS();
  return actions.Count() > 0 ? actions[action_step % actions.Count()]->TotalTimeMS : 0;
}

// A combo goes on when the next launch comes soon enough after the last.
uint8_t SkillState::NextAction() {
  if (!data_->IsSingleAction || !auto_increase_action_step) return action_step;
  const int64_t window = data_->SingleActionCoolDownMS;
  const int32_t reference = data_->IsCoolDownWithAction ? ActionTimeMS() : total_cd_time;
  // The exchange stands first so that the flag is used up by this one launch. With a window of 500
  // and a total of 1000, a launch at 1400 goes on, since 1400 < 1500; one at 2200 does so only if
  // the last stop was after 1700.
  const bool goesOn = std::exchange(increase_action_step_without_cool_down, false) ||
                      int64_t{pass_time} - stop_time < window || pass_time < window + reference;
  const int32_t count = data_->ActionQueue->Count();
  action_step = !goesOn ? 0 : static_cast<uint8_t>(count > 0 ? (action_step + 1) % count : action_step + 1);
  return action_step;
}

void SkillState::Launch(StateSkill& performer) {
  // Has to come first: it judges the combo by the old clock and total, and the new total may
  // depend on the step it picks.
  NextAction();
  state = StaticCast<StateSkill>(performer.shared_from_this());
  pass_time = 0;
  is_cd = true;
  total_cd_time =
      Shortened(data_->IsCoolDownWithAction ? ActionTimeMS() : data_->ToUnitSkillTotalTime(Owner().FastCastRate()));
}

void SkillState::Stop() {
  // The combo window is also measured from here. A timed cooldown is not ended by this and runs on
  // in Update.
  stop_time = pass_time;
  state.reset();
  if (data_->IsCoolDownWithAction) is_cd = false;
}

}  // namespace QuarnCore::Game3D::Host
