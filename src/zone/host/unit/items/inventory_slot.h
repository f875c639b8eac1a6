#pragma once

#include "zone/data/templates/item_template.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// One stack of a unit's inventory. Its operations give the number of items that they concerned, and tell the combat
// rules, the client and the zone.
//
// First the bag changes, then a use takes effect, then it is told. So a handler sees the bag as it will be, and may
// change it; what is worn follows from what the slot holds afterwards. Who changes several slots at once therefore
// calls the two halves himself: first the changes, then what tells of them.
class InventorySlot {
 public:
  InventorySlot(InstanceUnit& owner, int32_t index) : Owner(owner), Index(index) {}

  InstanceUnit& Owner;
  const int32_t Index;

  // None for an empty slot.
  const Ref<ItemTemplate>& Item() const { return item_; }
  int32_t Count() const { return count_; }
  bool IsEmpty() const { return !item_; }
  int32_t ItemTemplateID() const { return item_ ? item_->ID : 0; }
  bool Holds(int32_t itemTemplateID) const { return item_ && item_->ID == itemTemplateID; }

  int32_t AddItem(const Ref<ItemTemplate>& item, int32_t count);
  // How many could be used now.
  int32_t TryUse(int32_t count) const;
  // One after the other, as long as the next one is allowed. Their loss is told once, at the end.
  int32_t Use(int32_t count);
  int32_t Drop(int32_t count);
  int32_t Clean() { return Drop(count_); }

  int32_t PutIn(const Ref<ItemTemplate>& item, int32_t count);
  int32_t TakeOut(int32_t count);
  void doGotInventoryItem(Ref<ItemTemplate> item, int32_t count);
  void doLostInventoryItem(Ref<ItemTemplate> item, int32_t count);

 private:
  bool Gives(int32_t buffID) const;
  void PostContent(const ItemTemplate& changed);

  Ref<ItemTemplate> item_;
  int32_t count_ = 0;
};

}  // namespace QuarnCore::Game3D::Host
