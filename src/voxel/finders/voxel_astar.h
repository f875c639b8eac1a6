#pragma once

#include <algorithm>
#include <string_view>

#include "voxel/finders/terrain_astar.h"

namespace QuarnCore::Voxel::Data::PathFinder {

// One walkable layer. Its costs are squared distances in space.
class VoxelMapNode final : public IVoxelMapNode {
 public:
  VoxelMapNode(const VoxelLayer& layer, int32_t index, float openness, int32_t area);

  const VoxelLayer& Layer() const { return *layer_; }
  int32_t NodeIndex() const { return nodeIndex; }
  bool ContainsNextNode(const VoxelMapNode& next) const { return std::ranges::find(nexts, &next) != nexts.end(); }

  std::span<IMapNode* const> Nexts() const override { return nexts; }
  float GetFatherG(const IMapNode& father) const override { return GetTargetH(father); }
  float GetTargetH(const IMapNode& target) const override;
  Geometry::Rectangle Range() const override { return {layer_->X(), layer_->Y(), 1, 1}; }
  void ForEachNextLinks(LinkAction action) const override;

 private:
  friend class VoxelAstar;

  int32_t nodeIndex;
  const VoxelLayer* layer_;
  std::span<IMapNode* const> nexts;
};

class VoxelWayPoint final : public IVoxelWayPoint {
 public:
  explicit VoxelWayPoint(VoxelMapNode& node) : IVoxelWayPoint(&node, node.Position()) {}

  const VoxelLayer& Layer() const { return static_cast<VoxelMapNode&>(Required(Node)).Layer(); }
};

// The fine path finder: a node for each walkable layer, weighted so that paths prefer open ground. Its paths run from
// the centre of one layer to the centre of the next; positions only choose the layers at the ends.
class VoxelAstar : public TerrainAstar<VoxelMapNode, VoxelWayPoint> {
 public:
  using VoxelSceneGraph = LayerGraph<VoxelMapNode>;
  static constexpr std::string_view FILE_EXT = ".voxp";
  static constexpr std::string_view FILE_HEAD = "VOXP";

  explicit VoxelAstar(Ref<VoxelTerrain3D> meta);
  // Reads what Save wrote for the same terrain. A damaged block is an IOError.
  VoxelAstar(Ref<VoxelTerrain3D> meta, IO::IInputStream& inputP);
  void Save(IO::IOutputStream& outputP) const override;

  // The number of nodes in an area.
  int32_t GetCloseAreaCount(int32_t closeAreaIndex) const;

  Ref<IVoxelWayPoint> FindPathByPos(const Vector3& srcP, const Vector3& dstP, const FindPathParams* args) override;
  Ref<IVoxelWayPoint> FindPathByLayer(const VoxelLayer* src, const VoxelLayer* dst,
                                      const FindPathParams* args) override;
  // By the positions alone.
  Ref<IVoxelWayPoint> FindPathByLayerPos(const VoxelLayer* src, const Vector3& srcP, const Vector3& dstP,
                                         const FindPathParams* args) override;
  // By the layers alone.
  Ref<IVoxelWayPoint> FindPathByLayerPos(const VoxelLayer* src, const Vector3& srcP, const VoxelLayer* dst,
                                         const Vector3& dstP, const FindPathParams* args) override;
  // Its weights come from the terrain alone.
  void CombineMesh(const Geometry::Triangles&, float) override {}

 private:
  void LinkNodes();

  std::vector<int32_t> close_area_count;
  std::vector<QuarnCore::Astar::IMapNode*> links_;  // the neighbours of all nodes, one node after another
};

}  // namespace QuarnCore::Voxel::Data::PathFinder
