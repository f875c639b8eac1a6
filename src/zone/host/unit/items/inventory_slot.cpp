/*
 * Changes one stack in two halves: PutIn and TakeOut alter item_ and count_ silently, then
 * doGotInventoryItem and doLostInventoryItem tell the combat rules, the client and the zone, and
 * add or remove the equip buffs. AddItem, Drop and Use join both halves for a single slot.
 * Handlers that run in the second half may change the slot again, so the buff steps look at what
 * it holds at that moment.
 */
#include "zone/host/unit/items/inventory_slot.h"

#include <algorithm>

#include "zone/data/messages/events/item_events.h"
#include "zone/host/combat/formula.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

int32_t InventorySlot::AddItem(const Ref<ItemTemplate>& item, int32_t count) {
  const int32_t added = PutIn(item, count);
  if (added > 0) doGotInventoryItem(item, count);
  return added;
}

int32_t InventorySlot::PutIn(const Ref<ItemTemplate>& item, int32_t count) {
  // A slot takes one kind of item until it is empty, and a refusal gives 0. With a MaxStackCount
  // of 10 and 7 held, asking for 5 adds 3.
  if (!item || count <= 0 || (item_ && !Holds(item->ID))) return 0;
  const int32_t added = std::min(count, item->MaxStackCount - count_);
  if (added <= 0) return 0;
  if (!item_) item_ = item;
  count_ += added;
  return added;
}

int32_t InventorySlot::TryUse(int32_t count) const {
  const bool usable = item_ && item_->IsInventoryUseable && Owner.Inventory().tryUseItem(*item_, Owner);
  return usable ? std::max(0, std::min(count, count_)) : 0;
}

int32_t InventorySlot::TakeOut(int32_t count) {
  const int32_t taken = std::clamp(count, 0, count_);
  count_ -= taken;
  // Keeps item_ null exactly when count_ is 0; IsEmpty and PutIn rely on that.
  if (count_ == 0) item_ = nullptr;
  return taken;
}

int32_t InventorySlot::Use(int32_t count) {
  // This copy outlives the last TakeOut, which clears item_, so the loss can still be told and the
  // loop notices when another item has moved in.
  const Ref<ItemTemplate> item = item_;
  const int32_t wanted = std::min(count, count_);
  int32_t used = 0;
  // Each use may start a cooldown, or set off scripts that change the slot.
  while (used < wanted && item_ == item && TryUse(1) > 0) {
    used += TakeOut(1);
    Owner.Inventory().beginUseItem(item, Owner);
  }
  if (used > 0) doLostInventoryItem(item, used);
  return used;
}

int32_t InventorySlot::Drop(int32_t count) {
  const Ref<ItemTemplate> item = item_;
  const int32_t dropped = TakeOut(count);
  if (dropped > 0) doLostInventoryItem(item, dropped);
  return dropped;
}

void InventorySlot::doGotInventoryItem(Ref<ItemTemplate> item, int32_t count) {
  InstanceZone& zone = Owner.Parent();
  zone.Formula().OnGotInventoryItem(Owner, *item);
  PostContent(*item);
  zone.Reports().cb_unitGotInventoryItemCallBack(Owner, item, count);
  for (const auto& buff : *item->EquipBuffs) {
    if (Holds(item->ID)) Owner.Buffs().AddBuff(*buff, Owner);
  }
}

void InventorySlot::doLostInventoryItem(Ref<ItemTemplate> item, int32_t count) {
  InstanceZone& zone = Owner.Parent();
  zone.Formula().OnLostInventoryItem(Owner, *item);
  PostContent(*item);
  zone.Reports().cb_unitLostInventoryItemCallBack(Owner, item, count);
  // Losing 2 of 5 leaves the item in the slot, so its buffs stay.
  for (const auto& buff : *item->EquipBuffs) {
    if (!Gives(buff->BuffID)) Owner.Buffs().RemoveBuff(buff->BuffID, BuffState::EndResult_ByCode);
  }
}

// What follows may be another item with the same effect.
bool InventorySlot::Gives(int32_t buffID) const {
  return item_ && std::ranges::any_of(*item_->EquipBuffs, [&](const auto& buff) { return buff->BuffID == buffID; });
}

// An empty slot is told with the ID of what is gone, since clients ignore the ID 0.
void InventorySlot::PostContent(const ItemTemplate& changed) {
  const int32_t id = item_ ? item_->ID : changed.ID;
  Owner.PostEvent(New<Zone::UnitSyncInventoryItemEvent>(Owner.ID(), id, Index, count_));
}

}  // namespace QuarnCore::Game3D::Host
