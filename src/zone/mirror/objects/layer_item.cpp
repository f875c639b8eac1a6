/*
 * Mirrors an item on the ground: it starts from the synced record, takes forced moves and turns as
 * events, and counts down its remaining time in its updates.
 */
#include "zone/mirror/objects/layer_item.h"

#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/sync/forced_sync.h"
#include "zone/mirror/layer_zone.h"

namespace QuarnCore::Game3D::Slave {

// The base reads syn before SyncInfo takes it over; the times then come from SyncInfo.
LayerItem::LayerItem(Ref<Zone::ItemTemplate> info, Ref<Zone::SyncItemInfo> syn, LayerZone& parent)
    : LayerZoneEntity(syn->ObjectID, parent),
      Info(std::move(info)),
      SyncInfo(std::move(syn)),
      ExpireTimeMS(SyncInfo->ItemExpireTimeMS),
      TotalTimeMS(SyncInfo->ItemTotalTimeMS) {
  mPos = SyncInfo->pos;
  mDirection = SyncInfo->direction;
}

void LayerItem::OnAdded() {
  if (!Info->DropEffect) return;
  Parent().PreQueueEvent(New<Zone::AddEffectEvent>(ObjectID(), Position(), Direction(), Info->DropEffect));
}

void LayerItem::DoEvent(const Ref<Zone::ObjectEvent>& e) {
  if (const auto placed = As<Zone::ObjectForceSyncPosEvent>(e)) DoForceSyncPosEvent(*placed);
  if (const auto turned = As<Zone::ObjectForceSyncFaceEvent>(e)) DoForceSyncFaceEvent(*turned);
}

void LayerItem::Update() {
  // Stops at 0: 30 ms left and a 50 ms tick give 0, not -20. A time of 0 or less does not count.
  if (ExpireTimeMS > 0 && !IsPaused()) ExpireTimeMS = std::max(0, ExpireTimeMS - Parent().CurrentIntervalMS());
}

}  // namespace QuarnCore::Game3D::Slave
