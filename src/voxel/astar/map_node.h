#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "core/function_ref.h"
#include "reflection/any.h"

namespace QuarnCore::Astar {

class ITempMapNode;

// A node of a search graph. Nodes are compared by identity and stay in their place while a finder is bound to them.
class IMapNode {
 public:
  virtual ~IMapNode() = default;

  // The connected area that it lies in, from 1; 0 until the areas are numbered.
  virtual int32_t CloseAreaIndex() const = 0;
  virtual void SetCloseAreaIndex(int32_t value) = 0;
  // Free for the finder.
  virtual Any Tag() const = 0;
  virtual void SetTag(const Any& value) = 0;
  // The neighbours. Their order decides between ways of equal cost.
  virtual std::span<IMapNode* const> Nexts() const = 0;
  // Whether this node may be entered from `other`.
  virtual bool TestCross(const IMapNode& other) const = 0;
  // The cost of the step from `father` to this node.
  virtual float GetFatherG(const IMapNode& father) const = 0;
  // The estimate from this node to `target`.
  virtual float GetTargetH(const IMapNode& target) const = 0;
  virtual void Dispose() {}

  // Its search record, which the finder makes when it binds the graph.
  ITempMapNode* TempNode = nullptr;
};

template <class N>
class IAstarGraph {
 public:
  virtual ~IAstarGraph() = default;
  virtual int32_t TotalNodeCount() const = 0;
  // Each node once, always in the same order.
  virtual void ForEachNodes(FunctionRef<void(N&)> action) const = 0;
  virtual void Dispose() = 0;
};

namespace Utils {

template <class N>
std::vector<N*> GetAllNodes(const IAstarGraph<N>& graph) {
  std::vector<N*> nodes;
  nodes.reserve(graph.TotalNodeCount());
  graph.ForEachNodes([&](N& node) { nodes.push_back(&node); });
  return nodes;
}

}  // namespace Utils

struct FindPathParams {
  // A search gives up, with a partial path, after two expansions more than this.
  int32_t StepLimit = 10000;
  // Whether the step from `current` to `candidate` may be taken. None admits all.
  std::function<bool(const IMapNode& candidate, const IMapNode& current)> TestCross;
};

}  // namespace QuarnCore::Astar
