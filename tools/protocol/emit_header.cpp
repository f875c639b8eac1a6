#include <cctype>
#include <map>
#include <sstream>

#include "emit.h"
#include "names.h"

namespace ProtocolTool {
namespace {

// The classes that a declaration written by hand names.
void CollectNames(const Schema& schema, const std::string& text, std::set<std::string>& names) {
  std::string word;
  for (const char c : text + " ") {
    if (isalnum(static_cast<unsigned char>(c)) || c == '_') {
      word += c;
      continue;
    }
    if (schema.FindClass(word) || schema.FindEnum(word)) names.insert(word);
    word.clear();
  }
}

void DeclareUsed(const Schema& schema, const Theme& theme, std::ostream& out) {
  std::set<std::string> names = UsedNames(theme);
  for (const Class* each : theme.classes) {
    names.insert(each->name);
    for (const std::string& member : each->members) CollectNames(schema, member, names);
  }
  std::map<std::string, std::string> spaces;
  for (const std::string& name : names) {
    if (IsMessageBase(name)) continue;
    if (const Enum* item = schema.FindEnum(name)) {
      spaces[item->theme->space] += "enum class " + name + " : int32_t;\n";
    } else {
      spaces[schema.FindClass(name)->theme->space] += "struct " + name + ";\n";
    }
  }
  for (const auto& [space, text] : spaces) out << "namespace " << CppSpace(space) << " {\n" << text << "}\n";
}

std::string Starting(const Schema& schema, const Field& field) {
  const std::string& kind = field.kind.name;
  if (kind == "Bool") return field.start.empty() ? " = false" : " = " + field.start;
  if (kind == "U8" || kind == "S32" || kind == "S64" || kind == "F32" || kind == "F64") {
    return " = " + (field.start.empty() ? "0" : field.start);
  }
  if (schema.FindEnum(kind)) return "{}";
  return kind == "UTF" && !field.start.empty() ? " = " + field.start : "";
}

void WriteClass(const Schema& schema, const Class& each, std::ostream& out) {
  out << "\nstruct " << each.name << " : " << CppBase(schema, each);
  if (each.Has("snap")) out << ", ORM::IPublicSnap";
  out << " {\n";
  for (const Code& code : each.codes) {
    out << "  static constexpr int32_t " << code.name << " = " << code.value << ";\n";
  }
  for (const Field& field : each.fields) {
    out << "  " << CppType(schema, field.kind) << " " << field.name << Starting(schema, field) << ";\n";
  }
  if (!each.Has("nodefault")) out << "  " << each.name << "();\n";
  if (each.id && schema.StartsFilled(each)) out << "  explicit " << each.name << "(QuarnCore::IO::ToBeFilled);\n";
  for (const auto& constructor : each.constructors) {
    out << (constructor.size() == 1 ? "  explicit " : "  ") << each.name << "(";
    for (size_t i = 0; i < constructor.size(); ++i) {
      out << (i ? ", " : "") << CppType(schema, schema.FindField(each, constructor[i])->kind) << " " << constructor[i];
    }
    out << ");\n";
  }
  for (const std::string& member : each.members) out << "  " << member << "\n";
  if (each.Has("snap")) out << "  DateTime ExpiredUtcTime() const override { return ExpiredUtc; }\n";
  out << "  const QuarnCore::Type& RuntimeType() const override;\n"
      << "  template <class D>\n  static void Describe(D& d);\n};\n";
}

void WriteEnum(const Enum& each, std::ostream& out) {
  out << "\nenum class " << each.name << " : int32_t {\n";
  for (const auto& [name, value] : each.values) out << "  " << name << " = " << value << ",\n";
  out << "};\ntemplate <class D>\nvoid Describe(D& d, " << each.name << "*) {\n  d.Enum(\"" << each.theme->space << "."
      << each.name << "\"" << (each.serial ? ", ORM::SerializeEnumAttribute()" : "") << ");\n";
  for (const auto& [name, value] : each.values) {
    out << "  d.Value(\"" << name << "\", " << each.name << "::" << name << ");\n";
  }
  out << "}\n";
}

}  // namespace

std::string MakeHeader(const Schema& schema, const Theme& theme) {
  std::ostringstream out;
  out << "// Made from protocol/schema/" << theme.path << ".schema.\n#pragma once\n\n";
  for (const std::string& include : theme.includes) out << "#include " << include << "\n";

  std::set<std::string> headers{"protocol/record.h"};
  if (!theme.enums.empty()) headers.insert("protocol/attributes.h");
  for (const Class* each : theme.classes) {
    if (IsMessageBase(each->base)) headers.insert("net/messages/message.h");
    const Class* base = schema.FindClass(each->base);
    if (base && base->theme != &theme) headers.insert("protocol/" + base->theme->path + ".h");
  }
  for (const std::string& header : headers) out << "#include \"" << header << "\"\n";
  out << "\n";
  DeclareUsed(schema, theme, out);

  out << "\nnamespace " << CppSpace(theme.space) << " {\n";
  for (const Enum* each : theme.enums) WriteEnum(*each, out);
  for (const Class* each : theme.classes) WriteClass(schema, *each, out);
  out << "\n}  // namespace " << CppSpace(theme.space) << "\n\nnamespace QuarnCore {\n";
  for (const Enum* each : theme.enums) {
    out << "extern template const Type& TypeOf<Tabrine::Core::" << CppName(schema, each->name) << ">();\n";
  }
  for (const Class* each : theme.classes) {
    out << "extern template const Type& TypeOf<Tabrine::Core::" << CppName(schema, each->name) << ">();\n";
  }
  out << "}  // namespace QuarnCore\n";
  return out.str();
}

}  // namespace ProtocolTool
