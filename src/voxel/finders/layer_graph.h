#pragma once

#include <deque>
#include <vector>

#include "voxel/astar/map_node.h"
#include "voxel/terrain/voxel_terrain.h"

namespace QuarnCore::Voxel::Data::PathFinder {

// The nodes of a finder, each of which stands for one or more layers of a terrain. They are enumerated in the order in
// which VoxelTerrain3D::Layers meets them.
template <class N>
class LayerGraph final : public Astar::IAstarGraph<N> {
 public:
  explicit LayerGraph(Ref<VoxelTerrain3D> owner) : terrain(std::move(owner)), matrix(terrain->TotalLayerCount) {}

  const VoxelTerrain3D& Terrain() const { return *terrain; }
  int32_t TotalNodeCount() const override { return static_cast<int32_t>(order_.size()); }
  const std::vector<N*>& GetMapNodes() const { return order_; }
  void ForEachNodes(FunctionRef<void(N&)> action) const override {
    for (N* node : order_) action(*node);
  }
  void Dispose() override {
    for (N* node : order_) node->Dispose();
  }

  // None for no layer, and for one without a node.
  N* GetMapNode(const VoxelLayer* layer) const {
    const int32_t index = layer ? terrain->IndexOf(*layer) : -1;
    return index < 0 ? nullptr : matrix[index];
  }
  N* GetMapNode(int32_t x, int32_t y, int32_t layer) const { return GetMapNode(terrain->FindLayer(x, y, layer)); }

  // A node that is part of the graph once it is assigned a layer.
  template <class... Args>
  N& MakeNode(Args&&... args) {
    return nodes_.emplace_back(std::forward<Args>(args)...);
  }
  // Layers are assigned in their order; `first` tells that the node has had none before.
  void Assign(const VoxelLayer& layer, N& node, bool first) {
    matrix[terrain->IndexOf(layer)] = &node;
    if (first) order_.push_back(&node);
  }

 private:
  const Ref<VoxelTerrain3D> terrain;
  std::vector<N*> matrix;  // by the layer's index in the terrain
  std::deque<N> nodes_;
  std::vector<N*> order_;
};

}  // namespace QuarnCore::Voxel::Data::PathFinder
