/*
 * Builds a graph from the scene's way points and searches it by name. The map owns the nodes,
 * while the links between them are plain pointers, so nodes are good only as long as their map
 * keeps them.
 */
#include "zone/data/helpers/way_point_astar.h"

#include <algorithm>

#include "geometry/vectors/vector_helper.h"

namespace QuarnCore::GameData::Helper {

bool FlagGraphNode::TestCross(const IMapNode& other) const {
  return std::ranges::find(nexts, &other) != nexts.end();
}

// Also the cost of a step, through GetFatherG. As steps cost their straight length, this estimate
// never exceeds the real way left. The cast is unchecked: the target must be a FlagGraphNode.
float FlagGraphNode::GetTargetH(const IMapNode& target) const {
  const auto& there = *static_cast<const FlagGraphNode&>(target).Data;
  return Geometry::VectorHelper::GetDistance(Data->X, Data->Y, there.X, there.Y);
}

FlagGraphMap::FlagGraphMap(Ref<Zone::ZoneEditor::SceneData> data) : Data(std::move(data)) {
  for (const auto& point : *Data->Points) nodes.Add(point->Name, New<FlagGraphNode>(point));
  // Links need a second pass, since a point may name one that comes later in the list. Unknown and
  // repeated names add no link.
  for (const auto& node : nodes.Values()) {
    for (const Text& name : *node->Data->NextNames) {
      FlagGraphNode* next = GetNode(name);
      if (next && !node->nexts.Contains(next)) node->nexts.Add(next);
    }
  }
}

void FlagGraphMap::ForEachNodes(FunctionRef<void(FlagGraphNode&)> action) const {
  for (const auto& node : nodes.Values()) action(*node);
}

void FlagGraphMap::Dispose() {
  ForEachNodes([](FlagGraphNode& node) { node.Dispose(); });
  nodes.Clear();
}

Ref<FlagGraphPath> WayPointAstar::FindPath(const Text& srcName, const Text& dstName) {
  FlagGraphNode* src = terrain.GetNode(srcName);
  FlagGraphNode* dst = terrain.GetNode(dstName);
  return src && dst ? FindPath(*src, *dst, nullptr) : nullptr;
}

}  // namespace QuarnCore::GameData::Helper
