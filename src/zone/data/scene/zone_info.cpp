/*
 * Stores, streams and looks up the cells of a flat terrain grid. Both the sized constructor and
 * ReadExternal get their cells from NewGridCells, which checks the counts before it allocates. The
 * lookups by position turn world coordinates into cell indexes and end in TryGetFlag, which does
 * the bounds check.
 */
#include "zone/data/scene/zone_info.h"

#include <algorithm>

#include "core/numbers/numbers.h"
#include "core/text/text_arg.h"
#include "io/codec/streamed.h"

namespace QuarnCore::GameData::Zone {

QUARN_DEFINE_CLONE(ZoneInfo)
QUARN_DESCRIBE(ZoneInfo) {
  d.Class("QuarnCore.GameData.Zone.ZoneInfo", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0x4001));
  QUARN_FIELD(mTerrainMatrix, IO::WireAs::Nothing());
  QUARN_FIELD(mXCount);
  QUARN_FIELD(mYCount);
  QUARN_FIELD(mGridCellW);
  QUARN_FIELD(mGridCellH);
  QUARN_FIELD(mTotalTop);
  QUARN_FIELD(mTotalBottom);
}

// The rows of a grid without columns count as cells too: whoever walks the grid passes them all.
static Ref<Array2D<int32_t>> NewGridCells(int32_t xcount, int32_t ycount, int64_t most) {
  // The product is taken in 64 bits so that it cannot wrap. With the limit of 16777216, 4096 x
  // 4096 just passes, while 0 x 20000000 counts as 20000000 and fails.
  if (xcount < 0 || ycount < 0 || int64_t{std::max(xcount, 1)} * std::max(ycount, 1) > most) {
    throw ArgumentOutOfRangeError(FormatText("Terrain grid overflow : {0} x {1}", xcount, ycount));
  }
  return New<Array2D<int32_t>>(xcount, ycount);
}

ZoneInfo::ZoneInfo(int32_t xcount, int32_t ycount, int32_t gridW, int32_t gridH)
    : mTerrainMatrix(NewGridCells(xcount, ycount, kMostCells)),
      mXCount(xcount),
      mYCount(ycount),
      mGridCellW(gridW),
      mGridCellH(gridH) {}

void ZoneInfo::WriteExternal(IO::IOutputStream& output) const {
  IO::WriteBody(output, *this);
  // Cells go out column by column: a 2 x 3 grid starts (0,0), (0,1), (0,2), (1,0). ReadExternal
  // fills the matrix in its own iteration order, so the two must agree.
  for (int32_t x = 0; x < mXCount; ++x) {
    for (int32_t y = 0; y < mYCount; ++y) output.PutS32((*mTerrainMatrix)(x, y));
  }
}

void ZoneInfo::ReadExternal(IO::IInputStream& input) {
  IO::ReadBody(input, *this);
  const bool empty = mXCount <= 0 || mYCount <= 0;
  // The bytes for the cells are demanded before the grid is allocated, so the limit below can be
  // lifted. A grid without cells has no bytes to vouch for its counts and gets ARRAY_LIMIT
  // instead.
  if (!empty) input.Demand(int64_t{mXCount} * mYCount, sizeof(int32_t));
  mTerrainMatrix = NewGridCells(mXCount, mYCount, empty ? input.ARRAY_LIMIT : INT64_MAX);
  for (int32_t& cell : *mTerrainMatrix) cell = input.GetS32();
}

bool ZoneInfo::TryGetFlag(int32_t bx, int32_t by, int32_t& flag) const {
  const bool inside = bx >= 0 && bx < mXCount && by >= 0 && by < mYCount;
  flag = inside ? (*mTerrainMatrix)(bx, by) : 0;
  return inside;
}

// With cells 10 wide, x = -5 gives -0.5 and lands in column 0, while x = -10 gives -1 and is
// outside.
bool ZoneInfo::TryGetFlagByPos(float x, float y, int32_t& flag) const {
  return TryGetFlag(TruncateToInt(x / static_cast<float>(mGridCellW)),
                    TruncateToInt(y / static_cast<float>(mGridCellH)), flag);
}

float ZoneInfo::GetFlagByPos(float x, float y) const {
  int32_t flag;
  // The result can be ignored because flag is set either way; a point outside the grid therefore
  // looks the same as a cell of 0.
  TryGetFlagByPos(x, y, flag);
  return static_cast<float>(flag);
}

}  // namespace QuarnCore::GameData::Zone
