/*
 * Supplies what the terrain finders' nodes and points have in common: refused tags, path length
 * and comparison.
 */
#include "voxel/finders/voxel_path.h"

#include <typeinfo>

namespace QuarnCore::Voxel::Data {

Any IVoxelMapNode::Tag() const {
  throw NotImplementedError("A voxel map node has no tag");
}

void IVoxelMapNode::SetTag(const Any&) {
  throw NotImplementedError("A voxel map node has no tag");
}

float IVoxelWayPoint::TotalDistance() const {
  float total = 0;
  // Adds one leg for each link, so a lone point gives 0 and points before this one do not count.
  for (const IVoxelWayPoint* point = this; point->Next(); point = point->Next().get()) {
    total += Vector3::Distance(point->position_, point->Next()->position_);
  }
  return total;
}

bool IVoxelWayPoint::PosEquals(const IVoxelWayPoint* o) const {
  return o && typeid(*o) == typeid(*this) && o->position_ == position_;
}

}  // namespace QuarnCore::Voxel::Data
