/*
 * Holds the skills a unit can use at present, swaps them as a whole when a buff imposes its own,
 * and picks among them for a launch. Additions from templates or launch records pass through
 * Append, which only alters the list; its callers then tell the client and the handlers.
 * FollowBuffs lays the unit's own states aside and later puts the same objects back, so their
 * cooldowns survive the change. Changes of activity merely set a flag, which
 * updateSyncSkillActives turns into one event.
 */
#include "zone/host/unit/skills/unit_skills.h"

#include <algorithm>

#include "core/finally.h"
#include "zone/host/combat/formula.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/unit_cartridge.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

using Data::SkillActiveState;

// An id occurs at most once in the list, because Append refuses a second one, so the first match
// is the only one. The pointer is not owning: hold a Ref before doing anything that may change the
// list.
SkillState* UnitSkills::GetSkillState(int32_t skillID) const {
  for (const auto& skill : mSkillStatus) {
    if (skill->ID() == skillID) return skill.get();
  }
  return nullptr;
}

Ref<SkillTemplate> UnitSkills::GetSkill(int32_t skillID) const {
  const SkillState* skill = GetSkillState(skillID);
  return skill ? skill->Data() : nullptr;
}

void UnitSkills::updateSkills() {
  // Skills laid aside are moved on too. One that a buff keeps stands in both lists, but is visited
  // once, or it would cool down at double speed.
  ForEachSkill([intervalMS = unit_.Parent().UpdateIntervalMS()](SkillState& skill) { skill.Update(intervalMS); });
}

// ---- Changing the list ----

Ref<SkillState> UnitSkills::Append(Ref<SkillTemplate> skill, Ref<Zone::LaunchSkill> launch, bool isDefault) {
  // The veto is asked before the null check, so its handlers have to expect a null skill.
  if (!unit_.OnTryAddSkill(unit_, skill) || !skill || GetSkillState(skill->ID)) return nullptr;
  // A new record equals none of those laid aside, so a skill added without one always gets a new
  // state.
  if (!launch) launch = New<Zone::LaunchSkill>(skill->ID);
  // An own skill that a buff keeps goes on as it is. Its record tells it from the buff's own use of the same skill.
  const auto kept = std::ranges::find(mOwnSkills.skills, launch, &SkillState::LaunchSkill);
  const Ref<SkillState> added =
      kept != mOwnSkills.skills.end() ? *kept : ZoneHostFactory::Factory().CreateUnitSkillState(unit_, skill, launch);
  Required(added.get());
  mSkillStatus.Add(added);
  // A former default stays in the list as an ordinary skill.
  if (isDefault) mDefaultSkill = added;
  MarkActivesChanged();
  return added;
}

void UnitSkills::RaiseChanged() {
  if (unit_.OnSkillChanged.Empty()) return;
  const Ref<SkillState> base = mDefaultSkill;
  // The handlers get a copy of the list and a base that is held, so they may add or remove skills
  // while they run.
  unit_.OnSkillChanged(unit_, base.get(), ArrayList<Ref<SkillState>>(mSkillStatus));
}

void UnitSkills::Replace(FunctionRef<void()> addAll) {
  // The list is emptied before anyone hears of it, so a removal handler no longer finds the old
  // skills. The local copy keeps them alive until all handlers have been called. A skill that is
  // kept is therefore reported as removed and then as added again.
  const auto old = std::exchange(mSkillStatus, {});
  mDefaultSkill = nullptr;
  MarkActivesChanged();
  for (const auto& skill : old) unit_.OnSkillRemoved(unit_, *skill);
  addAll();
  if (unit_.IsInZone()) {
    // The list has to go out before the times.
    unit_.PostEvent(GetSkillEvent());
    for (const auto& skill : mSkillStatus) {
      if (skill->IsCD()) skill->PostTime();  // the client's new list is ready
    }
  }
  RaiseChanged();
}

void UnitSkills::InitSkills(const Ref<Zone::LaunchSkill>& baseSkill, const Ref<Launches>& skills) {
  const auto add = [this](const Ref<Zone::LaunchSkill>& launch, bool isDefault) {
    const auto added = launch ? Append(unit_.Cartridge().GetSkill(launch->SkillID), launch, isDefault) : nullptr;
    if (added) unit_.OnSkillAdded(unit_, *added);
  };
  Replace([&] {
    // The base goes first, so that it wins over an entry with the same id: base 7 with the skills
    // 7 and 8 gives the list 7, 8, with 7 as default.
    add(baseSkill, true);
    if (!skills) return;
    for (const auto& launch : *skills) add(launch, false);
  });
}

void UnitSkills::InitSkills(const Ref<SkillTemplate>& baseSkill, const ArrayList<Ref<SkillTemplate>>& skills) {
  const auto add = [this](const Ref<SkillTemplate>& skill, bool isDefault) {
    if (const auto added = Append(skill, nullptr, isDefault)) unit_.OnSkillAdded(unit_, *added);
  };
  Replace([&] {
    if (baseSkill) add(baseSkill, true);
    for (const auto& skill : skills) add(skill, false);
  });
}

void UnitSkills::ResetSkills() {
  // Goes through the unit, not straight to InitSkills here, so that a kind of unit that replaces
  // that step is respected.
  if (unit_.Parent().Formula().TryResetSkill(unit_)) unit_.InitSkills(unit_.Info()->BaseSkillID, unit_.Info()->Skills);
}

Ref<SkillState> UnitSkills::AddSkill(Ref<SkillTemplate> skill, bool isDefault) {
  const auto added = Append(std::move(skill), nullptr, isDefault);
  if (!added) return nullptr;
  unit_.PostEvent(New<Zone::PlayerSkillAddedEvent>(unit_.ID(), added->Data(), isDefault));
  unit_.OnSkillAdded(unit_, *added);
  RaiseChanged();
  return added;
}

Ref<SkillState> UnitSkills::RemoveSkill(int32_t skillID) {
  SkillState* const found = GetSkillState(skillID);
  if (!found) return nullptr;
  // Held before it leaves the list, since the event and the handlers below still need it. Only the
  // present list is touched: an own skill removed while a buff rules the list is still among those
  // laid aside.
  const Ref<SkillState> removed = found->shared_from_this();
  mSkillStatus.Remove(removed);
  if (mDefaultSkill == removed) mDefaultSkill = nullptr;
  MarkActivesChanged();
  unit_.PostEvent(New<Zone::PlayerSkillRemovedEvent>(unit_.ID(), skillID));
  unit_.OnSkillRemoved(unit_, *removed);
  RaiseChanged();
  return removed;
}

// Silent: no handler is called and no event is posted. The form is forgotten as well, so the next
// FollowBuffs starts from the unit's own, now empty, list.
void UnitSkills::clearSkills() {
  mSkillStatus.Clear();
  mDefaultSkill = nullptr;
  mForm = nullptr;
  mOwnSkills = {};
}

void UnitSkills::FollowBuffs() {
  // Who hears of a change may bring the next one, which has to wait for its end.
  if (std::exchange(mIsFollowing, true)) return;
  const Finally done{[this] { mIsFollowing = false; }};
  while (!unit_.IsDisposed()) {
    BuffState* const newest = unit_.Buffs().GetChangeSkillBuff();
    if (newest == mForm.get()) return;
    // Only on the way from no form to the first. If buff B follows buff A, the list at that moment
    // is A's, and saving it would overwrite the unit's own.
    if (!mForm) mOwnSkills = {mSkillStatus, mDefaultSkill};
    mForm = newest ? newest->shared_from_this() : nullptr;
    if (mForm) {
      TakeSkillsOf(*mForm->Data());
    } else {
      TakeOwnSkills();
    }
  }
}

void UnitSkills::TakeSkillsOf(const BuffTemplate& buff) {
  const auto skills = New<Launches>();
  for (const auto& own : mOwnSkills.skills) {
    // Passes on the very record of the own skill, by which Append finds the state again and lets
    // its cooldown continue. Kept skills come before the buff's, so they win if both name the same
    // id.
    if (buff.UnitKeepSkillsID && buff.UnitKeepSkillsID->Contains(own->ID())) skills->Add(own->LaunchSkill());
  }
  if (buff.UnitSkills) skills->AddRange(buff.UnitSkills);
  unit_.InitSkills(buff.UnitBaseSkillID, skills);
}

void UnitSkills::TakeOwnSkills() {
  const List own = std::exchange(mOwnSkills, {});
  if (!unit_.Parent().Formula().TryResetSkill(unit_)) return;
  Replace([&] {
    // Filled directly and not through Append, so no veto is asked and each state returns with its
    // cooldown and combo step. The handlers are called only once the list is complete.
    mSkillStatus = own.skills;
    mDefaultSkill = own.base;
    for (const auto& skill : own.skills) unit_.OnSkillAdded(unit_, *skill);
  });
}

void UnitSkills::SetSkillActive(int32_t skillID, SkillActiveState state) {
  if (SkillState* skill = GetSkillState(skillID)) skill->TrySetActive(state);
}

void UnitSkills::SetSkillActive(int32_t skillID, bool active, bool pauseOnDeactive) {
  // A plainly inactive skill goes on cooling down; a paused one has its clock held in
  // SkillState::Update.
  const SkillActiveState off = pauseOnDeactive ? SkillActiveState::DeactiveAndPause : SkillActiveState::Deactive;
  SetSkillActive(skillID, active ? SkillActiveState::Active : off);
}

void UnitSkills::BuffActiveSkill(bool start, const Launches* listed, const ArrayList<int32_t>* keeps) {
  for (const auto& skill : mSkillStatus) {
    const int32_t id = skill->ID();
    // Being listed comes before being kept. With skills 1, 2 and 3, 1 listed and 2 kept, a start
    // turns 1 on and 3 off, the end turns 1 off and 3 on, and 2 is never touched.
    if (listed && std::ranges::any_of(*listed, [id](const auto& launch) { return launch->SkillID == id; })) {
      SetSkillActive(id, start, false);
    } else if (!keeps || !keeps->Contains(id)) {
      SetSkillActive(id, !start, false);
    }
  }
}

// ---- Choosing ----

SkillState* UnitSkills::getAvailableSkill(CastTarget expectTarget) const {
  for (const auto& skill : mSkillStatus) {
    // Stricter than IsDone alone for a skill that cools down with its actions: it stays in
    // cooldown until Stop, even while its performer could be cancelled. Mana and health costs are
    // not looked at here.
    if (skill->IsAutomaticFor(expectTarget) && !skill->IsCD() && skill->IsDone()) return skill.get();
  }
  return nullptr;
}

SkillState* UnitSkills::PickRandom(FunctionRef<bool(SkillState&)> accept) const {
  const int32_t count = SkillCount();
  const int32_t start = unit_.RandomN().Next(count);
  for (int32_t step = count; step-- > 0;) {
    // The drawn index is offered last: with 4 skills and a start of 1 the order is 0, 3, 2, 1.
    // Without skills the loop does not run, so there is no division by zero.
    const int32_t index = (start + step) % count;
    if (index >= SkillCount()) continue;  // a launch that failed may have changed the list
    if (SkillState* skill = mSkillStatus[index].get(); accept(*skill)) return skill;
  }
  return nullptr;
}

SkillState* UnitSkills::GetRandomLaunchableSkill() const {
  // Takes in skills that the unit does not launch by itself, unlike the two choices below.
  return PickRandom([](SkillState& skill) { return skill.TryLaunch(); });
}

namespace {
bool IsReadyFor(const SkillState& skill, CastTarget expectTarget) {
  return skill.IsAutomaticFor(expectTarget) && skill.TryLaunch();
}
}  // namespace

SkillState* UnitSkills::GetRandomLaunchableExpectSkill(CastTarget expectTarget) const {
  return PickRandom([&](SkillState& skill) { return IsReadyFor(skill, expectTarget); });
}

SkillState* UnitSkills::GetRandomLaunchableExpectSkill(const InstanceUnit& target, CastTarget expectTarget,
                                                       AttackReason reason, bool checkRange) const {
  return PickRandom([&](SkillState& skill) {
    // The target is always given here, so the `false` for `single` makes no difference to the
    // range check.
    return IsReadyFor(skill, expectTarget) && (!checkRange || skill.checkTargetRange(&target, false)) &&
           unit_.Parent().IsAttackable(unit_, target, expectTarget, reason, skill.Data().get());
  });
}

// ---- Cooldowns ----

namespace {

Ref<Zone::PlayerCDEvent> Cleared() {
  auto change = New<Zone::PlayerCDEvent>();
  change->SetIsClear(true);
  return change;
}

Ref<Zone::PlayerCDEvent> ShorterBy(int32_t timeMS) {
  auto change = New<Zone::PlayerCDEvent>();
  change->SetIsDecreaseTime(true);
  change->decrease_timeMS = timeMS;
  return change;
}

Ref<Zone::PlayerCDEvent> ShorterByShare(float fraction) {
  auto change = New<Zone::PlayerCDEvent>();
  change->SetIsDecreasePct(true);
  change->decrease_pct = fraction;
  return change;
}

}  // namespace

// The one record is both applied to the skills here and sent to the client, so the two sides work
// from the same change. With an id only the present list is searched; without one, skills laid
// aside are changed too.
void UnitSkills::ChangeCD(std::optional<int32_t> skillID, Ref<Zone::PlayerCDEvent> change) {
  const auto apply = [&](SkillState& skill) {
    if (change->is_clear()) skill.ClearCD();
    if (change->is_decrease_time()) skill.DecreaseSkillCD(change->decrease_timeMS);
    if (change->is_decrease_pct()) skill.DecreaseSkillCD_Pct(change->decrease_pct);
  };
  if (!skillID) {
    ForEachSkill(apply);
  } else if (SkillState* skill = GetSkillState(*skillID)) {
    apply(*skill);
  } else {
    return;
  }
  // Filled in here, so the helpers that build the record need not know whom it is for. An id of 0
  // goes with the mark for all.
  change->SetIsAll(!skillID);
  change->skill_template_id = skillID.value_or(0);
  unit_.PostEvent(std::move(change));
}

void UnitSkills::ClearSkillCD(int32_t skillID) {
  ChangeCD(skillID, Cleared());
}
void UnitSkills::ClearAllSkillCD() {
  ChangeCD(std::nullopt, Cleared());
}
void UnitSkills::DecreaseSkillCD(int32_t skillID, int32_t timeMS) {
  ChangeCD(skillID, ShorterBy(timeMS));
}
void UnitSkills::DecreaseAllSkillCD(int32_t timeMS) {
  ChangeCD(std::nullopt, ShorterBy(timeMS));
}
void UnitSkills::DecreaseSkillCD_Pct(int32_t skillID, float fraction) {
  ChangeCD(skillID, ShorterByShare(fraction));
}
void UnitSkills::DecreaseAllSkillCD_Pct(float fraction) {
  // Each skill loses a share of its own total: 0.5 takes 4000 off one of 8000 and 1000 off one of
  // 2000.
  ChangeCD(std::nullopt, ShorterByShare(fraction));
}
void UnitSkills::SetSkillPassTime(int32_t skillID, int32_t timeMS) {
  // No PlayerCDEvent is needed for this or for StartSkillCD, as the skill posts its own time.
  if (SkillState* skill = GetSkillState(skillID)) skill->SetPassTime(timeMS);
}
void UnitSkills::StartSkillCD(int32_t skillID, int32_t totalMS) {
  if (SkillState* skill = GetSkillState(skillID)) skill->StartCD(totalMS);
}

// ---- For the client ----

Ref<Zone::PlayerSkillChangedEvent> UnitSkills::GetSkillEvent() const {
  auto evt = New<Zone::PlayerSkillChangedEvent>(unit_.ID());
  evt->unitFastCastRate = unit_.FastCastRate();
  evt->baseSkill = DefaultSkill();
  for (const auto& skill : mSkillStatus) {
    // The default skill travels apart as baseSkill, so it is not repeated in the list. The two
    // status lists below do include it.
    if (skill != mDefaultSkill) evt->skills->Add(skill->Data());
  }
  return evt;
}

Ref<Array<Zone::ClientStruct::UnitSkillStatus>> UnitSkills::GetCurrentSkillStatus() const {
  auto all = New<Array<Zone::ClientStruct::UnitSkillStatus>>(SkillCount());
  for (int32_t index = 0; index < SkillCount(); ++index)
    (*all)[index] = {mSkillStatus[index]->ID(), mSkillStatus[index]->PassTime()};
  return all;
}

Ref<Zone::PlayerSkillActiveChangedEvent> UnitSkills::GetSyncSkillActives() const {
  auto evt = New<Zone::PlayerSkillActiveChangedEvent>(unit_.ID(), SkillCount());
  for (const auto& skill : mSkillStatus) evt->Skills->Add({skill->ID(), skill->ActiveState()});
  return evt;
}

void UnitSkills::updateSyncSkillActives() {
  // Several changes between two calls become one event with the state of all present skills. The
  // flag is cleared before posting, so a change made during the post is reported by the next call.
  if (std::exchange(mSyncSkillActivesChanged, false)) unit_.PostEvent(GetSyncSkillActives());
}

}  // namespace QuarnCore::Game3D::Host
