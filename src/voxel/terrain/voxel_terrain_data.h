#pragma once

#include <cstdint>

#include "core/collections/array.h"
#include "reflection/any.h"
#include "reflection/described.h"

namespace pugi {
class xml_document;
}

namespace QuarnCore::Voxel::Data {

// One solid span of a column.
struct VoxelNodeData : Object {
  VoxelNodeData() = default;
  VoxelNodeData(uint32_t color, float upward, float downward) : Color(color), Upward(upward), Downward(downward) {}

  uint32_t Color = 0;  // ARGB
  float Upward = 0;
  float Downward = 0;

  QUARN_DESCRIBED(VoxelNodeData);
};

// What a terrain is built from: for each cell the spans found there, in any order.
struct VoxelTerrainData : Object {
  using Column = Array<Ref<VoxelNodeData>>;
  using Columns = Array2D<Ref<Column>>;

  float GridSize = 0;
  Ref<Columns> Grids;  // a column that is none or empty is a hole

  int32_t XCount() const { return Grids->Length(0); }
  int32_t YCount() const { return Grids->Length(1); }
  void GetLength(int32_t& xcount, int32_t& ycount) const { xcount = XCount(), ycount = YCount(); }
  // A part of the grid, which shares its columns with this one.
  Ref<VoxelTerrainData> Clip(int32_t sx, int32_t sy, int32_t wc, int32_t hc) const;

  // The object form of XML, in which the exporter's "size", "voxels", "color", "upward" and "downward" serve too.
  static Ref<VoxelTerrainData> LoadFromXML(const pugi::xml_document& doc);
  // The low 8 bits of each channel.
  static uint32_t FromARGB(int32_t a, int32_t r, int32_t g, int32_t b);
  static uint32_t FromRGB(int32_t r, int32_t g, int32_t b) { return FromARGB(255, r, g, b); }

  QUARN_DESCRIBED(VoxelTerrainData);
};

}  // namespace QuarnCore::Voxel::Data
