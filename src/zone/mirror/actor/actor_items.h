#pragma once

#include "core/collections/hash_map.h"
#include "core/time/time_expire.h"
#include "zone/data/messages/events/item_events.h"
#include "zone/data/messages/sync/client_struct.h"
#include "zone/data/templates/item_template.h"
#include "zone/mirror/vocabulary.h"

namespace QuarnCore::Game3D::Slave {

struct ItemSlot {
  WeakRef<LayerUnit> Owner;
  Ref<Zone::ItemTemplate> Data;
  int32_t Count = 0;

  bool IsEmpty() const { return Count == 0 || !Data; }
};

// The actor's inventory as the simulation reports it, and the cool-downs of the items it has used. Unknown slots and
// templates are ignored.
class ActorItems {
 public:
  using CoolDown = TimeExpireOf<Ref<Zone::ItemTemplate>>;

  explicit ActorItems(LayerUnit& owner) : owner_(owner) {}

  const ArrayList<Ref<ItemSlot>>& GetItemSlots() const { return mItemSlots; }
  Ref<ItemSlot> GetItem(int32_t index) const;
  // The last slot that holds some.
  Ref<ItemSlot> GetItemByTemplateID(int32_t itemTemplateID) const;
  // None unless it is running.
  Ref<CoolDown> GetCoolDownItem(int32_t itemTemplateID) const { return mCoolDownItems.Get(itemTemplateID); }

  // As many empty slots as the template says.
  void ResetItems();
  void SyncItems(const Ref<Array<Zone::ClientStruct::UnitItemStatus>>& items);
  void SyncItem(const Zone::UnitSyncInventoryItemEvent& me);
  void UseItem(int32_t itemTemplateID);
  void UpdateItems(int32_t intervalMS);

 private:
  void Resize(int32_t slots);
  void Fill(ItemSlot& slot, int32_t itemTemplateID, int32_t count) const;

  LayerUnit& owner_;
  ArrayList<Ref<ItemSlot>> mItemSlots;
  HashMap<int32_t, Ref<CoolDown>> mCoolDownItems;
};

}  // namespace QuarnCore::Game3D::Slave
