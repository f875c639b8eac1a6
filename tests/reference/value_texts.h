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

// "- Name: Type = value; label (only kept)" with the value that the field has in `owner`; no value without an owner.
std::string FieldText(std::string_view name, const QuarnCore::FieldInfo& field, const QuarnCore::Any& owner);

// A line for each value of an enumeration; empty for other types.
std::string EnumValuesText(const QuarnCore::Type& type);

}  // namespace Reference
