/*
 * Runs a unit's bag: it finds the slots for a request, limits the count by the template's rules,
 * and lets each slot do the change. Operations that touch several slots first move all the items
 * and then tell of each change, because the handlers may alter the bag. Uses pass tryUseItem,
 * which asks the combat rules and the cooldown map, before beginUseItem applies the effects and
 * starts the cooldown that updateItems counts down. Some calls go through the unit instead of
 * straight to this class, so that a kind of unit can replace them.
 */
#include "zone/host/unit/items/unit_inventory.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "zone/data/messages/events/item_events.h"
#include "zone/host/combat/formula.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/states/state_pick_object.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/unit_cartridge.h"
#include "zone/host/unit/unit_statistic.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void UnitInventory::InitBagSlots() {
  // Index equals the position in the vector, which GetCurrentItemStatus needs to fill its array.
  // The slots must all exist before a pointer or reference to one is kept, since growing the
  // vector moves them.
  for (int32_t index = 0; index < unit_.Info()->InventorySize; ++index) mInventorySlots.emplace_back(unit_, index);
}

InventorySlot* UnitInventory::SlotAt(int32_t index) {
  return index >= 0 && index < std::ssize(mInventorySlots) ? &mInventorySlots[index] : nullptr;
}

bool UnitInventory::ContainsItemInInventory(int32_t itemTemplateID) const {
  return std::ranges::any_of(mInventorySlots, [&](const InventorySlot& slot) { return slot.Holds(itemTemplateID); });
}

int32_t UnitInventory::GetItemCountInInventory(int32_t itemTemplateID) const {
  // Summed in 64 bits so that many large stacks can't overflow before the clamp.
  int64_t count = 0;
  for (const InventorySlot& slot : mInventorySlots) count += slot.Holds(itemTemplateID) ? slot.Count() : 0;
  return ClampToInt(count);
}

Ref<Array<Zone::ClientStruct::UnitItemStatus>> UnitInventory::GetCurrentItemStatus() const {
  auto all = New<Array<Zone::ClientStruct::UnitItemStatus>>(static_cast<int32_t>(mInventorySlots.size()));
  for (const InventorySlot& slot : mInventorySlots) (*all)[slot.Index] = {slot.ItemTemplateID(), slot.Count()};
  return all;
}

// ---- Adding ----

int32_t UnitInventory::AllowedCount(const Ref<ItemTemplate>& item, int32_t count) const {
  if (!item || count <= 0 || unit_.IsDisposed()) return 0;
  const int32_t held = unit_.GetItemCountInInventory(item->ID);
  // Without IsDuplicateInventory the unit may hold a single one, however many are asked for.
  // Otherwise a HoldingLimit of 10 with 8 held cuts a count of 5 to 2, and a limit of 0 or less
  // means no limit.
  if (!item->IsDuplicateInventory) return held > 0 ? 0 : 1;
  return item->HoldingLimit > 0 ? std::clamp(item->HoldingLimit - held, 0, count) : count;
}

int32_t UnitInventory::AddItemToInventory(const Ref<ItemTemplate>& item, int32_t index, int32_t count) {
  InventorySlot* const slot = SlotAt(index);
  return slot ? slot->AddItem(item, AllowedCount(item, count)) : 0;
}

int32_t UnitInventory::AddItemToInventory(int32_t itemTemplateID, int32_t index, int32_t count) {
  return AddItemToInventory(unit_.Cartridge().GetItem(itemTemplateID), index, count);
}

int32_t UnitInventory::AddItemToEmptyInventory(const Ref<ItemTemplate>& item, int32_t count) {
  const int32_t allowed = AllowedCount(item, count);
  if (allowed == 0) return 0;
  int32_t placed = 0;
  std::vector<std::pair<InventorySlot*, int32_t>> filled;  // and what each was asked to take
  // Stacks of the same item are filled first, then the other slots, of which PutIn refuses those
  // with a different item. With 12 allowed, stacks of 10 and one slot holding 7, that slot takes 3
  // and an empty one the other 9. Once all are placed, asked is 0 and PutIn adds nothing more.
  for (const bool stacks : {true, false}) {
    for (InventorySlot& slot : mInventorySlots) {
      if (slot.Holds(item->ID) != stacks) continue;
      const int32_t asked = allowed - placed;
      const int32_t added = slot.PutIn(item, asked);
      if (added > 0) filled.emplace_back(&slot, asked);
      placed += added;
    }
  }
  for (const auto& [slot, asked] : filled) slot->doGotInventoryItem(item, asked);
  return placed;
}

bool UnitInventory::tryGotItem(InstanceItem& item) {
  if (!unit_.Parent().IsVisibleAOI(unit_, &item)) return false;
  const Ref<ItemTemplate>& data = item.Info();
  // Both bounds must be above 0 for the item to count as money; minmax then accepts them in either
  // order.
  if (data->DropMoneyMin > 0 && data->DropMoneyMax > 0) {
    const auto [least, most] = std::minmax(data->DropMoneyMin, data->DropMoneyMax);
    unit_.AddMoney(unit_.RandomN().Next(least - 1, most) + 1);
    return true;
  }
  // An item used on pickup never enters the bag, so a full bag doesn't matter to it, but a running
  // cooldown makes the pickup fail.
  return data->GotOnUse ? UseItem(data, item.ItemCreater()) : unit_.AddItemToEmptyInventory(data, 1) > 0;
}

bool UnitInventory::doGotInstanceItem(InstanceItem& item) {
  if (!unit_.tryGotItem(item)) return false;
  unit_.Parent().Reports().cb_unitGotInstanceItemCallBack(unit_, item);
  unit_.ShowEffect(item.Info()->GotEffect);
  return true;
}

// ---- Dropping ----

int32_t UnitInventory::DropInventoryItemByIndex(int32_t index, int32_t count) {
  InventorySlot* const slot = SlotAt(index);
  return slot ? slot->Drop(count) : 0;
}

int32_t UnitInventory::DropInventoryItemByType(int32_t itemTemplateID, int32_t count) {
  int32_t dropped = 0;
  std::vector<std::tuple<InventorySlot*, Ref<ItemTemplate>, int32_t>> emptied;
  for (InventorySlot& slot : mInventorySlots) {
    if (dropped >= count || !slot.Holds(itemTemplateID)) continue;
    // Held here because TakeOut clears the slot's item when it takes the last one, and the loss is
    // told later.
    const Ref<ItemTemplate> item = slot.Item();
    // Asking for 5 from slots of 3 and 4 takes 3, then 2.
    const int32_t taken = slot.TakeOut(count - dropped);
    emptied.emplace_back(&slot, item, taken);
    dropped += taken;
  }
  for (const auto& [slot, item, taken] : emptied) slot->doLostInventoryItem(item, taken);
  return dropped;
}

void UnitInventory::clearItemSlots() {
  for (InventorySlot& slot : mInventorySlots) slot.Clean();
  mCoolDownItems.Clear();
}

// ---- Using ----

int32_t UnitInventory::UseInventoryItem(int32_t index, int32_t count) {
  InventorySlot* const slot = SlotAt(index);
  return slot ? UseItemInternal(*slot, count) : 0;
}

int32_t UnitInventory::UseInventoryItemByType(int32_t itemTemplateID, int32_t count) {
  for (InventorySlot& slot : mInventorySlots) {
    if (slot.Holds(itemTemplateID)) return UseItemInternal(slot, count);
  }
  return 0;
}

int32_t UnitInventory::UseItemInternal(InventorySlot& slot, int32_t count) {
  if (slot.IsEmpty() || count <= 0) return 0;
  const int32_t timeMS = slot.Item()->UseInProgressTimeMS;
  if (timeMS < 1) return slot.Use(count);
  const int32_t accepted = slot.TryUse(count);
  if (accepted == 0) return 0;
  // Nothing leaves the bag until the progress ends. By then the slot may hold something else,
  // hence the comparison of IDs, and Use checks the rules and the remaining count again. The slot
  // is captured by reference, so the vector must not grow meanwhile.
  const auto use = [&slot, accepted, id = slot.ItemTemplateID()](InstanceUnit&, InstanceZoneObject&) {
    if (slot.Holds(id)) slot.Use(accepted);
    return true;
  };
  const auto progress = unit_.StartPickProgressSelf(timeMS, use, std::nullopt);
  return unit_.States().NextState() == progress.get() ? accepted : 0;  // the stunned and the dead refuse it
}

bool UnitInventory::tryUseItem(const ItemTemplate& item, InstanceUnit& creater) const {
  // The cooldown is kept by template ID, so it blocks the same item in every slot.
  return unit_.Parent().Formula().TryUseItem(unit_, item, creater) &&
         !(item.UseCoolDownTimeMS > 0 && IsItemCoolDown(item.ID));
}

bool UnitInventory::UseItem(int32_t itemTemplateID, InstanceUnit* creater, Origin from) {
  return UseItem(unit_.Cartridge().GetItem(itemTemplateID), creater, from);
}

bool UnitInventory::UseItem(const Ref<ItemTemplate>& item, InstanceUnit* creater, Origin from) {
  InstanceUnit& source = creater ? *creater : unit_;
  if (!item || !tryUseItem(*item, source)) return false;
  beginUseItem(item, source, from);
  return true;
}

void UnitInventory::beginUseItem(const Ref<ItemTemplate>& item, InstanceUnit& creater, Origin from) {
  InstanceZone& zone = unit_.Parent();
  // Started before the effects, so that a script they set off can't use the same item again at
  // once. It also ends the loop in InventorySlot::Use after one item.
  if (item->UseCoolDownTimeMS > 0) mCoolDownItems.Put(item->ID, item->UseCoolDownTimeMS);
  unit_.ShowEffect(item->UseEffect);
  if (item->UseSpell) zone.Spells().unitLaunchSpell(creater, item->UseSpell, from, {unit_.Position()});
  if (item->UseSummon) zone.Summons().unitSummonUnit(creater, *item->UseSummon);
  // The buffs land on this unit, with the creator as their source.
  for (const auto& buff : *item->UseBuffs) unit_.Buffs().AddBuff(*buff, creater, from);
  zone.Formula().OnUseItem(unit_, *item, creater);
  unit_.PostEvent(New<Zone::UnitUseItemEvent>(unit_.ID(), item->ID));
  zone.Reports().cb_unitUseItemCallBack(unit_, item, creater);
  unit_.BattleStatistic().LogUseItem(*item);
}

void UnitInventory::updateItems() {
  if (mCoolDownItems.Count() == 0) return;
  const auto over = unit_.ObjectPool().AllocList<int32_t>();
  for (auto& [id, leftMS] : mCoolDownItems) {
    // With 100 ms left and updates of 40 ms the entry goes 60, 20, -20 and is removed on the
    // third. It has to go, since IsItemCoolDown looks at its presence and not at the time left.
    leftMS = ClampToInt(int64_t{leftMS} - unit_.Parent().UpdateIntervalMS());
    if (leftMS <= 0) over->Add(id);
  }
  // Removed in a second pass, so that the map doesn't change while it is being walked.
  for (const int32_t id : *over) mCoolDownItems.Remove(id);
}

}  // namespace QuarnCore::Game3D::Host
