#pragma once

#include <string>

#include "reflection/type.h"

// How the listings spell types and values.
namespace Reference {

// Without its namespace, and with its arguments: "IntegerValue+VALUE", "ArrayList[Int32]". Markdown hides what stands
// between angle brackets.
std::string TypeText(const QuarnCore::Type& type);

// A text between quotes, a list between brackets. An object is its class, with those fields that differ from a new
// object of that class: "LaunchEffect(Name: "hit")". A field that is the only one is always there:
// "RealValue+VALUE(5)".
std::string ValueText(const QuarnCore::Any& value);

// What a name doesn't tell, as " -- remark"; empty for most. A member's has its class in front: "UnitInfo.IsMoveable".
std::string RemarkOn(std::string_view name);

// "- Name: Type = value; label (only kept) -- remark" with the value that the field has in `owner`, if there is one.
std::string FieldText(std::string_view name, const QuarnCore::FieldInfo& field, const QuarnCore::Any& owner);

// A line for each value of an enumeration; empty for other types.
std::string EnumValuesText(const QuarnCore::Type& type);

}  // namespace Reference
