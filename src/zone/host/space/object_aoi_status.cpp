/*
 * Keeps the members of one player's layer by ID and reports who joins and leaves. A change goes
 * through the map first, then the virtual hook, then for units the zone's reports, and last the
 * event. The searches and counts run over the list from Objects(), while GetObject asks the map
 * directly.
 */
#include "zone/host/space/object_aoi_status.h"

#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(ObjectAoiStatus) {
  d.Class("QuarnCore.Game3D.Host.Helper.ObjectAoiStatus", Base<Object>, Implements<IAoiStatus>);
}

ObjectAoiStatus::ObjectAoiStatus(InstancePlayer* owner)
    : mChannel(ZoneHostFactory::Factory().CreateChannel(this)), mCreatorOwner(Hold(owner)) {}
ObjectAoiStatus::~ObjectAoiStatus() = default;

void ObjectAoiStatus::Disposing() {
  // Only the listeners are dropped here; mObjects is left as it is.
  ClearAll(OnObjectEnter, OnObjectLeave);
}

void ObjectAoiStatus::AddObject(InstanceZoneObject& obj) {
  // A second join under the same ID changes nothing and reports nothing, so each enter is matched
  // by one leave at most.
  if (!mObjects.TryAdd(obj.ID(), &obj)) return;
  onObjectEnter(obj);
  if (auto* unit = obj.AsKind<InstanceUnit>()) obj.Parent().Reports().cb_unitEnterAOI(*unit, *this);
  OnObjectEnter(*this, obj);
}

void ObjectAoiStatus::RemoveObject(InstanceZoneObject& obj) {
  // The object is out of the map before anybody hears of it, so a listener that reads
  // ObjectCount() or Objects() finds it gone already.
  if (!mObjects.Remove(obj.ID())) return;
  onObjectLeave(obj);
  if (auto* unit = obj.AsKind<InstanceUnit>()) obj.Parent().Reports().cb_unitLeaveAOI(*unit, *this);
  OnObjectLeave(*this, obj);
}

ArrayList<InstanceZoneObject*> ObjectAoiStatus::Objects() const {
  // A copy of the pointers, so the map may change while a caller walks the list. The objects
  // themselves are not held by it.
  ArrayList<InstanceZoneObject*> members(mObjects.Count());
  for (InstanceZoneObject* member : mObjects.Values()) members.Add(member);
  return members;
}

Ref<IZonePlayer> ObjectAoiStatus::Owner() const {
  return mCreatorOwner;
}

Ref<IZoneObject> ObjectAoiStatus::GetObject(uint32_t id) const {
  return Hold(mObjects.Get(id));
}

Ref<IZoneObject> ObjectAoiStatus::FindObject(Visitor<IZoneObject> select) const {
  // The list is in joining order, so among several matches the member that joined first is the one
  // found.
  return FirstAccepted(Objects(), select);
}

int32_t ObjectAoiStatus::GetUnitCountByName(const Text& name) const {
  return GetObjectCount<InstanceUnit>([&](const InstanceUnit& unit) { return unit.Name() == name; });
}
int32_t ObjectAoiStatus::GetUnitCountByForce(int32_t force) const {
  return GetObjectCount<InstanceUnit>([&](const InstanceUnit& unit) { return unit.Force() == force; });
}
int32_t ObjectAoiStatus::GetUnitCountByTemplateID(int32_t templateID) const {
  return GetObjectCount<InstanceUnit>([&](const InstanceUnit& unit) { return unit.TemplateID() == templateID; });
}
int32_t ObjectAoiStatus::GetUnitCountByForceTemplateID(int32_t force, int32_t templateID) const {
  // Both must match. With units of force 1 template 5, force 1 template 6 and force 2 template 5,
  // asking for 1 and 5 gives 1.
  return GetObjectCount<InstanceUnit>(
      [&](const InstanceUnit& unit) { return unit.Force() == force && unit.TemplateID() == templateID; });
}

Ref<IZoneUnit> ObjectAoiStatus::FindUnitByName(const Text& name) const {
  return FindObject<IZoneUnit>([&](const Ref<IZoneUnit>& unit) { return unit->Name() == name; });
}
Ref<IZoneUnit> ObjectAoiStatus::FindUnitByTemplateID(int32_t templateID) const {
  return FindObject<IZoneUnit>([&](const Ref<IZoneUnit>& unit) { return unit->TemplateID() == templateID; });
}

}  // namespace QuarnCore::Game3D::Host
