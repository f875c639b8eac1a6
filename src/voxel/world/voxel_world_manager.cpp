/*
 * Keeps the process-wide cache of loaded worlds and picks the path finder class for a world. A
 * cache miss loads the file, and that load comes back to LoadVoxelAstar through Instance to read
 * the finder block.
 */
#include "voxel/world/voxel_world_manager.h"

#include "voxel/finders/space_astar.h"
#include "voxel/finders/voxel_astar.h"
#include "voxel/terrain/voxel_io.h"

namespace QuarnCore::Voxel::Data {

VoxelWorldManager& VoxelWorldManager::Instance() {
  return CurrentOr<VoxelWorldManager>();
}

Ref<IVoxelAstar> VoxelWorldManager::LoadVoxelAstar(const Ref<VoxelTerrain3D>& terrain, IO::IInputStream& inputP) {
  using PathFinder::SpaceAstar, PathFinder::VoxelAstar;
  // Only peeks, so the head is still there for the finder's constructor to read, or for the next
  // check.
  if (VoxelIO::PeekFileHead(inputP, VoxelAstar::FILE_HEAD)) return New<VoxelAstar>(terrain, inputP);
  if (VoxelIO::PeekFileHead(inputP, SpaceAstar::FILE_HEAD)) return New<SpaceAstar>(terrain, inputP);
  return nullptr;
}

Ref<IVoxelAstar> VoxelWorldManager::CreateVoxelAstar(const Ref<VoxelTerrain3D>& terrain,
                                                     Concurrent::IRangeValue* progress) {
  return New<PathFinder::SpaceAstar>(terrain, progress);
}

void VoxelWorldManager::CacheAll(const Worlds& caches) {
  const std::lock_guard lock(lock_);
  cache.AddAll(caches);
}

bool VoxelWorldManager::TryGetOrCreateVoxelWorld(const std::string& path, Ref<VoxelWorld>& wd) {
  // Held during the load too, so a second thread asking for any path waits until the first load is
  // done.
  const std::lock_guard lock(lock_);
  return cache.TryGetOrCreate(path, wd, [](const std::string& file) {
    try {
      return VoxelWorld::LoadFromFile(file);
    } catch (const std::exception& error) {
      // Adds the path to the message and passes the original exception along as the cause.
      throw IOError("Error Load Voxel File : " + file + " : " + error.what(), std::current_exception());
    }
  });
}

void VoxelWorldManager::Clear() {
  const std::lock_guard lock(lock_);
  cache.Clear();
}

}  // namespace QuarnCore::Voxel::Data
