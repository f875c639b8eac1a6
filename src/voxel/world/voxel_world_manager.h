#pragma once

#include <mutex>
#include <string>

#include "core/in_force.h"
#include "voxel/world/voxel_world.h"

namespace QuarnCore::Voxel::Data {

// Loads each world once for the process, and knows the kinds of path finder. Usable from any thread. Another manager
// begins with an empty cache.
class VoxelWorldManager : public Replaceable<VoxelWorldManager> {
 public:
  using Worlds = HashMap<std::string, Ref<VoxelWorld>>;

  static VoxelWorldManager& Instance();

  // The finder whose block comes next; none, with nothing read, when no such block does.
  virtual Ref<IVoxelAstar> LoadVoxelAstar(const Ref<VoxelTerrain3D>& terrain, IO::IInputStream& inputP);
  // A new region finder.
  virtual Ref<IVoxelAstar> CreateVoxelAstar(const Ref<VoxelTerrain3D>& terrain, Concurrent::IRangeValue* progress);

  // A path that is cached already is a DuplicateKeyError; the worlds before it stay.
  virtual void CacheAll(const Worlds& caches);
  // `wd` is the world either way: true when it was cached, false when it was loaded just now. A failure is an error.
  virtual bool TryGetOrCreateVoxelWorld(const std::string& path, Ref<VoxelWorld>& wd);
  void Clear();

 private:
  std::recursive_mutex lock_;  // held for a whole load, so that all callers of one path get one world
  Worlds cache;
};

}  // namespace QuarnCore::Voxel::Data
