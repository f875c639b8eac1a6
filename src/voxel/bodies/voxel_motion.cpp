/*
 * Tests and makes moves of a point over the layers of a terrain. TryMoveSpellOnFloor returns true
 * only after a jump over cells; false may also follow a completed move, so the outcome has to be
 * read from the position and layer.
 */
#include "voxel/bodies/voxel_motion.h"

#include "geometry/vectors/vector_helper.h"
#include "voxel/bodies/cell_step.h"

namespace QuarnCore::Voxel::Data::VoxelMotion {

bool TryMoveTo(const VoxelTerrain3D& terrain, Vector3& target, const VoxelLayer*& touchLayer) {
  touchLayer = terrain.GetVoxelLayerByPos(target);
  if (!touchLayer || target.Z < touchLayer->Upward - terrain.StepIntercept()) return false;
  // With Upward 5 and a step of 1, Z 4.5 is lifted to 5, 3.5 has failed above and 7 stays.
  if (target.Z < touchLayer->Upward) target.Z = touchLayer->Upward;
  return true;
}

bool TryMoveSpellOnFloor(const VoxelTerrain3D& terrain, Vector3& pos, const VoxelLayer*& layer, Vector2 target) {
  const CellStep move(terrain, Required(layer), target);
  const float step = terrain.StepIntercept();
  if (move.StaysInCell()) {
    move.Move(pos);
    return false;
  }
  if (move.JumpsOverCells()) {
    // Only the cell of the target is looked up, not those between.
    const VoxelCell* cell = move.TargetCell();
    const VoxelLayer* landing;
    if (!cell || !cell->TryTouchMoveTo(pos, step, landing)) return false;
    layer = landing;
    move.Move(pos);
    return true;
  }
  const auto linked = move.FollowLink([&](const VoxelLayer& next) { return next.TryTouchMoveTo(pos, step); });
  if (linked.layer) {
    layer = linked.layer;
    move.Move(pos, linked.alongX, linked.alongY);
  } else {
    // From cell 3,3 toward 3,4 only X moves; on a diagonal neither axis does.
    move.Slide(pos);
  }
  return false;
}

bool TryMoveSpellOnFloor(const VoxelTerrain3D& terrain, Vector3& pos, const VoxelLayer*& layer, float direction,
                         float distance) {
  return TryMoveSpellOnFloor(terrain, pos, layer, Geometry::VectorHelper::vectorAdd(pos, direction, distance));
}

}  // namespace QuarnCore::Voxel::Data::VoxelMotion
