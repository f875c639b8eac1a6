/*
 * Builds small chunks of coloured cubes and runs them through the file format, the touch grids and
 * the converters. Saving and loading must give the same bytes again, and damaged bytes must load
 * or throw. The converters turn a chunk into a mesh of its visible faces, bake it into coarser
 * blocks, or join several chunks into one. Cube coordinates are single bytes, which is why sizes
 * up to 256 pass and 257 is refused.
 */
#include <gtest/gtest.h>

#include "voxel/streaming/streaming_converter.h"
#include "voxel/streaming/streaming_files.h"

namespace QuarnCore::Voxel::StreamingVoxel::Data {
namespace {

using Geometry::Vector3;
using namespace StreamingConverter;

// Cubes as (x, y, z, template), of a red and a green template.
Ref<StreamingChunk> ChunkOf(Geometry::Size3D size, const std::vector<std::array<uint8_t, 4>>& cubes) {
  auto chunk = New<StreamingChunk>();
  chunk->UUID = "ABC";
  chunk->ChunkSize = size;
  chunk->Templates = New<Array<Ref<StreamingCubeTemplate>>>(2);
  // The colour has red in its highest byte, so 0xFF00FF, with red 0, is opaque green.
  for (int i = 0; i < 2; ++i)
    ((*chunk->Templates)[i] = New<StreamingCubeTemplate>())->ColorRGBA = i ? 0xFF00FF : 0xFF0000FF;
  chunk->Cubes = New<Array<Ref<StreamingCube>>>(static_cast<int32_t>(cubes.size()));
  for (int32_t i = 0; const auto& [x, y, z, kind] : cubes) {
    StreamingCube& cube = *((*chunk->Cubes)[i++] = New<StreamingCube>());
    cube.X = x, cube.Y = y, cube.Z = z, cube.CubeTemplateID = kind;
  }
  return chunk;
}

std::string CubesText(const StreamingChunk& chunk) {
  std::string text;
  for (const auto& cube : *chunk.Cubes) text += FormatText("{0}{1}", cube, cube->CubeTemplateID);
  return text;
}

Ref<IO::ByteArray> BytesOf(const Ref<StreamingChunk>& chunk) {
  return StreamingVoxChunkFile::Save(StreamingVoxChunkFile(chunk));
}
Ref<StreamingChunk> ChunkFrom(const Ref<IO::ByteArray>& bytes) {
  return StreamingVoxChunkFile::Load<StreamingVoxChunkFile>(bytes).GetChunk();
}

Ref<StreamingChunk> FullChunk() {
  const auto chunk = ChunkOf({2, 1, 4}, {{{1, 0, 3, 1}}, {{1, 0, 0, 0}}});
  (*chunk->Cubes)[0]->OverrideCube = New<StreamingCubeTemplate>();
  (*chunk->Cubes)[0]->OverrideCube->Material = "stone";
  chunk->Properties->Put("area", "port");
  chunk->InitTouchGrids();
  return chunk;
}

TEST(StreamingFilesTest, ChunksAndMeshesSurviveTheirFiles) {
  const auto empty = BytesOf(New<StreamingChunk>());
  EXPECT_EQ(empty->Length(), 59);
  // The length is given because the literal contains zero bytes, where a plain C string would end.
  EXPECT_EQ(std::string(empty->begin(), empty->begin() + 12), std::string("SCVX\0\0\0\0\1\0\xFC\0", 12));

  const auto bytes = BytesOf(FullChunk());
  EXPECT_EQ(bytes->Length(), 59 + 6 + 2 * 8 + (11 + 18) + 11 + (4 + 4 + 2 * 8) + 20);
  const auto chunk = ChunkFrom(bytes);
  EXPECT_EQ(*BytesOf(chunk), *bytes);
  EXPECT_EQ((*chunk->Cubes)[0]->OverrideCube->Material, "stone");
  // Makes the size disagree with the touch grids, which were built for a width of 2; saving then
  // throws.
  chunk->ChunkSize.X = 3;
  EXPECT_THROW(BytesOf(chunk), InvalidOperationError);

  const auto mesh = ConvertToMesh(*chunk);
  const auto stored = StreamingMeshFile::Save(StreamingMeshFile(mesh));
  // The two cubes do not touch, so none of their faces is hidden: 2 * 6 * 4 = 48 vertices and 2 *
  // 6 * 6 = 72 indices.
  EXPECT_EQ(stored->Length(), 12 + 8 + 6 * 4 + 48 * (14 + 18 + 6 + 10 + 14) + 72 * 6);
  const auto loaded = StreamingMeshFile::Load<StreamingMeshFile>(stored).GetChunk();
  EXPECT_TRUE(*loaded->normals == *mesh->normals && *loaded->triangles == *mesh->triangles);
  EXPECT_THROW(ChunkFrom(stored), Exception);
}

TEST(StreamingFilesTest, DamagedChunksLoadOrFail) {
  const auto whole = BytesOf(FullChunk());
  int loads = 0, failures = 0;
  for (int32_t offset = 0; offset < whole->Length(); ++offset) {
    for (const uint8_t byte : {0x00, 0x7F, 0xFF}) {
      // A fresh copy each time, so that one byte at most differs from the whole file.
      const auto damaged = New<IO::ByteArray>(*whole);
      (*damaged)[offset] = byte;
      try {
        const auto chunk = ChunkFrom(damaged);
        chunk->InitTouchGrids();
        // A damaged chunk that loads must still get through baking and meshing, or throw on the
        // way.
        ConvertToMesh(*BakeChunkLOD(chunk, 1));
        ++loads;
      } catch (const Exception&) {
        ++failures;
      }
    }
  }
  EXPECT_TRUE(loads > 100 && failures > 100);
}

TEST(StreamingChunkTest, OneEmptyCellDoesNotPartASpan) {
  // Cubes need not be sorted or unique. With cells of size 2, z 0 and 2 cover 0-2 and 4-6 and join
  // across the one empty cell. Two cells are empty before z 5, so 10-12 stays apart, and the
  // repeated cube adds nothing.
  const auto chunk = ChunkOf({2, 1, 1}, {{{0, 0, 5, 0}}, {{0, 0, 2, 0}}, {{0, 0, 0, 0}}, {{0, 0, 5, 0}}});
  chunk->GridCellSize = 2;
  chunk->InitTouchGrids();
  std::string spans;
  for (const auto& span : *(*chunk->TouchGrids)(0, 0)) spans += FormatText("{0}-{1} ", span->Downward, span->Upward);
  EXPECT_EQ(spans, "0-6 10-12 ");
  EXPECT_FALSE((*chunk->TouchGrids)(1, 0));
  EXPECT_THROW(ChunkOf({257, 1, 1}, {{{0, 0, 0, 0}}})->InitTouchGrids(), ArgumentError);
  EXPECT_THROW(ChunkOf({1, 1, 1}, {{{1, 0, 0, 0}}})->InitTouchGrids(), ArgumentOutOfRangeError);
}

TEST(StreamingConverterTest, MakesTheUncoveredFacesWoundOutward) {
  // The cubes share one border, which hides a face of each: 10 faces remain, with 4 vertices
  // apiece. At cell size 2, x 255 starts at 510, well beyond what a byte holds.
  const auto chunk = ChunkOf({256, 2, 1}, {{{255, 0, 0, 0}}, {{255, 1, 0, 1}}});
  chunk->GridCellSize = 2;
  const auto mesh = ConvertToMesh(*chunk);
  const auto& vertices = *mesh->vertices;
  const auto& indices = *mesh->triangles;
  ASSERT_EQ(vertices.Count(), 40);
  // The top of the first cube. The mesh has its height in y, so the z of a chunk becomes y here,
  // and y becomes z.
  EXPECT_EQ(std::vector(vertices.begin(), vertices.begin() + 4),
            (std::vector<Vector3>{{510, 2, 0}, {510, 2, 2}, {512, 2, 2}, {512, 2, 0}}));
  EXPECT_EQ(std::vector(indices.begin(), indices.begin() + 12), (std::vector{0, 1, 2, 0, 2, 3, 7, 6, 4, 6, 5, 4}));
  EXPECT_EQ((*mesh->colors)[39], Geometry::Vector4(0, 1, 0, 1));
  for (int32_t i = 0; i < indices.Count(); i += 3) {
    const Vector3 corner = vertices[indices[i]];
    // The edges are 2 long, so their cross product has length 4. Its direction matches the normal
    // only when the triangle is wound the right way round.
    EXPECT_EQ(Vector3::Cross(vertices[indices[i + 1]] - corner, vertices[indices[i + 2]] - corner),
              (*mesh->normals)[indices[i]] * 4);
  }
  EXPECT_THROW(ConvertToMesh(*ChunkOf({1, 1, 1}, {{{0, 1, 0, 0}}})), ArgumentOutOfRangeError);
  EXPECT_THROW(ConvertToMesh(*ChunkOf({1, 1, 1}, {{{0, 0, 0, 2}}})), ArgumentOutOfRangeError);
}

TEST(StreamingConverterTest, KeepsHalfFullBlocksAndTheGround) {
  const auto chunk = ChunkOf({4, 2, 3}, {{{1, 1, 2, 1}},
                                         {{0, 0, 2, 0}},
                                         {{0, 1, 2, 0}},
                                         {{1, 0, 2, 0}},  //
                                         {{2, 0, 2, 1}},
                                         {{2, 1, 2, 1}},
                                         {{3, 0, 2, 1}}});
  EXPECT_EQ(BakeChunkLOD(chunk, 0), chunk);
  const auto baked = BakeChunkLOD(chunk, 1);
  // The block at (0, 0, 1) has 4 of its 8 cells filled and stays; the one beside it has 3 and
  // goes. The blocks at z 0 are ground and are made although no cube lies there. A height of 3 is
  // rounded up to 2 blocks.
  EXPECT_EQ(CubesText(*baked), "[0 0 0]0[0 0 1]1[1 0 0]0");
  EXPECT_TRUE(baked->UUID == "ABC_LOD1" && baked->GridCellSize == 2 && baked->ChunkSize == Geometry::Size3D(2, 1, 2));
  EXPECT_EQ(BakeChunkLOD(chunk, -1)->Cubes->Length(), 24);
  EXPECT_EQ(CubesText(*BakeChunkLOD(chunk, 30)), "[0 0 0]1");
}

TEST(StreamingConverterTest, JoinsChunksAsFarAsCoordinatesReach) {
  Array3D<Ref<StreamingChunk>> chunks(2, 1, 1);
  chunks(0, 0, 0) = ChunkOf({16, 1, 1}, {{{3, 0, 0, 0}}});
  chunks(1, 0, 0) = ChunkOf({10, 1, 1}, {{{9, 0, 0, 1}}});
  // The second chunk starts where the first one's 16 cells end, so its cube at 9 moves to 25.
  EXPECT_EQ(CubesText(*CombineChunkLOD(chunks, {26, 1, 1}, "J")), "[3 0 0]0[25 0 0]1");
  EXPECT_THROW(CombineChunkLOD(chunks, {257, 1, 1}, "J"), ArgumentError);
  // Now the same cube would land at 247 + 9 = 256, one more than a coordinate can hold.
  chunks(0, 0, 0)->ChunkSize.X = 247;
  EXPECT_THROW(CombineChunkLOD(chunks, {256, 1, 1}, "J"), ArgumentOutOfRangeError);
}

}  // namespace
}  // namespace QuarnCore::Voxel::StreamingVoxel::Data
