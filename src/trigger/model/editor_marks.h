#pragma once

#include <string_view>

#include "reflection/desc_attributes.h"

// What nodes and happenings tell the scene editor. Only the sentence is read by the running system.
namespace QuarnCore::EventTrigger {

// How a node reads. "{Unit}" stands for the field of that name: a node's own sentence, an operator's word, any other
// value's text. "{COLOR_KEYWORKD}", "{COLOR_CONST}" and "{COLOR_COMMENT}" stand for those colours.
struct SentenceAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "SentenceAttribute"; }
  std::string_view Format;
  constexpr explicit SentenceAttribute(std::string_view format) : Format(format) {}
};

// The editor's name for a happening that a trigger can wait for.
struct EventTriggerDescAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "EventTriggerDescAttribute"; }
  std::string_view Description;
  constexpr explicit EventTriggerDescAttribute(std::string_view description) : Description(description) {}
};

// The field names a variable whose values are those of a family of value nodes.
struct EnvironmentVarIDAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "EnvironmentVarIDAttribute"; }
  const Type& (*VarType)();
  constexpr explicit EnvironmentVarIDAttribute(const Type& (*varType)()) : VarType(varType) {}
};
struct LocalVarIDAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "LocalVarIDAttribute"; }
  const Type& (*VarType)();
  constexpr explicit LocalVarIDAttribute(const Type& (*varType)()) : VarType(varType) {}
};

// The field names a member of a class.
struct ObjectMemberNameAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "ObjectMemberNameAttribute"; }
  const Type& (*BaseOwnerType)();
  const Type& (*FieldType)();
  constexpr ObjectMemberNameAttribute(const Type& (*baseOwnerType)(), const Type& (*fieldType)())
      : BaseOwnerType(baseOwnerType), FieldType(fieldType) {}
};

// The field names another event of the same group.
struct EventIDAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "EventIDAttribute"; }
};

}  // namespace QuarnCore::EventTrigger
