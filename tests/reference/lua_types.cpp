/*
 * Puts the types of bound members into the words of the listing. There are two ways in: a
 * described Type, and a Parameter with its Shape, which turns to the Type where it has a
 * description. CallText and PropertyType build on both to write a whole member. Containers and
 * function types are written by recursion into their parts.
 */
#include "reference/lua_types.h"

#include "core/collections/array.h"
#include "core/text/text_utils.h"

using namespace QuarnCore;

namespace Reference {
namespace {

using Lua::Parameter;
using Lua::Shape;

std::string ClassName(const Lua::ClassInfo& info) {
  if (info.IsBound) return ScriptPath(info.Name);
  return CUtils::ReplaceAll(info.Name, "::", ".");  // of C++, for a class that scripts only hand on
}

// A description comes first, as it also names an enum; a class merely follows the word "integer".
std::string IntegerType(const Parameter& parameter) {
  if (parameter.Description) return LuaType(parameter.Description());
  return parameter.Class ? "integer " + ClassName(parameter.Class()) : "integer";
}

// What the script's function is given, then what it answers.
std::string FunctionType(const Parameter* parts) {
  // The parts are a row of parameters, a None that ends them, and then the answer. Integer, Text,
  // None, Boolean gives "function(integer, string): boolean". The answer has to be there even for
  // a function without one, as a second None, because parts[1] is read in any case.
  if (!parts) return "function";
  std::vector<std::string> given;
  for (; parts->Kind != Shape::None; ++parts) given.push_back(LuaType(*parts));
  const Parameter& answer = parts[1];
  return "function(" + JoinTexts(given, ", ") + ")" + (answer.Kind == Shape::None ? "" : ": " + LuaType(answer));
}

std::string PlainType(const Parameter& parameter) {
  switch (parameter.Kind) {
    case Shape::Any:
      return "any";
    case Shape::Boolean:
      return "boolean";
    case Shape::Integer:
      return IntegerType(parameter);
    case Shape::Number:
      return "number";
    case Shape::Text:
      return "string";
    case Shape::Object:
      return ClassName(parameter.Class());
    case Shape::Table:
      return "table";
    case Shape::Function:
    case Shape::Event:
      return FunctionType(parameter.Parts);
    case Shape::Described:
      return LuaType(parameter.Description());
    case Shape::Rest:
      return "...";
    case Shape::Out:
      return LuaType(*parameter.Parts);
    case Shape::None:
      break;
  }
  return "";
}

}  // namespace

std::string ScriptPath(std::string_view fullName) {
  return CUtils::ReplaceAll(std::string(fullName), '+', '.');
}

std::string JoinTexts(const std::vector<std::string>& texts, std::string_view separator) {
  std::string joined;
  // The separator is left out while joined is empty, so an empty text at the front leaves no
  // trace: "" and "a" give "a".
  for (const std::string& text : texts) joined += (joined.empty() ? "" : std::string(separator)) + text;
  return joined;
}

// The order of the tests matters. Whatever reaches IsPrimitive is called an integer, so bool,
// float and double are named before it, and an array of bytes is a string only because it is
// caught before the lists. Types are compared by address.
std::string LuaType(const Type& type) {
  if (&type == &TypeOf<bool>()) return "boolean";
  if (&type == &TypeOf<float>() || &type == &TypeOf<double>()) return "number";
  if (&type == &TypeOf<Array<uint8_t>>() || type.IsString()) return "string";
  if (&type == &TypeOf<const Type*>()) return "class";
  if (type.IsPrimitive()) return "integer";
  if (type.IsEnum()) return "integer " + ScriptPath(type.FullName());
  if (type.Kind() == TypeKind::Object) return "any";
  if (const MapOps* map = type.Map()) return "Map[" + LuaType(map->key()) + ", " + LuaType(map->value()) + "]";
  if (const ListOps* list = type.List()) return (list->grows() ? "List[" : "Array[") + LuaType(list->element()) + "]";
  const Lua::ClassInfo* shown = Lua::FindClass(type);
  return ScriptPath(shown ? shown->Name : type.FullName());
}

std::string LuaType(const Parameter& parameter) {
  // Only integers, numbers and texts get the "?"; other shapes that may be nil are written without
  // it.
  const bool isOptional = parameter.Nullable && (parameter.Kind == Shape::Integer || parameter.Kind == Shape::Number ||
                                                 parameter.Kind == Shape::Text);
  return PlainType(parameter) + (isOptional ? "?" : "");
}

std::string CallText(const Lua::ListedMember& member) {
  std::vector<std::string> arguments, results;
  // Results are listed in this order: the described one, the bound one, then the out parameters. A
  // method with Object, Integer and Out of Number that gives a Boolean becomes "(integer):
  // boolean, number".
  if (member.Described && member.Described->Kind() != TypeKind::Void) results.push_back(LuaType(*member.Described));
  // A constructor's result isn't written, as its line begins with the class anyway.
  const bool tells = member.Result && member.Result->Kind != Shape::None && member.Kind != Lua::Role::Constructor;
  if (tells) results.push_back(LuaType(*member.Result));
  // Without the object before it; an operator may have a number there.
  const bool hasSelf = member.Kind == Lua::Role::Method && !member.Parameters.empty() &&
                       member.Parameters[0].Kind != Shape::Rest && member.Parameters[0].Kind != Shape::Number;
  // hasSelf counts as 0 or 1 here, so subspan skips the object exactly when there is one.
  for (const Parameter& parameter : member.Parameters.subspan(hasSelf)) {
    (parameter.Kind == Shape::Out ? results : arguments).push_back(LuaType(parameter));
  }
  if (member.Kind == Lua::Role::Method && member.Parameters.empty()) arguments.push_back("...");  // not even the object
  return "(" + JoinTexts(arguments, ", ") + ")" + (results.empty() ? "" : ": " + JoinTexts(results, ", "));
}

std::string PropertyType(const Lua::ListedMember& member) {
  if (member.Described) return LuaType(*member.Described);
  if (member.Result && member.Result->Kind != Shape::None) return LuaType(*member.Result);
  return member.Parameters.empty() ? "any" : LuaType(member.Parameters.back());  // a setter's value
}

}  // namespace Reference
