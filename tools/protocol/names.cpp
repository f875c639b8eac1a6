#include "names.h"

#include <map>

namespace ProtocolTool {

namespace {

const std::map<std::string, std::string> kScalars{
    {"Bool", "bool"},  {"U8", "uint8_t"}, {"S32", "int32_t"},       {"S64", "int64_t"},       {"F32", "float"},
    {"F64", "double"}, {"UTF", "Text"},   {"DateTime", "DateTime"}, {"TimeSpan", "TimeSpan"}, {"Any", "Any"},
};

void Collect(const Kind& kind, std::set<std::string>& names) {
  if (kind.args.empty() && !kScalars.count(kind.name)) names.insert(kind.name);
  for (const Kind& arg : kind.args) Collect(arg, names);
}

}  // namespace

std::string CppSpace(const std::string& space) {
  std::string out;
  for (const char c : space) out += c == '.' ? "::" : std::string(1, c);
  return out;
}

std::string CppName(const Schema& schema, const std::string& name) {
  if (IsMessageBase(name)) return "QuarnCore::Protocol::" + name;
  const Class* found = schema.FindClass(name);
  const std::string& space = (found ? found->theme : schema.FindEnum(name)->theme)->space;
  constexpr std::string_view root = "Tabrine.Core.";
  return (space.starts_with(root) ? CppSpace(space.substr(root.size())) : "::" + CppSpace(space)) + "::" + name;
}

std::string CppBase(const Schema& schema, const Class& each) {
  if (!each.base.empty()) return CppName(schema, each.base);
  return each.id ? "ISerializable" : "Object";
}

std::string CppType(const Schema& schema, const Kind& kind, bool isKey) {
  if (isKey && kind.name == "UTF") return "std::string";
  if (const auto found = kScalars.find(kind.name); found != kScalars.end()) return found->second;
  if (kind.name == "List") return "Ref<ArrayList<" + CppType(schema, kind.args[0]) + ">>";
  if (kind.name == "Array") return "Ref<Array<" + CppType(schema, kind.args[0]) + ">>";
  if (kind.name == "Map") {
    return "Ref<HashMap<" + CppType(schema, kind.args[0], true) + ", " + CppType(schema, kind.args[1]) + ">>";
  }
  const std::string name = CppName(schema, kind.name);
  return schema.FindEnum(kind.name) ? name : "Ref<" + name + ">";
}

std::set<std::string> UsedNames(const Theme& theme) {
  std::set<std::string> names;
  for (const Class* each : theme.classes) {
    for (const Field& field : each->fields) Collect(field.kind, names);
  }
  return names;
}

}  // namespace ProtocolTool
