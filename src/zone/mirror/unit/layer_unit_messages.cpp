/*
 * Hands an incoming event to its handler, which writes the data into the unit and then tells
 * subscribers, so that they find the new state in place. Buffs come singly or as a list of
 * statuses, and both ways end in TryAddBuff, as auras end in PutAura. The buffs present also
 * decide the size of the body, which is worked out anew when one comes or goes. UpdateBuffs moves
 * them on by the time that has passed.
 */
#include <algorithm>

#include "core/pools/collection_pool.h"
#include "zone/data/shapes/zone_shapes.h"
#include "zone/mirror/layer_zone.h"
#include "zone/mirror/message_table.h"
#include "zone/mirror/unit/layer_unit.h"

// What the simulation's events do to a unit, but for those of its skills.
namespace QuarnCore::Game3D::Slave {

void LayerUnit::DoEvent(const Ref<Zone::ObjectEvent>& e) {
  // Built once, at the first call, and shared by the units, so it holds member pointers and is
  // given the unit only in Apply.
  static const MessageTable<LayerUnit> kEffects = {
      &LayerUnit::DoDamage,
      &LayerUnit::DoLaunchSkill,
      &LayerUnit::DoChangeAction,
      &LayerUnit::DoDead,
      &LayerUnit::DoRebirth,
      &LayerUnit::DoHit,
      &LayerUnit::DoLaunchBuff,
      &LayerUnit::DoStopBuff,
      &LayerUnit::DoSyncBuff,
      &LayerUnit::DoLaunchAura,
      &LayerUnit::DoStopAura,
      &LayerUnit::DoSync,
      &LayerUnit::DoUnitVisibleChangedEvent,
      &LayerUnit::DoStartPick,
      &LayerUnit::DoStopPick,
      &LayerUnit::DoJump,
      &LayerUnit::DoUnitForceSyncPosEvent,
      &LayerUnit::DoForceSyncStateEvent,
      &LayerUnit::DoForceSyncFaceEvent,
      &LayerUnit::DoUnitChantSkillEvent,
      &LayerUnit::DoUnitSyncMultiTimeLine,
      &LayerUnit::DoSkillCDChanged,
      &LayerUnit::DoSkillChanged,
      &LayerUnit::DoSkillAdded,
      &LayerUnit::DoSkillRemoved,
      &LayerUnit::DoPlayerSkillTimeChangedEvent,
      &LayerUnit::DoPlayerSkillStopEvent,
      &LayerUnit::DoPlayerSkillActiveChangedEvent,
      &LayerUnit::DoSyncUnitVarEvent,
      &LayerUnit::DoPlayerScriptCommandEvent,
      &LayerUnit::DoComponentFieldChange,
  };
  if (e) kEffects.Apply(*this, e);
}

void LayerUnit::DoSync(const Zone::UnitFieldChangedEvent& syn) {
  const auto take = [&](uint32_t bit, auto& field, const auto& value) {
    if (syn.mask & bit) field = value;
  };
  // Calls back only if the bit is set and the value differs. The exchange stores the new value
  // before the callback runs and yields the old one: with HP at 80 and an event of 50, mHP is 50
  // and the callback gets 80 and 50.
  const auto watch = [&](uint32_t bit, int32_t& field, int32_t value, const NumberChanged& changed) {
    if ((syn.mask & bit) && field != value) changed(*this, std::exchange(field, value), value);
  };
  watch(syn.MASK_HP, mHP, syn.currentHP, OnHPChanged);
  watch(syn.MASK_MP, mMP, syn.currentMP, OnMPChanged);
  watch(syn.MASK_MAX_HP, mMaxHP, syn.maxHP, OnMaxHPChanged);
  watch(syn.MASK_MAX_MP, mMaxMP, syn.maxMP, OnMaxMPChanged);
  take(syn.MASK_SP, mSP, syn.currentSP);
  take(syn.MASK_MAX_SP, mMaxSP, syn.maxSP);
  take(syn.MASK_SPEED, mMoveSpeedSEC, syn.currentSpeed);
  take(syn.MASK_FCR, mFastCastRate, syn.currentFCR);
  watch(syn.MASK_MONEY, mMoney, syn.currentMoney, OnMoneyChanged);
  // SyncInfo is dereferenced before the mask is tested, so it must be set for any sync, even one
  // without a level.
  take(syn.MASK_LEVEL, SyncInfo->Level, syn.level);
  take(syn.MASK_ZONE_SHAPE, mZoneShape, syn.zoneShape);
  if (syn.mask & syn.MASK_GRAVITY) SetGravity(syn.currentGravity);
  take(syn.MASK_CURRENTTARGET, CurrentTarget, syn.currentTarget);
  take(syn.MASK_DUMMY_0, Dummy_0, syn.dummy_0);
  take(syn.MASK_DUMMY_1, Dummy_1, syn.dummy_1);
  take(syn.MASK_DUMMY_2, Dummy_2, syn.dummy_2);
  take(syn.MASK_DUMMY_3, Dummy_3, syn.dummy_3);
  take(syn.MASK_DUMMY_4, Dummy_4, syn.dummy_4);
  take(syn.MASK_DUMMY_5, Dummy_5, syn.dummy_5);
  take(syn.MASK_DUMMY_6, Dummy_6, syn.dummy_6);
  take(syn.MASK_DUMMY_7, Dummy_7, syn.dummy_7);
}

void LayerUnit::DoDamage(const Ref<Zone::UnitDamageEvent>& e) {
  PlayEffect(Info->DamageEffect);
  PreSetCurrentMainState(UnitActionStatus::Damage, e);
  OnDamage(*this, e);
}

// The state itself comes with the position records.
void LayerUnit::DoDead(const Zone::UnitDeadEvent& me) {
  // Comes before the return below, so a unit already shown as dead still gets its time. Zero or
  // less leaves mDeadTime as it was.
  if (me.RebirthTimeMS > 0) mDeadTime.emplace(me.RebirthTimeMS);
  if (mCurrentMainState == UnitActionStatus::Dead) return;  // it has died out of view
  PlayEffect(Info->DeadEffect);
  if (me.Crushed) PlayEffect(Info->CrushEffect);
}

void LayerUnit::DoStartPick(const Ref<Zone::UnitStartPickObjectEvent>& pick) {
  const auto timer = mPickEvent = New<PickTimer>(pick, pick->PickTimeMS);
  PreSetCurrentMainState(UnitActionStatus::Pick, pick);
  OnStartPickObject(*this, timer);
}

void LayerUnit::DoStopPick(const Ref<Zone::UnitStopPickObjectEvent>& pick) {
  // The field is emptied before End runs, so whatever End sets off finds no pick in progress. A
  // stop without a pick still puts the unit in Idle and is reported.
  if (const auto timer = std::exchange(mPickEvent, nullptr)) timer->End();
  PreSetCurrentMainState(UnitActionStatus::Idle, pick);
  OnStopPickObject(*this, pick);
}

void LayerUnit::DoUnitVisibleChangedEvent(const Zone::UnitVisibleChangedEvent& evt) {
  SyncInfo->VisibleInfo = evt.data;
  OnVisibleChanged(*this, evt.data);
}

void LayerUnit::DoSyncUnitVarEvent(const Zone::PlayerSyncEnvironmentVarEvent& e) {
  mEnvironmentVarMap.Put(e.Key, e.Value);
  OnEnvironmentVarChanged(*this, e.Key, e.Value);
}

void LayerUnit::DoUnitSyncMultiTimeLine(const Zone::UnitSyncMultiTimeLine& e) {
  // The event replaces the whole list, so one without timelines empties it.
  mTimeLines.Clear();
  if (e.timelines) mTimeLines.AddRange(*e.timelines);
}

void LayerUnit::DoComponentFieldChange(const Zone::ComponentFieldChangeEvent& e) {
  Components.SyncComponentFields(e.ComponentTag, *e.Fields, true, true);
}

// ---- Buffs and auras ----

void LayerUnit::TryAddBuff(const Zone::ClientStruct::UnitBuffStatus& buff) {
  const auto data = IsDisposed() ? nullptr : Templates().GetBuff(buff.BuffTemplateID);
  if (!data) return;
  // A buff is known by template and sender together, so the same buff from two senders makes two
  // states.
  const Ref<BuffState> present = mBuffStatus.Get(buff.BuffTemplateID, buff.SenderID);
  const Ref<BuffState> state = present ? present : New<BuffState>(data, *this, buff.SenderID, buff.IsEquip);
  state->Sync(buff.BuffLevel, buff.OverlayLevel, buff.TotalTime, buff.PassTime);
  // No FitBody here: sizes come from the template, which a new level or overlay does not change.
  if (present) return OnBuffChanged(*this, state);
  mBuffStatus.Put(state);
  FitBody();
  OnBuffAdded(*this, state);
}

void LayerUnit::TryRemoveBuff(int32_t buffTempalteID, uint32_t senderID) {
  // The local Ref keeps the state alive for OnEnd and the callback after its removal.
  const Ref<BuffState> state = mBuffStatus.RemoveByKey(buffTempalteID, senderID);
  if (!state) return;
  FitBody();
  state->OnEnd();
  OnBuffRemoved(*this, state);
}

void LayerUnit::FitBody() {
  // The largest size among the buffs wins, even over a bigger one of the unit's own; 0 means that
  // a buff has no say. Own size 2 with buffs of 0, 1 and 1.5 gives 1.5, and with none above 0 it
  // gives 2.
  const auto largest = [&](float Zone::BuffTemplate::*size, float own) {
    float most = 0;
    for (const auto& buff : mBuffStatus.States()) most = std::max(most, buff->Data.get()->*size);
    return most > 0 ? most : own;
  };
  SetBodySize(largest(&Zone::BuffTemplate::BodySize, Info->BodySize));
  SetBodyHitSize(largest(&Zone::BuffTemplate::BodyHitSize, Info->BodyHitSize));
}

void LayerUnit::DoLaunchBuff(const Zone::UnitLaunchBuffEvent& me) {
  TryAddBuff({.BuffTemplateID = me.buffTemplateID,
              .SenderID = me.senderID,
              .IsEquip = me.IsEquip(),
              .TotalTime = me.buffTimeMS,
              .PassTime = me.passTimeMS,
              .OverlayLevel = me.overlayLevel,
              .BuffLevel = me.buffLevel});
}

void LayerUnit::SyncBuffStatus(const Ref<Array<Zone::ClientStruct::UnitBuffStatus>>& buffs) {
  if (!buffs) return;
  for (const auto& buff : *buffs) TryAddBuff(buff);
}

// From the last to the first. Who hears an effect may take buffs away.
void LayerUnit::UpdateBuffs(int32_t intervalMS) {
  const auto& states = mBuffStatus.States();
  // The place is cut to the present count before each step. If 3 of 5 buffs go while index 4 is
  // stepped, place drops from 4 to 2 and index 1 is next.
  for (int32_t place = states.Count(); (place = std::min(place, states.Count())) > 0;) {
    // The copied Ref keeps the state alive if it is removed during its own update.
    Ref<BuffState>(states[--place])->OnUpdate(intervalMS);
  }
}

void LayerUnit::PutAura(const Zone::ClientStruct::UnitAuraStatus& aura) {
  if (const auto data = Templates().GetAura(aura.AuraTemplateID)) {
    // Filed by template id alone, with no sender. A fresh state is made each time, where a known
    // buff would be synced.
    mAuraStatus.Put(data->ID, New<AuraState>(AuraState{data, aura.TotalTime, aura.PassTime, aura.Range}));
  }
}

void LayerUnit::DoLaunchAura(const Zone::UnitLaunchAuraEvent& me) {
  PutAura(
      {.AuraTemplateID = me.auraTemplateID, .TotalTime = me.auraTimeMS, .PassTime = me.passTimeMS, .Range = me.range});
}

void LayerUnit::SyncAuraStatus(const Ref<Array<Zone::ClientStruct::UnitAuraStatus>>& auras) {
  if (!auras) return;
  for (const auto& aura : *auras) PutAura(aura);
}

}  // namespace QuarnCore::Game3D::Slave
