/*
 * Gathers zone objects and packs them into messages, as whole records or as position records. The
 * range and cell queries borrow a list from the zone's object pool, the others take the caller's
 * span or the zone's full list. Two packers then do the work: DescribeObjects for whole objects
 * and TryGetSyncPosEvent for positions. Both drop what clients can't see, so the gatherers don't
 * filter for it. A borrowed list lasts until the end of the statement that calls the packer, so
 * its span must not be kept.
 */
#include "zone/host/zone/zone_sync.h"

#include "zone/host/combat/collider.h"
#include "zone/host/flags/instance_flag.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

using BorrowedObjects = AutoReleaseList<InstanceZoneObject*>;

BorrowedObjects ObjectsInRange(InstanceZone& zone, const Vector3& pos, float r) {
  auto objects = zone.ObjectPool().AllocList<InstanceZoneObject*>();
  zone.Space().GetObjectsIn<InstanceZoneObject>(Collider::Sphere_Touch_Position, BoundingSphere(pos, r), *objects);
  return objects;
}

BorrowedObjects ObjectsInCell(InstanceZone& zone, const ZoneSpaceCellNode* cell) {
  auto objects = zone.ObjectPool().AllocList<InstanceZoneObject*>();
  // A null cell gives an empty list. TryGetSyncPosEventBySpace relies on this, as it passes the
  // lookup's result on unchecked.
  for (auto* tag = cell ? cell->Head() : nullptr; tag; tag = tag->Next()) {
    if (auto* object = tag->UserTag().AsKind<InstanceZoneObject>()) objects->Add(object);
  }
  return objects;
}

Ref<Zone::SyncObjectsEvent> DescribeObjects(std::span<InstanceZoneObject* const> objs,
                                            const InstanceZoneObject* exclude) {
  // The size is taken before the filter, so it is an upper bound: of 10 objects with 1 excluded
  // and 2 hidden, 7 are added.
  auto evt = New<Zone::SyncObjectsEvent>(static_cast<int32_t>(objs.size()));
  for (InstanceZoneObject* object : objs) {
    if (object != exclude && object->ClientVisible()) evt->Objects->Add(object->GenSyncInfo(true));
  }
  return evt;
}

}  // namespace

Ref<Zone::SyncFlagsEvent> GetSyncFlagsEvent(InstanceZone& zone) {
  auto evt = New<Zone::SyncFlagsEvent>();
  for (const auto& flag : zone.Flags().All()) {
    // The two tests are independent: a decoration that is off and has a changed tag goes into both
    // lists.
    if (flag->Is(ObjectKind::Decoration) && !flag->Enable()) evt->ClosedDecorations->Add(flag->Name());
    if (flag->Tag() != flag->SrcTag()) evt->ChangedTags->Put(*flag->Name(), flag->Tag());
  }
  return evt;
}

Ref<Zone::SyncObjectsEvent> GetSyncObjectsEvent(std::span<InstanceZoneObject* const> objs) {
  return DescribeObjects(objs, nullptr);
}

Ref<Zone::SyncObjectsEvent> GetSyncUnitsEvent(InstanceZone& zone, const InstanceUnit* exclude) {
  return DescribeObjects(zone.Objects().AllObjects(), exclude);
}

Ref<Zone::SyncObjectsEvent> GetSyncUnitsEventInRange(InstanceZone& zone, const Vector3& pos, float r,
                                                     const InstanceUnit* exclude) {
  return DescribeObjects(*ObjectsInRange(zone, pos, r), exclude);
}

Ref<Zone::SyncObjectsEvent> GetSyncUnitsEventBySpace(InstanceZone& zone, int32_t bx, int32_t by,
                                                     const InstanceUnit* exclude) {
  const ZoneSpaceCellNode* cell = zone.Space().GetSpaceCellNodeByBlock(bx, by);
  // Null tells a block off the grid apart from an empty cell, which gives an event without
  // objects.
  return cell ? DescribeObjects(*ObjectsInCell(zone, cell), exclude) : nullptr;
}

bool FillSyncPosEvent(const InstanceZone& zone, Zone::SyncPosEvent& ret,
                      const ArrayList<const Zone::UnitSyncPos*>& records) {
  // Init decides whether there is anything to send. When it refuses, the list is not set and the
  // false goes up to the caller.
  if (!ret.Init(records.Count(), zone.PassTimeMS())) return false;
  ret.SetUnitList(records);
  return true;
}

bool TryGetSyncPosEvent(InstanceZone& zone, Zone::SyncPosEvent& ret, std::span<InstanceZoneObject* const> objs) {
  const auto records = zone.ObjectPool().AllocList<const Zone::UnitSyncPos*>();
  for (const InstanceZoneObject* object : objs) {
    const Zone::UnitSyncPos* record = object->TryGetSyncPos();
    // An object without a record is left out, and so is a hidden one, even if it has a record.
    if (record && object->ClientVisible()) records->Add(record);
  }
  return FillSyncPosEvent(zone, ret, *records);
}

bool TryGetSyncPosEventInRange(InstanceZone& zone, Zone::SyncPosEvent& ret, const Vector3& pos, float range) {
  return TryGetSyncPosEvent(zone, ret, *ObjectsInRange(zone, pos, range));
}

bool TryGetSyncPosEventBySpace(InstanceZone& zone, Zone::SyncPosEvent& ret, int32_t bx, int32_t by) {
  return TryGetSyncPosEvent(zone, ret, *ObjectsInCell(zone, zone.Space().GetSpaceCellNodeByBlock(bx, by)));
}

Ref<Zone::SyncPosEvent> GetSyncPosEvent(InstanceZone& zone) {
  auto evt = New<Zone::SyncPosEvent>();
  return TryGetSyncPosEvent(zone, *evt, zone.Objects().AllObjects()) ? evt : nullptr;
}

}  // namespace QuarnCore::Game3D::Host
