/*
 * Chases a victim and attacks it, on top of the walking and standing of StateFollow. Each update
 * first settles which skill to use and takes both distances from it, then counts how long the unit
 * has been walking within the larger range, and only then runs the base update. While standing,
 * onUpdateFollowed checks the victim, tries to launch, and may step back. The step back runs as
 * another state, whose end callback enters this same object again.
 */
#include "zone/host/states/follow/state_follow_and_attack.h"

#include <algorithm>

#include "zone/data/settings/config.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

StateFollowAndAttack::StateFollowAndAttack(InstanceUnit& owner, InstanceUnit& victim, CastTarget expected,
                                           bool autoFocus)
    : StateFollow(owner, victim, false), IsAutoFocusNearTarget(autoFocus), expectTarget(expected) {
  MarkKind(StateKind::Chase);
  // The victim becomes the unit's current target on construction, before the state has started.
  owner.SetCurrentTargetID(victim.ID());
  SetStartMoveHoldTimeMS(zone.CFG().AI_FOLLOW_AND_ATTACK_HOLD_TIME_MS);
}

InstanceUnit& StateFollowAndAttack::TargetUnit() const {
  return static_cast<InstanceUnit&>(Target());
}

bool StateFollowAndAttack::IsActive() const {
  // Once onUpdateFollowed finds the victim not attackable, this turns false, and the next update
  // leaves the decision to the unit.
  return can_attack && TargetUnit().IsActive();
}

void StateFollowAndAttack::Expect(SkillState* skill) {
  // The same skill again must not clear passed_over_, or the chase would turn back to a skill that
  // has just failed to start.
  if (skill == launchSkill.get()) return;
  launchSkill = skill ? skill->shared_from_this() : nullptr;
  passed_over_ = false;
}

void StateFollowAndAttack::SetExpectSkillState(SkillState* skill) {
  Expect(skill);
  // Without a skill the former kind of target stays.
  if (skill) expectTarget = skill->Data()->ExpectTarget;
}

const SkillTemplate* StateFollowAndAttack::ExpectSkill() const {
  // Unlike ApproachSkill, this ignores passed_over_: it names the expected skill even while the
  // chase goes by the default one.
  const SkillState* skill = launchSkill ? launchSkill.get() : unit.Skills().DefaultSkillState();
  return skill ? skill->Data().get() : nullptr;
}

Ref<SkillState> StateFollowAndAttack::ApproachSkill() const {
  // The expected skill comes first, then the default one unless that is the one passed over. With
  // neither, the result is null and the bodies' sizes set the distances.
  if (launchSkill && !passed_over_) return launchSkill;
  SkillState* const base = unit.Skills().DefaultSkillState();
  return base && base != launchSkill.get() ? base->shared_from_this() : nullptr;
}

// Bodies in the air come down again.
bool StateFollowAndAttack::IsInReach() const {
  return !approach_ || unit.IsMidair() || TargetUnit().IsMidair() || approach_->checkTargetRange(&TargetUnit(), true);
}

void StateFollowAndAttack::onStart() {
  checkAdjustLaunchSkillTime.Reset(zone.CFG().AI_FOLLOW_AND_ATTACK_HOLD_TIME_MS);
  // Whatever is drawn here replaces a skill set before the start, even if nothing is found.
  Expect(unit.GetRandomLaunchableExpectSkill(expectTarget));
  // Needed besides Expect, which returns early when the same skill is drawn again.
  passed_over_ = false;
  StateFollow::onStart();
}

void StateFollowAndAttack::onUpdate() {
  // Must come before the range checks below, which use the distances and approach_ set here.
  if (IsActive()) resetMaxMinRange();
  // Patience runs only while the unit walks inside the larger range; standing or leaving that
  // range restarts it. At 100 ms an update, fifty such updates in a row use up the 5000 ms, and
  // then the larger range is enough to stop.
  if (FollowState() == MoveState::Move && CheckTargetInMaxRange()) {
    patience_.Update(zone.UpdateIntervalMS());
  } else {
    patience_.Reset();
  }
  StateFollow::onUpdate();
}

bool StateFollowAndAttack::CheckTargetInMinRange() const {
  return patience_.IsEnd() ? CheckTargetInMaxRange() : StateFollow::CheckTargetInMinRange() && IsInReach();
}

void StateFollowAndAttack::resetMaxMinRange() {
  const InstanceUnit& victim = TargetUnit();
  // The unit may have lost the skill since it was chosen.
  if (launchSkill && !unit.Skills().Has(*launchSkill)) Expect(nullptr);
  // A skill that can't be used on the victim is exchanged only if random ones are allowed; if no
  // other is found, it stays.
  if (!launchSkill || (IsLaunchRandomSkill && !launchSkill->checkTargetRange(&victim, false))) {
    SkillState* other = unit.GetRandomLaunchableExpectSkill(victim, expectTarget, AttackReason::Tracing, true);
    if (other) Expect(other);
  }
  approach_ = ApproachSkill();
  if (approach_) {
    const SkillCaster::FollowRange range = unit.GetFollowRange(victim, approach_->Data().get());
    min_distance = range.min;
    max_distance = range.max;
  } else {
    // With an own body of 0.5 and a victim's of 1, the smaller distance is 2. A hit size of 3
    // makes the larger one 3.5, while one of 1.2 would give 1.7 and is raised to 2.
    min_distance = 2 * unit.BodyBlockSize() + victim.BodyBlockSize();  // nobody gets closer than the sum of both
    max_distance = std::max(min_distance, unit.BodyBlockSize() + victim.BodyHitSize());
  }
}

void StateFollowAndAttack::onUpdateFollowed() {
  can_attack = zone.IsAttackable(unit, TargetUnit(), expectTarget, AttackReason::Tracing, ExpectSkill());
  if (!can_attack) return;
  unit.FaceTo(Target().Position());
  if (TryLaunchSkill()) return;
  // Only a skill that failed although the victim was in its range is passed over; the next update
  // then takes its distances from the default skill.
  passed_over_ = launchSkill && launchSkill->checkTargetRange(&TargetUnit(), true);
  if (const SkillTemplate* skill = ExpectSkill(); skill && skill->AttackKeepRange > 0) MaybeStepBack(*skill);
}

const SkillTemplate* StateFollowAndAttack::TryLaunchSkill() {
  if (!launchSkill) Expect(unit.GetRandomLaunchableExpectSkill(expectTarget));
  const LaunchSkillParam aim(TargetUnit().ID(), std::nullopt, IsAutoFocusNearTarget);
  const StateSkill* launched = unit.Caster().launchSkill(launchSkill.get(), aim);
  // A random skill is tried only after the expected one has not started.
  if (!launched && IsLaunchRandomSkill) launched = unit.launchRandomSkill(expectTarget, aim);
  return launched ? &launched->SkillData() : nullptr;
}

void StateFollowAndAttack::MaybeStepBack(const SkillTemplate& skill) {
  // An interval of 0 leaves the chance below to be drawn on each failed launch.
  if (checkAdjustLaunchSkillTime.IntervalTimeMS() != 0 && !checkAdjustLaunchSkillTime.Update(zone.UpdateIntervalMS()))
    return;
  if (!CUtils::RandomPercent(zone.RandomN(), zone.CFG().AI_FOLLOW_AND_ATTACK_ADJUST_ESCAPE_PCT)) return;
  // The captured shared pointer keeps this state alive while the step back is the current one;
  // with the bare this alone, the callback could reach a destroyed object.
  unit.Caster().StartAdjustLaunchSkill(
      skill, TargetUnit(), [this, kept = shared_from_this()](StateMove& move) { return OnEndAdjustKeepRange(move); });
}

bool StateFollowAndAttack::OnEndAdjustKeepRange(StateMove&) {
  unit.FaceTo(Target().Position());
  unit.changeState(shared_from_this());
  return true;
}

}  // namespace QuarnCore::Game3D::Host
