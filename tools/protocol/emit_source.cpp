#include <algorithm>
#include <sstream>

#include "emit.h"
#include "names.h"

namespace ProtocolTool {
namespace {

// Ids in this range follow the module plan; their classes also declare the id themselves.
bool IsModuleId(int32_t id) {
  return id > 139264 && id <= 348161;
}

std::string ClassMarks(const Schema& schema, const Class& each) {
  std::string out = each.base.empty() && each.id ? ", Mark::Data" : "";
  if (each.id && IsModuleId(*each.id)) out += ", IO::MessageTypeAttribute(" + std::to_string(*each.id) + ")";
  if (each.Has("stored") || each.Has("stored-type")) out += ", QuarnCore::ORM::PersistTypeAttribute()";
  if (each.Has("object")) out += ", Implements<QuarnCore::ORM::IObjectMapping>";
  if (each.Has("struct")) out += ", Implements<QuarnCore::ORM::IStructMapping>";
  if (each.Has("snap")) out += ", Implements<ORM::IPublicSnap>";
  if (!each.answer.empty()) {
    const auto flag = [](bool on) { return on ? ", true" : ", false"; };
    out += ", Protocol::RequestMsgAttribute(&TypeOf<" + CppName(schema, each.answer) + ">";
    out += std::string(flag(!each.Has("nodispatch"))) + flag(each.Has("async")) + flag(!each.Has("nospread")) + ")";
  }
  if (each.Has("errormsg")) out += ", Protocol::ResponseMsgAttribute(true)";
  if (each.Has("connector")) {
    out += ", Implements<Protocol::Client::IConnectorProtocol>";
  } else if (each.Has("session")) {
    out += ", Implements<Protocol::Client::ISessionProtocol>";
  } else if (schema.IsMessage(each) && !each.Has("unmarked") && each.theme->space.ends_with(".Client")) {
    out += ", Implements<Protocol::Client::ILogicProtocol>";
  }
  return out;
}

std::string FieldMarks(const Class& owner, const Field& field) {
  bool saved = owner.Has("stored") || owner.Has("stored-fields");
  std::string out;
  for (const std::string& mark : field.marks) {
    if (mark == "saved") saved = true;
    if (mark == "unsaved") saved = false;
    if (mark == "unwritten") out += ", Mark::NotWritten";
    if (mark == "secret") out += ", Mark::Secret";
    if (mark == "obsolete") out += ", ORM::ObsoleteAttribute()";
    if (mark.starts_with("sync ")) {
      out += std::string(", ORM::SyncClientData") + (field.kind.name == "S64" ? "64" : "") +
             "Attribute(Protocol::Client::SyncClientRoleDataType::" + mark.substr(5) + ")";
    }
    if (mark == "key") {
      saved = false;
      out += ", QuarnCore::ORM::PersistFieldAttribute(QuarnCore::ORM::PersistStrategy::Primary)";
    }
  }
  if (saved) out += ", QuarnCore::ORM::PersistFieldAttribute(QuarnCore::ORM::PersistStrategy::CacheInMemory)";
  return out;
}

void WriteConstructors(const Schema& schema, const Class& each, std::ostream& out) {
  std::string starts;
  for (const Field& field : each.fields) {
    if (field.start != "empty" && !field.start.starts_with("new")) continue;
    std::string type = CppType(schema, field.kind);  // Ref<...>
    type = type.substr(4, type.size() - 5);
    starts += (starts.empty() ? " : " : ", ") + field.name + "(New<" + type + ">(" + field.StartLength() + "))";
  }
  if (!each.Has("nodefault")) out << each.name << "::" << each.name << "()" << starts << " {}\n";
  if (each.id && schema.StartsFilled(each)) {
    const Class* base = schema.FindClass(each.base);
    out << each.name << "::" << each.name
        << (base && schema.StartsFilled(*base) ? "(IO::ToBeFilled fill) : " + each.base + "(fill) {}\n"
                                               : "(IO::ToBeFilled) {}\n");
  }
  for (const auto& constructor : each.constructors) {
    out << each.name << "::" << each.name << "(";
    for (size_t i = 0; i < constructor.size(); ++i) {
      out << (i ? ", " : "") << CppType(schema, schema.FindField(each, constructor[i])->kind) << " " << constructor[i];
    }
    out << ") : " << each.name << "() {\n";
    for (const std::string& name : constructor) out << "  this->" << name << " = std::move(" << name << ");\n";
    out << "}\n";
  }
}

void WriteClass(const Schema& schema, const Class& each, std::ostream& out) {
  out << "\n";
  WriteConstructors(schema, each, out);
  out << "const Type& " << each.name << "::RuntimeType() const { return TypeOf<" << each.name
      << ">(); }\n"
      // Each visitor is run from one place, and only there does the compiler see through it.
      << "template <class D>\n[[gnu::always_inline]] inline void " << each.name << "::Describe(D& d) {\n"
      << "  d.Class(\"" << each.theme->space << "." << each.name << "\", Base<" << CppBase(schema, each) << ">"
      << ClassMarks(schema, each) << ");\n";
  for (const Code& code : each.codes) {
    out << "  d.Constant(\"" << code.name << "\", &" << each.name << "::" << code.name << ", MessageCodeAttribute(\""
        << code.text << "\"));\n";
  }
  for (const Field& field : each.fields) {
    out << "  d.Field(\"" << field.name << "\", &" << each.name << "::" << field.name << FieldMarks(each, field)
        << ");\n";
  }
  if (each.Has("snap")) out << "  d.Property(\"ExpiredUtcTime\", &" << each.name << "::ExpiredUtcTime);\n";
  out << "}\n";
}

// "client/guild" has its rows in client_guild.
std::string RowsName(const Theme& theme) {
  std::string name = theme.path;
  std::replace(name.begin(), name.end(), '/', '_');
  return name;
}

// The function that lists a theme's types.
std::string TypesName(const Theme& theme) {
  return "add_" + RowsName(theme);
}

}  // namespace

std::string MakeSource(const Schema& schema, const Theme& theme) {
  std::ostringstream out;
  out << "// Made from protocol/schema/" << theme.path << ".schema.\n#include \"protocol/" << theme.path << ".h\"\n\n";
  std::set<std::string> headers{"net/messages/message_code_attribute.h", "protocol/attributes.h",
                                "io/codec/wire_codec.h"};
  const auto need = [&](const std::string& name) {
    if (IsMessageBase(name)) {
      headers.insert("net/messages/message.h");
    } else {
      const Class* found = schema.FindClass(name);
      const Theme* home = found ? found->theme : schema.FindEnum(name)->theme;
      if (home != &theme) headers.insert("protocol/" + home->path + ".h");
    }
  };
  for (const std::string& name : UsedNames(theme)) need(name);
  for (const Class* each : theme.classes) {
    if (!each->answer.empty()) need(each->answer);
    for (const Field& field : each->fields) {
      for (const std::string& mark : field.marks) {
        if (mark.starts_with("sync ")) need("SyncClientRoleDataType");
      }
    }
  }
  for (const std::string& header : headers) out << "#include \"" << header << "\"\n";

  std::set<std::string> foreign, bases;
  for (const Class* each : theme.classes) {
    const Class* base = schema.FindClass(each->base);
    if (each->id && (IsMessageBase(each->base) || (base && base->theme != &theme))) {
      foreign.insert("::" + (base ? "Tabrine::Core::" + CppName(schema, each->base) : CppName(schema, each->base)));
    }
  }
  for (const Class* each : schema.Bases()) {
    if (each->theme == &theme) bases.insert("Tabrine::Core::" + CppName(schema, each->name));
  }
  // Files are compiled together, and a codec can't be declared as external once it has been made.
  const auto codec = [&](std::string_view how, const std::set<std::string>& names) {
    if (names.empty()) return;
    out << "\nnamespace QuarnCore::IO {\n";
    for (const std::string& name : names) {
      const std::string made = "QUARN_HAS_CODEC_OF_" + name.substr(name.rfind(':') + 1);
      out << (how.empty() ? "#define " : "#ifndef ") << made << "\n";
      out << how << "template void WriteFields<" << name << ">(IOutputStream&, const " << name << "&);\n"
          << how << "template void ReadFields<" << name << ">(IInputStream&, " << name << "&);\n"
          << how << "template void CopyFields<" << name << ">(const IExternalizableFactory&, const " << name << "&, "
          << name << "&);\n"
          << (how.empty() ? "" : "#endif\n");
    }
    out << "}  // namespace QuarnCore::IO\n";
  };
  codec("extern ", foreign);

  out << "\nnamespace " << CppSpace(theme.space)
      << " {\n\nusing namespace QuarnCore;\nusing QuarnCore::Protocol::MessageCodeAttribute;\n";
  for (const Class* each : theme.classes) WriteClass(schema, *each, out);
  out << "\n}  // namespace " << CppSpace(theme.space) << "\n\nnamespace QuarnCore {\n";
  for (const Enum* each : theme.enums) {
    out << "template const Type& TypeOf<Tabrine::Core::" << CppName(schema, each->name) << ">();\n";
  }
  for (const Class* each : theme.classes) {
    out << "template const Type& TypeOf<Tabrine::Core::" << CppName(schema, each->name) << ">();\n";
  }
  out << "}  // namespace QuarnCore\n";
  codec("", bases);

  out << "\nnamespace Tabrine::Core::Codec {\n\nvoid " << TypesName(theme) << "(QuarnCore::Module& module) {\n"
      << "  module.Types.insert(module.Types.end(), {\n";
  for (const Enum* each : theme.enums) out << "      &QuarnCore::TypeOf<" << CppName(schema, each->name) << ">,\n";
  for (const Class* each : theme.classes) out << "      &QuarnCore::TypeOf<" << CppName(schema, each->name) << ">,\n";
  out << "  });\n}\n\n}  // namespace Tabrine::Core::Codec\n";

  std::string rows;
  for (const Class* each : theme.classes) {
    if (each->id) rows += "    CodecOf<" + CppName(schema, each->name) + ">(" + std::to_string(*each->id) + "),\n";
  }
  if (!rows.empty()) {
    out << "\nnamespace Tabrine::Core::Codec {\n\nusing QuarnCore::IO::CodecOf;\n"
        << "constexpr QuarnCore::IO::CodecRow " << RowsName(theme) << "_rows[] = {\n"
        << rows << "};\nextern constinit const QuarnCore::IO::CodecTable " << RowsName(theme) << " = "
        << RowsName(theme) << "_rows;\n\n}  // namespace Tabrine::Core::Codec\n";
  }
  return out.str();
}

std::string MakeRegistry(const Schema& schema) {
  std::ostringstream out;
  out << "// Made from protocol/schema.\n#include \"protocol/codec_tables.h\"\n\nnamespace Tabrine::Core::Codec {\n\n";
  std::string names, calls;
  for (const Theme& theme : schema.Themes()) {
    out << "void " << TypesName(theme) << "(QuarnCore::Module& module);\n";
    calls += "  " + TypesName(theme) + "(module);\n";
    const auto travels = [](const Class* each) { return each->id.has_value(); };
    if (std::none_of(theme.classes.begin(), theme.classes.end(), travels)) continue;
    out << "extern const QuarnCore::IO::CodecTable " << RowsName(theme) << ";\n";
    names += "    " + RowsName(theme) + ",\n";
  }
  out << "\nstd::vector<QuarnCore::IO::CodecTable> Tables() {\n  return {\n"
      << names << "  };\n}\n\nvoid AddTypes(QuarnCore::Module& module) {\n"
      << calls << "}\n\n}  // namespace Tabrine::Core::Codec\n";
  return out.str();
}

}  // namespace ProtocolTool
