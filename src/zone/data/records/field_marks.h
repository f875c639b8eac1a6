#pragma once

#include <cstdint>

#include "reflection/any.h"
#include "reflection/attribute.h"

// What a field of a template, a scene or a trigger node refers to. The editor picks its input by these marks.
namespace QuarnCore::GameData::Zone {

// The id of a template: `TemplateIDAttribute(&TypeOf<UnitInfo>)`.
struct TemplateIDAttribute : Attribute {
  constexpr explicit TemplateIDAttribute(const Type& (*type)()) : TemplateType(type) {}
  constexpr std::string_view AttributeName() const override { return "TemplateIDAttribute"; }

  const Type& (*TemplateType)();
};

// Several such ids.
struct TemplatesIDAttribute : Attribute {
  constexpr explicit TemplatesIDAttribute(const Type& (*type)()) : TemplateType(type) {}
  constexpr std::string_view AttributeName() const override { return "TemplatesIDAttribute"; }

  const Type& (*TemplateType)();
};

// A level. A zone gives its scene's DefaultUnitLevel to those that hold 0.
struct TemplateLevelAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "TemplateLevelAttribute"; }
};

// Stored and sent, but read by no code of this system.
struct OnlyKeptAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "OnlyKeptAttribute"; }
};

// The name of a model, an effect or a sound.
struct ResourceIDAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "ResourceIDAttribute"; }
};

// The name of a scene object of that class.
struct SceneObjectIDAttribute : Attribute {
  constexpr explicit SceneObjectIDAttribute(const Type& (*type)()) : ObjectType(type) {}
  constexpr std::string_view AttributeName() const override { return "SceneObjectIDAttribute"; }

  const Type& (*ObjectType)();
};

// The name that a unit gets when it joins the zone later: to others a scene object, though the scene doesn't hold it.
struct NewUnitNameAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "NewUnitNameAttribute"; }
};

// The name of one of the scene's events.
struct SceneEventIDAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "SceneEventIDAttribute"; }
};

// The name of one of a unit's events.
struct UnitEventIDAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "UnitEventIDAttribute"; }
};

// The name of a scene script.
struct SceneScriptIDAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "SceneScriptIDAttribute"; }
};

// The identifier of a quest.
struct QuestIDAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "QuestIDAttribute"; }
};

// A colour as ARGB, alpha in the highest byte.
struct ColorValueAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "ColorValueAttribute"; }

  static constexpr int32_t COLOR_GREEN = static_cast<int32_t>(0xFF00FF00);
  static constexpr int32_t COLOR_LIGHT_GREEN = static_cast<int32_t>(0xFF80FF80);
  static constexpr int32_t COLOR_DARK_GRAY = static_cast<int32_t>(0xFF404040);
  static constexpr int32_t COLOR_RED = static_cast<int32_t>(0xFFFF0000);
  static constexpr int32_t COLOR_LIGHT_BLUE = static_cast<int32_t>(0xFF8080FF);
  static constexpr int32_t COLOR_YELLOW = static_cast<int32_t>(0xFFFFFF00);
  static constexpr int32_t COLOR_OLIVE = static_cast<int32_t>(0xFF808000);
  static constexpr int32_t COLOR_BLUE = static_cast<int32_t>(0xFF0000FF);

  // Components are clamped to 0..255, real ones to 0..1.
  static int32_t FromARGB(int32_t a, int32_t r, int32_t g, int32_t b);
  static int32_t FromARGB(float a, float r, float g, float b);
};

}  // namespace QuarnCore::GameData::Zone
