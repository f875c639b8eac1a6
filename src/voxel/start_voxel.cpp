/*
 * Registers the voxel types for reflection once in a process, even when several threads ask at
 * once.
 */
#include "voxel/start_voxel.h"

#include <mutex>

#include "data/start_data.h"
#include "reflection/access/reflection_util.h"
#include "voxel/terrain/voxel_build_config.h"
#include "voxel/terrain/voxel_terrain_data.h"

namespace QuarnCore::Voxel {

void StartVoxel() {
  using namespace Data;
  static std::once_flag started;
  std::call_once(started, [] {
    // Allocated without a matching delete, so the registered module outlasts the destruction of
    // statics at exit.
    static const Module& module =
        *new Module{"QuarnCore.Voxel",
                    {&TypeOf<VoxelCombineDirection>, &TypeOf<VoxelBuildConfig::ColorFlag>, &TypeOf<VoxelBuildConfig>,
                     &TypeOf<VoxelNodeData>, &TypeOf<VoxelTerrainData>}};
    StartData();
    Reflection::ReflectionUtil::RegistAssembly(module);
  });
}

}  // namespace QuarnCore::Voxel
