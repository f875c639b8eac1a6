/*
 * Gives each report from the scene to its editor a class name, a message id and its fields. The
 * ids run from 0x1201 to 0x120D without a gap. Most reports leave their streaming to the
 * description, but the height map writes and reads its own data, and those two methods must stay
 * mirror images. A batch of painted cells can also work out the rectangle that encloses them.
 */
#include "zone/data/editor/scene_to_editor.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone::ZoneEditor::SceneToEditor {

QUARN_DESCRIBE_STREAMED(RspEditorState) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspEditorState", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1201));
  QUARN_FIELD(State);
}

QUARN_DESCRIBE_STREAMED(RspTerrainBrushChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspTerrainBrushChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1202));
  // Only the size is reported; the colour and shape that MsgSetTerrainBrush sets do not come back.
  QUARN_FIELD(Size);
}

QUARN_DESCRIBE_STREAMED(RspOnObjectSelected) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspOnObjectSelected", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1203));
  QUARN_FIELD(Name);
  QUARN_FIELD(Selected);
}

QUARN_DESCRIBE_STREAMED(RspObjectPositionChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspObjectPositionChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1204));
  QUARN_FIELD(Name);
  QUARN_FIELD(x);
  QUARN_FIELD(y);
  QUARN_FIELD(z);
}

QUARN_DESCRIBE_STREAMED(RspObjectSizeChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspObjectSizeChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1205));
  QUARN_FIELD(Name);
  QUARN_FIELD(x);
  QUARN_FIELD(y);
}

QUARN_DESCRIBE_STREAMED(RspObjectDirectionChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspObjectDirectionChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1206));
  QUARN_FIELD(Name);
  QUARN_FIELD(dir);
}

QUARN_DESCRIBE_STREAMED(RspPointLinkChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspPointLinkChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1207));
  QUARN_FIELD(SrcPointName);
  QUARN_FIELD(DstPointName);
}

QUARN_DESCRIBE_STREAMED(RspZoneFlagChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspZoneFlagChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1208));
  QUARN_FIELD(SceneX);
  QUARN_FIELD(SceneY);
  QUARN_FIELD(Flag);
}

QUARN_DESCRIBE_STREAMED(RspZoneFlagBathChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspZoneFlagBathChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1209));
  QUARN_FIELD(Flags, WireAs::List<WireAs::NoHead>());
}

bool RspZoneFlagBathChanged::TryGetBounds(int32_t& minX, int32_t& minY, int32_t& maxX, int32_t& maxY) const {
  // Starting at the opposite extremes lets the first cell set all four bounds. Cells (3, 7) and
  // (5, 2) give a minimum of (3, 2) and a maximum of (5, 7). Both ends are included, so the width
  // is 5 - 3 + 1 = 3.
  minX = minY = INT32_MAX;
  maxX = maxY = INT32_MIN;
  // Needs a list and cells that are not null; Flags starts as an empty list, not as null.
  for (const auto& cell : *Flags) {
    minX = std::min(minX, cell->SceneX);
    minY = std::min(minY, cell->SceneY);
    maxX = std::max(maxX, cell->SceneX);
    maxY = std::max(maxY, cell->SceneY);
  }
  return Flags->Count() > 0;
}

QUARN_DESCRIBE_STREAMED(RspCameraChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspCameraChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x120A));
  QUARN_FIELD(RefreshMiniMap);
  QUARN_FIELD(X);
  QUARN_FIELD(Y);
  QUARN_FIELD(X1);
  QUARN_FIELD(Y1);
  QUARN_FIELD(X2);
  QUARN_FIELD(Y2);
  QUARN_FIELD(X3);
  QUARN_FIELD(Y3);
  QUARN_FIELD(X4);
  QUARN_FIELD(Y4);
}

// Uses QUARN_DESCRIBE instead of the streamed variant, because WriteExternal and ReadExternal are
// written by hand below.
QUARN_DESCRIBE(RspZoneHeightMapDataChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspZoneHeightMapDataChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x120B));
  QUARN_FIELD(HeightMapData);
}

// Both sizes, then the heights row by row.
void RspZoneHeightMapDataChanged::WriteExternal(IO::IOutputStream& output) const {
  // A null map is sent as sizes 0 and 0 with no heights, which ReadExternal turns back into null.
  const int32_t width = HeightMapData ? HeightMapData->Length(0) : 0;
  const int32_t height = HeightMapData ? HeightMapData->Length(1) : 0;
  output.PutS32(width);
  output.PutS32(height);
  // With x running fastest, a map 3 wide and 2 high goes out as (0,0), (1,0), (2,0), (0,1), (1,1),
  // (2,1). ReadExternal must loop in the same order or heights land in the wrong cells.
  for (int32_t y = 0; y < height; ++y) {
    for (int32_t x = 0; x < width; ++x) output.PutF32((*HeightMapData)(x, y));
  }
}

void RspZoneHeightMapDataChanged::ReadExternal(IO::IInputStream& input) {
  const int32_t width = input.GetS32();
  const int32_t height = input.GetS32();
  // Cleared before the early return, so an object that is read into again does not keep its
  // earlier map.
  HeightMapData = nullptr;
  // No heights follow if either size is zero: a map of 5 by 0 is written as just its two sizes.
  if (width < 1 || height < 1) return;
  // The product is taken in 64 bits, since 65536 by 65536 would overflow an int32_t. This has to
  // precede New, which allocates by sizes that came from the stream.
  input.Demand(int64_t{width} * height, sizeof(float));
  HeightMapData = New<Array2D<float>>(width, height);
  for (int32_t y = 0; y < height; ++y) {
    for (int32_t x = 0; x < width; ++x) (*HeightMapData)(x, y) = input.GetF32();
  }
}

QUARN_DESCRIBE_STREAMED(RspVoxelFileChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspVoxelFileChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x120C));
  QUARN_FIELD(VoxelFileName);
}

QUARN_DESCRIBE_STREAMED(RspObjectFieldChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneToEditor.RspObjectFieldChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x120D));
  QUARN_FIELD(Name);
  // The field is named as text and both values are Any, so one message serves fields of different
  // types.
  QUARN_FIELD(field);
  QUARN_FIELD(value);
  QUARN_FIELD(old_value);
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor::SceneToEditor
