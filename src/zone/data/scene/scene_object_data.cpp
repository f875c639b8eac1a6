/*
 * Describes what all placed objects have in common, and reads or writes their fields by name
 * through reflection. The description fixes both the stream layout and the names under which
 * fields can be looked up.
 */
#include "zone/data/scene/scene_object_data.h"

#include "reflection/access/property_util.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

QUARN_DESCRIBE_STREAMED(SceneObjectData) {
  using Self = SceneObjectData;
  // The wire order is spelled out because it differs from the field list: Enable follows
  // Attributes here but Height below. FuncID goes last, in a form of its own.
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneObjectData", Base<IO::IExternalizable>, TableClassAttribute("Name"),
          Implements<FuncData::IFuncData>,
          IO::WireOrder(&Self::Name, &Self::Alias, &Self::DisplayName, &Self::IsLocked, &Self::X, &Self::Y, &Self::Z,
                        &Self::Height, &Self::SavePath, &Self::Color, &Self::Attributes, &Self::Enable, &Self::Script,
                        &Self::Tag, IO::In(FuncIDForm(), &Self::FuncID)));
  // The declared base skips WithFuncID, so the field from that layer is described here.
  DescribeFuncID<Self>(d);
  QUARN_FIELD(Name);
  QUARN_FIELD(Alias, LocalizationTextAttribute());
  QUARN_FIELD(DisplayName, LocalizationTextAttribute());
  QUARN_FIELD(IsLocked, OnlyKeptAttribute());
  QUARN_FIELD(X);
  QUARN_FIELD(Y);
  QUARN_FIELD(Z);
  QUARN_FIELD(Height);
  QUARN_FIELD(Enable);
  QUARN_FIELD(SavePath);
  QUARN_FIELD(Color, ColorValueAttribute());
  QUARN_FIELD(Attributes);
  QUARN_FIELD(Script, SceneScriptIDAttribute());
  QUARN_FIELD(Tag);
  d.Property("Position", &Self::Position, &Self::SetPosition);
  // Has no setter and depends on the kind: a rectangular region with W 10 and H 6 gives 5, half
  // the longer side.
  d.Property("Radius", &Self::Radius);
}

// Looks in the run-time class, so "UnitLevel" is found on a UnitData even through a base
// reference. An unknown name gives an empty Any.
Any SceneObjectData::GetObjectField(std::string_view name) const {
  const FieldInfo* field = Reflection::PropertyUtil::GetField(RuntimeType(), name);
  return field ? field->GetValue(static_cast<const Object*>(this)) : Any();
}

bool SceneObjectData::SetObjectField(std::string_view name, const Any& value) {
  const FieldInfo* field = Reflection::PropertyUtil::GetField(RuntimeType(), name);
  if (!field) return false;
  // An Exception thrown while setting becomes false, so the caller cannot tell a refused value
  // from an unknown name.
  try {
    field->SetValue(static_cast<Object*>(this), value);
    return true;
  } catch (const Exception&) {
    return false;
  }
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
