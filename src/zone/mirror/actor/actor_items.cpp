/*
 * Keeps a local copy of the actor's inventory slots and runs down the cool-downs of used items.
 * ResetItems or SyncItems builds the slots anew, and SyncItem then changes single ones in place,
 * so it does nothing for an index they didn't create. Cool-downs are kept apart, by template ID,
 * and outlive a rebuild of the slots.
 */
#include "zone/mirror/actor/actor_items.h"

#include "zone/mirror/layer_zone.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Game3D::Slave {

Ref<ItemSlot> ActorItems::GetItem(int32_t index) const {
  return index >= 0 && index < mItemSlots.Count() ? mItemSlots[index] : nullptr;
}

Ref<ItemSlot> ActorItems::GetItemByTemplateID(int32_t itemTemplateID) const {
  for (int32_t index = mItemSlots.Count(); index-- > 0;) {
    const Ref<ItemSlot>& slot = mItemSlots[index];
    if (!slot->IsEmpty() && slot->Data->ID == itemTemplateID) return slot;
  }
  return nullptr;
}

void ActorItems::Resize(int32_t slots) {
  mItemSlots.Clear();
  // Every slot is a new object, so a Ref taken from GetItem before a resize no longer follows the
  // inventory.
  for (int32_t index = 0; index < slots; ++index) mItemSlots.Add(New<ItemSlot>(ItemSlot{Hold(&owner_), nullptr}));
}

void ActorItems::Fill(ItemSlot& slot, int32_t itemTemplateID, int32_t count) const {
  if (const auto data = owner_.Templates().GetItem(itemTemplateID)) slot = {slot.Owner, data, count};
}

void ActorItems::ResetItems() {
  Resize(owner_.Info->InventorySize);
}

void ActorItems::SyncItems(const Ref<Array<Zone::ClientStruct::UnitItemStatus>>& items) {
  if (!items) return;
  Resize(items->Length());
  for (int32_t index = 0; index < items->Length(); ++index) {
    const auto& item = (*items)[index];
    // Resize has just left all slots empty, so an entry without a count needs no write.
    if (item.Count > 0) Fill(*mItemSlots[index], item.ItemTemplateID, item.Count);
  }
}

void ActorItems::SyncItem(const Zone::UnitSyncInventoryItemEvent& me) {
  if (const auto slot = GetItem(me.Index)) Fill(*slot, me.ItemTemplateID, me.Count);
}

void ActorItems::UseItem(int32_t itemTemplateID) {
  const auto data = owner_.Templates().GetItem(itemTemplateID);
  if (data && data->UseCoolDownTimeMS > 0) mCoolDownItems.Put(data->ID, New<CoolDown>(data, data->UseCoolDownTimeMS));
}

void ActorItems::UpdateItems(int32_t intervalMS) {
  if (mCoolDownItems.Count() == 0) return;
  // Ended IDs are collected first and removed after the loop, so the map doesn't change while it
  // is being walked.
  const auto ended = owner_.ObjectPool().AllocList<int32_t>();
  for (const auto& [id, cool_down] : mCoolDownItems) {
    if (cool_down->Update(intervalMS)) ended->Add(id);
  }
  for (const int32_t id : *ended) mCoolDownItems.Remove(id);
}

}  // namespace QuarnCore::Game3D::Slave
