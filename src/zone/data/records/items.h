#pragma once

#include "core/collections/array_list.h"
#include "zone/data/records/func_record.h"

namespace QuarnCore::GameData::Zone {

// An item used on the spot.
struct UseItem : ISNData {
  int32_t ItemTemplateID = 0;

  UseItem() = default;
  explicit UseItem(int32_t itemTemplateID) : ItemTemplateID(itemTemplateID) {}
  std::string ToString() const override;

  QUARN_RECORD(UseItem);
};

struct DropItem : ISNData {
  int32_t ItemTemplateID = 0;
  int32_t DropCount = 1;
  float DropPercent = 0;   // its share of the list's 100
  float DropPosRange = 0;  // random spread of the drop point

  DropItem() = default;
  DropItem(int32_t itemTemplateID, float dropPercent) : ItemTemplateID(itemTemplateID), DropPercent(dropPercent) {}
  std::string ToString() const override;

  QUARN_RECORD(DropItem);
};

// Yields at most one of its entries for each drop.
struct DropItemList : ISNData {
  Ref<ArrayList<Ref<DropItem>>> DropItems = New<ArrayList<Ref<DropItem>>>();

  std::string ToString() const override;

  QUARN_RECORD(DropItemList);
};

// What a unit carries into battle.
struct InventoryItem : FuncRecord {
  int32_t ItemTemplateID = 0;
  int32_t Count = 0;

  std::string ToString() const;

  QUARN_RECORD(InventoryItem);
};

}  // namespace QuarnCore::GameData::Zone
