#pragma once

#include "zone/host/objects/instance_zone_entity.h"
#include "zone/host/zone/add_records.h"

namespace QuarnCore::Game3D::Host {

// An item that lies in the zone, to be picked up or taken by touch.
class InstanceItem : public InstanceZoneEntity, public virtual IZoneItem {
 public:
  static constexpr KindOf<InstanceItem> kKind{ObjectKind::Item};
  InstanceItem(InstanceZone& zone, const AddItem& add);

  const Ref<ItemTemplate>& Info() const;
  InstanceUnit* ItemCreater() const;
  // Kept in the sync record.
  void SetAlias(const Text& alias);
  Ref<Zone::SyncItemInfo> GenSyncItemInfo(bool net);

  virtual bool IsPickable(InstanceUnit& unit);
  // Starts the unit's timed pick.
  virtual bool PickItem(InstanceUnit& unit);

  QUARN_DESCRIBED(InstanceItem);
};

}  // namespace QuarnCore::Game3D::Host
