#pragma once

#include <deque>
#include <vector>

#include "voxel/astar/open_list.h"

namespace QuarnCore::Astar {

class FastOpenList;

// A record that keeps the first father it gets.
class FastTempMapNode final : public ITempMapNode {
 public:
  using ITempMapNode::ITempMapNode;

  void Dispose() override;

 private:
  friend class FastOpenList;

  FastOpenList* list = nullptr;
};

// A plain heap on F, for finders that choose it in GenOpenList. It breaks ties otherwise than TempMapNodeList, and so
// gives other paths.
class FastOpenList final : public IOpenList {
 public:
  ITempMapNode& GenTempNode(IMapNode& node) override { return records_.emplace_back(node); }
  void Push(ITempMapNode& node) override;
  ITempMapNode* Pop() override;
  bool Contains(const ITempMapNode& temp) const override;
  void ReSort(ITempMapNode&) override {}
  bool IsEmpty() const override { return mOpenList.size() < 2; }
  void Clear() override { mOpenList.clear(); }
  void Cleanup() override;

 private:
  bool SwapIfGreater(size_t parent, size_t child);

  std::deque<FastTempMapNode> records_;
  std::vector<FastTempMapNode*> mOpenList;  // the heap begins at 1
};

}  // namespace QuarnCore::Astar
