#pragma once

#include <vector>

#include "voxel/finders/voxel_path.h"

namespace QuarnCore::Voxel::Data::PathFinder {

// A region: a rectangle of linked layers. Its costs are squared distances on the ground, between centres.
class SpaceMapNode final : public IVoxelMapNode {
 public:
  // The one step at which paths pass into a neighbour.
  struct Anchor {
    const VoxelLayer* thisLink;
    const VoxelLayer* nextLink;
  };

  SpaceMapNode(const VoxelLayer& rootLayer, int16_t width, int16_t height, const Vector3& centre);

  // The layer at its lowest x and y.
  const VoxelLayer& Root() const { return *root; }
  int32_t StartX() const { return root->X(); }
  int32_t StartY() const { return root->Y(); }
  int32_t XCount() const { return sw; }
  int32_t YCount() const { return sh; }
  int32_t RangeCount() const { return sw * sh; }
  Geometry::Rectangle Range() const override { return {StartX(), StartY(), sw, sh}; }

  // Null when `next` is no neighbour.
  const Anchor* FindAnchor(const SpaceMapNode& next) const;
  bool ContainsNextNode(const SpaceMapNode& next) const { return FindAnchor(next) != nullptr; }
  bool TryGetNextLinkAnchor(const SpaceMapNode& next, const VoxelLayer*& thisLink, const VoxelLayer*& nextLink) const;
  void ForEachNextLinks(LinkAction action) const override;

  std::span<IMapNode* const> Nexts() const override { return nexts; }
  float GetFatherG(const IMapNode& father) const override { return GetTargetH(father); }
  float GetTargetH(const IMapNode& target) const override;

 private:
  friend class SpaceAstar;

  // Of the steps offered into one neighbour it keeps the first that starts nearest to the neighbour's centre.
  void OfferAnchor(SpaceMapNode& next, const Anchor& anchor);

  int16_t sw;
  int16_t sh;
  const VoxelLayer* root;
  std::vector<IMapNode*> nexts;
  std::vector<Anchor> nextLinks;  // one for each of them
};

class SpaceWayPoint final : public IVoxelWayPoint {
 public:
  explicit SpaceWayPoint(SpaceMapNode& node) : SpaceWayPoint(node, node.Position()) {}
  SpaceWayPoint(SpaceMapNode& node, const Vector3& position) : IVoxelWayPoint(&node, position) {}

  // Turns the chain of region centres that begins here into a line that can be walked: from `srcP` through the anchors
  // on both sides of each border to `dstP`. A chain that ends short of the region `dstN` keeps its last centre.
  void Optimize(const VoxelLayer& src, const Vector3& srcP, const VoxelLayer& dst, const Vector3& dstP,
                const SpaceMapNode& dstN);
  using IVoxelWayPoint::Optimize;

  std::string ToString() const { return Position().ToString(); }
};

}  // namespace QuarnCore::Voxel::Data::PathFinder
