/*
 * Describes the messages that the editor sends to the scene, giving each its full name, its
 * numeric type id and its fields, and converts brush colours between packed integers and float
 * channels. EditMessageFactory picks the descriptions up through the registered modules. The ids
 * begin at its E2S value, 0x1100, and have to stay below 0x1200, where the ids of the other
 * direction begin.
 */
#include "zone/data/editor/editor_to_scene.h"

#include "core/numbers/numbers.h"
#include "zone/data/messages/wire_forms.h"
#include "zone/data/scene/scene_objects.h"
#include "zone/data/scene/zone_info.h"
#include "zone/data/templates/item_template.h"
#include "zone/data/templates/unit_info.h"

namespace QuarnCore::GameData::Zone::ZoneEditor::EditorToScene {

// The quoted name is plain text, so renaming or moving the C++ type does not change it. Each id
// here belongs to one message only.
QUARN_DESCRIBE_STREAMED(MsgInitPlugin) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgInitPlugin", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1100));
  QUARN_FIELD(ZoneDataFactoryName);
  QUARN_FIELD(ProjectName);
  QUARN_FIELD(FileName);
  QUARN_FIELD(ResourceDir);
  QUARN_FIELD(ResourceProperty);
  QUARN_FIELD(VoxelFileName);
}

// Repeats the fields of MsgInitPlugin except ZoneDataFactoryName, then adds the resource offsets,
// the division size and the scene data.
QUARN_DESCRIBE_STREAMED(MsgSetScene) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgSetScene", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1101));
  QUARN_FIELD(ProjectName);
  QUARN_FIELD(FileName);
  QUARN_FIELD(ResourceDir);
  QUARN_FIELD(ResourceProperty);
  QUARN_FIELD(VoxelFileName);
  QUARN_FIELD(ResourceOffsetX);
  QUARN_FIELD(ResourceOffsetY);
  QUARN_FIELD(SpaceDivSize);
  QUARN_FIELD(Data);
}

// Carries a second record beside Data, as MsgPutItem does; the other put messages carry Data
// alone.
QUARN_DESCRIBE_STREAMED(MsgPutUnit) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgPutUnit", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1102));
  QUARN_FIELD(Data);
  QUARN_FIELD(UnitData);
}

QUARN_DESCRIBE_STREAMED(MsgPutItem) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgPutItem", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1103));
  QUARN_FIELD(Data);
  QUARN_FIELD(Item);
}

QUARN_DESCRIBE_STREAMED(MsgPutPoint) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgPutPoint", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1104));
  QUARN_FIELD(Data);
}

QUARN_DESCRIBE_STREAMED(MsgPutRegion) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgPutRegion", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1105));
  QUARN_FIELD(Data);
}

QUARN_DESCRIBE_STREAMED(MsgPutDecoration) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgPutDecoration", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1106));
  QUARN_FIELD(Data);
}

QUARN_DESCRIBE_STREAMED(MsgPutArea) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgPutArea", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1107));
  QUARN_FIELD(Data);
}

// Names the object instead of carrying its record, as renaming and selecting do.
QUARN_DESCRIBE_STREAMED(MsgRemoveObject) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgRemoveObject", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1108));
  QUARN_FIELD(Name);
}

QUARN_DESCRIBE_STREAMED(MsgRenameObject) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgRenameObject", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1109));
  QUARN_FIELD(SrcName);
  QUARN_FIELD(DstName);
}

// The ids count in hexadecimal, so 0x110A directly follows 0x1109.
QUARN_DESCRIBE_STREAMED(MsgSelectObject) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgSelectObject", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x110A));
  QUARN_FIELD(Name);
  QUARN_FIELD(IsLocateCamera);
}

QUARN_DESCRIBE_STREAMED(MsgShowTerrain) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgShowTerrain", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x110B));
  QUARN_FIELD(Show);
}

QUARN_DESCRIBE_STREAMED(MsgLocateCamera) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgLocateCamera", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x110C));
  QUARN_FIELD(X);
  QUARN_FIELD(Y);
}

// The plus sign in the name marks an enum nested in its class; the other names here use dots only.
QUARN_DESCRIBE_ENUM(MsgSetTerrainBrush::BrushType) {
  d.Enum("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgSetTerrainBrush+BrushType");
  QUARN_VALUE(Round);
  QUARN_VALUE(Rectangle);
}

QUARN_DESCRIBE_STREAMED(MsgSetTerrainBrush) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgSetTerrainBrush", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x110D));
  QUARN_FIELD(ARGB);
  QUARN_FIELD(Size);
  // The one field here that is given an explicit wire form.
  QUARN_FIELD(Brush, WireAs::Enum32());
}

QUARN_DESCRIBE_STREAMED(MsgSetEditorMode) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgSetEditorMode", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x110E));
  QUARN_FIELD(Mode);
}

// Has no fields: its type alone is the whole message, as with MsgEditorSave.
QUARN_DESCRIBE_STREAMED(MsgEditorExit) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgEditorExit", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x110F));
}

QUARN_DESCRIBE_STREAMED(MsgEditorSave) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgEditorSave", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1110));
}

// The same two offsets that MsgSetScene carries, sent without the rest of the scene.
QUARN_DESCRIBE_STREAMED(MsgSceneResArgsChanged) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgSceneResArgsChanged", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1111));
  QUARN_FIELD(ResourceOffsetX);
  QUARN_FIELD(ResourceOffsetY);
}

// The id skips 0x1112 and 0x1113. Ids are written out by hand, so a gap does not shift the others.
QUARN_DESCRIBE_STREAMED(MsgAdjustAllObjectsPos) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EditorToScene.MsgAdjustAllObjectsPos", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1114));
  QUARN_FIELD(OffsetX);
  QUARN_FIELD(OffsetY);
  QUARN_FIELD(OffsetZ);
}

// Gives alpha, red, green, blue, each from 0 to 1. The mask also drops the sign bits that the
// shift brings in when alpha is 0x80 or more. For 0x80FF4000 the channels are 128/255, 1, 64/255
// and 0, about 0.502, 1, 0.251 and 0.
MsgSetTerrainBrush::Channels MsgSetTerrainBrush::ToARGB_F(int32_t argb) {
  const auto channel = [argb](int shift) { return static_cast<float>(argb >> shift & 0xFF) / 255; };
  return {channel(24), channel(16), channel(8), channel(0)};
}

// Expects channels from 0 to 1; a larger one spills into its neighbour's bits, as 2 gives 510,
// which needs nine bits. Fractions are cut, not rounded: 0.5 gives 127.5 and so 0x7F. Full alpha
// sets the top bit, which makes the result negative.
int32_t MsgSetTerrainBrush::FromARGB_F(const Channels& argb) {
  const auto channel = [&argb](int index) { return TruncateToInt(argb[index] * 255); };
  return channel(0) << 24 | channel(1) << 16 | channel(2) << 8 | channel(3);
}

// Only the order of the floats differs from ToARGB_F; the packed integer is still ARGB.
MsgSetTerrainBrush::Channels MsgSetTerrainBrush::ToRGBA_F(int32_t argb) {
  const auto [a, r, g, b] = ToARGB_F(argb);
  return {r, g, b, a};
}

// Moves alpha back to the front, where FromARGB_F expects it: {1, 0, 0, 0.5} becomes {0.5, 1, 0,
// 0} and packs to 0x7FFF0000.
int32_t MsgSetTerrainBrush::FromRGBA_F(const Channels& rgba) {
  const auto [r, g, b, a] = rgba;
  return FromARGB_F({a, r, g, b});
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor::EditorToScene
