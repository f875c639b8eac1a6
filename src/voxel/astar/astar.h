#pragma once

#include <memory>
#include <vector>

#include "core/disposable.h"
#include "voxel/astar/open_list.h"
#include "voxel/astar/way_point.h"

namespace QuarnCore::Astar {

// The part of a finder that needs neither the class of its nodes nor that of its way points.
class AstarSearch : public Disposable {
 public:
  int32_t CloseAreaCount() const { return areaCount; }

 protected:
  virtual std::unique_ptr<IOpenList> GenOpenList();

  static void SetTempNode(IMapNode& node, ITempMapNode& temp) { node.TempNode = &temp; }
  static ITempMapNode& GetTempNode(const IMapNode& node) { return Required(node.TempNode); }

  void MakeRecords(std::span<IMapNode* const> nodes);
  std::vector<int32_t> NumberAreas(std::span<IMapNode* const> nodes);
  // The record expanded last, whose fathers lead back to `src`: `dst`, unless the search gave up.
  const ITempMapNode& Search(ITempMapNode& src, const ITempMapNode& dst, const FindPathParams* args);

 private:
  void Expand(ITempMapNode& cur, const ITempMapNode& dst, uint8_t rotation, const FindPathParams* args);

  std::unique_ptr<IOpenList> mOpenList;
  std::unique_ptr<IOpenList> mCloseList;
  int32_t areaCount = 0;
};

// A* for many searches on one fixed graph of nodes N (an IMapNode), with paths of way points W (an IWayPointOf). A
// finder derives from it, makes its way points, and calls InitGraph in its constructor. Once warm, a search allocates
// only its way points. One search at a time.
template <class N, class W>
class Astar : public AstarSearch {
 public:
  int32_t TotalNodeCount() const { return Required(terrain).TotalNodeCount(); }
  IAstarGraph<N>* SceneGraph() const { return terrain; }

  virtual Ref<W> GenWayPoint(N& node) = 0;

  // None when the nodes lie in different areas. Otherwise a path from `src_node`, which ends at the node expanded last
  // when the goal can't be reached or the step limit ends the search. Without `args` there is no limit.
  virtual Ref<W> FindPath(N& src_node, N& dst_node, const FindPathParams* args) {
    return FindPathInternal(GetTempNode(src_node), GetTempNode(dst_node), args);
  }
  // For callers; the search does not ask.
  virtual bool CheckFindPath(N& /*src_node*/, N& /*dst_node*/, const FindPathParams* /*args*/) { return true; }

 protected:
  // The graph stays the caller's, and lives as long as the finder.
  virtual void InitGraph(IAstarGraph<N>& map) {
    terrain = &map;
    MakeRecords(NodesOf(map));
  }
  // Numbers the connected areas from 1, along Nexts alone. Gives the node count of each under its number.
  virtual std::vector<int32_t> InitCloseArea(const IAstarGraph<N>& graph) { return NumberAreas(NodesOf(graph)); }

  virtual Ref<W> FindPathInternal(ITempMapNode& src_node, ITempMapNode& dst_node, const FindPathParams* args) {
    if (src_node.MapNode->CloseAreaIndex() != dst_node.MapNode->CloseAreaIndex()) return nullptr;
    Ref<W> head = GenWayPoint(NodeOf(src_node));
    if (&src_node != &dst_node) CurrentLinkHead(*head, Search(src_node, dst_node, args), src_node);
    return head;
  }

  // Links the way from the start to `cur_node` behind `head`; nothing when its fathers do not lead to the start.
  virtual void CurrentLinkHead(W& head, const ITempMapNode& cur_node, const ITempMapNode& src_node) {
    Ref<W> next;
    const ITempMapNode* cur = &cur_node;
    for (int32_t left = TotalNodeCount(); left > 0 && cur; --left, cur = cur->Father) {
      if (cur == &src_node || cur->Father == cur) return head.LinkNext(std::move(next));
      Ref<W> point = GenWayPoint(NodeOf(*cur));
      point->LinkNext(std::move(next));
      next = std::move(point);
    }
  }

  void Disposing() override {
    if (!terrain) return;
    terrain->ForEachNodes([](N& node) { GetTempNode(node).Dispose(); });
    std::exchange(terrain, nullptr)->Dispose();
  }

  static N& NodeOf(const ITempMapNode& record) { return static_cast<N&>(*record.MapNode); }

 private:
  static std::vector<IMapNode*> NodesOf(const IAstarGraph<N>& graph) {
    const std::vector<N*> nodes = Utils::GetAllNodes(graph);
    return {nodes.begin(), nodes.end()};
  }

  IAstarGraph<N>* terrain = nullptr;
};

}  // namespace QuarnCore::Astar
