/*
 * Lays out the places of a wave and hands them out one by one. Places are added first, ResetPos
 * then arranges them all around the region's centre, and PopPos empties the list from its end.
 */
#include "zone/host/abilities/team_formation_group.h"

#include "zone/data/vectors/vector_group_helper.h"
#include "zone/host/flags/zone_region.h"

namespace QuarnCore::Game3D::Host {

void TeamMember::SetToExpect(const ZoneRegion& region) {
  region.KeepInRegion(pos);
}

InstanceZone& TeamFormationGroup::Zone() const {
  return mRegion.Parent();
}

void TeamFormationGroup::ResetPos() {
  namespace Layout = Vector::VectorGroupHelper;
  const Vector::Vector2 center(mRegion.X(), mRegion.Y());
  const float spacing = mData->SpacingSize;
  using enum Zone::TeamFormation::Formation;
  switch (TFormation()) {
    case Square:
      Layout::DistributeSpacingSizeSquare(center, mObjects, spacing);
      break;
    case Round:
      Layout::DistributeSpacingSizeRound(center, mObjects, spacing);
      break;
    case Cycle:
      Layout::DistributeSpacingSizeCycle(center, mObjects, spacing);
      break;
    case Beehive:
      Layout::DistributeSpacingSizeBeehive(center, mObjects, spacing);
      break;
    case Random:
      // The one layout that draws, from the region's own random source.
      Layout::DistributeSpacingSizeRandom(center, mObjects, spacing, mRegion.RandomN());
      break;
  }
  // Must follow the layout, which knows only centre and spacing and may put places outside the
  // region.
  for (TeamMember& member : mObjects) member.SetToExpect(mRegion);
}

std::optional<TeamMember> TeamFormationGroup::PopPos() {
  if (mObjects.empty()) return std::nullopt;
  // Copied first, since pop_back destroys the element.
  const TeamMember last = mObjects.back();
  mObjects.pop_back();
  return last;
}

}  // namespace QuarnCore::Game3D::Host
