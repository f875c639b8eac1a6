#pragma once

#include "core/collections/array_list.h"
#include "io/serializable.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

// Flags.
enum class MapBlockBrushFlag : int32_t { NA = 0, Walkable = 1, Block = 2, Safe = 4 };
QUARN_DESCRIBED_ENUM(MapBlockBrushFlag);

// What each colour means that terrain is painted with, from "terrain_definition.xml".
struct TerrainDefinitionMap : IO::IExternalizable {
  struct MapBlockBrush : IO::IExternalizable {
    int32_t Value = ColorValueAttribute::COLOR_GREEN;
    MapBlockBrushFlag Flag = MapBlockBrushFlag::Walkable;
    Text Name = "";
    Text Desc = "";
    Text Tag = "";

    bool IsBlock() const;
    // The other flags stay.
    void SetIsBlock(bool value);
    std::string ToString() const;

    QUARN_RECORD(MapBlockBrush);
  };

  Ref<ArrayList<Ref<MapBlockBrush>>> Brushes;

  // With the brushes "NA", "Block" and "Safe".
  TerrainDefinitionMap();
  bool ContainsValue(int32_t value) const { return GetMapBlockBrush(value) != nullptr; }
  // The first of that colour, or none.
  Ref<MapBlockBrush> GetMapBlockBrush(int32_t value) const;

  QUARN_RECORD(TerrainDefinitionMap);
};

}  // namespace QuarnCore::GameData::Zone
