#pragma once

#include "core/collections/array.h"
#include "io/serializable.h"

namespace QuarnCore::GameData::Zone {

// A flat terrain: a grid of cells with one value each.
struct ZoneInfo : IO::IExternalizable {
  // What numbers alone, as in XML, may ask for.
  static constexpr int64_t kMostCells = 1 << 24;

  Ref<Array2D<int32_t>> mTerrainMatrix;  // by (x, y); none in the client's form of a scene
  int32_t mXCount = 0;
  int32_t mYCount = 0;
  int32_t mGridCellW = 0;
  int32_t mGridCellH = 0;
  int32_t mTotalTop = INT32_MAX;
  int32_t mTotalBottom = INT32_MIN;

  ZoneInfo() = default;
  // All cells are 0. A negative count, and more than kMostCells, are an ArgumentOutOfRangeError.
  ZoneInfo(int32_t xcount, int32_t ycount, int32_t gridW, int32_t gridH);

  const Ref<Array2D<int32_t>>& TerrainMatrix() const { return mTerrainMatrix; }
  int32_t XCount() const { return mXCount; }
  int32_t YCount() const { return mYCount; }
  int32_t GridCellW() const { return mGridCellW; }
  int32_t GridCellH() const { return mGridCellH; }
  int32_t TotalTop() const { return mTotalTop; }
  int32_t TotalBottom() const { return mTotalBottom; }
  int32_t TotalWidth() const { return mXCount * mGridCellW; }
  int32_t TotalHeight() const { return mYCount * mGridCellH; }

  // False, and 0, outside the grid.
  bool TryGetFlag(int32_t bx, int32_t by, int32_t& flag) const;
  // The quotients are truncated toward zero, so the first cell also covers what lies just before it.
  bool TryGetFlagByPos(float x, float y, int32_t& flag) const;
  float GetFlagByPos(float x, float y) const;

  // Reading takes as many cells as the bytes left can fill.
  QUARN_RECORD(ZoneInfo);
};

}  // namespace QuarnCore::GameData::Zone
