#pragma once

#include "zone/data/editor/editor_fwd.h"

// What the scene's plug-in reports back to the zone editor.
namespace QuarnCore::GameData::Zone::ZoneEditor::SceneToEditor {

struct RspEditorState : IO::IExternalizable {
  static constexpr int32_t STATE_SUCCEED = 1;

  int32_t State = STATE_SUCCEED;

  QUARN_STREAMED(RspEditorState);
};

struct RspTerrainBrushChanged : IO::IExternalizable {
  int32_t Size = 1;

  QUARN_STREAMED(RspTerrainBrushChanged);
};

struct RspOnObjectSelected : IO::IExternalizable {
  Text Name;
  bool Selected = false;

  QUARN_STREAMED(RspOnObjectSelected);
};

struct RspObjectPositionChanged : IO::IExternalizable {
  Text Name;
  float x = 0;
  float y = 0;
  float z = 0;

  QUARN_STREAMED(RspObjectPositionChanged);
};

struct RspObjectSizeChanged : IO::IExternalizable {
  Text Name;
  float x = 0;
  float y = 0;

  QUARN_STREAMED(RspObjectSizeChanged);
};

struct RspObjectDirectionChanged : IO::IExternalizable {
  Text Name;
  float dir = 0;

  QUARN_STREAMED(RspObjectDirectionChanged);
};

struct RspPointLinkChanged : IO::IExternalizable {
  Text SrcPointName;
  Text DstPointName;

  QUARN_STREAMED(RspPointLinkChanged);
};

// One cell of the terrain was painted.
struct RspZoneFlagChanged : IO::IExternalizable {
  int32_t SceneX = 0;
  int32_t SceneY = 0;
  int32_t Flag = 0;

  RspZoneFlagChanged() = default;
  RspZoneFlagChanged(int32_t x, int32_t y, int32_t flag) : SceneX(x), SceneY(y), Flag(flag) {}
  QUARN_STREAMED(RspZoneFlagChanged);
};

struct RspZoneFlagBathChanged : IO::IExternalizable {
  Ref<ArrayList<Ref<RspZoneFlagChanged>>> Flags = New<ArrayList<Ref<RspZoneFlagChanged>>>();

  // Without cells: false, the largest numbers as the minimum and the smallest as the maximum.
  bool TryGetBounds(int32_t& minX, int32_t& minY, int32_t& maxX, int32_t& maxY) const;
  QUARN_STREAMED(RspZoneFlagBathChanged);
};

// The centre of the camera's view on the ground, and its four corners.
struct RspCameraChanged : IO::IExternalizable {
  bool RefreshMiniMap = false;
  float X = 0, Y = 0;
  float X1 = 0, Y1 = 0;
  float X2 = 0, Y2 = 0;
  float X3 = 0, Y3 = 0;
  float X4 = 0, Y4 = 0;

  QUARN_STREAMED(RspCameraChanged);
};

struct RspZoneHeightMapDataChanged : IO::IExternalizable {
  Ref<Array2D<float>> HeightMapData;  // by x and y; one without cells is read as none

  QUARN_STREAMED(RspZoneHeightMapDataChanged);
};

struct RspVoxelFileChanged : IO::IExternalizable {
  Text VoxelFileName;

  QUARN_STREAMED(RspVoxelFileChanged);
};

struct RspObjectFieldChanged : IO::IExternalizable {
  Text Name;
  Text field;
  Any value;
  Any old_value;

  QUARN_STREAMED(RspObjectFieldChanged);
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor::SceneToEditor
