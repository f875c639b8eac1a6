/*
 * Runs best-first searches over a graph whose nodes each point to a reusable record. MakeRecords
 * must come before Search, as it creates both lists and ties the nodes to their records. Search
 * then moves records from the open list to the closed one, while Expand feeds the open list with
 * their neighbours.
 */
#include "voxel/astar/astar.h"

#include <unordered_set>

#include "voxel/astar/temp_map_node_list.h"

namespace QuarnCore::Astar {

std::unique_ptr<IOpenList> AstarSearch::GenOpenList() {
  return std::make_unique<TempMapNodeList>();
}

void AstarSearch::MakeRecords(std::span<IMapNode* const> nodes) {
  // The open list owns the records, so replacing it ends the old ones; the loop below points the
  // nodes at new ones.
  mOpenList = GenOpenList();
  mCloseList = GenOpenList();
  for (IMapNode* node : nodes) SetTempNode(*node, mOpenList->GenTempNode(*node));
}

std::vector<int32_t> AstarSearch::NumberAreas(std::span<IMapNode* const> nodes) {
  std::unordered_set<IMapNode*> unassigned(nodes.begin(), nodes.end());
  std::vector<IMapNode*> stack;
  // Slot 0 is a filler that makes the area number the index: areas of 3 and 2 nodes give 0, 3, 2.
  std::vector<int32_t> sizes{0};
  areaCount = 0;
  for (IMapNode* seed : nodes) {
    if (!unassigned.erase(seed)) continue;
    ++areaCount;
    sizes.push_back(0);
    for (stack.push_back(seed); !stack.empty(); ++sizes.back()) {
      IMapNode* node = stack.back();
      stack.pop_back();
      node->SetCloseAreaIndex(areaCount);
      for (IMapNode* next : node->Nexts()) {
        if (unassigned.erase(next)) stack.push_back(next);
      }
    }
  }
  return sizes;
}

const ITempMapNode& AstarSearch::Search(ITempMapNode& src, const ITempMapNode& dst, const FindPathParams* args) {
  struct CleanLists {
    IOpenList& open;
    IOpenList& closed;
    ~CleanLists() {
      open.Cleanup();
      closed.Cleanup();
    }
  } lists{*mOpenList, *mCloseList};

  lists.open.Clear();
  lists.closed.Clear();
  // The start becomes its own father, which marks the end of the way back. SetFather adds to the
  // father's G, so a G left from an earlier search has to go first.
  src.G = 0;
  src.SetFather(src, dst);
  lists.open.Push(src);

  const ITempMapNode* last = &src;
  uint8_t rotation = 0;
  // The open list may also hold nothing but records that it never gives, such as those of weightless nodes.
  for (int32_t count = 0; ITempMapNode* cur = lists.open.Pop(); ++count) {
    last = cur;
    lists.closed.Push(*cur);
    Expand(*cur, dst, ++rotation, args);
    if (cur == &dst || (args && count > args->StepLimit)) break;
  }
  return *last;
}

// Backwards, and from another neighbour each time, so that ties favour no direction.
void AstarSearch::Expand(ITempMapNode& cur, const ITempMapNode& dst, uint8_t rotation, const FindPathParams* args) {
  const auto nexts = cur.MapNode->Nexts();
  if (nexts.empty()) return;
  const bool filtered = args && args->TestCross;
  // With four neighbours, rotation 1 visits 0, 3, 2, 1 and rotation 2 visits 1, 0, 3, 2.
  size_t index = rotation % nexts.size();
  for (size_t left = nexts.size(); left > 0; --left) {
    index = (index == 0 ? nexts.size() : index) - 1;
    const IMapNode& node = *nexts[index];
    if (!node.TestCross(*cur.MapNode) || (filtered && !args->TestCross(node, *cur.MapNode))) continue;
    ITempMapNode& temp = GetTempNode(node);
    if (mCloseList->Contains(temp)) continue;
    if (!mOpenList->Contains(temp)) {
      temp.SetFather(cur, dst);
      mOpenList->Push(temp);
    } else if (cur.CheckNearly(temp)) {
      temp.SetFather(cur, dst);
      mOpenList->ReSort(temp);
    }
  }
}

}  // namespace QuarnCore::Astar
