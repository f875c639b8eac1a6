/*
 * Turns a found chain of region centres into points that can be walked, by way of the step kept
 * for each pair of neighbours. A region holds its neighbours in one list and the steps to them in
 * a second, matched by index. For regions A, B and C, Optimize gives the start, A's exit, B's
 * entry and exit, C's entry and the goal.
 */
#include "voxel/finders/space_map_node.h"

#include <algorithm>

namespace QuarnCore::Voxel::Data::PathFinder {
namespace {

SpaceMapNode& RegionOf(const IVoxelWayPoint& point) {
  return static_cast<SpaceMapNode&>(Required(point.Node));
}

// The direction matters: thisLink lies in the region of `from`, nextLink in that of `to`.
const SpaceMapNode::Anchor* AnchorBetween(const IVoxelWayPoint& from, const IVoxelWayPoint& to) {
  return RegionOf(from).FindAnchor(RegionOf(to));
}

// The new point, which lies in the same region.
IVoxelWayPoint& InsertAfter(IVoxelWayPoint& point, const Vector3& position) {
  point.InsertNext(New<SpaceWayPoint>(RegionOf(point), position));
  return *point.Next();
}

// Gives each region from `point` on, but the last, a point where it is entered and one where it is left. The result is
// the last point.
IVoxelWayPoint& PassThroughRegions(IVoxelWayPoint* point) {
  // `point` needs a predecessor, whose region gives the entry. After an insertion the loop stands
  // on the exit, so its next step reaches the following region.
  for (; point->Next(); point = point->Next().get()) {
    if (const auto* entry = AnchorBetween(*point->Prev(), *point))
      point->SetPosition(entry->nextLink->UpwardCenterPos());
    if (const auto* exit = AnchorBetween(*point, *point->Next())) {
      point = &InsertAfter(*point, exit->thisLink->UpwardCenterPos());
    }
  }
  return *point;
}

}  // namespace

SpaceMapNode::SpaceMapNode(const VoxelLayer& rootLayer, int16_t width, int16_t height, const Vector3& centre)
    : sw(width), sh(height), root(&rootLayer) {
  position = centre;
}

auto SpaceMapNode::FindAnchor(const SpaceMapNode& next) const -> const Anchor* {
  const auto found = std::find(nexts.begin(), nexts.end(), &next);
  return found == nexts.end() ? nullptr : &nextLinks[found - nexts.begin()];
}

bool SpaceMapNode::TryGetNextLinkAnchor(const SpaceMapNode& next, const VoxelLayer*& thisLink,
                                        const VoxelLayer*& nextLink) const {
  const Anchor* anchor = FindAnchor(next);
  thisLink = anchor ? anchor->thisLink : nullptr;
  nextLink = anchor ? anchor->nextLink : nullptr;
  return anchor != nullptr;
}

void SpaceMapNode::ForEachNextLinks(LinkAction action) const {
  for (size_t i = 0; i < nexts.size(); ++i) {
    action(static_cast<SpaceMapNode&>(*nexts[i]), *nextLinks[i].thisLink, *nextLinks[i].nextLink);
  }
}

float SpaceMapNode::GetTargetH(const IMapNode& target) const {
  // Divides by the weight of this node, not of the target, so a step from a father is priced by
  // the node it enters.
  return Vector2::DistanceSquared(position, static_cast<const SpaceMapNode&>(target).position) / weight;
}

void SpaceMapNode::OfferAnchor(SpaceMapNode& next, const Anchor& anchor) {
  const auto distance = [&](const Anchor& each) {
    return Vector3::DistanceSquared(each.thisLink->UpwardCenterPos(), next.position);
  };
  const Anchor* held = FindAnchor(next);
  if (!held) {
    nexts.push_back(&next);
    nextLinks.push_back(anchor);
  } else if (distance(anchor) < distance(*held)) {
    // `held` points into nextLinks, so its offset is the index to replace; nexts stays as it is.
    nextLinks[held - nextLinks.data()] = anchor;
  }
}

void SpaceWayPoint::Optimize(const VoxelLayer& src, const Vector3& srcP, const VoxelLayer& dst, const Vector3& dstP,
                             const SpaceMapNode& dstN) {
  SetPosition(srcP);
  if (!Next()) return;
  if (Next()->Node == Node) return Next()->SetPosition(dstP);

  // Starts at the second point, because the first keeps `srcP` and has no entry.
  IVoxelWayPoint& last = PassThroughRegions(Next().get());
  const auto* exit = AnchorBetween(*this, *Next());
  if (exit && exit->thisLink != &src) InsertAfter(*this, exit->thisLink->UpwardCenterPos());

  if (last.Node != &dstN) return;
  if (const auto* entry = AnchorBetween(*last.Prev(), last)) {
    // When the goal is the entry layer itself, one point serves for both.
    if (entry->nextLink == &dst) return last.SetPosition(dstP);
    last.SetPosition(entry->nextLink->UpwardCenterPos());
  }
  if (last.Position() != dstP) InsertAfter(last, dstP);
}

}  // namespace QuarnCore::Voxel::Data::PathFinder
