#pragma once

#include <string_view>

#include "voxel/finders/space_map_node.h"
#include "voxel/finders/terrain_astar.h"

namespace QuarnCore::Voxel::Data::VoxelIO {
class GetHeadAction;
}

namespace QuarnCore::Voxel::Data::PathFinder {

// The coarse path finder, which new worlds get: a node for each rectangle of walkable layers. Its paths begin and end
// at the very positions asked for. A trip inside one region, or a short one with a free line, needs no search.
class SpaceAstar : public TerrainAstar<SpaceMapNode, SpaceWayPoint> {
 public:
  using SpaceSceneGraph = LayerGraph<SpaceMapNode>;
  static constexpr std::string_view FILE_EXT = ".voxs";
  static constexpr std::string_view FILE_HEAD = "VOXS";

  explicit SpaceAstar(Ref<VoxelTerrain3D> ground, Concurrent::IRangeValue* progress = nullptr);
  // Reads what Save wrote for the same terrain. A damaged block is an IOError.
  SpaceAstar(Ref<VoxelTerrain3D> ground, IO::IInputStream& inputP);
  void Save(IO::IOutputStream& outputP) const override;

  Ref<IVoxelWayPoint> FindPathByPos(const Vector3& srcP, const Vector3& dstP, const FindPathParams* args) override;
  Ref<IVoxelWayPoint> FindPathByLayer(const VoxelLayer* src, const VoxelLayer* dst,
                                      const FindPathParams* args) override;
  Ref<IVoxelWayPoint> FindPathByLayerPos(const VoxelLayer* src, const Vector3& srcP, const Vector3& dstP,
                                         const FindPathParams* args) override;
  Ref<IVoxelWayPoint> FindPathByLayerPos(const VoxelLayer* src, const Vector3& srcP, const VoxelLayer* dst,
                                         const Vector3& dstP, const FindPathParams* args) override;
  // All other regions get the weight 1. It waits for a running search.
  void CombineMesh(const Geometry::Triangles& trangles, float weight) override;

 private:
  void MakeRegions(Concurrent::IRangeValue* progress);
  void LinkRegion(SpaceMapNode& region);

  SpaceMapNode& ReadRegion(IO::IInputStream& input);
  void ReadCellTable(IO::IInputStream& input, const std::vector<SpaceMapNode*>& records);
  void ReadLinks(IO::IInputStream& input, const VoxelIO::GetHeadAction& block, SpaceMapNode& region);
};

}  // namespace QuarnCore::Voxel::Data::PathFinder
