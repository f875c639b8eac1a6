#pragma once

#include "voxel/astar/astar.h"
#include "zone/data/scene/scene_data.h"

namespace QuarnCore::GameData::Helper {

class FlagGraphNode final : public Astar::IMapNode {
 public:
  explicit FlagGraphNode(Ref<Zone::ZoneEditor::PointData> data) : FlagName(data->Name), Data(std::move(data)) {}

  const Text FlagName;
  const Ref<Zone::ZoneEditor::PointData> Data;

  int32_t CloseAreaIndex() const override { return 0; }
  void SetCloseAreaIndex(int32_t) override {}
  Any Tag() const override { return tag; }
  void SetTag(const Any& value) override { tag = value; }
  std::span<IMapNode* const> Nexts() const override { return {nexts.begin(), nexts.end()}; }
  // Whether it lists `other` too: a link is walked only when both ends name each other.
  bool TestCross(const IMapNode& other) const override;
  float GetFatherG(const IMapNode& father) const override { return GetTargetH(father); }
  float GetTargetH(const IMapNode& target) const override;
  void Dispose() override { nexts.Clear(); }

 private:
  friend class FlagGraphMap;

  ArrayList<IMapNode*> nexts;
  Any tag;
};

// A way point without a name, or two of one name, are an ArgumentError.
class FlagGraphMap final : public Astar::IAstarGraph<FlagGraphNode> {
 public:
  explicit FlagGraphMap(Ref<Zone::ZoneEditor::SceneData> data);

  const Ref<Zone::ZoneEditor::SceneData> Data;

  // Null for an unknown name.
  FlagGraphNode* GetNode(const Text& flagName) const { return flagName ? nodes.Get(flagName).get() : nullptr; }
  int32_t TotalNodeCount() const override { return nodes.Count(); }
  void ForEachNodes(FunctionRef<void(FlagGraphNode&)> action) const override;
  void Dispose() override;

 private:
  HashMap<Text, Ref<FlagGraphNode>> nodes;
};

class FlagGraphPath final : public Astar::IWayPointOf<FlagGraphNode, FlagGraphPath> {
 public:
  explicit FlagGraphPath(FlagGraphNode& node) : IWayPointOf(&node), Data(node.Data) {}

  const Ref<Zone::ZoneEditor::PointData> Data;

  float X() const { return Data->X; }
  float Y() const { return Data->Y; }
  using IWayPointOf::PosEquals;
  bool PosEquals(const FlagGraphPath* w) const override { return w && X() == w->X() && Y() == w->Y(); }
};

// Routes over a scene's way points as they are linked when it is made, by their distance on the ground. One search at a
// time.
class WayPointAstar : public Astar::Astar<FlagGraphNode, FlagGraphPath> {
 public:
  using FlagGraphMap = Helper::FlagGraphMap;
  using FlagGraphNode = Helper::FlagGraphNode;
  using FlagGraphPath = Helper::FlagGraphPath;

  explicit WayPointAstar(const Ref<Zone::ZoneEditor::SceneData>& map) : terrain(map) { InitGraph(terrain); }

  // None when either is no way point. The route to one that can't be reached ends where the search did.
  Ref<FlagGraphPath> FindPath(const Text& srcName, const Text& dstName);
  using Astar::FindPath;
  Ref<FlagGraphPath> GenWayPoint(FlagGraphNode& node) override { return New<FlagGraphPath>(node); }

 private:
  FlagGraphMap terrain;
};

}  // namespace QuarnCore::GameData::Helper
