#pragma once

#include "zone/data/messages/sync/sync_info.h"
#include "zone/data/templates/item_template.h"
#include "zone/mirror/objects/layer_entity.h"

namespace QuarnCore::Game3D::Slave {

// An item that lies on the ground. Its time runs down by itself; only the simulation removes it.
class LayerItem : public LayerZoneEntity {
 public:
  LayerItem(Ref<Zone::ItemTemplate> info, Ref<Zone::SyncItemInfo> syn, LayerZone& parent);

  const Ref<Zone::ItemTemplate> Info;
  const Ref<Zone::SyncItemInfo> SyncInfo;
  int32_t ExpireTimeMS;  // what is left
  int32_t TotalTimeMS;

  int32_t PassTimeMS() const { return TotalTimeMS - ExpireTimeMS; }
  uint8_t Force() const { return SyncInfo->Force; }
  const Text& Alias() const { return SyncInfo->Alias; }
  int32_t TemplateID() const override { return Info->ID; }
  Text Name() const override { return SyncInfo->Name; }
  Text DisplayName() const override { return Info->Name; }
  float BodyBlockSize() const override { return Info->BodySize; }
  float BodyHeight() const override { return Info->BodyHeight; }

  void OnAdded() override;
  void DoEvent(const Ref<Zone::ObjectEvent>& e) override;

 protected:
  void Update() override;
};

}  // namespace QuarnCore::Game3D::Slave
