#pragma once

#include <vector>

#include "core/collections/hash_map.h"
#include "zone/data/messages/sync/client_struct.h"
#include "zone/host/unit/items/inventory_slot.h"
#include "zone/host/zone/add_records.h"

namespace QuarnCore::Game3D::Host {

// The slots of a unit, the use of items, and their cooldowns. Results count items; what can't be done gives 0.
class UnitInventory {
 public:
  explicit UnitInventory(InstanceUnit& unit) : unit_(unit) {}
  void InitBagSlots();

  Ref<Array<Zone::ClientStruct::UnitItemStatus>> GetCurrentItemStatus() const;

  // ---- Adding, within the template's limits of holding ----

  int32_t AddItemToInventory(const Ref<ItemTemplate>& item, int32_t index, int32_t count);
  int32_t AddItemToInventory(int32_t itemTemplateID, int32_t index, int32_t count);
  // Whether the unit took the ground item: as money, by using it, or into a slot.
  bool doGotInstanceItem(InstanceItem& item);

  // ---- Dropping ----

  int32_t DropInventoryItemByIndex(int32_t index, int32_t count);
  int32_t ClearInventoryItemByIndex(int32_t index) { return DropInventoryItemByIndex(index, INT32_MAX); }

  // ---- Using ----

  // The number used, or accepted for a use that takes time.
  int32_t UseInventoryItem(int32_t index, int32_t count);
  // An item that need not be in a slot. Its creator is the source of its spell, summon and buffs; by default the unit.
  bool UseItem(const Ref<ItemTemplate>& item, InstanceUnit* creater, Origin from = Origin::Item());
  bool UseItem(int32_t itemTemplateID, InstanceUnit* creater = nullptr, Origin from = Origin::Item());
  bool tryUseItem(const ItemTemplate& item, InstanceUnit& creater) const;
  // The effect of a use that `tryUseItem` has allowed.
  void beginUseItem(const Ref<ItemTemplate>& item, InstanceUnit& creater, Origin from = Origin::Item());
  bool IsItemCoolDown(int32_t itemTemplateID) const { return mCoolDownItems.ContainsKey(itemTemplateID); }

  void updateItems();

 private:
  // What the unit lets its kinds replace.
  friend class InstanceUnit;
  bool ContainsItemInInventory(int32_t itemTemplateID) const;
  int32_t GetItemCountInInventory(int32_t itemTemplateID) const;
  // To the stacks that are there first.
  int32_t AddItemToEmptyInventory(const Ref<ItemTemplate>& item, int32_t count);
  bool tryGotItem(InstanceItem& item);
  int32_t DropInventoryItemByType(int32_t itemTemplateID, int32_t count);
  void clearItemSlots();
  // From the first slot that holds it.
  int32_t UseInventoryItemByType(int32_t itemTemplateID, int32_t count);

  InventorySlot* SlotAt(int32_t index);
  int32_t AllowedCount(const Ref<ItemTemplate>& item, int32_t count) const;
  int32_t UseItemInternal(InventorySlot& slot, int32_t count);

  InstanceUnit& unit_;
  std::vector<InventorySlot> mInventorySlots;  // as many as long as the unit lives
  HashMap<int32_t, int32_t> mCoolDownItems;    // the time left, by template
};

}  // namespace QuarnCore::Game3D::Host
