#pragma once

#include <optional>

#include "voxel/world/voxel_world.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The ground of a zone, which other zones may share: paths over it, tests against it, and random places on it.
class ZoneTerrain {
 public:
  using FindPathParams = Voxel::Data::FindPathParams;

  explicit ZoneTerrain(InstanceZone& zone) : zone_(zone) {}
  void Init(Ref<VoxelWorld> world, int32_t pathStepLimit);

  const Ref<VoxelWorld>& TerrainWorld() const { return voxelWorld; }
  const Voxel::Data::VoxelTerrain3D& Terrain3D() const { return *voxelWorld->Terrain; }
  float GridCell() const { return Terrain3D().GridCellSize; }
  const FindPathParams& DefaultPathFinderArgs() const { return defaultPathFinderArgs; }

  // None when there is no way. Without `args` the zone's step limit holds.
  Ref<IVoxelWayPoint> FindPathByPos(const Vector3& src, const Vector3& dst, const FindPathParams* args = nullptr) const;
  Ref<IVoxelWayPoint> FindPathByLayer(const InstanceZoneEntity& src, const VoxelLayer* dst,
                                      const FindPathParams* args = nullptr) const;
  Ref<IVoxelWayPoint> FindPathSrcLayer(const InstanceZoneEntity& src, const Vector3& dst,
                                       const FindPathParams* args = nullptr) const;

  // Whether there is no ground at any height. Nobody walks out of a hole, so nobody may be put into one.
  bool IsHole(Vector2 pos) const { return !Terrain3D().FindCellByPos(pos); }
  // Whether the point is inside the ground. `layer` is that of the point either way, or none.
  bool IntersectMapByPos(const Vector3& pos, const VoxelLayer*& layer) const {
    return Terrain3D().TryIntersectMapByPos(pos, layer);
  }
  bool IntersectMapByPos(const Vector3& pos) const {
    const VoxelLayer* layer = nullptr;
    return IntersectMapByPos(pos, layer);
  }
  bool TouchMap(const InstanceZonePosition& o) const;
  // Whether something can stand there. A point that is within the step below its floor is lifted onto it.
  bool TryUpdatePos(Vector3& pos, const VoxelLayer*& layer) const { return Terrain3D().TryUpdatePos(pos, layer); }

  // On the floor, where a body of that height ends that walks straight to a point, down anywhere and up by at most
  // `climb` at once: there, or at least half a cell before what stops it.
  Vector3 EndOfStraightWalk(const Vector3& from, Vector2 to, float height, float climb) const;

  // Where a straight move toward a random point within the radius ends; two draws. From a point the result may be none;
  // from a layer it is then that layer.
  const VoxelLayer* FindNearRandomMoveableNode(const Vector3& pos, float radius);
  const VoxelLayer* FindNearRandomMoveableNode(const VoxelLayer* src, float radius);
  // The centre of that layer; else `pos` itself, and nothing for no `src`.
  Vector3 FindNearRandomMoveablePos(const Vector3& pos, float radius);
  std::optional<Vector3> FindNearRandomMoveablePos(const VoxelLayer* src, float radius);

 private:
  const FindPathParams* OrDefault(const FindPathParams* args) const { return args ? args : &defaultPathFinderArgs; }

  InstanceZone& zone_;
  Ref<VoxelWorld> voxelWorld;
  FindPathParams defaultPathFinderArgs;
};

}  // namespace QuarnCore::Game3D::Host
