/*
 * Turns a chunk into a mesh of its uncovered faces, or into coarser and joined chunks. Every
 * conversion reads the chunk's list of cubes; meshing and baking also place it in a dense grid, to
 * look up a neighbour or a block directly. Faces leave one at a time through a callback, and the
 * overload that returns a mesh is such a callback collecting lists. New cubes come from one
 * function that keeps their coordinates within 8 bits, and new chunks share the template list of
 * their source.
 */
#include "voxel/streaming/streaming_converter.h"

#include <algorithm>
#include <span>
#include <vector>

#include "core/numbers/colors.h"

namespace QuarnCore::Voxel::StreamingVoxel::Data::StreamingConverter {
namespace {

using Geometry::Location3D;
using Geometry::Size3D;
using Geometry::Vector2;
using Geometry::Vector3;
using CubeArray = Array<Ref<StreamingCube>>;

constexpr int32_t kMostCells = StreamingChunk::kMostCells;
// 2 to the power 30 is the largest power of two an int32_t holds, so a higher level would overflow
// the factor.
constexpr int32_t kCoarsestLevel = 30;

struct CubeSide {
  Location3D beyond;               // in the chunk's axes
  std::array<Vector3, 4> corners;  // in those of the mesh
  Winding winding;
};
// The corners have Y and Z swapped against `beyond`: the top side, (0, 0, 1) in the chunk, has Y =
// 1 in all its corners. Each winding is such that the cross product (b - a) x (c - a) of a
// triangle a, b, c points out of the cube.
constexpr CubeSide kCubeSides[] = {
    {{0, 0, 1}, {{{0, 1, 0}, {0, 1, 1}, {1, 1, 1}, {1, 1, 0}}}, triangle_clock},
    {{0, 0, -1}, {{{0, 0, 0}, {0, 0, 1}, {1, 0, 1}, {1, 0, 0}}}, triangle_rclock},
    {{-1, 0, 0}, {{{0, 0, 0}, {0, 0, 1}, {0, 1, 1}, {0, 1, 0}}}, triangle_clock},
    {{1, 0, 0}, {{{1, 0, 0}, {1, 0, 1}, {1, 1, 1}, {1, 1, 0}}}, triangle_rclock},
    {{0, -1, 0}, {{{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}}}, triangle_clock},
    {{0, 1, 0}, {{{0, 0, 1}, {0, 1, 1}, {1, 1, 1}, {1, 0, 1}}}, triangle_rclock},
};

std::span<const Ref<StreamingCube>> CubesOf(const StreamingChunk& chunk) {
  if (!chunk.Cubes) return {};
  return {chunk.Cubes->begin(), chunk.Cubes->end()};
}

// No larger than cubes can reach, whatever size the chunk claims. Of two cubes in one cell the later stays.
template <class Cell>
Array3D<Cell> GridOf(const StreamingChunk& chunk) {
  const Size3D& size = chunk.ChunkSize;
  Array3D<Cell> grid(std::min(size.X, kMostCells), std::min(size.Y, kMostCells), std::min(size.Z, kMostCells));
  for (const auto& cube : CubesOf(chunk)) grid(cube->X, cube->Y, cube->Z) = cube.get();
  return grid;
}

// A cell outside the grid counts as empty, so faces on the chunk's border are kept. The ranges are
// tested first because a neighbour may lie at -1.
bool IsFilled(const Array3D<bool>& grid, int32_t x, int32_t y, int32_t z) {
  return CMath::IsInRange(x, grid.Length(0)) && CMath::IsInRange(y, grid.Length(1)) &&
         CMath::IsInRange(z, grid.Length(2)) && grid(x, y, z);
}

Vector3 ToMeshAxes(const Location3D& cell) {
  return Location3D(cell.X, cell.Z, cell.Y);
}

Ref<StreamingCube> NewCube(int32_t x, int32_t y, int32_t z, int32_t templateId) {
  // Checked before the casts, which would wrap 256 round to 0.
  if (std::min({x, y, z}) < 0 || std::max({x, y, z}) >= kMostCells) {
    throw ArgumentOutOfRangeError(FormatText("Cube out of 256 size {0} {1} {2}", x, y, z));
  }
  auto cube = New<StreamingCube>();
  cube->X = static_cast<uint8_t>(x);
  cube->Y = static_cast<uint8_t>(y);
  cube->Z = static_cast<uint8_t>(z);
  cube->CubeTemplateID = templateId;
  return cube;
}

// Every cell of a box, z varying fastest.
template <class Visit>
void ForEachCellOf(const Size3D& size, Visit visit) {
  // Otherwise a box without cells would still cost a pass over its X, however long.
  if (size.Y <= 0 || size.Z <= 0) return;
  for (int32_t x = 0; x < size.X; ++x) {
    for (int32_t y = 0; y < size.Y; ++y) {
      for (int32_t z = 0; z < size.Z; ++z) visit(x, y, z);
    }
  }
}

}  // namespace

// ---- Meshes ----

void ConvertToMesh(const StreamingChunk& chunk, AddMeshVertex addVertex) {
  const auto filled = GridOf<bool>(chunk);
  auto face = AddMeshVertexQuard::Quard();
  for (const auto& cube : CubesOf(chunk)) {
    Geometry::Vector4 color;
    Colors::DecodeRGBA((*chunk.Templates)[cube->CubeTemplateID]->ColorRGBA, color.X, color.Y, color.Z, color.W);
    const Vector3 origin = ToMeshAxes({cube->X, cube->Y, cube->Z});
    for (const auto& [beyond, corners, winding] : kCubeSides) {
      if (IsFilled(filled, cube->X + beyond.X, cube->Y + beyond.Y, cube->Z + beyond.Z)) continue;
      // Filled anew for each face, so what a callback does to the shared object cannot reach the
      // next one.
      face = {corners, ToMeshAxes(beyond), color, cube->CubeTemplateID, winding};
      for (Vector3& corner : face.vertex) corner = corner + origin;
      addVertex(face);
    }
  }
}

Ref<StreamingMesh> ConvertToMesh(const StreamingChunk& chunk) {
  constexpr Vector2 kCornerUVs[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
  const auto start = []<class... L>(Ref<L>&... lists) { ((lists = New<L>()), ...); };
  auto mesh = New<StreamingMesh>();
  mesh->UUID = chunk.UUID;
  start(mesh->vertices, mesh->colors, mesh->colorsID, mesh->uv, mesh->normals, mesh->triangles);
  ConvertToMesh(chunk, [&](const AddMeshVertexQuard& face) {
    // The indices go in before the vertices, while the count is still that of the earlier faces:
    // the second face starts at 4, and triangle_clock gives 4, 5, 6, 4, 6, 7.
    for (const uint8_t corner : face.triangles) mesh->triangles->Add(mesh->vertices->Count() + corner);
    for (size_t corner = 0; corner < face.vertex.size(); ++corner) {
      mesh->vertices->Add(face.vertex[corner] * chunk.GridCellSize);
      mesh->normals->Add(face.normal);
      mesh->uv->Add(kCornerUVs[corner]);
      mesh->colors->Add(face.color);
      mesh->colorsID->Add(face.colorTemplate);
    }
  });
  return mesh;
}

// ---- Detail levels ----

Ref<StreamingChunk> BakeChunkLOD(const Ref<StreamingChunk>& chunk, int32_t lod_num) {
  if (lod_num == 0) return chunk;
  if (lod_num > kCoarsestLevel) throw ArgumentOutOfRangeError("lod_num");
  const int32_t factor = 1 << std::max(lod_num, 0);
  const auto grid = GridOf<const StreamingCube*>(*chunk);
  const Size3D& size = chunk->ChunkSize;

  auto baked = New<StreamingChunk>();
  baked->UUID = FormatText("{0}_LOD{1}", chunk->UUID, lod_num);
  baked->GridCellSize = chunk->GridCellSize * static_cast<float>(factor);
  baked->ChunkSize = {CMath::RoundMod(size.X, factor), CMath::RoundMod(size.Y, factor),
                      CMath::RoundMod(size.Z, factor)};
  baked->AnchorPoint = chunk->AnchorPoint;
  baked->Templates = chunk->Templates;

  // Only the height may be cut to the grid. A ground block yields a cube even beyond it, so X and
  // Y keep their full size, and NewCube throws past 255.
  Size3D blocks = baked->ChunkSize;
  if (factor > 1) blocks.Z = CMath::RoundMod(grid.Length(2), factor);  // all above the grid are empty
  std::vector<Ref<StreamingCube>> cubes;
  ForEachCellOf(blocks, [&](int32_t x, int32_t y, int32_t z) {
    if (auto cube = CombineCubeLOD(grid, x * factor, y * factor, z * factor, factor)) cubes.push_back(std::move(cube));
  });
  baked->Cubes = New<CubeArray>(cubes);
  return baked;
}

Ref<StreamingCube> CombineCubeLOD(const CubeGrid& srcGrid, int32_t sx, int32_t sy, int32_t sz, int32_t lod) {
  if (lod < 1) throw ArgumentOutOfRangeError("lod");
  // A block at the far edge is cut to what the grid has: with 5 cells and `lod` 4, the second
  // block reads one cell.
  const Size3D block(std::min(lod, srcGrid.Length(0) - sx), std::min(lod, srcGrid.Length(1) - sy),
                     std::min(lod, srcGrid.Length(2) - sz));
  int32_t count = 0;
  int32_t templateId = 0;
  ForEachCellOf(block, [&](int32_t x, int32_t y, int32_t z) {
    if (const StreamingCube* cube = srcGrid(sx + x, sy + y, sz + z)) {
      ++count;
      // The last cube visited gives the template: the one with the highest x, then y, then z. An
      // empty ground block keeps template 0.
      templateId = cube->CubeTemplateID;
    }
  });
  // A cut block is still measured against a full one. With `lod` 2 a raised block needs 4 of 8
  // cells, with 3 it needs 13 of 27. The product is a double because a large `lod` would overflow
  // an int.
  const double half = std::floor(static_cast<double>(lod) * lod * lod / 2);
  return sz != 0 && count < half ? nullptr : NewCube(sx / lod, sy / lod, sz / lod, templateId);
}

Ref<StreamingChunk> CombineChunkLOD(const Array3D<Ref<StreamingChunk>>& chunks, const Size3D& newChunkSize,
                                    const Text& newUUID) {
  const auto [width, length, height] = newChunkSize;
  if (std::max({width, length, height}) > kMostCells) {
    throw ArgumentError(FormatText("New Chunk out of 256 size {0} {1} {2}", width, length, height));
  }
  auto joined = New<StreamingChunk>();
  joined->UUID = newUUID;
  joined->Templates = chunks(0, 0, 0)->Templates;
  joined->GridCellSize = chunks(0, 0, 0)->GridCellSize;
  joined->ChunkSize = newChunkSize;

  Array3D<CombineChunk> placed(chunks.Lengths());
  std::vector<Ref<StreamingCube>> cubes;
  ForEachCellOf({chunks.Length(0), chunks.Length(1), chunks.Length(2)}, [&](int32_t x, int32_t y, int32_t z) {
    CombineChunk& entry = placed(x, y, z);
    entry.Chunk = &*chunks(x, y, z);
    Location3D& start = entry.StartLocation;
    // The walk goes upward on every axis, so the neighbour before this one already has its start.
    // Chunks 16 and 32 long on X put the third at 48. The 64-bit sum cannot overflow before
    // ClampToInt.
    if (x > 0) start.X = ClampToInt(int64_t{placed(x - 1, y, z).StartLocation.X} + chunks(x - 1, y, z)->ChunkSize.X);
    if (y > 0) start.Y = ClampToInt(int64_t{placed(x, y - 1, z).StartLocation.Y} + chunks(x, y - 1, z)->ChunkSize.Y);
    if (z > 0) start.Z = ClampToInt(int64_t{placed(x, y, z - 1).StartLocation.Z} + chunks(x, y, z - 1)->ChunkSize.Z);
    for (const auto& cube : CubesOf(*entry.Chunk)) {
      cubes.push_back(NewCube(start.X + cube->X, start.Y + cube->Y, start.Z + cube->Z, cube->CubeTemplateID));
    }
  });
  joined->Cubes = New<CubeArray>(cubes);
  return joined;
}

}  // namespace QuarnCore::Voxel::StreamingVoxel::Data::StreamingConverter
