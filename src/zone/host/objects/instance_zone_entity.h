#pragma once

#include "voxel/bodies/voxel_object.h"
#include "zone/host/objects/instance_zone_object.h"
#include "zone/host/space/zone_space_division.h"

namespace QuarnCore::Game3D::Host {

// An object with a body on the terrain and a place in the zone's grid: a unit or a ground item.
class InstanceZoneEntity : public InstanceZoneObject {
 public:
  static constexpr KindOf<InstanceZoneEntity> kKind{ObjectKind::Entity};

  // Whether it collides with the terrain, and with other objects.
  virtual bool IntersectMap() const = 0;
  virtual bool IntersectObj() const = 0;

  // Whoever moves the body leaves the grid as it is; that follows in the position pass.
  Voxel::Data::VoxelObject& Body() { return mPos; }
  const Voxel::Data::VoxelObject& Body() const { return mPos; }
  const VoxelLayer* CurrentLayer() const final { return mPos.CurrentLayer(); }
  Vector3 CurrentLayerCenterPos() const { return Required(CurrentLayer()).UpwardCenterPos(); }
  bool IsMidair() const { return mPos.IsMidair(); }
  // Two draws.
  const VoxelLayer* FindNearRandomMoveableNode(float range);

  ZoneSpaceUserTag& SpaceUserTag() { return mCurCellNode; }
  const ZoneSpaceUserTag& SpaceUserTag() const { return mCurCellNode; }
  ZoneSpaceCellNode* CurrentSpaceCell() const { return mCurCellNode.Cell(); }
  bool PosDirty() const { return mCurCellNode.IsPosDirty(); }

  QUARN_DESCRIBED(InstanceZoneEntity);

 protected:
  InstanceZoneEntity(InstanceZone& zone, bool staticBlockable);
  // The radius is that of both bodies.
  void SetBody(float radius, float height);

  void onAdded() override;
  void onRemoved() override {}
  void EnterWorld(const Vector3& pos) final;
  void SetPosInternal(const Vector3& pos) final { mPos.Transport(pos); }

 private:
  Voxel::Data::VoxelObject mPos;
  ZoneSpaceUserTag mCurCellNode;
};

}  // namespace QuarnCore::Game3D::Host
