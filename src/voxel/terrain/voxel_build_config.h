#pragma once

#include <cstdint>
#include <string>

#include "core/collections/array.h"
#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::Voxel::Data {

// What becomes of two spans that lie too close: merged with the colour of the upper or of the lower one, merged only
// when their colours are equal, or left alone. DownSameColor leaves them alone too.
enum class VoxelCombineDirection : uint8_t { Up = 0, Down = 1, UpSameColor = 2, DownSameColor = 3, NA = 4 };
QUARN_DESCRIBED_ENUM(VoxelCombineDirection);

// The settings that a terrain was built with, and is stored with.
struct VoxelBuildConfig : Object {
  struct ColorFlag : Object {
    explicit ColorFlag(uint32_t color = 0xFF00FF00) : Color(color) {}

    uint32_t Color;  // ARGB

    std::string ToString() const;
    QUARN_DESCRIBED(ColorFlag);
  };
  using ColorFlags = Array<Ref<ColorFlag>>;

  VoxelBuildConfig();

  float VoxelMinHeight = 1;
  float VoxelMinDistance = 1;
  VoxelCombineDirection CombineDir = VoxelCombineDirection::Up;
  float StepIntercept = 1;  // the largest climb between neighbouring floors
  bool FlipY = true;
  bool ClipHorizon = false;
  float ClipHorizonAltitude = 0;
  float OverrideCellSize = 0;  // for the tool that fills the columns
  bool AllWorkable = false;
  // Both begin with the same green, so a column of one walkable span is dropped until one of them is changed.
  Ref<ColorFlags> ColorWalkable;
  Ref<ColorFlags> ColorIgnore;

  bool IsWalkableColor(uint32_t color) const;
  bool IsIgnoreColor(uint32_t color) const;

  std::string ToString() const;
  QUARN_DESCRIBED(VoxelBuildConfig);
};

}  // namespace QuarnCore::Voxel::Data
