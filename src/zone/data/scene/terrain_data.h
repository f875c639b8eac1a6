#pragma once

#include "core/function_ref.h"
#include "geometry/shapes/bounding_box.h"
#include "zone/data/scene/zone_info.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

// A scene's grid terrain. The grid itself is made from the text when it is first asked for, without a lock.
struct TerrainData : Object {
  int32_t XCount = 100;
  int32_t YCount = 100;
  int32_t GridCellW = 1;  // cell width in world units
  int32_t GridCellH = 1;
  Text TerrainTextData;         // the grid in XML: see WriteMap
  int32_t ResourceOffsetX = 0;  // only kept: offset of the scene resource, in cells
  int32_t ResourceOffsetY = 0;  // only kept
  int32_t TotalTop = INT32_MAX;
  int32_t TotalBottom = INT32_MIN;

  int32_t TotalWidth() const { return XCount * GridCellW; }
  int32_t TotalHeight() const { return YCount * GridCellH; }
  float TotalResourceOffsetX() const { return static_cast<float>(ResourceOffsetX * GridCellW); }
  float TotalResourceOffsetY() const { return static_cast<float>(ResourceOffsetY * GridCellH); }

  const Ref<ZoneInfo>& ZoneData() const;
  // With `save`, and always in the editor, the fields and the text are made anew from the grid.
  void SetTerrain(const Ref<ZoneInfo>& zonedata, bool save);
  // A new grid; for the client one without cells. A malformed text is a FormatError.
  Ref<ZoneInfo> ToZoneData(bool client) const;

  // The client's form ends before the grid.
  void WriteExternal(IO::IOutputStream& output, bool client) const;
  void ReadExternal(IO::IInputStream& input, bool client);

  // Row by row, each on a line of its own: "\n{1,2},\n{A,FF},\n". Empty without columns, none for none.
  template <class T, class Print>
  static Text WriteMap(const Ref<Array2D<T>>& map, const Print& toString) {
    if (!map) return std::nullopt;
    return WriteCells(map->Length(0), map->Length(1), [&](int32_t x, int32_t y) { return toString((*map)(x, y)); });
  }
  // A cell without a text keeps its value, and all do for an empty text.
  template <class T, class Parse>
  static void ReadMap(const Ref<Array2D<T>>& map, const Text& text, const Parse& parse) {
    if (!text || text->empty()) return;
    ReadCells(map->Length(0), map->Length(1), *text,
              [&](int32_t x, int32_t y, std::string_view cell) { (*map)(x, y) = parse(cell); });
  }

  QUARN_DESCRIBED(TerrainData);

 private:
  static std::string WriteCells(int32_t width, int32_t height, FunctionRef<std::string(int32_t, int32_t)> print);
  static void ReadCells(int32_t width, int32_t height, std::string_view text,
                        FunctionRef<void(int32_t, int32_t, std::string_view)> parse);

  mutable Ref<ZoneInfo> mZoneData;
};

// What the editor noted of the voxel world that a scene stands on. It is only kept: the world's file says what holds.
struct VoxelInfo : Object {
  int32_t VoxelXCount = 0;
  int32_t VoxelYCount = 0;
  float VoxelGridCellW = 0;
  float VoxelGridCellH = 0;
  float VoxelStepIntercept = 1;  // step height a walker can climb
  Geometry::BoundingBox VoxelBoundingBox;

  std::string ToString() const;

  QUARN_STREAMED(VoxelInfo);
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
