#pragma once

#include "geometry/vectors/vector3.h"
#include "zone/data/records/field_marks.h"
#include "zone/data/scene/scene_abilities.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

// A named thing that a designer placed on a scene.
struct SceneObjectData : WithFuncID<IO::IExternalizable> {
  Text Name;  // expected to be unique in the scene
  Text Alias;
  Text DisplayName;
  bool IsLocked = false;  // only kept
  float X = 0;
  float Y = 0;
  float Z = 0;
  float Height = 1;
  bool Enable = true;  // the zone makes a disabled flag switched off, and a unit paused
  Text SavePath;       // its folder in the editor's tree
  int32_t Color = ColorValueAttribute::COLOR_GREEN;
  Ref<Array<Text>> Attributes;  // each a key, an equals sign and a value
  Text Script;
  Text Tag;

  Geometry::Vector3 Position() const { return {X, Y, Z}; }
  void SetPosition(const Geometry::Vector3& value) { X = value.X, Y = value.Y, Z = value.Z; }
  virtual float Radius() const = 0;
  std::string ToString() const { return Name.value_or(""); }

  // A public field of the object's own class by its name. Neither fails: they give none, and false.
  Any GetObjectField(std::string_view name) const;
  bool SetObjectField(std::string_view name, const Any& value);

  // A copy of the list.
  virtual ArrayList<Ref<AbilityData>> GetAbilities() const = 0;
  // The first that is a T, or none.
  template <class T>
  Ref<T> GetAbilityOf() const {
    for (const auto& ability : GetAbilities()) {
      if (Ref<T> found = As<T>(ability)) return found;
    }
    return nullptr;
  }
  template <class T>
  bool TryGetAbilityOf(Ref<T>& ability) const {
    return (ability = GetAbilityOf<T>()) != nullptr;
  }
  // None, not an empty array, when there is no T.
  template <class T>
  Ref<Array<Ref<T>>> GetAbilitiesOf() const {
    ArrayList<Ref<T>> all;
    for (const auto& ability : GetAbilities()) {
      if (Ref<T> found = As<T>(ability)) all.Add(std::move(found));
    }
    return all.Count() > 0 ? New<Array<Ref<T>>>(all) : nullptr;
  }
  template <class T>
  bool TryGetAbilitiesOf(Ref<Array<Ref<T>>>& abilities) const {
    return (abilities = GetAbilitiesOf<T>()) != nullptr;
  }

  QUARN_STREAMED(SceneObjectData);
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
