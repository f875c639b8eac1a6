/*
 * Converts editor messages to Base64 text and back, through XML or the binary codec as UseXML
 * says. Both forms rely on EditMessageFactory: the binary one through the shared pool, the XML one
 * by checking the named type against the registry.
 */
#include "zone/data/editor/editor_message_decoder.h"

#include <pugixml.hpp>

#include "core/text/base64.h"
#include "core/text/encoding.h"
#include "data/xml/xml_serializer.h"
#include "data/xml/xml_util.h"
#include "zone/data/editor/edit_message_factory.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

IO::IOStreamPool& EditorMessageDecoder::Codec() {
  static auto& codec = *new IO::IOStreamPool(*new EditMessageFactory, false);  // used until the last thread is gone
  return codec;
}

std::string EditorMessageDecoder::EncodeMessage(const Ref<Object>& msg) {
  if (UseXML) return CUtils::ToBase64(Xml::XmlUtil::ToXmlString(*Xml::XmlUtil::ObjectToXml(msg), {.Indent = false}));
  return CUtils::BinToBase64(*EncodeMessageBinary(msg));
}

Ref<Object> EditorMessageDecoder::DecodeMessage(std::string_view text) {
  // The text is not examined to find its form, so sender and receiver must have the same UseXML
  // setting.
  if (!UseXML) return DecodeMessageBinary(New<IO::ByteArray>(CUtils::Base64ToBin(text)));
  const IO::IExternalizableFactory& registry = Codec().Factory();
  const Xml::XmlDocument document = Xml::XmlUtil::FromString(CUtils::FromBase64(text));
  const pugi::xml_node root = document->document_element();
  const Type* type = Xml::XmlSerializer::GetTypeFromAttribute(root, "type", nullptr);
  // Finding the type by reflection is not enough: the registry must give the very same type for
  // its full name. This runs before any object is built from the XML.
  if (!type || registry.GetTypeByName(type->FullName()) != type) {
    throw IOError(std::string("Can Not Resolve Type Name : ") + root.attribute("type").value());
  }
  return Xml::XmlUtil::XmlToObject(*type, *document).As<Ref<Object>>();
}

Ref<IO::ByteArray> EditorMessageDecoder::EncodeMessageBinary(const Ref<Object>& msg) {
  return Codec().ToBinaryNoHead(msg);
}

Ref<Object> EditorMessageDecoder::DecodeMessageBinary(const Ref<IO::ByteArray>& buffer) {
  return Codec().FromBinaryNoHead(buffer);
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
