#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::Voxel {

// The types that voxel files name. Their readers and writers register them.
const Module& VoxelTypes();

}  // namespace QuarnCore::Voxel
