/*
 * Gives a zone object its body. The voxel object mPos holds the position that the base classes
 * read, and it enters the zone's terrain world, which the search for a nearby node then asks.
 */
#include "zone/host/objects/instance_zone_entity.h"

#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceZoneEntity) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceZoneEntity", Base<InstanceZoneObject>, Mark::Abstract);
  d.Property("IntersectMap", &InstanceZoneEntity::IntersectMap);
  d.Property("IntersectObj", &InstanceZoneEntity::IntersectObj);
  d.Property("IsMidair", &InstanceZoneEntity::IsMidair);
  d.Property("PosDirty", &InstanceZoneEntity::PosDirty);
}

InstanceZoneEntity::InstanceZoneEntity(InstanceZone& zone, bool staticBlockable)
    : InstanceZoneObject(zone, nullptr), mCurCellNode(*this) {
  MarkKind(kKind.bit);
  // The base was given null, because mPos is constructed after it. Until this line, X, Y, Z and
  // Position have nothing to read.
  KeepPositionAt(mPos.Position());
  mStaticBlockable = staticBlockable;
}

void InstanceZoneEntity::SetBody(float radius, float height) {
  mBodySize = mBodyHitSize = radius;
  mBodyHeight = height;
  mPos.SetHeight(height);
}

void InstanceZoneEntity::onAdded() {
  mPos.EnterWorld(Parent().Terrain().TerrainWorld());
}

void InstanceZoneEntity::EnterWorld(const Vector3& pos) {
  // The position is set first, so that the body enters the terrain world at pos.
  mPos.Transport(pos, nullptr);
  mPos.EnterWorld(Parent().Terrain().TerrainWorld());
}

const VoxelLayer* InstanceZoneEntity::FindNearRandomMoveableNode(float range) {
  return Parent().Terrain().TerrainWorld()->FindNearRandomMoveableNode(RandomN(), mPos.Clone().get(), range);
}

}  // namespace QuarnCore::Game3D::Host
