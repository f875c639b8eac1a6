/*
 * Carries a unit's state to its clients in three ways. A full record, mSyncInfo, describes the
 * unit as a whole; field events bring the values marked in values_.Changed since the last one; and
 * position records or forced events bring its action status, substate and floor. The setters here
 * write into mSyncInfo or the current state, and the update methods later compare or collect and
 * then send. The mPrev... members remember what updatePos last put into a record, so that
 * unchanged states aren't repeated.
 */
#include <tuple>

#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/sync/forced_sync.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

// Copies every value whatever has changed. The caller sets the mask that says which of them count:
// the collected changes in updateSyncFields, all of them in GenSyncUnitInfo.
void InstanceUnit::GenSyncFields(Zone::UnitFieldChangedEvent& fields) const {
  fields.currentHP = CurrentHP();
  fields.currentMP = CurrentMP();
  fields.currentSP = CurrentSP();
  fields.maxHP = MaxHP();
  fields.maxMP = MaxMP();
  fields.maxSP = MaxSP();
  fields.currentSpeed = MoveSpeedSEC();
  fields.currentFCR = FastCastRate();
  fields.currentMoney = CurrentMoney();
  fields.level = Level();
  fields.zoneShape = ZoneShape();
  fields.currentGravity = Gravity();
  fields.currentTarget = CurrentTargetID();
  // tuple_cat turns the array of eight into a tuple of eight, which the tie then takes apart in
  // order. The sizes must agree, so another dummy needs a change both here and in UnitValues, or
  // this won't compile.
  std::tie(fields.dummy_0, fields.dummy_1, fields.dummy_2, fields.dummy_3, fields.dummy_4, fields.dummy_5,
           fields.dummy_6, fields.dummy_7) = std::tuple_cat(values_.Dummies);
}

void InstanceUnit::updateSyncFields() {
  if (values_.Changed == 0) return;
  auto fields = New<Zone::UnitFieldChangedEvent>();
  fields->object_id = ID();
  // Takes the mask and clears it in one go. Several changes since the last call, say HP twice and
  // MP once, thus leave as one event with two bits, and a later change starts a new mask.
  fields->mask = std::exchange(values_.Changed, 0);
  GenSyncFields(*fields);
  PostEvent(std::move(fields));
}

// Refills the one record that the unit keeps and returns that same object, not a copy. Whoever
// holds on to the result sees it change at the next call.
Ref<Zone::SyncUnitInfo> InstanceUnit::GenSyncUnitInfo(bool net) {
  Zone::SyncUnitInfo& sync = *mSyncInfo;
  sync.TemplateID = TemplateID();
  if (!sync.Name) sync.Name = Name();  // a player's comes from its host
  sync.PlayerUUID = PlayerUUID();
  sync.status = static_cast<uint8_t>(CurrentActionStatus());
  sync.sub_status = CurrentActionSubstate();
  sync.Force = Force();
  sync.Level = Level();
  sync.pos = Position();
  sync.direction = Direction();
  sync.speed_z = ZSpeedSEC();
  // Without net, the buffs, auras and fields in the shared record stay as the last call with net
  // left them.
  if (net) {
    sync.CurrentBuffStatus = buffs_.GetCurrentBuffStatus();
    sync.CurrentAuraStatus = auras_.GetCurrentAuraStatus();
    sync.fields->mask = Zone::UnitFieldChangedEvent::MASK_ALL;
    GenSyncFields(*sync.fields);
  }
  return mSyncInfo;
}

Ref<Zone::SyncObjectInfo> InstanceUnit::GenSyncInfo(bool net) {
  return GenSyncUnitInfo(net);
}

const Text& InstanceUnit::Alias() const {
  return mSyncInfo->Alias;
}
void InstanceUnit::SetPlayerUUID(const Text& uuid) {
  // A null uuid is stored as an empty text.
  mPlayerUUID = uuid.value_or("");
  mSyncInfo->PlayerUUID = PlayerUUID();  // for its announcement, which may not have been sent yet
}

void InstanceUnit::SetAlias(const Text& alias) {
  // Null keeps the alias that is there; a text that is present but empty replaces it.
  if (alias) mSyncInfo->Alias = alias;
}

Ref<Zone::IUnitVisibleData> InstanceUnit::VisibleInfo() const {
  return mSyncInfo->VisibleInfo;
}
// With post false the clients get no event now, but the record that GenSyncUnitInfo returns
// carries the new look.
void InstanceUnit::SetVisibleInfo(Ref<Zone::IUnitVisibleData> info, bool post) {
  mSyncInfo->VisibleInfo = std::move(info);
  if (post) SyncVisibleInfo();
}
void InstanceUnit::SyncVisibleInfo() {
  PostEvent(New<Zone::UnitVisibleChangedEvent>(ID(), VisibleInfo()));
}

void InstanceUnit::ShowEffect(const Ref<Zone::LaunchEffect>& effect) {
  if (effect) PostEvent(New<Zone::UnitEffectEvent>(ID(), effect));
}

void InstanceUnit::SetActionStatus(UnitActionStatus status) {
  // A unit that can't move is shown idle instead of moving; other states are taken as given.
  mCurrentActionMainState = status == UnitActionStatus::Move && !Moveable() ? UnitActionStatus::Idle : status;
}
void InstanceUnit::SetActionSubState(const Text& subState, bool force) {
  // A null substate is ignored unless forced, so force is the way to clear it.
  if (subState || force) mCurrentActionSubState = subState;
}

// A floor that is not at 0 is sent every other step.
void InstanceUnit::updatePos(Zone::UnitSyncPos& cache) {
  // The assignment inside the call remembers what is being sent, so the next step compares with it
  // and writes nothing while the state holds.
  if (mPrevActionStatus != CurrentActionStatus()) cache.SetUnitMainState(mPrevActionStatus = CurrentActionStatus());
  if (mPrevActionSubstate != CurrentActionSubstate())
    cache.SetUnitSubState(mPrevActionSubstate = CurrentActionSubstate());
  const VoxelLayer* layer = CurrentLayer();
  // With a floor at 3 and 0 remembered, 3 is sent and remembered; the next step finds them equal
  // and falls back to 0, so the step after sends 3 again.
  if (layer && layer->Upward != mPrevLayerUpward) {
    cache.SetLayerUpward(mPrevLayerUpward = layer->Upward);
  } else {
    mPrevLayerUpward = 0;
  }
}

void InstanceUnit::SendForceSync() {
  PostEvent(New<Zone::UnitForceSyncPosEvent>(ID(), Position(), Direction(), static_cast<uint8_t>(CurrentActionStatus()),
                                             CurrentActionSubstate(), CurrentLayer() ? CurrentLayer()->Upward : 0.0f));
}

// Example: Idle was sent last, the status is now Move, and this event tells Move. If it is Idle
// again by updatePos, a remembered Idle would match and the client would stay at Move; with NA
// remembered, Idle is sent.
void InstanceUnit::SendForceSyncState() {
  // The status may still return within this step to what was sent last.
  if (mPrevActionStatus != CurrentActionStatus()) mPrevActionStatus = UnitActionStatus::NA;
  PostEvent(
      New<Zone::UnitForceSyncStateEvent>(ID(), static_cast<uint8_t>(CurrentActionStatus()), CurrentActionSubstate()));
}

}  // namespace QuarnCore::Game3D::Host
