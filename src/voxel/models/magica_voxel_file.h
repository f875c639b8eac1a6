#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/collections/array.h"
#include "core/collections/hash_map.h"
#include "core/function_ref.h"

namespace QuarnCore {
class Properties;
}
namespace QuarnCore::Geometry {
struct BoundingBox;
}
namespace QuarnCore::IO {
class IInputStream;
class Stream;
}  // namespace QuarnCore::IO
namespace QuarnCore::Log {
class Logger;
}

namespace QuarnCore::Voxel::Extensions::MagicaVoxel {

// A ".vox" model as a tree of chunks, for tools that import voxel art. Once loaded it is only read, from any thread.
class MagicaVoxelFile {
 public:
  static constexpr std::string_view FILE_HEAD = "VOX ";
  static constexpr std::string_view FILE_EXT = ".vox";

  // In chunks.h.
  struct Chunk;
  struct DummyChunk;
  struct ExtensionChunk;
  struct ChunkMain;
  struct ChunkPack;
  struct ChunkSize;
  struct ChunkXYZI;
  struct ChunkRGBA;
  struct ChunkMATT;
  struct Cube;
  struct Color;
  // In scene_chunks.h.
  struct ISceneGraphNode;
  struct ChunkTransformNode;
  struct ChunkGroupNode;
  struct ChunkShapeNode;
  struct ChunkMaterial;
  struct ChunkLayer;
  struct Frame;
  struct Rotation;
  struct Translation;
  struct ShapeModel;
  // In scene_graph.h.
  struct SceneGraph;

  enum class MaterialType : int32_t { _diffuse = 0, _metal = 1, _glass = 2, _emit = 3 };

  // Both are null where a pack chunk declares a model that the file does not hold.
  struct Model {
    const ChunkSize* Size = nullptr;
    const ChunkXYZI* XYZI = nullptr;
  };
  // A voxel in the world. Without a scene graph its model is empty.
  struct VisitCube {
    int32_t X, Y, Z;
    uint8_t ColorIndex;
    MagicaVoxelFile::Model Model;
  };
  // Two opposite corners of a placed model, in either order.
  struct VisitModel {
    int32_t X1, Y1, Z1, X2, Y2, Z2;
  };
  using CubeAction = FunctionRef<void(const VisitCube&)>;
  using ModelAction = FunctionRef<void(const VisitModel&)>;

  // A damaged chunk is an error. A file of another kind is not: it loads without a `Main`.
  static Ref<MagicaVoxelFile> Load(IO::IInputStream& input);
  static Ref<MagicaVoxelFile> Load(IO::Stream& stream);
  static Ref<MagicaVoxelFile> Load(const Ref<Array<uint8_t>>& data);
  static Ref<MagicaVoxelFile> Load(const std::string& file);
  void Read(IO::IInputStream& input);

  MagicaVoxelFile() = default;
  MagicaVoxelFile(const MagicaVoxelFile&) = delete;
  MagicaVoxelFile& operator=(const MagicaVoxelFile&) = delete;

  Text Head;
  int32_t Version = 0;
  Ref<ChunkMain> Main;
  int32_t TotalVoxelCount = 0;  // a model that the scene shows twice counts twice

  bool HasExtension() const;

  // Through the scene graph, if there is one. Otherwise the voxels of each model are centred in x and y, and its box
  // is not.
  void ForEachVoxels(CubeAction action) const;
  void ForEachModels(ModelAction action) const;
  // Around the models, and around their voxels. With nothing inside, each minimum is the largest int and each maximum
  // the smallest.
  void GetAABB(int32_t& minX, int32_t& minY, int32_t& minZ, int32_t& maxX, int32_t& maxY, int32_t& maxZ) const;
  void GetTrimAABB(int32_t& minX, int32_t& minY, int32_t& minZ, int32_t& maxX, int32_t& maxY, int32_t& maxZ) const;
  Geometry::BoundingBox GetAABB() const;
  Geometry::BoundingBox GetTrimAABB() const;

  // ---- For the chunks ----

  static std::string ReadString(IO::IInputStream& input);
  // A repeated key is an error.
  static Ref<Properties> ReadDict(IO::IInputStream& input);
  static Rotation ReadRotation(uint8_t rotation);
  static Ref<SceneGraph> LoadSceneGraph(const ChunkMain& main);

 private:
  // What makes the chunk of each known id.
  static const HashMap<std::string, Ref<Chunk> (*)()>& CHUNK_TYPES();
  static Log::Logger& log();

  // A count of items of at least that many bytes, which the rest of the input can hold.
  static int32_t ReadCount(IO::IInputStream& input, int32_t bytesEach);
  // Four bytes, each as one letter.
  static std::string ReadLetters(IO::IInputStream& input);
  void CountVoxels(const Model& model);
};

}  // namespace QuarnCore::Voxel::Extensions::MagicaVoxel
