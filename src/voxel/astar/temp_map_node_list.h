#pragma once

#include <deque>
#include <vector>

#include "voxel/astar/open_list.h"

namespace QuarnCore::Astar {

class TempMapNodeList;

class LinkTempMapNode final : public ITempMapNode {
 public:
  using ITempMapNode::ITempMapNode;

  void Dispose() override;
  bool CheckNearly(const ITempMapNode& near) const override;

 private:
  friend class TempMapNodeList;

  uint32_t place_ = 0;  // in the entries of its list
  TempMapNodeList* m_curList = nullptr;
};

// The list of every built-in finder. Of records with equal F the one pushed first is popped first, however often its F
// has changed since; one whose F is not below the largest float is never popped. Paths depend on both rules.
class TempMapNodeList final : public IOpenList {
 public:
  ITempMapNode& GenTempNode(IMapNode& node) override { return records_.emplace_back(node); }
  // Fails for a record that is in a list already.
  void Push(ITempMapNode& node) override;
  ITempMapNode* Pop() override;
  bool Contains(const ITempMapNode& temp) const override {
    return static_cast<const LinkTempMapNode&>(temp).m_curList == this;
  }
  void ReSort(ITempMapNode& changed) override;
  bool IsEmpty() const override { return entries_.empty(); }
  void Clear() override;
  void Cleanup() override {}

 private:
  struct Entry {
    float cost;
    uint32_t push;
    LinkTempMapNode* record;

    bool Before(const Entry& other) const { return cost < other.cost || (cost == other.cost && push < other.push); }
  };

  void Put(size_t place, const Entry& entry);
  void SiftUp(size_t place, Entry entry);
  void SiftDown(size_t place, Entry entry);

  std::deque<LinkTempMapNode> records_;
  // A binary heap up to `ordered_`. The rest joins it at the next Pop, so the closed list pays for no order.
  std::vector<Entry> entries_;
  size_t ordered_ = 0;
  uint32_t pushes_ = 0;
};

}  // namespace QuarnCore::Astar
