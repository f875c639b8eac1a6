#pragma once

#include "voxel/finders/voxel_path.h"
#include "voxel/world/voxel_world.h"
#include "zone/mirror/space/layer_terrain.h"

namespace QuarnCore::Game3D::Slave {

// The ground of a voxel world, which other zones may share.
class VoxelClientTerrain3D : public ILayerZoneTerrain {
 public:
  VoxelClientTerrain3D(LayerZone& zone, Ref<Voxel::Data::VoxelWorld> world);

  Astar::FindPathParams FindPathParams;

  const Ref<Voxel::Data::VoxelWorld>& World() const { return world; }
  // A point that is not in the air is put on its floor, if it lies on the map.
  bool IsInAir(Vector3& pos) const;
  // Only bodies slide; a bare point always arrives where it is.
  TryMoveToMapBorderResult TryMoveToMapBorder(LayerZoneObject&, Vector3&, Vector2) const {
    return TryMoveToMapBorderResult::ARRIVE;
  }

  float StepIntercept() const override;
  float TotalWidth() const override;
  float TotalHeight() const override;
  float GridCellSize() const override;
  bool TouchMapByPos(const Vector3& pos) const override;
  bool TryMoveTo(Vector3& pos) const override;
  using ILayerZoneTerrain::TryGetVoxelUpRange;
  bool TryGetVoxelUpRange(const Vector3& pos, float& downward, float& upward, float& top) const override;
  Ref<ILayerWayPoint> FindPath(const Vector3& src, const Vector3& dst) override;
  std::unique_ptr<ILayerUnitPosition> CreateUnitPosition(LayerUnit& unit) override;
  void Dispose() override { world = nullptr; }

 private:
  Ref<Voxel::Data::VoxelWorld> world;
};

}  // namespace QuarnCore::Game3D::Slave
