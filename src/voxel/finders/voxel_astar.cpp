/*
 * Builds the fine graph over a terrain, either by measuring each walkable layer or from a saved
 * block, and answers path queries on it. Both constructors make the nodes first, then link them
 * through the terrain, and call InitGraph last. Save and the loading constructor must keep the
 * same order of fields.
 */
#include "voxel/finders/voxel_astar.h"

#include "io/input_stream.h"
#include "voxel/terrain/voxel_io.h"

namespace QuarnCore::Voxel::Data::PathFinder {
namespace {

// 64 on open ground, less near walls.
float Openness(const VoxelLayer& layer) {
  // Adds to the layer's own links those of each neighbour, less one apiece: with 8 links
  // everywhere, 8 + 8 * 7 = 64. It counts terrain links, as the nodes have no neighbours yet.
  int32_t links = layer.GetNextNodeCount();
  layer.ForEachNextNodes([&](const VoxelLayer& next) { links += next.GetNextNodeCount() - 1; });
  return static_cast<float>(links);
}

}  // namespace

VoxelMapNode::VoxelMapNode(const VoxelLayer& layer, int32_t index, float openness, int32_t area)
    : nodeIndex(index), layer_(&layer) {
  position = layer.UpwardCenterPos();
  weight = openness;
  areaLinkValue = area;
}

float VoxelMapNode::GetTargetH(const IMapNode& target) const {
  // Divides by this node's own weight: a squared distance of 64 costs 1 at weight 64, but 4 at
  // weight 16.
  return Vector3::DistanceSquared(position, static_cast<const VoxelMapNode&>(target).position) / weight;
}

void VoxelMapNode::ForEachNextLinks(LinkAction action) const {
  for (IMapNode* each : nexts) {
    auto& next = static_cast<VoxelMapNode&>(*each);
    action(next, *layer_, *next.layer_);
  }
}

VoxelAstar::VoxelAstar(Ref<VoxelTerrain3D> meta) : TerrainAstar(std::move(meta)) {
  for (const VoxelLayer& layer : Terrain3D().Layers()) {
    if (!Terrain3D().IsWalkable(layer)) continue;
    graph.Assign(layer, graph.MakeNode(layer, graph.TotalNodeCount(), Openness(layer), 0), true);
  }
  // Areas join nodes that links connect, so linking has to come before them.
  LinkNodes();
  close_area_count = InitCloseArea(graph);
  InitGraph(graph);
}

VoxelAstar::VoxelAstar(Ref<VoxelTerrain3D> meta, IO::IInputStream& inputP) : TerrainAstar(std::move(meta)) {
  VoxelIO::GetFileHead(inputP, FILE_HEAD);
  auto block = VoxelIO::BeginGetHeadLength(inputP);
  const int32_t areas = inputP.GetS32();
  // A count of -1 stands for no list of sizes, and the loop below then does not run.
  const bool listed = areas != -1;
  if (listed) block.RequireRoom(areas, sizeof(int32_t), "area count");
  for (int32_t i = 0; i < areas; ++i) close_area_count.push_back(inputP.GetS32());

  for (const VoxelLayer& layer : Terrain3D().Layers()) {
    // One flag for each layer in terrain order, with no coordinates stored. The flag decides
    // whether a node is made; walkability is not tested again.
    if (!inputP.GetBool()) continue;
    const int32_t index = inputP.GetS32();
    const float weight = inputP.GetF32();
    const int32_t area = inputP.GetS32();
    // The bound is the number of layers, since the number of nodes is not known until the loop
    // ends.
    VoxelIO::Require(index >= 0 && index < Terrain3D().TotalLayerCount, "node number");
    VoxelIO::Require(area >= 0 && (!listed || area < areas), "area number");
    graph.Assign(layer, graph.MakeNode(layer, index, weight, area), true);
  }
  block.Dispose();
  // Links are not in the file; they are rebuilt from the terrain.
  LinkNodes();
  InitGraph(graph);
}

void VoxelAstar::LinkNodes() {
  // An upper bound, since neighbours without a node are skipped below. With that much reserved,
  // links_ does not reallocate and the spans already handed out stay valid.
  size_t most = 0;
  for (const VoxelMapNode* node : graph.GetMapNodes()) most += node->Layer().GetNextNodeCount();
  links_.reserve(most);  // the nodes point into it
  for (VoxelMapNode* node : graph.GetMapNodes()) {
    const size_t first = links_.size();
    node->Layer().ForEachNextNodes([&](const VoxelLayer& layer) {
      if (VoxelMapNode* next = graph.GetMapNode(&layer)) links_.push_back(next);
    });
    // Taken right after this node's links were added, so it ends with them: from 5 to a size of 8
    // it covers entries 5 to 7.
    node->nexts = std::span(links_).subspan(first);
  }
}

void VoxelAstar::Save(IO::IOutputStream& outputP) const {
  VoxelIO::PutFileHead(outputP, FILE_HEAD);
  auto block = VoxelIO::BeginPutHeadLength(outputP);
  outputP.PutS32(close_area_count.empty() ? -1 : static_cast<int32_t>(close_area_count.size()));
  for (const int32_t size : close_area_count) outputP.PutS32(size);
  for (const VoxelLayer& layer : Terrain3D().Layers()) {
    const VoxelMapNode* node = graph.GetMapNode(&layer);
    outputP.PutBool(node != nullptr);
    if (!node) continue;
    outputP.PutS32(node->NodeIndex());
    outputP.PutF32(node->Weight());
    outputP.PutS32(node->CloseAreaIndex());
  }
  block.Dispose();
}

int32_t VoxelAstar::GetCloseAreaCount(int32_t closeAreaIndex) const {
  // The cast turns a negative index into a huge one, so one comparison catches both ends.
  if (static_cast<size_t>(closeAreaIndex) >= close_area_count.size()) ContainerErrors::IndexOutOfRange();
  return close_area_count[closeAreaIndex];
}

// The other searches here all end in this one, directly or through FindPathByPos.
Ref<IVoxelWayPoint> VoxelAstar::FindPathByLayer(const VoxelLayer* src, const VoxelLayer* dst,
                                                const FindPathParams* args) {
  VoxelMapNode* from = graph.GetMapNode(src);
  VoxelMapNode* to = graph.GetMapNode(dst);
  return from && to ? FindPath(*from, *to, args) : nullptr;
}

Ref<IVoxelWayPoint> VoxelAstar::FindPathByPos(const Vector3& srcP, const Vector3& dstP, const FindPathParams* args) {
  return FindPathByLayer(Terrain3D().GetVoxelLayerByPos(srcP), Terrain3D().GetVoxelLayerByPos(dstP), args);
}

Ref<IVoxelWayPoint> VoxelAstar::FindPathByLayerPos(const VoxelLayer*, const Vector3& srcP, const Vector3& dstP,
                                                   const FindPathParams* args) {
  return FindPathByPos(srcP, dstP, args);
}

Ref<IVoxelWayPoint> VoxelAstar::FindPathByLayerPos(const VoxelLayer* src, const Vector3&, const VoxelLayer* dst,
                                                   const Vector3&, const FindPathParams* args) {
  return FindPathByLayer(src, dst, args);
}

}  // namespace QuarnCore::Voxel::Data::PathFinder
