/*
 * Describes the parts of a streamed voxel chunk for serialisation, writes and reads the chunk, and
 * derives solid spans from its cubes. WriteExternal and ReadExternal must mirror each other field
 * by field, with the optional touch grid behind a flag. InitTouchGrids builds that grid from the
 * cubes, the chunk size and the cell size, so it must run after these are set and again when they
 * change.
 */
#include "voxel/streaming/streaming_chunk.h"

#include <algorithm>
#include <vector>

#include "io/codec/streamed.h"
#include "voxel/streaming/streaming_files.h"

namespace QuarnCore::Voxel::StreamingVoxel::Data {

QUARN_DESCRIBE(StreamingChunk) {
  // The types described here take offsets 1 to 4 from one base, so a further type needs another
  // offset. TouchGrids is not among the fields; WriteExternal and ReadExternal carry it.
  d.Class("QuarnCore.Voxel.StreamingVoxel.Data.StreamingChunk", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(Codec::SCVX_MSGID + 1));
  QUARN_FIELD(UUID);
  QUARN_FIELD(GridCellSize);
  QUARN_FIELD(ChunkSize);
  QUARN_FIELD(AnchorPoint);
  QUARN_FIELD(Templates);
  QUARN_FIELD(Cubes);
  QUARN_FIELD(Properties);
}

QUARN_DESCRIBE_STREAMED(StreamingCube) {
  d.Class("QuarnCore.Voxel.StreamingVoxel.Data.StreamingCube", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(Codec::SCVX_MSGID + 2));
  QUARN_FIELD(X);
  QUARN_FIELD(Y);
  QUARN_FIELD(Z);
  QUARN_FIELD(CubeTemplateID);
  QUARN_FIELD(OverrideCube);
}

QUARN_DESCRIBE_STREAMED(StreamingCubeTemplate) {
  d.Class("QuarnCore.Voxel.StreamingVoxel.Data.StreamingCubeTemplate", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(Codec::SCVX_MSGID + 3));
  QUARN_FIELD(ColorRGBA);
  QUARN_FIELD(Material);
  QUARN_FIELD(AppendData);
}

QUARN_DESCRIBE_STREAMED(StreamingTouchLayer) {
  d.Class("QuarnCore.Voxel.StreamingVoxel.Data.StreamingTouchLayer", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(Codec::SCVX_MSGID + 4));
  QUARN_FIELD(Upward);
  QUARN_FIELD(Downward);
}

namespace {

Ref<StreamingChunk::TouchGrid> ReadTouchGrid(IO::IInputStream& input, const Geometry::Size3D& size) {
  constexpr int32_t kLeastColumnBytes = 4;
  // The product is taken in 64 bits, because two sides of 65,536 already overflow 32, and it is
  // demanded before the grid is allocated.
  input.Demand(int64_t{size.X} * size.Y, kLeastColumnBytes);
  auto grid = New<StreamingChunk::TouchGrid>(size.X, size.Y);
  for (auto& column : *grid) column = input.GetExtArrayNoHead<StreamingTouchLayer>();
  return grid;
}

Ref<StreamingChunk::TouchColumn> SpansOfColumn(std::vector<uint8_t>& heights, float cellSize) {
  if (heights.empty()) return nullptr;
  // Spans grow only upwards, so the heights must come in rising order.
  std::sort(heights.begin(), heights.end());
  std::vector<Ref<StreamingTouchLayer>> spans;
  for (const uint8_t z : heights) {
    const float bottom = cellSize * z;
    // A gap of up to one cell is bridged. With a cell size of 1, heights 0, 1, 3 and 6 give the
    // spans 0 to 4 and 6 to 7. The negated test also opens a new span when the cell size is NaN.
    if (spans.empty() || !(bottom - spans.back()->Upward <= cellSize)) {
      spans.emplace_back(New<StreamingTouchLayer>())->Downward = bottom;
    }
    spans.back()->Upward = cellSize + bottom;
  }
  return New<StreamingChunk::TouchColumn>(spans);
}

}  // namespace

std::string StreamingCube::ToString() const {
  return FormatText("[{0} {1} {2}]", X, Y, Z);
}

void StreamingChunk::WriteExternal(IO::IOutputStream& output) const {
  // The reader takes the number of columns from ChunkSize, so a grid of another size would shift
  // all that follows. The check comes before the first byte goes out.
  if (TouchGrids && TouchGrids->Lengths() != TouchGrid::Coordinates{ChunkSize.X, ChunkSize.Y}) {
    throw InvalidOperationError("The touch grid is not of the chunk's size");
  }
  output.PutUTF(UUID);
  output.PutF32(GridCellSize);
  output.PutStruct(ChunkSize);
  output.PutStruct(AnchorPoint);
  output.PutExtArrayNoHead(Templates);
  output.PutExtArrayNoHead(Cubes);
  output.PutBool(TouchGrids != nullptr);
  if (TouchGrids) {
    for (const auto& column : *TouchGrids) output.PutExtArrayNoHead(column);
  }
  Properties->WriteExternal(output);
}

void StreamingChunk::ReadExternal(IO::IInputStream& input) {
  UUID = input.GetUTF();
  GridCellSize = input.GetF32();
  ChunkSize = input.GetStruct<Geometry::Size3D>();
  AnchorPoint = input.GetStruct<Geometry::Vector3>();
  if (std::min({ChunkSize.X, ChunkSize.Y, ChunkSize.Z}) < 0) throw IOError("Bad chunk size : " + ChunkSize.ToString());
  Templates = input.GetExtArrayNoHead<StreamingCubeTemplate>();
  Cubes = input.GetExtArrayNoHead<StreamingCube>();
  TouchGrids = input.GetBool() ? ReadTouchGrid(input, ChunkSize) : nullptr;
  Properties->ReadExternal(input);
}

void StreamingChunk::InitTouchGrids() {
  // Without cubes an existing grid stays as it was.
  if (!Cubes || Cubes->Length() == 0) return;
  if (ChunkSize.X > kMostCells) throw ArgumentError(FormatText("Chunk X size out of 256 '{0}' ", ChunkSize.X));
  if (ChunkSize.Y > kMostCells) throw ArgumentError(FormatText("Chunk Y size out of 256 '{0}' ", ChunkSize.Y));
  TouchGrids = New<TouchGrid>(ChunkSize.X, ChunkSize.Y);
  Array2D<std::vector<uint8_t>> heights(ChunkSize.X, ChunkSize.Y);
  for (const auto& cube : *Cubes) heights(cube->X, cube->Y).push_back(cube->Z);
  // Both grids have the same sides, so walking them in step gives each column its own place.
  std::transform(heights.begin(), heights.end(), TouchGrids->begin(),
                 [&](std::vector<uint8_t>& column) { return SpansOfColumn(column, GridCellSize); });
}

}  // namespace QuarnCore::Voxel::StreamingVoxel::Data
