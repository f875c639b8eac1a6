/*
 * A buff's life runs from OnStart through one OnUpdate a step to OnEnd, with IsEnd asked after
 * each update. While it lives it holds countdowns on the owner's time lines for stun,
 * invisibility, invincibility and silence, and it may change the owner's body size and skills.
 * Calls to the combat rules, the owner and the key frames can end the buff from within, so ended_
 * is checked again after several of them. The unit's list must add the buff before OnStart and
 * remove it before OnEnd, because the body and skills are worked out anew from that list.
 */
#include "zone/host/unit/buffs/buff_state.h"

#include <algorithm>

#include "zone/data/messages/events/buff_events.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/combat/formula.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

// A positive life time in the record overrides the template's, and 0 or less falls back to it. A
// buff without a sender counts as sent by its owner.
BuffState::BuffState(InstanceUnit& owner, const AddBuff& add)
    : mData(add.template_),
      mOwner(Hold(owner)),
      sender(add.sender ? Hold(add.sender) : mOwner),
      interval(mData->HitIntervalMS),
      total_time(add.lifeTimeMS > 0 ? add.lifeTimeMS : mData->LifeTimeMS),
      passtime(add.passTimeMS),
      buff_level(add.buffLevel),
      from_(add.from),
      overlay_level(add.overLayLevel),
      of_death_(add.ofDeath) {
  interval.SetFirstTimeEnable(mData->FirstTimeEnable);
  if (mData->KeyFrames) keyframes.AddRange(mData->KeyFrames);
}

BuffState::~BuffState() = default;

uint32_t BuffState::SenderID() const {
  return sender->ID();
}

void BuffState::OnStart() {
  InstanceUnit& owner = Owner();
  owner.Parent().Formula().OnBuffBegin(owner, *this, Sender());
  // Nothing is held yet at this point, so a buff that the combat rules end here needs no cleaning
  // up.
  if (ended_) return;
  HoldFlags();
  FitOwner();
  // If the buff ends while HoldFlags is still setting a countdown, OnEnd has released too early
  // and the countdown is stored afterwards. This second release catches it.
  if (ended_) return ReleaseFlags();  // by somebody who has heard of the stun or the skills
  if (mData->ClientVisible) {
    owner.PostEvent(New<Zone::UnitLaunchBuffEvent>(owner.ID(), ID(), SenderID(), total_time, IsEquip(), buff_level,
                                                   overlay_level, passtime));
  }
  owner.Parent().Reports().cb_unitGotBuffCallBack(owner, *this);
}

void BuffState::GoOnFrom(const BuffState& old) {
  if (!from_.IsDeed() || !mData->FirstTimeEnable) interval.GoOnFrom(old.interval);
}

// A permanent one is let go of when it ends. The countdowns of others run out in their last step, not in the next one.
void BuffState::HoldFlags() {
  if (ended_) return;
  UnitTimeLines& lines = Owner().TimeLines();
  // With 10000 ms in total and 4000 passed, the flags are held for another 6000. The subtraction
  // is done in 64 bits so that extreme times are clamped and don't wrap.
  const int32_t timeMS = IsEquip() ? INT32_MAX : ClampToInt(int64_t{total_time} - passtime);
  const auto renew = [&](UnitTimeLines::Line line, MultiTimeLine::Countdown& held, MultiTimeLine::Countdown now) {
    // The new countdown is already on the line when the old one is taken off, so the state has no
    // gap in which the owner would count as free.
    lines.RemoveTimeLineTask(line, std::exchange(held, std::move(now)));
  };
  // One that is made longer is no new stun, which would end what the unit is forced to do.
  if (mData->MakeStun)
    renew(UnitTimeLines::Stun, st_stun,
          st_stun ? lines.AddTimeLineTask(UnitTimeLines::Stun, timeMS) : lines.SetStunTimeMS(timeMS));
  if (mData->IsInvisible) renew(UnitTimeLines::Invisible, st_invisible, lines.SetInvisibleTimeMS(timeMS));
  if (mData->IsInvincible) renew(UnitTimeLines::Invincible, st_invincible, lines.SetInvincibleTimeMS(timeMS));
  if (mData->IsSilent) renew(UnitTimeLines::Silent, st_silent, lines.SetSilentTimeMS(timeMS));
}

// The handles name this buff's own countdowns, so the same state held by another buff is not
// touched.
void BuffState::ReleaseFlags() {
  UnitTimeLines& lines = Owner().TimeLines();
  lines.RemoveTimeLineTask(UnitTimeLines::Stun, st_stun);
  lines.RemoveTimeLineTask(UnitTimeLines::Invisible, st_invisible);
  lines.RemoveTimeLineTask(UnitTimeLines::Invincible, st_invincible);
  lines.RemoveTimeLineTask(UnitTimeLines::Silent, st_silent);
}

void BuffState::FitOwner() {
  if (mData->BodyHitSize > 0 || mData->BodySize > 0) Owner().Buffs().FitBody();
  if (mData->UnitChangeSkills) Owner().Skills().FollowBuffs();
}

void BuffState::OnUpdate() {
  InstanceZone& zone = Owner().Parent();
  // The last step reaches beyond its life, by more or less as the frame is long. What would come due there doesn't
  // come.
  const int32_t stepMS = zone.UpdateIntervalMS();
  // With 1000 ms in total, 990 passed and a step of 33, just 10 ms are lived and passtime lands on
  // 1000 exactly. If passtime was set beyond the total, the lower bound makes it 0 instead of
  // running backwards.
  const int32_t livedMS = IsEquip() ? stepMS : std::clamp(ClampToInt(int64_t{total_time} - passtime), 0, stepMS);
  passtime = ClampToInt(int64_t{passtime} + livedMS);
  if (keyframes.Count() > 0) FireDueFrames();
  if (ended_ || !interval.Update(livedMS)) return;
  doKeyFrame(mData->HitKeyFrame);
  zone.Formula().OnBuffUpdate(Owner(), *this, interval.TotalTickCount());
}

void BuffState::FireDueFrames() {
  const auto due = Owner().ObjectPool().AllocList<Ref<BuffTemplate::KeyFrame>>();
  keyframes.PopKeyFrames(passtime, *due);
  for (const auto& frame : *due) {
    // The due frames were taken out as one batch, so when one of them ends the buff the rest are
    // dropped.
    if (!ended_) doKeyFrame(frame);
  }
}

// One frame can carry an attack, a spell and an item together. The first two act in the sender's
// name upon the owner, while the item is used by the owner. A null frame does nothing, so callers
// pass optional frames unchecked.
void BuffState::doKeyFrame(const Ref<BuffTemplate::KeyFrame>& frame) {
  if (!frame) return;
  InstanceUnit& owner = Owner();
  if (frame->Attack) {
    AttackSource source(*this, frame->Attack);
    owner.doHitAttack(Sender(), source);
  }
  if (frame->Spell)
    owner.Parent().Spells().BuffLaunchSpell(Sender(), owner, frame->Spell, {owner.Position(), owner.ID()});
  if (frame->Item) owner.Inventory().UseItem(frame->Item->ItemTemplateID, nullptr, {});
}

bool BuffState::IsEnd() const {
  if (mData->IsRemoveOnSenderRemoved && !sender->Enable()) return true;
  // Permanent buffs return here, before the skill and the time are looked at, so their passtime
  // can grow without ending them.
  if (IsEquip()) return mData->IsRemoveOnOwnerDead && sender != mOwner && !sender->IsActive();
  if (mData->IsRemoveOnSkillDeactivated && from_.skillID != 0) {
    const SkillState* skill = sender->Skills().GetSkillState(from_.skillID);
    if (!skill || !skill->IsActive()) return true;
  }
  return passtime >= total_time;
}

void BuffState::OnEnd(std::string_view reason, const AddBuff* successor) {
  InstanceUnit& owner = Owner();
  // This is set before anything else is called: from here on HoldFlags takes no countdown, and
  // whatever runs below sees HasEnded.
  ended_ = true;
  passtime = total_time;
  ReleaseFlags();
  FitOwner();
  // Without a successor the end frame fires in any case. With one it depends on the origin of the
  // successor, not on that of this buff.
  if (!successor || successor->from.IsDeed()) doKeyFrame(mData->EndKeyFrame);
  owner.Parent().Formula().OnBuffEnd(owner, *this, reason);
  owner.Parent().Reports().cb_unitLoseBuffCallBack(owner, *this);
  // The client knows of it by its template, and has heard by now if its end has put it on again.
  const bool replaced = successor && successor->template_->ID == ID();
  if (mData->ClientVisible && !replaced && !owner.Buffs().GetBuffByIDAndSender(ID(), SenderID()))
    owner.PostEvent(New<Zone::UnitStopBuffEvent>(owner.ID(), ID(), SenderID()));
}

// The flags are counted again from the new remaining time, so a stun grows or shrinks along with
// its buff.
void BuffState::AddLifeTimeMS(int32_t timeMS) {
  total_time = ClampToInt(int64_t{total_time} + timeMS);
  HoldFlags();
  SyncBuffChange();
}

void BuffState::SetPassTimeMS(int32_t timeMS) {
  passtime = timeMS;
  HoldFlags();
  SyncBuffChange();
}

void BuffState::SyncBuffChange() const {
  auto evt = New<Zone::UnitSyncBuffEvent>();
  evt->sync = {ID(), SenderID(), false, total_time, passtime, overlay_level, buff_level};
  Owner().PostEvent(std::move(evt));
}

Zone::ClientStruct::UnitBuffStatus BuffState::GetStatus() const {
  return {ID(), SenderID(), IsEquip(), total_time, passtime, overlay_level, buff_level};
}

}  // namespace QuarnCore::Game3D::Host
