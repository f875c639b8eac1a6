/*
 * Turns types into the names that documents carry and such names back into types. Writing asks the
 * encoders in the order of their registration and falls back to the full name; reading asks the
 * decoders likewise, then the aliases of whole names, those of prefixes and at last the plain
 * name. The tables belong to the whole process and are used without a lock, so registration must
 * be over before several threads work with documents.
 */
#include "core/collections/hash_map.h"
#include "data/xml/converters.h"
#include "data/xml/xml_nodes.h"
#include "reflection/access/reflection_util.h"

// How documents name types.
namespace QuarnCore::Xml {
namespace {

struct Aliases {
  HashMap<std::string, std::string> prefixes;
  HashMap<std::string, std::string> names;
  std::vector<XmlSerializer::TypeEncodeAlias> encoders;
  std::vector<XmlSerializer::TypeDecodeAlias> decoders;

  Aliases() {
    // Being first in the list, it answers for arrays and generic types before an added encoder is
    // asked.
    encoders.push_back([](const Type& type, std::string& name) {
      const bool composed = type.Rank() > 0 || !type.Arguments().empty();
      if (composed) name = XmlSerializer::EncodeTypeName(type);
      return composed;
    });
    // A name that resolves as it stands ends the search here, so an alias can't redirect the name
    // of an existing type.
    decoders.push_back([](const std::string& name, const Type*& type) {
      type = XmlSerializer::DecodeTypeName(name);
      return type != nullptr;
    });
  }
};

// Made at the first call, so static initializers elsewhere can register, and never destroyed.
Aliases& Registered() {
  static Aliases& aliases = *new Aliases();
  return aliases;
}

}  // namespace

ConverterLists& Converters() {
  static ConverterLists& lists = *new ConverterLists();
  return lists;
}

void XmlSerializer::AddTypeConverter(TypeConverter func) {
  Converters().OfTypes.push_back(std::move(func));
}
void XmlSerializer::AddFieldConverter(FieldConverter func) {
  Converters().OfFields.push_back(std::move(func));
}
void XmlSerializer::AddTypeEncodeAlias(TypeEncodeAlias encode, TypeDecodeAlias decode) {
  if (encode) Registered().encoders.push_back(std::move(encode));
  if (decode) Registered().decoders.push_back(std::move(decode));
}
void XmlSerializer::SetTypeAlias(const std::string& name, const std::string& replace) {
  Registered().names.Put(name, replace);
}
void XmlSerializer::SetTypeAliasPrefix(const std::string& prefix, const std::string& replace) {
  Registered().prefixes.Put(prefix, replace);
}
void XmlSerializer::ClearTypeAlias() {
  Registered().names.Clear();
  Registered().prefixes.Clear();
}

void XmlSerializer::LoadAlias(const pugi::xml_document& doc) {
  for (const pugi::xml_node alias : doc.document_element().children()) {
    const std::string_view name = alias.name();
    const auto set = name == "SetTypeAlias"         ? &SetTypeAlias
                     : name == "SetTypeAliasPrefix" ? &SetTypeAliasPrefix
                                                    : nullptr;
    // Other elements are passed over. An incomplete alias throws, and those set before it stay.
    if (!set) continue;
    const auto key = alias.child("Key"), value = alias.child("Value");
    if (!key || !value) throw NullReferenceError(std::string(name) + " lacks its Key or Value");
    set(XmlUtil::GetXmlNodeText(key), XmlUtil::GetXmlNodeText(value));
  }
}

// Arguments are encoded by recursion, each in its own brackets: a definition D with the arguments
// A and an array of B gives D[[A],[B[]]]. An array's name ends in [] whatever its rank.
std::string XmlSerializer::EncodeTypeName(const Type& type) {
  if (type.Rank() > 0) return EncodeTypeName(type.List()->element()) + "[]";
  if (type.Arguments().empty()) return type.FullName();
  std::string name(type.DefinitionName());
  char before = '[';
  for (const Type* argument : type.Arguments()) {
    name += before + ("[" + EncodeTypeName(*argument) + "]");
    before = ',';
  }
  return name + "]";
}

// Documents come from outside: what they name must be data.
const Type* XmlSerializer::DecodeTypeName(const std::string& name) {
  return Reflection::ReflectionUtil::GetDataType(name, nullptr);
}

void XmlSerializer::SetTypeToAttribute(pugi::xml_node e, const char* name, const Type& type) {
  std::string type_name = type.FullName();
  for (const TypeEncodeAlias& encode : Registered().encoders) {
    std::string given;
    if (!encode(type, given)) continue;
    type_name = given;
    break;
  }
  e.append_attribute(name).set_value(type_name.c_str());
}

const Type* XmlSerializer::GetTypeFromAttribute(const pugi::xml_node& e, const char* name, const Type* defaultType) {
  const char* named = e.attribute(name).value();
  // pugixml gives an empty text for a missing attribute, so the caller's default stands in for it.
  if (!*named) return defaultType;
  const std::string type_name = named;
  const Type* type = nullptr;
  for (const TypeDecodeAlias& decode : Registered().decoders) {
    if (decode(type_name, type)) return type;
  }
  type = TryGetAliasType(type_name);
  return type ? type : defaultType;
}

// An alias that leads to no type doesn't end the search. With the prefix Old. replaced by New.,
// Old.Item is tried as New.Item, then under other matching prefixes, then as Old.Item.
const Type* XmlSerializer::TryGetAliasType(const std::string& name) {
  const std::string* whole = Registered().names.Find(name);
  if (const Type* type = whole ? DecodeTypeName(*whole) : nullptr) return type;
  for (const auto& [prefix, replace] : Registered().prefixes) {
    if (!name.starts_with(prefix)) continue;
    if (const Type* type = DecodeTypeName(replace + name.substr(prefix.size()))) return type;
  }
  return DecodeTypeName(name);
}

}  // namespace QuarnCore::Xml
