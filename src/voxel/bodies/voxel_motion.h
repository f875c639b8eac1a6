#pragma once

#include "voxel/terrain/voxel_terrain.h"

// The step rules of a body, for bare points.
namespace QuarnCore::Voxel::Data::VoxelMotion {

// Whether something can stand at the target, which is lifted onto its floor if that is within the step. `touchLayer` is
// set also when it is not.
bool TryMoveTo(const VoxelTerrain3D& terrain, Vector3& target, const VoxelLayer*& touchLayer);

// Moves a point along the floor from its layer, which must be there. True only for a jump over cells that found a
// floor: after an ordinary step the answer is false, whether it was blocked or not.
bool TryMoveSpellOnFloor(const VoxelTerrain3D& terrain, Vector3& pos, const VoxelLayer*& layer, Vector2 target);
bool TryMoveSpellOnFloor(const VoxelTerrain3D& terrain, Vector3& pos, const VoxelLayer*& layer, float direction,
                         float distance);

}  // namespace QuarnCore::Voxel::Data::VoxelMotion
