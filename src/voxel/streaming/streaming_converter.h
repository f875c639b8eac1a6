#pragma once

#include <array>

#include "core/function_ref.h"
#include "voxel/streaming/streaming_chunk.h"
#include "voxel/streaming/streaming_mesh.h"

// Bakes chunks into meshes and into coarser chunks; the sources never change. A cube outside its chunk, and a template
// that the chunk does not have, is an ArgumentOutOfRangeError.
namespace QuarnCore::Voxel::StreamingVoxel::Data::StreamingConverter {

// ---- Meshes: a chunk's (x, y, z) becomes (x, z, y). Its anchor point is not applied. ----

using Winding = std::array<uint8_t, 6>;
inline constexpr Winding triangle_clock{0, 1, 2, 0, 2, 3};
inline constexpr Winding triangle_rclock{3, 2, 0, 2, 1, 0};

// One face of a cube.
struct AddMeshVertexQuard {
  std::array<Geometry::Vector3, 4> vertex{};  // in cells
  Geometry::Vector3 normal;
  Geometry::Vector4 color;
  int32_t colorTemplate = 0;
  Winding triangles{};  // two, as indices of the corners

  static AddMeshVertexQuard Quard() { return {}; }
};
using AddMeshVertex = FunctionRef<void(AddMeshVertexQuard& face)>;

// Every face that no other cube of the chunk covers. The callback gets the same object each time.
void ConvertToMesh(const StreamingChunk& chunk, AddMeshVertex addVertex);
// In world units, with four vertices of its own for each face.
Ref<StreamingMesh> ConvertToMesh(const StreamingChunk& chunk);

// ---- Detail levels. A cube that would lie above coordinate 255 is an ArgumentOutOfRangeError. ----

using CubeGrid = Array3D<const StreamingCube*>;

// With cells 2 to the power `lod_num` times as long, and the same templates. Level 0 is the chunk itself.
Ref<StreamingChunk> BakeChunkLOD(const Ref<StreamingChunk>& chunk, int32_t lod_num);
// The cube that stands for a block of `lod` cells a side: none unless the block is half full or lies on the ground.
Ref<StreamingCube> CombineCubeLOD(const CubeGrid& srcGrid, int32_t sx, int32_t sy, int32_t sz, int32_t lod);

// A source chunk, and where it begins in the joined one.
struct CombineChunk {
  Geometry::Location3D StartLocation;
  const StreamingChunk* Chunk = nullptr;
};
// Joins neighbours, all of which use the templates and the cell size of the first.
Ref<StreamingChunk> CombineChunkLOD(const Array3D<Ref<StreamingChunk>>& chunks, const Geometry::Size3D& newChunkSize,
                                    const Text& newUUID);

}  // namespace QuarnCore::Voxel::StreamingVoxel::Data::StreamingConverter
