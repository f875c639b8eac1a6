/*
 * Declares the messages an editor sends to the plug-in that shows its scene: one to set the
 * plug-in up, one to hand over a whole scene, then smaller ones that place, rename, select or
 * remove single objects or change the view. Objects are addressed by name, so a rename carries
 * both the old and the new one. The types hold data with default values; only the terrain brush
 * adds functions, which convert its packed colour to and from floats.
 */
#pragma once

#include <array>

#include "zone/data/editor/editor_fwd.h"

// What the zone editor tells the plug-in that shows its scene.
namespace QuarnCore::GameData::Zone::ZoneEditor::EditorToScene {

struct MsgInitPlugin : IO::IExternalizable {
  Text ZoneDataFactoryName;
  Text ProjectName;
  Text FileName;
  Text ResourceDir;
  Text ResourceProperty;
  Text VoxelFileName;

  QUARN_STREAMED(MsgInitPlugin);
};

struct MsgSetScene : IO::IExternalizable {
  Text ProjectName;
  Text FileName;
  Text ResourceDir;
  Text ResourceProperty;
  Text VoxelFileName;
  int32_t ResourceOffsetX = 0;
  int32_t ResourceOffsetY = 0;
  int32_t SpaceDivSize = 0;
  Ref<ZoneInfo> Data;

  QUARN_STREAMED(MsgSetScene);
};

// These six place an object, or replace the one of its name.
struct MsgPutUnit : IO::IExternalizable {
  // The next field is itself called UnitData, so this type is written with its namespace.
  // Unqualified, the name would change its meaning within the class, which C++ does not allow.
  Ref<ZoneEditor::UnitData> Data;
  Ref<UnitInfo> UnitData;

  QUARN_STREAMED(MsgPutUnit);
};

struct MsgPutItem : IO::IExternalizable {
  Ref<ItemData> Data;
  Ref<ItemTemplate> Item;

  QUARN_STREAMED(MsgPutItem);
};

struct MsgPutPoint : IO::IExternalizable {
  Ref<PointData> Data;

  QUARN_STREAMED(MsgPutPoint);
};

struct MsgPutRegion : IO::IExternalizable {
  Ref<RegionData> Data;

  QUARN_STREAMED(MsgPutRegion);
};

struct MsgPutDecoration : IO::IExternalizable {
  Ref<DecorationData> Data;

  QUARN_STREAMED(MsgPutDecoration);
};

struct MsgPutArea : IO::IExternalizable {
  Ref<AreaData> Data;

  QUARN_STREAMED(MsgPutArea);
};

struct MsgRemoveObject : IO::IExternalizable {
  Text Name;

  QUARN_STREAMED(MsgRemoveObject);
};

struct MsgRenameObject : IO::IExternalizable {
  Text SrcName;
  Text DstName;

  QUARN_STREAMED(MsgRenameObject);
};

struct MsgSelectObject : IO::IExternalizable {
  Text Name;
  bool IsLocateCamera = false;

  QUARN_STREAMED(MsgSelectObject);
};

struct MsgShowTerrain : IO::IExternalizable {
  bool Show = false;

  QUARN_STREAMED(MsgShowTerrain);
};

struct MsgLocateCamera : IO::IExternalizable {
  float X = 0;
  float Y = 0;

  QUARN_STREAMED(MsgLocateCamera);
};

struct MsgSetTerrainBrush : IO::IExternalizable {
  enum class BrushType : int32_t { Round = 0, Rectangle = 1 };
  using Channels = std::array<float, 4>;  // each from 0 to 1

  // From the top byte down this is alpha, red, green and blue: 0x7F is 127 of 255, about half
  // opaque, and 0xFF in the third byte is full green. An alpha of 0x80 or more makes the number
  // negative, so mask after shifting right.
  int32_t ARGB = 0x7F00FF00;
  int32_t Size = 1;
  BrushType Brush = BrushType::Round;

  // Both channel orders share one array type, so the compiler will not notice a result of ToRGBA_F
  // passed to FromARGB_F.
  static Channels ToARGB_F(int32_t argb);
  static int32_t FromARGB_F(const Channels& argb);
  static Channels ToRGBA_F(int32_t argb);
  static int32_t FromRGBA_F(const Channels& rgba);
  QUARN_STREAMED(MsgSetTerrainBrush);
};
QUARN_DESCRIBED_ENUM(MsgSetTerrainBrush::BrushType);

struct MsgSetEditorMode : IO::IExternalizable {
  static constexpr int32_t MODE_OBJECT = 0;
  static constexpr int32_t MODE_TERRAIN = 1;

  // A plain int32_t, so the type does not keep out values other than the two above.
  int32_t Mode = MODE_OBJECT;

  QUARN_STREAMED(MsgSetEditorMode);
};

struct MsgEditorExit : IO::IExternalizable {
  QUARN_STREAMED(MsgEditorExit);
};

struct MsgEditorSave : IO::IExternalizable {
  QUARN_STREAMED(MsgEditorSave);
};

struct MsgSceneResArgsChanged : IO::IExternalizable {
  int32_t ResourceOffsetX = 0;
  int32_t ResourceOffsetY = 0;

  QUARN_STREAMED(MsgSceneResArgsChanged);
};

struct MsgAdjustAllObjectsPos : IO::IExternalizable {
  float OffsetX = 0;
  float OffsetY = 0;
  float OffsetZ = 0;

  QUARN_STREAMED(MsgAdjustAllObjectsPos);
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor::EditorToScene
