/*
 * Implements the part of a zone that speaks in interface types such as IZoneUnit and IZoneObject,
 * on top of the host's own registry, flags, terrain and space. Arguments are cast down to host
 * classes on the way in, and results are wrapped with Hold on the way out. Searches come in two
 * forms: some gather matches into a pooled list and call the visitor afterwards, while others call
 * it from within the walk over the space. Sending methods pass straight on to the zone's posting
 * methods.
 */
#include <limits>

#include "zone/data/state/add_records.h"
#include "zone/host/combat/collider.h"
#include "zone/host/flags/zone_area.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/space/object_aoi_status.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

// Gives null both for an empty reference and for a unit that is not an InstanceUnit, so callers
// cannot tell the two apart.
InstanceUnit* OwnUnit(const Ref<IZoneUnit>& unit) {
  return dynamic_cast<InstanceUnit*>(unit.get());
}

template <class Shape, class Touch>
Ref<IZoneObject> VisitInShape(InstanceZone& zone, const Shape& shape, Touch touch, Visitor<IZoneObject> visitor) {
  // Matches are gathered first and the visitor runs after the search has ended, so what it does to
  // the zone cannot disturb the search itself. An object it removes may still be further down the
  // list.
  const auto inside = zone.ObjectPool().AllocList<InstanceZoneEntity*>();
  zone.Space().GetObjectsIn<InstanceZoneEntity>(touch, shape, *inside);
  return FirstAccepted(*inside, visitor);
}

template <class Place>
Ref<IZonePositionObject> VisitCells(InstanceZone& zone, const Place& place, IZone::PlaceVisitor visitor) {
  // Here the visitor is called from inside the walk, unlike in VisitInShape. A visitor that adds,
  // moves or removes objects does so while the space is being walked.
  return Hold(zone.Space().ForEach<InstanceZonePosition>(
      place, [&](InstanceZonePosition& object) { return visitor(Hold(object)); }));
}

}  // namespace

void InstanceZone::SendMessageBox(const Text& message) {
  BroadcastMessageBox(message);
}
void InstanceZone::SendEvent(const Ref<Zone::ZoneEvent>& evt) {
  PostEvent(evt);
}
// The result of GameOver is dropped. It is true on every call, so nothing is lost.
void InstanceZone::SendGameOver(uint8_t winForce, const Text& message) {
  GameOver(winForce, message);
}

// ---- Objects ----

Ref<IZoneUnit> InstanceZone::AddUnit(Data::AddUnit& add) {
  // The caller's record is translated into the host's own, which is what the registry fills in. A
  // summoner that is not an InstanceUnit goes in as null.
  Host::AddUnit own = ObjectRegistry::UnitRecord(add.template_, add.name, add.force, add.level, add.pos, add.direction,
                                                 OwnUnit(add.summoner));
  own.player_uuid = add.player_uuid;
  own.arg = add.arg;
  InstanceUnit* const unit = objects_.TryAddUnit(own);
  // The event is copied back because the registry wrote it to the local record. Without this the
  // caller's record would keep its old out_event.
  add.out_event = own.out_event;
  return Hold(unit);
}

Ref<IZoneItem> InstanceZone::AddItem(Data::AddItem& add) {
  // The fields are given by position, so this line has to follow the order in which Host::AddItem
  // declares them.
  Host::AddItem own{add.template_, add.name, add.pos, add.direction, add.force, OwnUnit(add.creater), nullptr, add.arg};
  InstanceItem* const item = objects_.AddItem(own);
  add.out_event = own.out_event;
  return Hold(item);
}

bool InstanceZone::RemoveObject(const Ref<IZoneObject>& obj) {
  // An empty reference or an object of another implementation casts to null and gives false,
  // without asking the registry.
  auto* own = dynamic_cast<InstanceZoneObject*>(obj.get());
  return own && objects_.RemoveObject(*own);
}

Ref<IAoiStatus> InstanceZone::CreateAOI(const Ref<IZoneUnit>& owner) {
  // An owner that is not a player casts to null and reaches the factory that way.
  return ZoneHostFactory::Factory().CreateAOI(dynamic_cast<InstancePlayer*>(owner.get()));
}

int32_t InstanceZone::AllUnitsCount() const {
  return objects_.AllUnitsCount();
}
int32_t InstanceZone::GetForceUnitsCount(uint8_t force) const {
  return objects_.GetForceUnitsCount(force);
}
int32_t InstanceZone::GetTotalForceDead(uint8_t force) const {
  return objects_.GetTotalForceDead(force);
}

Ref<IZoneObject> InstanceZone::GetObject(uint32_t oid) const {
  return Hold(objects_.GetObject(oid));
}
Ref<IZoneUnit> InstanceZone::GetUnitByName(const Text& name) const {
  return Hold(objects_.GetUnitByName(name));
}
Ref<IZoneUnit> InstanceZone::GetUnitByTemplate(int32_t templateID) const {
  return Hold(objects_.GetUnitByTemplate(templateID));
}
Ref<IZoneItem> InstanceZone::GetItemByName(const Text& name) const {
  return Hold(objects_.GetItemByName(name));
}
Ref<IEditFlag> InstanceZone::GetFlag(const Text& name) const {
  return Hold(flags_.getFlag(name));
}
Ref<IEditArea> InstanceZone::GetArea(const Vector3& pos) const {
  return Hold(space_.GetAreaByPos(pos));
}

Ref<IZoneUnit> InstanceZone::SelectRandomUnit(Visitor<IZoneUnit> select) {
  // The lambda wraps each candidate with Hold, so the caller's filter sees the interface and not
  // the host class.
  return Hold(objects_.SelectRandomUnit([&](InstanceUnit& unit) { return select(Hold(unit)); }));
}

Ref<IZoneUnit> InstanceZone::ForEachForceUnits(uint8_t force, Visitor<IZoneUnit> visitor) {
  const auto units = objectPool.AllocList<InstanceUnit*>();
  // The units of the force are copied to a pooled list first, so the visitor does not run while
  // the registry is gathering them.
  objects_.GetForceUnits(force, *units);
  return FirstAccepted(*units, visitor);
}

// ---- Space ----

Vector3 InstanceZone::FindNearRandomMoveablePos(const Vector3& pos, float radius) {
  // A failed search is told by NaN in all three coordinates. NaN is unequal even to itself, so a
  // caller has to test a coordinate with isnan; comparing positions with == would not find it.
  constexpr float kNone = std::numeric_limits<float>::quiet_NaN();
  const VoxelLayer* layer = terrain_.FindNearRandomMoveableNode(pos, radius);
  return layer ? layer->UpwardCenterPos() : Vector3(kNone, kNone, kNone);
}

bool InstanceZone::TouchObject2(const IZonePositionObject& a, const IZonePositionObject& b) const {
  const auto& first = Required(dynamic_cast<const InstanceZonePosition*>(&a));
  const auto& second = Required(dynamic_cast<const InstanceZonePosition*>(&b));
  const auto hasBody = [](const InstanceZonePosition& o) {
    return o.Is(ObjectKind::Entity) || o.Is(ObjectKind::Decoration);
  };
  // Bodies are compared only when both objects are entities or decorations. If just one of them
  // is, the pair is compared by position, so the order of the arguments does not decide which test
  // is used.
  return hasBody(first) && hasBody(second) ? ZoneSpace::TouchObject2(first, second)
                                           : ZoneSpace::TouchPositions(first, second);
}

// The three shape searches differ only in the shape and in the Collider test paired with it. A new
// shape needs a test that takes that shape.
Ref<IZoneObject> InstanceZone::ForEachObjectsInSphere(const BoundingSphere& shape, Visitor<IZoneObject> v) {
  return VisitInShape(*this, shape, Collider::Sphere_Touch_Position, v);
}
Ref<IZoneObject> InstanceZone::ForEachObjectsInCylinder(const VoxelCylinder& shape, Visitor<IZoneObject> v) {
  return VisitInShape(*this, shape, Collider::Cylinder_Touch_Position, v);
}
Ref<IZoneObject> InstanceZone::ForEachObjectsInAABB(const BoundingBox& shape, Visitor<IZoneObject> v) {
  return VisitInShape(*this, shape, Collider::Box_Touch_Position, v);
}

Ref<IZonePositionObject> InstanceZone::ForEachSpaceStaticBlock(Vector2 pos, PlaceVisitor v) {
  const auto obstacles = objectPool.AllocList<InstanceZonePosition*>();
  // The callback only collects and answers false each time; the caller's visitor sees the
  // obstacles after this walk is over.
  space_.ForEachNearStaticBlock(pos.X, pos.Y, 1, [&](InstanceZonePosition& obstacle) {
    obstacles->Add(&obstacle);
    return false;
  });
  return FirstAccepted(*obstacles, v);
}
Ref<IZonePositionObject> InstanceZone::ForEachSpaceObjects(Vector2 pos, PlaceVisitor v) {
  return VisitCells(*this, ZoneSpace::Around{pos.X, pos.Y}, v);
}
// No distance is checked here: which objects count as being in the round is settled by
// ZoneSpace::ForEach from the Around it is given.
Ref<IZonePositionObject> InstanceZone::ForEachSpaceObjectsInRound(Vector2 pos, float radius, PlaceVisitor v) {
  return VisitCells(*this, ZoneSpace::Around{pos.X, pos.Y, radius}, v);
}
Ref<IZonePositionObject> InstanceZone::ForEachSpaceObjectsInRect(Vector2 min, Vector2 max, PlaceVisitor v) {
  return VisitCells(*this, ZoneSpace::Across{min.X, min.Y, max.X, max.Y}, v);
}

}  // namespace QuarnCore::Game3D::Host
