#include "zone/host/objects/instance_zone_position.h"

#include "reflection/statistics/type_alloc_recorder.h"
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

namespace {
const TypeAllocRecorder& PositionAlloc() {
  static const TypeAllocRecorder recorder("InstanceZonePosition");
  return recorder;
}
}  // namespace

InstanceZonePosition::InstanceZonePosition(InstanceZone& zone, const Vector3* position)
    : position_(position), mZone(Hold(zone)) {}

InstanceZonePosition::~InstanceZonePosition() {
  if (recorded_as_) PositionAlloc().RecordDestructor(*recorded_as_);
}

int32_t InstanceZonePosition::ActiveObjectCount() {
  return PositionAlloc().ActiveCount();
}
int32_t InstanceZonePosition::AllocObjectCount() {
  return PositionAlloc().AllocCount();
}

void InstanceZonePosition::RecordAlloc() {
  recorded_as_ = &static_cast<const Object*>(this)->RuntimeType();
  PositionAlloc().RecordConstructor(*recorded_as_);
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
  if (recorded_as_) PositionAlloc().RecordDispose(*recorded_as_);
  InstanceAttributes::Disposing();
}

void InstanceZonePosition::ReleaseReferences() {
  ReleaseAttributes();
}

}  // namespace QuarnCore::Game3D::Host
