/*
 * Loads a voxel model and walks what it holds. Each Load narrows its source down to an input for
 * Read, which checks the opening letters, takes the version and leaves the rest to the main chunk.
 * The walks come after loading: they go through the scene graph if the main chunk has one, and
 * otherwise straight over its models. The bounds are gathered by running one of these walks and
 * widening a box around what it visits.
 */
#include "voxel/models/magica_voxel_file.h"

#include <algorithm>

#include "core/log/logger.h"
#include "geometry/shapes/bounding_box.h"
#include "geometry/vectors/location.h"
#include "io/files/file_stream.h"
#include "io/memory_streams.h"
#include "voxel/models/scene_graph.h"

namespace QuarnCore::Voxel::Extensions::MagicaVoxel {
namespace {

// Gives the makers of all chunk types one signature, so that their addresses fit into one map.
template <class T>
Ref<MagicaVoxelFile::Chunk> NewChunk() {
  return New<T>();
}

struct VisitedBounds {
  // Starts inside out, so that the first point replaces both corners: after Add(3, 4, 5) alone,
  // min and max are both (3, 4, 5).
  Geometry::Location3D min{INT32_MAX, INT32_MAX, INT32_MAX};
  Geometry::Location3D max{INT32_MIN, INT32_MIN, INT32_MIN};

  void Add(int32_t x, int32_t y, int32_t z) {
    min = {std::min(min.X, x), std::min(min.Y, y), std::min(min.Z, z)};
    max = {std::max(max.X, x), std::max(max.Y, y), std::max(max.Z, z)};
  }
  void Give(int32_t& minX, int32_t& minY, int32_t& minZ, int32_t& maxX, int32_t& maxY, int32_t& maxZ) const {
    minX = min.X, minY = min.Y, minZ = min.Z, maxX = max.X, maxY = max.Y, maxZ = max.Z;
  }
  Geometry::BoundingBox Box() const { return {min, max}; }
};

VisitedBounds BoundsOfModels(const MagicaVoxelFile& file) {
  VisitedBounds bounds;
  file.ForEachModels([&](const MagicaVoxelFile::VisitModel& box) {
    // A turned model may give its corners in either order, so both go in and each axis is compared
    // by itself.
    bounds.Add(box.X1, box.Y1, box.Z1);
    bounds.Add(box.X2, box.Y2, box.Z2);
  });
  return bounds;
}

VisitedBounds BoundsOfVoxels(const MagicaVoxelFile& file) {
  VisitedBounds bounds;
  file.ForEachVoxels([&](const MagicaVoxelFile::VisitCube& cube) { bounds.Add(cube.X, cube.Y, cube.Z); });
  return bounds;
}

}  // namespace

auto MagicaVoxelFile::CHUNK_TYPES() -> const HashMap<std::string, Ref<Chunk> (*)()>& {
  static const HashMap<std::string, Ref<Chunk> (*)()> types{
      {"MAIN", &NewChunk<ChunkMain>},          {"PACK", &NewChunk<ChunkPack>},      {"SIZE", &NewChunk<ChunkSize>},
      {"XYZI", &NewChunk<ChunkXYZI>},          {"RGBA", &NewChunk<ChunkRGBA>},      {"MATT", &NewChunk<ChunkMATT>},
      {"nTRN", &NewChunk<ChunkTransformNode>}, {"nGRP", &NewChunk<ChunkGroupNode>}, {"nSHP", &NewChunk<ChunkShapeNode>},
      {"MATL", &NewChunk<ChunkMaterial>},      {"LAYR", &NewChunk<ChunkLayer>},
  };
  return types;
}

Log::Logger& MagicaVoxelFile::log() {
  static Log::LazyLogger logger("MagicaVoxelFile");
  return logger;
}

// ---- Reading ----

Ref<MagicaVoxelFile> MagicaVoxelFile::Load(IO::IInputStream& input) {
  auto file = New<MagicaVoxelFile>();
  file->Read(input);
  return file;
}

Ref<MagicaVoxelFile> MagicaVoxelFile::Load(IO::Stream& stream) {
  IO::InputStream input(&stream, nullptr);
  return Load(input);
}

Ref<MagicaVoxelFile> MagicaVoxelFile::Load(const Ref<IO::ByteArray>& data) {
  IO::MemoryStream stream(data);
  return Load(stream);
}

Ref<MagicaVoxelFile> MagicaVoxelFile::Load(const std::string& file) {
  IO::FileStream stream(file, IO::FileStream::Access::Read);
  return Load(stream);
}

void MagicaVoxelFile::Read(IO::IInputStream& input) {
  // A wrong head leaves Head, Version and Main at their defaults, though its four bytes are
  // already consumed.
  if (ReadLetters(input) != FILE_HEAD) return;
  Head = FILE_HEAD;
  Version = input.GetS32();
  Chunk::TryLoadChunkAs(input, *this, Main);
}

// The sign and the input left are checked before a caller allocates for the count. ReadDict asks
// for 8 bytes a pair, so a count of 1000 demands 8000.
int32_t MagicaVoxelFile::ReadCount(IO::IInputStream& input, int32_t bytesEach) {
  const int32_t count = input.GetS32();
  if (count < 0) ContainerErrors::WrongLength();
  input.Demand(count, bytesEach);
  return count;
}

std::string MagicaVoxelFile::ReadLetters(IO::IInputStream& input) {
  std::string letters;
  // Each byte becomes the character of the same number in UTF-8, so 0xE9 turns into 0xC3 0xA9 and
  // the result can be longer than four bytes.
  for (const uint8_t byte : input.GetFixed<std::array<uint8_t, 4>>()) {
    if (byte >= 0x80) letters += static_cast<char>(0xC0 | byte >> 6);  // two bytes in UTF-8
    letters += static_cast<char>(byte >= 0x80 ? byte & 0xBF : byte);
  }
  return letters;
}

void MagicaVoxelFile::CountVoxels(const Model& model) {
  // The builtin stores the wrapped sum even when it reports an overflow, so the total means
  // nothing after this error.
  if (__builtin_add_overflow(TotalVoxelCount, Required(model.XYZI).NumVoxels, &TotalVoxelCount)) {
    throw OverflowError("Too many voxels");
  }
}

bool MagicaVoxelFile::HasExtension() const {
  return Main && !Main->Extensions.empty();
}

// ---- Walks ----

void MagicaVoxelFile::ForEachVoxels(CubeAction action) const {
  if (!Main) return;
  // The scene replaces the plain walk, so a model that no shape shows is not visited.
  if (Main->SceneGraph) return Main->SceneGraph->ForEachVoxels(action);
  for (const Model& model : Main->Models) {
    const ChunkSize& size = Required(model.Size);
    for (const Cube& cube : model.XYZI->Voxels) {
      // A width of 5 turns 0 to 4 into -2 to 2, and a width of 4 turns 0 to 3 into -2 to 1. Z is
      // kept, so the model stands on 0.
      action({cube.X - size.SizeX / 2, cube.Y - size.SizeY / 2, cube.Z, cube.ColorIndex, {}});
    }
  }
}

void MagicaVoxelFile::ForEachModels(ModelAction action) const {
  if (!Main) return;
  if (Main->SceneGraph) return Main->SceneGraph->ForEachModels(action);
  for (const Model& model : Main->Models) {
    const ChunkSize& size = Required(model.Size);
    action({0, 0, 0, size.SizeX - 1, size.SizeY - 1, size.SizeZ - 1});
  }
}

void MagicaVoxelFile::GetAABB(int32_t& minX, int32_t& minY, int32_t& minZ, int32_t& maxX, int32_t& maxY,
                              int32_t& maxZ) const {
  BoundsOfModels(*this).Give(minX, minY, minZ, maxX, maxY, maxZ);
}

void MagicaVoxelFile::GetTrimAABB(int32_t& minX, int32_t& minY, int32_t& minZ, int32_t& maxX, int32_t& maxY,
                                  int32_t& maxZ) const {
  BoundsOfVoxels(*this).Give(minX, minY, minZ, maxX, maxY, maxZ);
}

Geometry::BoundingBox MagicaVoxelFile::GetAABB() const {
  return BoundsOfModels(*this).Box();
}

Geometry::BoundingBox MagicaVoxelFile::GetTrimAABB() const {
  return BoundsOfVoxels(*this).Box();
}

}  // namespace QuarnCore::Voxel::Extensions::MagicaVoxel
