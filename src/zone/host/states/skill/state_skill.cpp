/*
 * Runs one launch of a skill from its chant to its end. onStart begins the chant or calls
 * beginLaunch, which picks the span of actions and starts the first. Each update then advances the
 * clock, fires key frames, turns and moves the unit, and goes on to the next action when the time
 * is up. When none is left, is_done is set and the unit is asked what to do; onStop cleans up,
 * however the state ended.
 */
#include "zone/host/states/skill/state_skill.h"

#include <algorithm>

#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/events/skill_events.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

// The order of the members in the class matters here, not the order of this list: ActionSpeed is
// read before `performed` is moved away, and targetUnit needs param to be filled already.
StateSkill::StateSkill(InstanceUnit& owner, Ref<SkillState> performed, LaunchSkillParam launch)
    : State(owner),
      ActionSpeed(performed->ActionSpeed()),
      skill(std::move(performed)),
      param(std::move(launch)),
      targetUnit(Hold(zone.Objects().GetUnit(param.TargetUnitID))) {
  MarkKind(StateKind::Skill);
  if (SkillData().ChantTimeMS > 0) {
    chantExpire.emplace(SkillData().ChantTimeMS);
    // Holds for the chant only; the first action's TakeStatus replaces it.
    Status.IsCancelableByMove = true;
  }
}

bool StateSkill::tryLaunch() {
  const auto& actions = *SkillData().ActionQueue;
  if (actions.Count() == 0 || !skill->checkTargetRange(TargetUnit(), false)) return false;
  // Only a charge that comes first needs its path beforehand. A later one without a path is
  // skipped when its turn comes.
  return !actions[0]->IsMoveToTarget || startMoveToTarget(*actions[0]);
}

bool StateSkill::CanBlockByNewSkill(const SkillTemplate& other) const {
  // Equal priorities do not interrupt: a running skill of 2 gives way to a 3, but not to another 2
  // unless the status allows it.
  return other.IsCounter || SkillData().ActionPriority < other.ActionPriority || Status.IsCancelableBySkill;
}

bool StateSkill::onBlock(State& newState) {
  // A chant, or a skill that is over, gives way to anything.
  if (IsChanting() || is_done) return true;
  const bool overruled = newState.Is(StateKind::Dead) || newState.Is(StateKind::Stun) || newState.Is(StateKind::Forced);
  if (overruled || newState.Is(StateKind::Damage)) {
    if (!overruled && Status.IsNoneBlock) return false;
    // The index is cleared as soon as the answer is yes, before the change itself. An
    // IsSingleAction skill picks its action by it.
    skill->ClearActionIndex();
    return true;
  }
  if (const auto* other = newState.AsKind<StateSkill>()) return CanBlockByNewSkill(other->SkillData());
  return Status.IsCancelableByMove;
}

void StateSkill::block(Ref<State> newState) {
  // Set before the change, so that onBlock agrees to the new state.
  const bool wasDone = std::exchange(is_done, true);
  if (newState) {
    unit.changeState(std::move(newState));
  } else if (!wasDone) {
    unit.DoSomething();
  }
}

void StateSkill::Finish() {
  is_done = true;
  unit.DoSomething();
}

void StateSkill::onStart() {
  unit.SetActionStatus(UnitActionStatus::Skill);
  if (IsChanting()) {
    unit.PostEvent(New<Zone::UnitChantSkillEvent>(unit.ID(), SkillData()));
  } else {
    beginLaunch();
  }
}

void StateSkill::onUpdate() {
  if (IsChanting() && !Chant()) return;
  // Asked again on each update until another state takes over.
  if (is_done) return unit.DoSomething();
  AdvanceClock();
  if (!current_action && !nextAction()) return Finish();
  // Taken before key frames and moves, as the start of this update's body hit.
  body_hited_last_pos = unit.Position();
  RunKeyFrames();
  if (Status.IsFaceToTarget) FaceTarget(*current_action);
  RunMoves(*current_action);
  // RunMoves may have skipped past the last action, hence the null test; the next update then
  // finishes. Time left over is not carried on: with updates of 33 ms at speed 1, an action of 500
  // ms ends at 528 and the next starts at 0.
  if (current_action && current_pass_time >= current_action->TotalTimeMS && !nextAction()) Finish();
}

// True when it is over and the actions have begun.
bool StateSkill::Chant() {
  // Checked on each update of the chant, so losing the target's range ends the skill before it
  // launches.
  if (!skill->checkTargetRange(TargetUnit(), false)) {
    Finish();
    return false;
  }
  if (!chantExpire->Update(zone.UpdateIntervalMS())) return false;
  beginLaunch();
  chantExpire.reset();
  return true;
}

// Less than a millisecond counts as one: the skill would never end.
void StateSkill::AdvanceClock() {
  const float stepMS = static_cast<float>(zone.UpdateIntervalMS()) * ActionSpeed;
  // Fractions are cut off: 33 ms at speed 1.5 is 49.5 and counts as 49. The sum is made in 64 bits
  // and clamped, so it can't wrap.
  current_pass_time = ClampToInt(int64_t{current_pass_time} + (stepMS > 0 && stepMS < 1 ? 1 : TruncateToInt(stepMS)));
}

void StateSkill::beginLaunch() {
  if (!unit.Skills().Has(*skill)) return Finish();  // a buff has come or gone since it was chosen
  skill->Launch(*this);
  const int32_t count = SkillData().ActionQueue->Count();
  next_action_ = SkillData().IsSingleAction ? skill->ActionIndex() : 0;
  // With three actions and index 1, a single-action skill runs [1, 2); otherwise it is [0, 3). An
  // index past the end gives an empty span, and nothing runs.
  end_action_ = SkillData().IsSingleAction ? std::min(next_action_ + 1, count) : count;

  unit.overLaunchSkill(*skill, *this);
  unit.OnLaunchSkill(unit, *skill);
  OnSkillLaunched(*this);
  OnSkillLaunched.Clear();

  if (unit.IsSkillControllableByServer()) {
    // Before the launch event is posted, so that the event names the target found here.
    FocusNearTarget(true);
  } else if (param.SpellTargetPos && !Status.IsControlFaceable) {
    unit.FaceTo(*param.SpellTargetPos);
    unit.SendForceFaceSync();
  }
  unit.PostEvent(New<Zone::UnitLaunchSkillEvent>(
      unit.ID(), SkillData(), skill->ActionIndex(), skill->TotalCDTime(), param.AutoFocusNearTarget,
      TargetUnit() != &unit ? param.SpellTargetPos : std::nullopt, ActionSpeed, targetUnit ? targetUnit->ID() : 0));
  // After the launch event, since skipping posts a change of action that belongs to this launch. A
  // charge at a target already touched is left out.
  if (nextAction() && current_action->IsMoveToTarget && TouchesTarget()) SkipToNextAction();
}

void StateSkill::FocusNearTarget(bool mayTurn) {
  // A target that is still active is kept. Otherwise the search replaces it, with none if nothing
  // is found.
  if (!param.AutoFocusNearTarget || (targetUnit && targetUnit->IsActive())) return;
  bool mustTurn = false;
  targetUnit = Hold(unit.Caster().getSkillAttackableFirstTarget(SkillData(), AttackReason::Look, mustTurn));
  if (mayTurn && mustTurn && OtherTarget()) unit.FaceTo(targetUnit->Position());
}

// Key frames that the last action left over fire by this one's clock.
bool StateSkill::nextAction() {
  // First, while none_block_ and the path still belong to the action that is ending.
  EndAction();
  // next_action_ is already one past the running action, which is why CurrentActionIndex subtracts
  // 1.
  current_action = next_action_ < end_action_ ? (*SkillData().ActionQueue)[next_action_++].get() : nullptr;
  if (!current_action) return false;
  const Action& action = *current_action;
  current_frames.AddRange(action.KeyFrames);
  current_pass_time = 0;
  TakeStatus(action);
  // Kept so that EndAction can take the protection away when the action is cut short.
  if (action.IsNoneBlock) none_block_ = unit.TimeLines().SetNoneBlockTimeMS(action.TotalTimeMS);

  if (action.IsMoveToTarget) {
    startMoveToTarget(action);
  } else if (action.IsJumpToTarget) {
    startJumpToTarget(action);
  } else if (unit.IsSkillControllableByServer()) {
    FocusNearTarget(TurnsAtOnce(action));
  }
  return true;
}

void StateSkill::EndAction() {
  StopMoves();
  unit.TimeLines().RemoveTimeLineTask(UnitTimeLines::NoneBlock, none_block_);
}

// Before its time, which the client can't foresee.
void StateSkill::SkipToNextAction() {
  if (!nextAction()) return;
  unit.PostEvent(New<Zone::UnitSkillActionChangeEvent>(unit.ID(), static_cast<uint8_t>(CurrentActionIndex())));
}

void StateSkill::onStop() {
  EndAction();
  is_done = true;
  // A skill stopped during its chant was never launched, so there is nothing to stop. The unit and
  // the clients are told of the end in both cases.
  if (!IsChanting()) {
    skill->Stop();
    if (StopFaceTo && unit.IsSkillControllableByServer()) unit.FaceTo(*StopFaceTo);
  }
  unit.OnSkillEnd(unit, *skill);
  unit.PostEvent(New<Zone::PlayerSkillStopEvent>(unit.ID(), skill->ID()));
}

void StateSkill::Disposing() {
  State::Disposing();
  OnSkillLaunched.Clear();
}

}  // namespace QuarnCore::Game3D::Host
