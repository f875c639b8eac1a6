/*
 * Describes the six kinds of placed objects for reflection and streaming, each on top of
 * SceneObjectData. Each has its own message type and its own Abilities field, since the element
 * type of that list differs by kind. Objects refer to one another by name and to templates by
 * number, and the attributes on those fields say which kind is meant. Angles in degrees are
 * offered as properties computed from the stored radians.
 */
#include "zone/data/scene/scene_objects.h"

#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"
#include "zone/data/templates/item_template.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

QUARN_DESCRIBE_STREAMED(UnitData) {
  using Self = UnitData;
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.UnitData", Base<SceneObjectData>, IO::MessageTypeAttribute(0x4304));
  // Passes the address of TypeOf, not its result, so this line does not itself need the type of
  // UnitInfo.
  QUARN_FIELD(UnitTemplateID, TemplateIDAttribute(&TypeOf<UnitInfo>));
  QUARN_FIELD(UnitLevel, TemplateLevelAttribute());
  QUARN_FIELD(Force);
  QUARN_FIELD(Direction);
  QUARN_FIELD(Scale, OnlyKeptAttribute());
  QUARN_FIELD(UnitTag);
  // Holds a name, not a reference: if the way point is renamed, this text has to be changed with
  // it.
  QUARN_FIELD(StartPointName, SceneObjectIDAttribute(&TypeOf<PointData>));
  QUARN_FIELD(CopyDecorationShape, SceneObjectIDAttribute(&TypeOf<DecorationData>));
  QUARN_FIELD(Abilities);
  // A view of Direction with no storage of its own: setting 180 stores about 3.1416 in Direction,
  // and reading turns that back into degrees, give or take float rounding.
  d.Property("DirectionWithAngle", &Self::DirectionWithAngle, &Self::SetDirectionWithAngle);
}

QUARN_DESCRIBE_STREAMED(ItemData) {
  using Self = ItemData;
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.ItemData", Base<SceneObjectData>, IO::MessageTypeAttribute(0x4305));
  QUARN_FIELD(ItemTemplateID, TemplateIDAttribute(&TypeOf<ItemTemplate>));
  QUARN_FIELD(Force);
  QUARN_FIELD(Direction);
  QUARN_FIELD(Abilities);
  d.Property("DirectionWithAngle", &Self::DirectionWithAngle, &Self::SetDirectionWithAngle);
}

// RECTANGLE is 0 and ROUND is 1. RegionType is marked as a 32-bit enum on the wire, so new members
// belong at the end, where they leave the existing numbers alone.
QUARN_DESCRIBE_ENUM(RegionData::Shape) {
  d.Enum("QuarnCore.GameData.Zone.ZoneEditor.RegionData+Shape");
  QUARN_VALUE(RECTANGLE);
  QUARN_VALUE(ROUND);
}

QUARN_DESCRIBE_STREAMED(RegionData) {
  using Self = RegionData;
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.RegionData", Base<SceneObjectData>, IO::MessageTypeAttribute(0x4301));
  // Selects which sizes count for Radius(): R when round, otherwise the larger of W and H, halved.
  // All three are described whatever the shape, so the unused ones keep their values.
  QUARN_FIELD(RegionType, IO::WireAs::Enum32());
  QUARN_FIELD(R);
  QUARN_FIELD(W);
  QUARN_FIELD(H);
  QUARN_FIELD(Abilities);
  d.Property("IsRound", &Self::IsRound);
}

QUARN_DESCRIBE_STREAMED(PointData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.PointData", Base<SceneObjectData>, IO::MessageTypeAttribute(0x4302));
  QUARN_FIELD(IsPathAnchor, OnlyKeptAttribute());
  // Neighbours are listed by the names of other way points. The link is one-way as stored: A
  // naming B does not put A into B's list.
  QUARN_FIELD(NextNames, NotNullAttribute(), SceneObjectIDAttribute(&TypeOf<PointData>));
  QUARN_FIELD(Abilities);
}

QUARN_DESCRIBE_ENUM(DecorationData::Shape) {
  d.Enum("QuarnCore.GameData.Zone.ZoneEditor.DecorationData+Shape");
  QUARN_VALUE(RECTANGLE);
  QUARN_VALUE(ROUND);
  QUARN_VALUE(STRIP);
}

QUARN_DESCRIBE_STREAMED(DecorationData) {
  using Self = DecorationData;
  // Here too the wire order departs from the field list: AnimName goes before Direction on the
  // wire and after it below. The two lists name the same fields, so a field added to one needs its
  // place in the other.
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.DecorationData", Base<SceneObjectData>, IO::MessageTypeAttribute(0x4303),
          IO::WireOrder(IO::In(IO::WireAs::Enum32(), &Self::RegionType), &Self::R, &Self::W, &Self::H,
                        &Self::StripDirection, &Self::Blockable, &Self::BlockValue, &Self::GridSizeW, &Self::GridSizeH,
                        &Self::ResourceID, &Self::ResourceID_Enabled, &Self::ResourceID_Disabled, &Self::AnimName,
                        &Self::Direction, &Self::Scale, &Self::SoundAmbient, &Self::Abilities));
  QUARN_FIELD(RegionType, IO::WireAs::Enum32());
  QUARN_FIELD(R);
  QUARN_FIELD(W);
  QUARN_FIELD(H);
  QUARN_FIELD(StripDirection);
  QUARN_FIELD(Blockable);
  QUARN_FIELD(BlockValue, ColorValueAttribute());
  QUARN_FIELD(GridSizeW);
  QUARN_FIELD(GridSizeH);
  QUARN_FIELD(ResourceID, OnlyKeptAttribute(), ResourceIDAttribute());
  QUARN_FIELD(ResourceID_Enabled, OnlyKeptAttribute(), ResourceIDAttribute());
  QUARN_FIELD(ResourceID_Disabled, OnlyKeptAttribute(), ResourceIDAttribute());
  QUARN_FIELD(Direction);
  QUARN_FIELD(AnimName, OnlyKeptAttribute());
  QUARN_FIELD(Scale, OnlyKeptAttribute());
  QUARN_FIELD(SoundAmbient, OnlyKeptAttribute(), ResourceIDAttribute());
  QUARN_FIELD(Abilities);
  d.Property("IsRound", &Self::IsRound);
  // True for STRIP alone, the shape that StripDirection is meant for.
  d.Property("IsShapDirectionality", &Self::IsShapDirectionality);
  d.Property("DirectionWithAngle", &Self::DirectionWithAngle, &Self::SetDirectionWithAngle);
  // Separate from DirectionWithAngle: this one turns the strip itself, the other the effects.
  d.Property("StripDirectionWithAngle", &Self::StripDirectionWithAngle, &Self::SetStripDirectionWithAngle);
}

QUARN_DESCRIBE_STREAMED(AreaData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.AreaData", Base<SceneObjectData>, IO::MessageTypeAttribute(0x4306));
  // Carried along with the area but marked as only kept, unlike the Force of units and items.
  QUARN_FIELD(Force, OnlyKeptAttribute());
  QUARN_FIELD(W);
  QUARN_FIELD(H);
  QUARN_FIELD(Abilities);
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
