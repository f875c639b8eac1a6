/*
 * Keeps the cool-downs of the unit's skills and the one skill action being played, two clocks that
 * a launch event starts together. UpdateSkills steps the cool-downs and the chant,
 * updateSkillAction the action. A new launch stops the old action before it makes its own. The
 * skill launched last is remembered, so that a later change of action finds its state. Edits of
 * the list end in RaiseSkillChanged, but a skill added by its own launch joins without it.
 */
#include "core/log/logger.h"
#include "zone/mirror/layer_zone.h"
#include "zone/mirror/unit/layer_unit.h"

// A unit's list of skills, their clocks, and the launch that is being played.
namespace QuarnCore::Game3D::Slave {

// ---- The list ----

void LayerUnit::ResetSkills() {
  const auto find = [&](const Ref<Zone::LaunchSkill>& named) {
    return named ? Templates().GetSkill(named->SkillID) : nullptr;
  };
  ArrayList<Ref<Zone::SkillTemplate>> skills;
  if (Info->Skills) {
    for (const auto& named : *Info->Skills) skills.Add(find(named));
  }
  InitSkills(find(Info->BaseSkillID), skills);
}

void LayerUnit::InitSkills(const Ref<Zone::SkillTemplate>& baseSkill,
                           const ArrayList<Ref<Zone::SkillTemplate>>& skills) {
  mSkillStatus.Clear();
  BaseSkillID = baseSkill ? baseSkill->ID : 0;
  if (baseSkill) mSkillStatus.Put(New<SkillState>(baseSkill, *this));
  for (const auto& skill : skills) {
    // A base skill listed again is passed over: a second Put would replace its state and move it
    // to the end.
    if (skill && skill->ID != BaseSkillID) mSkillStatus.Put(New<SkillState>(skill, *this));
  }
  RaiseSkillChanged();
}

void LayerUnit::AddSkill(const Ref<Zone::SkillTemplate>& skill, bool isDefault) {
  mSkillStatus.Put(New<SkillState>(skill, *this));
  if (isDefault) BaseSkillID = skill->ID;
  RaiseSkillChanged();
}

void LayerUnit::RemoveSkill(int32_t skillTemplateID) {
  if (!mSkillStatus.RemoveByKey(skillTemplateID)) return;
  if (BaseSkillID == skillTemplateID) BaseSkillID = 0;
  RaiseSkillChanged();
}

void LayerUnit::RaiseSkillChanged() {
  // The list of ids is built only if someone listens.
  if (!OnSkillChanged.Empty()) OnSkillChanged(*this, BaseSkillID, ArrayList<int32_t>(mSkillStatus.Keys()));
}

void LayerUnit::DoSkillChanged(const Zone::PlayerSkillChangedEvent& e) {
  // Set first, because InitSkills calls the subscribers and they may read the rate.
  mFastCastRate = e.unitFastCastRate;
  InitSkills(e.baseSkill, *e.skills);
}

// Of two entries for one skill the first counts.
void LayerUnit::DoPlayerSkillActiveChangedEvent(const Zone::PlayerSkillActiveChangedEvent& e) {
  for (int32_t place = e.Skills->Count(); place-- > 0;) {
    const auto& entry = (*e.Skills)[place];
    if (const auto state = GetSkillState(entry.SkillTemplateID)) state->SetActive(entry.ST);
  }
  RaiseSkillChanged();
}

float LayerUnit::GetSkillAttackRange(const Zone::SkillTemplate& skill) const {
  return IsAttackRangeIncludeBodySize ? skill.AttackRange + mBodyHitSize : skill.AttackRange;
}

// ---- The clocks ----

void LayerUnit::UpdateSkills(int32_t intervalMS) {
  for (const Ref<SkillState>& state : mSkillStatus.Skills()) state->Update(intervalMS);
  if (mChantingSkill && mChantingSkill->Update(intervalMS)) mChantingSkill.reset();
}

void LayerUnit::SyncSkillStatus(const Ref<Array<Zone::ClientStruct::UnitSkillStatus>>& skills) {
  if (!skills) return;
  for (const auto& status : *skills) {
    if (const auto state = GetSkillState(status.SkillTemplateID)) state->SetPassTime(status.PassTime);
  }
}

void LayerUnit::DoSkillCDChanged(const Zone::PlayerCDEvent& evt) {
  for (const Ref<SkillState>& state : mSkillStatus.Skills()) {
    if (!evt.is_all() && state->Data->ID != evt.skill_template_id) continue;
    // One event has one effect: a clear goes before a decrease by time, and that before one by
    // share.
    if (evt.is_clear()) {
      state->ClearCD();
    } else if (evt.is_decrease_time()) {
      state->DecreaseCD(evt.decrease_timeMS);
    } else if (evt.is_decrease_pct()) {
      state->DecreaseCD_Pct(evt.decrease_pct);
    }
  }
}

void LayerUnit::DoPlayerSkillTimeChangedEvent(const Zone::PlayerSkillTimeChangedEvent& e) {
  if (const auto state = GetSkillState(e.SkillTemplateID)) state->TimeChange(e);
}

Ref<SkillState> LayerUnit::ChantingSkill() const {
  const auto chanted = ChantingSkillData();
  return chanted ? GetSkillState(chanted->ID) : nullptr;
}

void LayerUnit::DoUnitChantSkillEvent(const Ref<Zone::UnitChantSkillEvent>& e) {
  // Replaces a chant still running. The chant is kept even if the skill is not in the unit's list,
  // but subscribers hear of it only if it is.
  mChantingSkill.emplace(Templates().GetSkill(e->skill_id), e->chant_ms);
  if (const auto state = GetSkillState(e->skill_id)) OnChantSkill(*this, state, e);
}

// ---- A launch ----

void LayerUnit::DoLaunchSkill(const Ref<Zone::UnitLaunchSkillEvent>& me) {
  Ref<SkillState> state = GetSkillState(me->skill_id);
  const auto skill = state ? state->Data : Templates().GetSkill(me->skill_id);
  if (!skill) throw Exception(FormatText("Can Not Found Skill : {0}", me->skill_id));
  // Checked before anything is changed, so a refused launch leaves the unit as it was. Start and
  // ToFullTimeCD index the queue without a test of their own: with 3 actions, indices 0 to 2 pass.
  if (skill->IsSingleAction && me->action_index >= skill->ActionQueue->Count()) {
    return Parent().Log().ErrorFormat("Skill {0} has no action {1} : {2}", skill->ID, me->action_index, *this);
  }
  if (!state) mSkillStatus.Put(state = New<SkillState>(skill, *this));
  mLastLaunchSkill = state;
  // The cool-down restarts before the action is announced, so subscribers find the launch already
  // in the skill's state.
  state->Launch(*me);
  doLaunchSkillAction(state, me);
}

void LayerUnit::doLaunchSkillAction(const Ref<SkillState>& ss, const Ref<Zone::UnitLaunchSkillEvent>& me) {
  clearSkillAction();
  PreSetCurrentMainState(UnitActionStatus::Skill, me);
  // The change of state may have disposed of the unit, which then gets no new action.
  if (IsDisposed()) return;
  const Ref<ISkillAction> action = mCurrentSkillAction = CreateSkillAction(ss);
  action->onLaunch(me);
  invokeLaunchSkill(ss, me);
  invokeSkillActionStart(action);
}

Ref<Zone::UnitActionData> LayerUnit::CurrentSkillActionData() const {
  return mCurrentSkillAction ? mCurrentSkillAction->CurrentAction() : nullptr;
}

void LayerUnit::updateSkillAction(int32_t intervalMS) {
  if (IsHeld()) return;
  if (mCurrentSkillAction) mCurrentSkillAction->onUpdate(intervalMS);
  // Asked again, as a subscriber called from onUpdate may have cleared or replaced the action.
  if (mCurrentSkillAction && mCurrentSkillAction->IsDone()) clearSkillAction();
}

void LayerUnit::clearSkillAction() {
  // The field is emptied first, so that code reached from onStop finds no action to stop a second
  // time.
  if (const auto action = std::exchange(mCurrentSkillAction, nullptr)) action->onStop();
}

void LayerUnit::advanceSkillAction(const Zone::UnitSkillActionChangeEvent& e) {
  if (const auto action = mCurrentSkillAction) action->onUnitSkillActionChangeEvent(e);
}

void LayerUnit::DoChangeAction(const Zone::UnitSkillActionChangeEvent& e) {
  // Held here because a subscriber reached by advanceSkillAction may launch another skill; the
  // callback still names the one that changed.
  const Ref<SkillState> state = mLastLaunchSkill;
  if (state) state->ChangeAction(e.ActionIndex);
  advanceSkillAction(e);
  if (state) OnSkillActionChanged(*this, state, e.ActionIndex);
}

void LayerUnit::DoPlayerSkillStopEvent(const Zone::PlayerSkillStopEvent& e) {
  if (const auto state = GetSkillState(e.SkillID)) state->PlayerStop();
  mChantingSkill.reset();
  clearSkillAction();
}

}  // namespace QuarnCore::Game3D::Slave
