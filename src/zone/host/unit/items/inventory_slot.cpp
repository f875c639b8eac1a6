#include "zone/host/unit/items/inventory_slot.h"

#include <algorithm>

#include "zone/data/messages/events/item_events.h"
#include "zone/host/combat/formula.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

int32_t InventorySlot::AddItem(const Ref<ItemTemplate>& item, int32_t count) {
  if (!item || count <= 0 || (item_ && !Holds(item->ID))) return 0;
  const int32_t added = std::min(count, item->MaxStackCount - count_);
  if (added <= 0) return 0;
  if (!item_) item_ = item;
  count_ += added;
  doGotInventoryItem(item, count);
  return added;
}

int32_t InventorySlot::TryUse(int32_t count) const {
  const bool usable = item_ && item_->IsInventoryUseable && Owner.Inventory().tryUseItem(*item_, Owner);
  return usable ? std::max(0, std::min(count, count_)) : 0;
}

int32_t InventorySlot::Use(int32_t count) {
  const Ref<ItemTemplate> item = item_;
  const int32_t wanted = TryUse(count);
  // A use may set off scripts that take the stack away.
  const auto stillThere = [&] { return item_ == item && count_ > 0; };
  int32_t used = 0;
  while (used < wanted && stillThere() && Owner.Inventory().UseItem(item, nullptr)) {
    ++used;
    if (stillThere()) --count_;
  }
  if (used > 0 && item_ == item) doLostInventoryItem(item, used);
  return used;
}

int32_t InventorySlot::Drop(int32_t count) {
  const int32_t dropped = std::min(count, count_);
  if (dropped <= 0) return 0;
  count_ -= dropped;
  doLostInventoryItem(item_, dropped);
  return dropped;
}

void InventorySlot::doGotInventoryItem(Ref<ItemTemplate> item, int32_t count) {
  InstanceZone& zone = Owner.Parent();
  zone.Formula().OnGotInventoryItem(Owner, *item);
  Owner.PostEvent(New<Zone::UnitSyncInventoryItemEvent>(Owner.ID(), item->ID, Index, count_));
  zone.Reports().cb_unitGotInventoryItemCallBack(Owner, item, count);
  for (const auto& buff : *item->EquipBuffs) Owner.Buffs().AddBuff(*buff, Owner);
}

void InventorySlot::doLostInventoryItem(Ref<ItemTemplate> item, int32_t count) {
  InstanceZone& zone = Owner.Parent();
  zone.Formula().OnLostInventoryItem(Owner, *item);
  Owner.PostEvent(New<Zone::UnitSyncInventoryItemEvent>(Owner.ID(), item->ID, Index, count_));
  zone.Reports().cb_unitLostInventoryItemCallBack(Owner, item, count);
  if (count_ > 0) return;
  for (const auto& buff : *item->EquipBuffs) Owner.Buffs().RemoveBuff(buff->BuffID, BuffState::EndResult_ByCode);
  item_ = nullptr;
}

}  // namespace QuarnCore::Game3D::Host
