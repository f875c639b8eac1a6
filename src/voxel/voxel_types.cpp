/*
 * Builds the one module that lists the voxel types for reflection, together with the data module
 * it depends on.
 */
#include "voxel/voxel_types.h"

#include "data/data_types.h"
#include "reflection/type.h"
#include "voxel/terrain/voxel_build_config.h"
#include "voxel/terrain/voxel_terrain_data.h"

namespace QuarnCore::Voxel {

const Module& VoxelTypes() {
  using namespace Data;
  // Made on the first call and never deleted, so the reference outlasts static destruction.
  static const Module& module =
      *new Module{"QuarnCore.Voxel",
                  {&TypeOf<VoxelCombineDirection>, &TypeOf<VoxelBuildConfig::ColorFlag>, &TypeOf<VoxelBuildConfig>,
                   &TypeOf<VoxelNodeData>, &TypeOf<VoxelTerrainData>},
                  {&DataTypes}};
  return module;
}

}  // namespace QuarnCore::Voxel
