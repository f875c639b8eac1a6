/*
 * Keeps a scene's terrain in two forms, a text of hex cells and a ZoneInfo grid, and converts
 * between them. ZoneData builds the grid from the text on first use and caches it, while
 * SetTerrain replaces the cache and can make the text anew. On the wire the fields come first and
 * the grid follows, except in the client's form, which has no cells.
 */
#include "zone/data/scene/terrain_data.h"

#include <charconv>

#include "core/text/text_utils.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

QUARN_DESCRIBE(TerrainData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.TerrainData", Base<Object>, IO::MessageTypeAttribute(0x4310), Mark::Data);
  QUARN_FIELD(XCount);
  QUARN_FIELD(YCount);
  QUARN_FIELD(GridCellW);
  QUARN_FIELD(GridCellH);
  // The text stays off the wire. The full form carries the grid instead, and ReadExternal has
  // SetTerrain print the text again from it.
  QUARN_FIELD(TerrainTextData, IO::WireAs::Nothing());
  QUARN_FIELD(ResourceOffsetX, OnlyKeptAttribute());
  QUARN_FIELD(ResourceOffsetY, OnlyKeptAttribute());
  QUARN_FIELD(TotalTop);
  QUARN_FIELD(TotalBottom);
}

QUARN_DESCRIBE_STREAMED(VoxelInfo) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.VoxelInfo", Base<Object>, IO::MessageTypeAttribute(0x4311), Mark::Data);
  QUARN_FIELD(VoxelXCount, OnlyKeptAttribute(), ReadOnlyAttribute());
  QUARN_FIELD(VoxelYCount, OnlyKeptAttribute(), ReadOnlyAttribute());
  QUARN_FIELD(VoxelGridCellW, OnlyKeptAttribute(), ReadOnlyAttribute());
  QUARN_FIELD(VoxelGridCellH, OnlyKeptAttribute(), ReadOnlyAttribute());
  QUARN_FIELD(VoxelStepIntercept, OnlyKeptAttribute(), ReadOnlyAttribute());
  QUARN_FIELD(VoxelBoundingBox, OnlyKeptAttribute(), ReadOnlyAttribute(), IO::WireAs::Image());
}

namespace {

std::string CellToHex(int32_t cell) {
  return IO::TypeCodec::IdText(cell);
}

// Parsing is unsigned so that cells with the top bit set survive: "FFFFFFFF" becomes -1, where a
// signed parse would be out of range. The digits must fill the trimmed cell, so "1G", "0x1F" and a
// cell of blanks are errors.
int32_t CellFromHex(std::string_view cell) {
  const std::string_view digits = CUtils::Trim(cell);
  const char* last = digits.data() + digits.size();
  uint32_t value = 0;
  const auto [end, error] = std::from_chars(digits.data(), last, value, 16);
  if (error != std::errc() || end != last) throw FormatError(FormatText("Not a terrain cell : {0}", cell));
  return static_cast<int32_t>(value);
}

}  // namespace

const Ref<ZoneInfo>& TerrainData::ZoneData() const {
  // Later changes to the fields or the text do not reach a grid that is already cached; SetTerrain
  // or ReadExternal replaces it.
  if (!mZoneData) mZoneData = ToZoneData(false);
  return mZoneData;
}

void TerrainData::SetTerrain(const Ref<ZoneInfo>& zonedata, bool save) {
  mZoneData = zonedata;
  // Past this point the stored form is rewritten. Without save and outside the editor, only the
  // cached grid changes and the fields and text keep their old values.
  if (!save && !TemplateManager::IsEditor) return;
  GridCellW = zonedata->GridCellW();
  GridCellH = zonedata->GridCellH();
  TotalTop = zonedata->TotalTop();
  TotalBottom = zonedata->TotalBottom();
  // Dimension 0 counts the columns and dimension 1 the rows, the same order in which ToZoneData
  // passes them to the grid.
  XCount = zonedata->TerrainMatrix()->Length(0);
  YCount = zonedata->TerrainMatrix()->Length(1);
  TerrainTextData = WriteMap(zonedata->TerrainMatrix(), &CellToHex);
}

Ref<ZoneInfo> TerrainData::ToZoneData(bool client) const {
  auto grid = client ? New<ZoneInfo>() : New<ZoneInfo>(XCount, YCount, GridCellW, GridCellH);
  grid->mXCount = XCount;
  grid->mYCount = YCount;
  grid->mGridCellW = GridCellW;
  grid->mGridCellH = GridCellH;
  grid->mTotalTop = TotalTop;
  grid->mTotalBottom = TotalBottom;
  // The new grid starts with zeros, so a cell left blank in the text ends up as 0.
  if (!client) ReadMap(grid->TerrainMatrix(), TerrainTextData, &CellFromHex);
  return grid;
}

void TerrainData::WriteExternal(IO::IOutputStream& output, bool client) const {
  IO::WriteOwnFields(output, *this);
  // This may be the first request for the grid, so a malformed text can surface here as a
  // FormatError, after the fields have been written.
  if (!client) output.PutExt(ZoneData());
}

void TerrainData::ReadExternal(IO::IInputStream& input, bool client) {
  IO::ReadOwnFields(input, *this);
  if (client) {
    mZoneData = ToZoneData(true);
    TerrainTextData = "";
  } else {
    // Saving is forced because the text did not travel: without it, a process that is not the
    // editor would keep a text that disagrees with the grid.
    SetTerrain(input.GetExt<ZoneInfo>(), true);
  }
}

std::string TerrainData::WriteCells(int32_t width, int32_t height, FunctionRef<std::string(int32_t, int32_t)> print) {
  if (width == 0) return "";  // rows without cells take no bytes on the wire, and must not take any here
  std::string text;
  for (int32_t y = 0; y < height; ++y) {
    text += "\n{";
    for (int32_t x = 0; x < width; ++x) {
      if (x > 0) text += ',';
      text += print(x, y);
    }
    // The last row gets its comma too; ReadCells passes over whatever stands between a closing
    // brace and the next opening one.
    text += "},";
  }
  return text + '\n';
}

// Walks the text by separators alone. For width 3, "{1,,3}" yields "1", an empty cell that is not
// parsed, and "3". A row of the wrong length shows up as a bad cell: "{1,2,3}" read with width 2
// gives "2,3" as its last cell, which CellFromHex rejects. Text after the last expected row is
// ignored.
void TerrainData::ReadCells(int32_t width, int32_t height, std::string_view text,
                            FunctionRef<void(int32_t, int32_t, std::string_view)> parse) {
  size_t at = 0;
  const auto upTo = [&](char separator) {
    const size_t end = text.find(separator, at);
    if (end == std::string_view::npos) throw FormatError(FormatText("The terrain text lacks a '{0}'", separator));
    // Takes the old position as the start of the piece and moves the cursor just past the
    // separator in one step.
    const size_t start = std::exchange(at, end + 1);
    return text.substr(start, end - start);
  };
  for (int32_t y = 0; y < height; ++y) {
    upTo('{');
    for (int32_t x = 0; x < width; ++x) {
      const std::string_view cell = upTo(x + 1 < width ? ',' : '}');
      if (!cell.empty()) parse(x, y, cell);
    }
  }
}

std::string VoxelInfo::ToString() const {
  return FormatText("CW={0},CH={1},Step={2}", VoxelGridCellW, VoxelGridCellH, VoxelStepIntercept);
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
