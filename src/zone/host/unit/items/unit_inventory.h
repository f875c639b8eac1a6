#pragma once

#include "zone/data/messages/sync/client_struct.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The slots of a unit, the use of items, and their cooldowns.
class UnitInventory {
 public:
  explicit UnitInventory(InstanceUnit& unit) : unit_(unit) {}

  // The number used, or accepted for a use that takes time.
  int32_t UseInventoryItem(int32_t index, int32_t count);
  // Whether the unit took the ground item: as money, by using it, or into a slot.
  bool doGotInstanceItem(InstanceItem& item);
  Ref<Array<Zone::ClientStruct::UnitItemStatus>> GetCurrentItemStatus() const;

 private:
  InstanceUnit& unit_;
};

}  // namespace QuarnCore::Game3D::Host
