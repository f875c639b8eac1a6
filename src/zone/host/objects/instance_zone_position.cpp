/*
 * Answers what a thing in a zone has in common with its neighbours: place, sizes, and the services
 * of its zone. The position is read through a pointer to a field that a derived class owns, and
 * the zone is held by a counted reference, so both can be read for as long as the object exists.
 */
#include "zone/host/objects/instance_zone_position.h"

#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceZonePosition) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceZonePosition", Base<InstanceAttributes>, Mark::Abstract,
          Implements<IZonePositionObject>);
  d.Property("X", &InstanceZonePosition::X);
  d.Property("Y", &InstanceZonePosition::Y);
  d.Property("Z", &InstanceZonePosition::Z);
  d.Property("Direction", &InstanceZonePosition::Direction);
  d.Property("BodySize", &InstanceZonePosition::BodySize);
  d.Property("BodyHeight", &InstanceZonePosition::BodyHeight);
  d.Property("BodyBlockSize", &InstanceZonePosition::BodyBlockSize);
  d.Property("BodyHitSize", &InstanceZonePosition::BodyHitSize);
  d.Property("WaistZ", &InstanceZonePosition::WaistZ);
  d.Property("TopZ", &InstanceZonePosition::TopZ);
  d.Property("StaticBlockable", &InstanceZonePosition::StaticBlockable);
  d.Property("IsStaticBlock", &InstanceZonePosition::IsStaticBlock);
}

// Only the address is stored here. A derived class that passes null must call KeepPositionAt
// before anything reads the position.
InstanceZonePosition::InstanceZonePosition(InstanceZone& zone, const Vector3* position)
    : position_(position), mZone(Hold(zone)) {}

void InstanceZonePosition::RecordAlloc() {
  // Needs the finished object: during this base's constructor, the runtime type would not yet be
  // that of the derived class.
  counted_.emplace(static_cast<const Object*>(this)->RuntimeType());
}

IZone& InstanceZonePosition::Zone() const {
  return Parent();
}
AbstractCollectionPool& InstanceZonePosition::ObjectPool() const {
  return Parent().ObjectPool();
}
IRandom& InstanceZonePosition::RandomN() const {
  return Parent().RandomN();
}

const VoxelLayer* InstanceZonePosition::CurrentLayer() const {
  return Parent().Terrain().Terrain3D().GetVoxelLayerByPos(Position());
}

void InstanceZonePosition::Disposing() {
  // Empty for an object that the zone never took over.
  if (counted_) counted_->Dispose();
  InstanceAttributes::Disposing();
}

void InstanceZonePosition::ReleaseReferences() {
  ReleaseAttributes();
}

}  // namespace QuarnCore::Game3D::Host
