#pragma once

namespace QuarnCore::Voxel {

// Makes the types that voxel files name known. Their readers and writers call it; only the first call does anything.
void StartVoxel();

}  // namespace QuarnCore::Voxel
