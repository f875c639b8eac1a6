#pragma once

#include "geometry/shapes/bounding_box.h"
#include "geometry/vectors/location.h"

// Chunks: equal blocks of cells, counted from the origin in both directions. Sizes are positive.
namespace QuarnCore::Geometry::DataUtil {

// The index of the chunk that holds a cell.
constexpr Location3D CycDivChunkLocation(const Location3D& pos, const Location3D& gridSize) {
  return {CMath::CycDiv(pos.X, gridSize.X), CMath::CycDiv(pos.Y, gridSize.Y), CMath::CycDiv(pos.Z, gridSize.Z)};
}

// The first cell of the chunk that holds a cell.
constexpr Location3D AligningChunkLocation(const Location3D& ChunkSize, const Location3D& pos) {
  const Location3D chunk = CycDivChunkLocation(pos, ChunkSize);
  return {ChunkSize.X * chunk.X, ChunkSize.Y * chunk.Y, ChunkSize.Z * chunk.Z};
}

// Visits the first cell of every chunk the box touches, z fastest, until the visitor answers true; then the result is
// true. A visitor that answers nothing sees them all.
template <class Visitor>
bool FoeEachChunkLocation(const Location3D& ChunkSize, const BoundingBox& box, Visitor&& visitor) {
  const auto chunkOf = [&](const Vector3& corner) {
    const Vector3 size = ChunkSize;
    return Location3D(CMath::CycDiv(corner.X, size.X), CMath::CycDiv(corner.Y, size.Y),
                      CMath::CycDiv(corner.Z, size.Z));
  };
  const Location3D first = chunkOf(box.Min);
  const Location3D last = chunkOf(box.Max);
  for (int64_t x = first.X; x <= last.X; ++x) {
    for (int64_t y = first.Y; y <= last.Y; ++y) {
      for (int64_t z = first.Z; z <= last.Z; ++z) {
        const Location3D origin(static_cast<int32_t>(x * ChunkSize.X), static_cast<int32_t>(y * ChunkSize.Y),
                                static_cast<int32_t>(z * ChunkSize.Z));
        if constexpr (std::is_void_v<decltype(visitor(origin))>) {
          visitor(origin);
        } else if (visitor(origin)) {
          return true;
        }
      }
    }
  }
  return false;
}

// Visits a lattice of cells `slice` apart, from 0 to past the size: a size of 32 with a slice of 16 gives 0, 16 and 32.
template <class Visitor>
void FoeEachSlice(const Location3D& size, int32_t slice, Visitor&& visitor) {
  const Location3D count = CycDivChunkLocation(size, {slice, slice, slice});
  for (int32_t i = 0; i <= count.X; ++i) {
    for (int32_t j = 0; j <= count.Y; ++j) {
      for (int32_t k = 0; k <= count.Z; ++k) visitor(Location3D(i * slice, j * slice, k * slice));
    }
  }
}

}  // namespace QuarnCore::Geometry::DataUtil
