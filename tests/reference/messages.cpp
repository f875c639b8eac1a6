/*
 * Lists the enums and the serializable classes of the assembly "Tabrine.Core", one line each,
 * under a heading for each namespace. The namespaces are sorted by the map, and the types within
 * one keep the order of the assembly.
 */
#include <map>

#include "io/serializable.h"
#include "protocol/attributes.h"
#include "protocol/serializer.h"
#include "reference/lua_types.h"
#include "reference/script_listings.h"
#include "reference/value_texts.h"
#include "reflection/access/reflection_util.h"

using namespace QuarnCore;

namespace Reference {
namespace {

// A request may read "- N.Ask 17: Base -> Answer { Kind = 5 }": type number, base, response and
// members. Each part is left out if there is none, and a type number of 0 counts as none.
std::string ClassLine(const Type& type, const Tabrine::Core::Serializer& wire) {
  std::string line = "- " + type.FullName();
  if (const int32_t number = wire.GetTypeID(type)) line += " " + std::to_string(number);
  if (const Type* base = type.BaseType(); base && base != &TypeOf<Object>()) line += ": " + std::string(base->Name());
  if (const auto* request = FindAttribute<Tabrine::Core::Protocol::RequestMsgAttribute>(type.OwnMarks())) {
    line += " -> " + std::string(request->responseMsgType().Name());
  }
  std::vector<std::string> members;
  // Only the class's own fields; inherited ones are found at the base that the line names.
  for (const FieldInfo& field : type.OwnFields()) {
    // A constant belongs to no object, so its value is read with a null address.
    members.push_back(std::string(field.Name) + (field.IsConstant ? " = " + ValueText(field.GetValue(nullptr))
                                                                  : ": " + TypeText(field.FieldType())));
    if (field.Get<Mark::NotWrittenType>()) members.back() += ", never sent";
  }
  return line + (members.empty() ? "" : " { " + JoinTexts(members, "; ") + " }") + "\n";
}

std::string EnumLine(const Type& type) {
  std::vector<std::string> values;
  for (const EnumValueInfo& value : type.EnumValues()) {
    values.push_back(std::string(value.Name) + " = " + std::to_string(value.Value));
  }
  return "- enum " + type.FullName() + " { " + JoinTexts(values, "; ") + " }\n";
}

}  // namespace

std::string Messages() {
  const Tabrine::Core::Serializer wire;
  std::map<std::string, std::string> groups;
  for (const auto& typeOf : Reflection::ReflectionUtil::ExistAssembly("Tabrine.Core")->Types) {
    const Type& type = typeOf();
    // This makes a group even for a type that adds no line, which is why empty groups are skipped
    // below.
    std::string& group = groups[std::string(type.Namespace())];
    if (type.IsEnum()) group += EnumLine(type);
    if (TypeOf<IO::ISerializable>().Accepts(type)) group += ClassLine(type, wire);
  }
  std::string text;
  for (const auto& [name, lines] : groups) {
    if (!lines.empty()) text += "\n## Messages and records of " + name + "\n" + lines;
  }
  return text;
}

}  // namespace Reference
