#pragma once

#include <mutex>

#include "voxel/astar/astar.h"
#include "voxel/finders/layer_graph.h"
#include "voxel/finders/voxel_path.h"

namespace QuarnCore::Voxel::Data::PathFinder {

// What the layer finder and the region finder share: a graph of nodes N over a terrain, way points W, the shortcut
// between neighbours, and the lock that lets several zones search.
template <class N, class W>
class TerrainAstar : public Astar::Astar<N, IVoxelWayPoint>, public IVoxelAstar {
  using Engine = Astar::Astar<N, IVoxelWayPoint>;

 public:
  const VoxelTerrain3D& Terrain3D() const { return graph.Terrain(); }
  const LayerGraph<N>& SceneGraph() const { return graph; }

  void ForEachNodes(FunctionRef<void(IVoxelMapNode&)> action) const final { graph.ForEachNodes(action); }
  N* GetMapNode(const VoxelLayer* src) const final { return graph.GetMapNode(src); }
  Ref<IVoxelWayPoint> GenWayPoint(N& node) final { return New<W>(node); }
  Ref<IVoxelWayPoint> GenWayPoint(IVoxelMapNode& node) final {
    N* own = dynamic_cast<N*>(&node);
    if (!own) FailInvalidCast();
    return GenWayPoint(*own);
  }

 protected:
  explicit TerrainAstar(Ref<VoxelTerrain3D> ground) : graph(std::move(ground)) {}

  Ref<IVoxelWayPoint> TwoPoints(N& from, N& to) {
    Ref<IVoxelWayPoint> head = GenWayPoint(from);
    head->LinkNext(GenWayPoint(to));
    return head;
  }

  Ref<IVoxelWayPoint> FindPathInternal(Astar::ITempMapNode& src_node, Astar::ITempMapNode& dst_node,
                                       const FindPathParams* args) final {
    N& src = Engine::NodeOf(src_node);
    N& dst = Engine::NodeOf(dst_node);
    if (src.ContainsNextNode(dst)) return TwoPoints(src, dst);
    const std::lock_guard lock(search_lock);
    return Engine::FindPathInternal(src_node, dst_node, args);
  }

  LayerGraph<N> graph;
  mutable std::recursive_mutex search_lock;  // guards the search records and the weights
};

}  // namespace QuarnCore::Voxel::Data::PathFinder
