/*
 * Runs an item in the zone from its creation to its removal, by expiry or by its last pick. Timed
 * picks, direct picks and touches all end in OfferTo, where the unit's inventory decides and the
 * pick count, effect, event and removal follow. The sync record also serves as storage for the
 * alias and the picks left, so their accessors work on it directly. Init has to follow
 * construction, and onAdded fills in what is known once the item is in the zone.
 */
#include "zone/host/objects/instance_item.h"

#include "zone/data/messages/events/item_events.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceItem) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceItem", Base<InstanceZoneEntity>, Implements<IZoneItem>);
  d.Property("TemplateID", &InstanceItem::TemplateID);
  d.Property("Name", &InstanceItem::Name);
  d.Property("Alias", &InstanceItem::Alias, &InstanceItem::SetAlias);
  d.Property("Force", &InstanceItem::Force, &InstanceItem::SetForce);
  d.Property("PickTimes", &InstanceItem::PickTimes, &InstanceItem::SetPickTimes);
  d.Property("HasPickTimes", &InstanceItem::HasPickTimes);
  d.Property("RemoveOnFinish", &InstanceItem::RemoveOnFinish);
  d.Property("ContinuousPick", &InstanceItem::ContinuousPick);
  d.Property("ExpireTimeMS", &InstanceItem::ExpireTimeMS);
}

// The visibility flag and the trigger read mData, so it has to stay declared before them in the
// class.
InstanceItem::InstanceItem(InstanceZone& zone, const AddItem& add)
    : InstanceZoneEntity(zone, false),
      mName(add.name.value_or("")),
      mData(add.template_),
      mClientVisible(mData->ClientVisible),
      mForce(add.force),
      mItemCreater(Hold(add.creater)),
      mSyncInfo(New<Zone::SyncItemInfo>()),
      mViewTrigger(zone, add.pos, mData->BodySize, mData->BodyHeight) {
  MarkKind(kKind.bit);
  SetBody(mData->BodySize, mData->BodyHeight);
  // The trigger starts switched off. For an item that is not pickable the timer below switches it
  // on; a pickable one gets no timer, so touching it does nothing.
  mViewTrigger.SetEnable(false);
  mViewTrigger.SetListener(this);
  if (!mData->Pickable) mViewTriggerTimer.emplace(mData->GotCoolDownTimeMS);
  mSyncInfo->TemplateID = mData->ID;
  mSyncInfo->Force = add.force;
  mSyncInfo->PickTimes = mData->PickTimes;
}

InstanceItem::~InstanceItem() = default;

void InstanceItem::Init(const AddItem& add) {
  if (mData->NoLifeTime) return;
  // A virtual call that derived classes may override, which would not reach them from the
  // constructor.
  mRemovedExpire = CreateLifeTimeExpire(mData->LifeTimeMS, add);
  mSyncInfo->ItemTotalTimeMS = mRemovedExpire->TotalTimeMS();
}

void InstanceItem::onAdded() {
  InstanceZoneEntity::onAdded();
  mSyncInfo->ObjectID = ID();
  mSyncInfo->pos = Position();
  mSyncInfo->direction = Direction();
  mSyncInfo->Name = mName;
}

void InstanceItem::onUpdate() {
  // A pause stops both the life time and the delay before touches count.
  if (IsPaused()) return;
  const int32_t intervalMS = Parent().UpdateIntervalMS();
  // Expiry comes first: an item whose life ends in this update is not offered to anybody by the
  // branch below.
  if (mRemovedExpire && mRemovedExpire->Update(intervalMS)) {
    Parent().Objects().RemoveObject(*this);
  } else if (mViewTriggerTimer && mViewTriggerTimer->Update(intervalMS)) {
    mViewTrigger.SetEnable(true);
    mViewTrigger.LookUpdate(Position());
  }
}

void InstanceItem::ClearEvents() {
  OnTryPickItem.Clear();
  InstanceZoneEntity::ClearEvents();
}

void InstanceItem::Disposing() {
  InstanceZoneEntity::Disposing();
  mViewTrigger.Dispose();
}

void InstanceItem::ReleaseReferences() {
  // This counted reference keeps the creator's object alive even after it has left the zone, so it
  // is let go here.
  mItemCreater = nullptr;
  InstanceZoneEntity::ReleaseReferences();
}

// ---- What the sync record keeps ----

Ref<Zone::SyncItemInfo> InstanceItem::GenSyncItemInfo(bool) {
  // Only the remaining time is refreshed. The same record is returned each time, not a copy, so
  // whoever keeps it sees later changes to the alias or the pick count.
  mSyncInfo->ItemExpireTimeMS = ExpireTimeMS();
  return mSyncInfo;
}
Ref<Zone::SyncObjectInfo> InstanceItem::GenSyncInfo(bool net) {
  return GenSyncItemInfo(net);
}

const Text& InstanceItem::Alias() const {
  return mSyncInfo->Alias;
}
void InstanceItem::SetAlias(const Text& alias) {
  mSyncInfo->Alias = alias;
}

int32_t InstanceItem::PickTimes() const {
  return mSyncInfo->PickTimes;
}
void InstanceItem::SetPickTimes(int32_t times) {
  mSyncInfo->PickTimes = times;
}
void InstanceItem::ReducePickTimes() {
  // Stops at 0, the value HasPickTimes tests for. An item with 2 picks goes to 1 and then 0, at
  // which point RemoveOnFinish turns true. Without RemoveOnFinishPick the count stays as it is.
  if (mData->RemoveOnFinishPick) SetPickTimes(PickTimes() > 0 ? PickTimes() - 1 : 0);
}

// ---- Taking it ----

bool InstanceItem::IsMeantFor(const InstanceUnit& unit) const {
  // Unless the item drops for all, only units of its own force qualify.
  return (!mData->PlayerOnly || unit.IsPlayer()) && (mData->DropForAll || unit.Force() == Force());
}

bool InstanceItem::ListenersAllowPick(InstanceUnit& unit) {
  // When a listener vetoes, the zone's callback is not asked.
  return OnTryPickItem(*this, unit) && Parent().Reports().cb_unitTryPickItem(unit, *this);
}

bool InstanceItem::IsPickable(InstanceUnit& unit) {
  // The listeners come last, so they are asked only about picks that the item's own conditions
  // allow.
  return HasPickTimes() && mData->Pickable && Enable() && IsMeantFor(unit) && Parent().IsVisibleAOI(unit, this) &&
         ListenersAllowPick(unit);
}

bool InstanceItem::PickItem(InstanceUnit& unit) {
  unit.SetCurrentTargetID(ID());
  if (!IsPickable(unit)) return false;
  if (mData->CheckItemBodySize && !ZoneSpace::TouchObject2(unit, *this)) return false;
  if (!ListenersAllowPick(unit)) return false;  // once more, now that the unit is known to be in reach
  OnPickBegin(unit);
  const auto complete = [](InstanceUnit& picker, InstanceZoneObject& item) {
    return static_cast<InstanceItem&>(item).CompletePick(picker);
  };
  unit.StartPickProgressObject(*this, mData->PickTimeMS, complete, std::nullopt);
  return true;
}

// False when the next pick follows.
bool InstanceItem::CompletePick(InstanceUnit& unit) {
  // The item may have been disabled while the pick was running. The pick then ends with nothing
  // handed over and no finish reported.
  if (!Enable()) return true;
  PickFinish(unit);
  Parent().Reports().cb_unitFinishPickItem(unit, *this);
  const bool taken = OfferTo(unit);
  // A refusal by the inventory ends the series. Where picks are not counted down, a positive count
  // never ends it.
  return !(taken && PickTimes() > 0 && ContinuousPick());
}

bool InstanceItem::DirectPickItem(InstanceUnit& unit) {
  unit.SetCurrentTargetID(ID());
  if (!IsPickable(unit)) return false;
  // The finish is reported before the offer, so the callback does not show that the unit received
  // the item.
  Parent().Reports().cb_unitFinishPickItem(unit, *this);
  OfferTo(unit);
  return true;
}

void InstanceItem::OnObjectEnterView(ViewTrigger& trigger, InstanceUnit& unit) {
  // A unit that did not get the item is forgotten, so a later look can offer it again, for
  // instance once a full inventory has room. One that took it stays known.
  if (unit.IsDead() || !IsMeantFor(unit) || !OfferTo(unit)) trigger.ForgetViewed(unit);
}

bool InstanceItem::OfferTo(InstanceUnit& unit) {
  // The inventory goes first: if it refuses, no pick is used up and neither the effect nor the
  // event is sent.
  if (!unit.Inventory().doGotInstanceItem(*this)) return false;
  ReducePickTimes();
  Parent().PostEffect(ID(), Position(), Direction(), mData->GotEffectSelf);
  unit.PostEvent(New<Zone::UnitGotZoneItemEvent>(unit.ID(), ID()));
  if (RemoveOnFinish()) {
    // Switched off before the removal, so that the used-up item is not offered to another unit.
    mViewTrigger.SetEnable(false);
    Parent().Objects().RemoveObject(*this);
  }
  return true;
}

}  // namespace QuarnCore::Game3D::Host
