#pragma once

#include "voxel/astar/map_node.h"

namespace QuarnCore::Astar {

// What a search knows of one node. A record is made once and serves every search.
class ITempMapNode {
 public:
  explicit ITempMapNode(IMapNode& node) : MapNode(&node) {}
  virtual ~ITempMapNode() = default;

  virtual void SetFather(ITempMapNode& father, const ITempMapNode& target) {
    Father = &father;
    G = father.G + MapNode->GetFatherG(*father.MapNode);
    H = MapNode->GetTargetH(*target.MapNode);
    F = H + G;
  }
  virtual void Dispose() { Father = nullptr; }
  // Whether `near` is reached more cheaply through this record.
  virtual bool CheckNearly(const ITempMapNode& /*near*/) const { return false; }

  IMapNode* const MapNode;
  ITempMapNode* Father = nullptr;
  float F = 0;  // G + H
  float G = 0;  // the cost from the start
  float H = 0;  // the estimate to the goal
};

// The open or the closed records of a search. A list takes only records made by a list of its own class.
class IOpenList {
 public:
  virtual ~IOpenList() = default;

  // A record that is in no list and lives as long as this one.
  virtual ITempMapNode& GenTempNode(IMapNode& node) = 0;
  virtual void Push(ITempMapNode& node) = 0;
  // Takes out the record with the smallest F; null when there is none to take.
  virtual ITempMapNode* Pop() = 0;
  virtual bool Contains(const ITempMapNode& temp) const = 0;
  // Called after the F of a member has changed.
  virtual void ReSort(ITempMapNode& changed) = 0;
  virtual bool IsEmpty() const = 0;
  // Before a search.
  virtual void Clear() = 0;
  // After a search.
  virtual void Cleanup() = 0;
};

}  // namespace QuarnCore::Astar
