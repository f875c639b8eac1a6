#pragma once

#include <string>
#include <string_view>

#include "core/collections/hash_map.h"
#include "voxel/finders/voxel_path.h"
#include "voxel/terrain/voxel_terrain.h"

namespace QuarnCore::IO {
class Stream;
}

namespace QuarnCore::Voxel::Data {

class VoxelObject;

// What a ".voxw" file holds: a terrain, its path finder and named values. Zones share it and never change it. It is
// always held by a Ref.
class VoxelWorld : public std::enable_shared_from_this<VoxelWorld> {
 public:
  static constexpr std::string_view FILE_EXT = ".voxw";
  static constexpr std::string_view FILE_HEAD = "VOXW";
  using AttributeMap = HashMap<std::string, Any>;

  VoxelWorld(std::string_view fileName, Ref<VoxelTerrain3D> terrain, Ref<IVoxelAstar> pathFinder);
  // Reading and writing print their time to the standard output. A damaged file is an error.
  explicit VoxelWorld(IO::IInputStream& input);
  void Save(IO::IOutputStream& output) const;

  static Ref<VoxelWorld> LoadFromBin(const Ref<Array<uint8_t>>& bin);
  static Ref<VoxelWorld> LoadFromStream(IO::Stream& stream);
  static Ref<VoxelWorld> LoadFromStream(IO::IInputStream& input);
  // Through IO::Resource.
  static Ref<VoxelWorld> LoadFromFile(const std::string& voxFile);
  static void SaveToBin(const VoxelWorld& world, Ref<Array<uint8_t>>& bin);
  static void SaveToFile(const VoxelWorld& world, const std::string& voxFilePath);

  Text FileName;  // without folders
  Ref<VoxelTerrain3D> Terrain;
  Ref<IVoxelAstar> PathFinder;   // may be none
  Ref<AttributeMap> Attributes;  // none when the file has none

  // False for a missing key. A value of another type is an InvalidCastError.
  template <class T>
  bool TryGetAttributeAs(std::string_view key, T& value) const {
    const Any* stored = Attributes ? Attributes->Find(key) : nullptr;
    value = stored ? stored->As<T>() : T();
    return stored != nullptr;
  }

  // The layer on which a straight move toward a random point of a circle, or a rectangle, around the start ends. Each
  // draws twice. A body given as the start is itself moved; none gives none, and draws nothing.
  const VoxelLayer* FindNearRandomMoveableNode(IRandom& random, VoxelObject* src, float radius);
  const VoxelLayer* FindNearRandomMoveableNode(IRandom& random, const VoxelLayer* src, float radius);
  const VoxelLayer* FindNearRandomMoveableNode(IRandom& random, const Vector3& src, float radius);
  const VoxelLayer* FindNearRandomMoveableNodeRect(IRandom& random, VoxelObject* src, float width, float height);
  const VoxelLayer* FindNearRandomMoveableNodeRect(IRandom& random, const VoxelLayer* src, float width, float height);
  const VoxelLayer* FindNearRandomMoveableNodeRect(IRandom& random, const Vector3& src, float width, float height);
};

}  // namespace QuarnCore::Voxel::Data
