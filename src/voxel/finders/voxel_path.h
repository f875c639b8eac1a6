#pragma once

#include "geometry/shapes/rectangle.h"
#include "voxel/astar/map_node.h"
#include "voxel/astar/way_point.h"
#include "voxel/terrain/voxel_layer.h"

namespace QuarnCore::Geometry {
class Triangles;
}
namespace QuarnCore::IO {
class IOutputStream;
}

namespace QuarnCore::Voxel::Data {

using Astar::FindPathParams;

// A node of a terrain's path finder: a layer, or a rectangle of them. Its Nexts are such nodes too.
class IVoxelMapNode : public Astar::IMapNode {
 public:
  using LinkAction = FunctionRef<void(IVoxelMapNode& next, const VoxelLayer& thisLink, const VoxelLayer& nextLink)>;

  const Vector3& Position() const { return position; }
  // Its costs are divided by it, so searches prefer heavy nodes.
  float Weight() const { return weight; }
  bool HasWeight() const { return weight > 1; }
  // In cells.
  virtual Geometry::Rectangle Range() const = 0;
  // Each neighbour, with the layers on both sides of the step to it.
  virtual void ForEachNextLinks(LinkAction action) const = 0;

  int32_t CloseAreaIndex() const final { return areaLinkValue; }
  void SetCloseAreaIndex(int32_t value) final { areaLinkValue = value; }
  bool TestCross(const IMapNode&) const final { return true; }
  // Both fail with NotImplementedError.
  Any Tag() const final;
  void SetTag(const Any& value) final;

 protected:
  Vector3 position;
  float weight = 1;
  int32_t areaLinkValue = 0;
};

// A point of a path over a terrain. The path belongs to whoever asked for it; see IWayPointOf for Next and the like.
class IVoxelWayPoint : public Astar::IWayPointOf<IVoxelMapNode, IVoxelWayPoint> {
 public:
  const Vector3& Position() const { return position_; }
  void SetPosition(const Vector3& value) { position_ = value; }
  virtual IVoxelMapNode* MapNode() const { return Node; }
  // The length in space of the path from here to its end.
  float TotalDistance() const;

  // Exactly the same position; false for none, and for a point of another kind of finder.
  bool PosEquals(const IVoxelWayPoint* o) const override;
  using IWayPointOf::PosEquals;

 protected:
  IVoxelWayPoint(IVoxelMapNode* node, const Vector3& position) : IWayPointOf(node), position_(position) {}

 private:
  Vector3 position_;
};

// The path finder of a world, shared by all zones and threads that use it.
//
// A search gives none when an end has no walkable layer or the ends are not connected. A path that was found may still
// stop short of the goal, when the step limit ends the search. Layers and `args` may be none.
class IVoxelAstar {
 public:
  virtual ~IVoxelAstar() = default;

  virtual void ForEachNodes(FunctionRef<void(IVoxelMapNode&)> action) const = 0;
  virtual IVoxelMapNode* GetMapNode(const VoxelLayer* src) const = 0;
  // Whether a way leads from one to the other. That takes no search.
  bool Connects(const VoxelLayer* src, const VoxelLayer* dst) const {
    const IVoxelMapNode *const from = GetMapNode(src), *const to = GetMapNode(dst);
    return from && to && from->CloseAreaIndex() == to->CloseAreaIndex();
  }
  // A node of another kind of finder is an InvalidCastError.
  virtual Ref<IVoxelWayPoint> GenWayPoint(IVoxelMapNode& node) = 0;

  virtual Ref<IVoxelWayPoint> FindPathByPos(const Vector3& srcP, const Vector3& dstP, const FindPathParams* args) = 0;
  virtual Ref<IVoxelWayPoint> FindPathByLayer(const VoxelLayer* src, const VoxelLayer* dst,
                                              const FindPathParams* args) = 0;
  virtual Ref<IVoxelWayPoint> FindPathByLayerPos(const VoxelLayer* src, const Vector3& srcP, const Vector3& dstP,
                                                 const FindPathParams* args) = 0;
  virtual Ref<IVoxelWayPoint> FindPathByLayerPos(const VoxelLayer* src, const Vector3& srcP, const VoxelLayer* dst,
                                                 const Vector3& dstP, const FindPathParams* args) = 0;

  // Gives the nodes under a mesh, such as a road, a weight.
  virtual void CombineMesh(const Geometry::Triangles& trangles, float weight) = 0;
  virtual void Save(IO::IOutputStream& outputP) const = 0;
};

}  // namespace QuarnCore::Voxel::Data
