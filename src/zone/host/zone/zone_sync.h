#pragma once

#include <span>

#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/messages/sync/position_sync.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The pictures of a zone that bring one client up to date. They leave out the objects that clients don't see.

// The decorations that are off, and the tags that differ from the scene's.
Ref<Zone::SyncFlagsEvent> GetSyncFlagsEvent(InstanceZone& zone);

// ---- Whole objects. The records are the objects' own. ----

Ref<Zone::SyncObjectsEvent> GetSyncObjectsEvent(std::span<InstanceZoneObject* const> objs);
// Of every kind, despite the name.
Ref<Zone::SyncObjectsEvent> GetSyncUnitsEvent(InstanceZone& zone, const InstanceUnit* exclude);
// The units and items whose waist is in the sphere.
Ref<Zone::SyncObjectsEvent> GetSyncUnitsEventInRange(InstanceZone& zone, const Vector3& pos, float r,
                                                     const InstanceUnit* exclude);
// Those of one cell; none off the grid.
Ref<Zone::SyncObjectsEvent> GetSyncUnitsEventBySpace(InstanceZone& zone, int32_t bx, int32_t by,
                                                     const InstanceUnit* exclude);

// ---- What the last step has moved. False, with the event marked empty, for nothing. ----

bool FillSyncPosEvent(const InstanceZone& zone, Zone::SyncPosEvent& ret,
                      const ArrayList<const Zone::UnitSyncPos*>& records);
bool TryGetSyncPosEvent(InstanceZone& zone, Zone::SyncPosEvent& ret, std::span<InstanceZoneObject* const> objs);
bool TryGetSyncPosEventInRange(InstanceZone& zone, Zone::SyncPosEvent& ret, const Vector3& pos, float range);
bool TryGetSyncPosEventBySpace(InstanceZone& zone, Zone::SyncPosEvent& ret, int32_t bx, int32_t by);
// Of all objects; none for nothing.
Ref<Zone::SyncPosEvent> GetSyncPosEvent(InstanceZone& zone);

}  // namespace QuarnCore::Game3D::Host
