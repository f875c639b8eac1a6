/*
 * Carries objects to XML documents, texts and JSON and back. Most calls make a fresh
 * XmlSerializer, so its counters and handlers don't pass from one call to the next, while
 * EaualsAndDump works with the caller's own. The texts come from ObjectToXml followed by
 * ToXmlString, and go back through FromString and XmlToObject. EaualsAndDump and the ValidateBin
 * methods judge objects by comparing such texts, not the objects themselves.
 */
#include <filesystem>
#include <pugixml.hpp>

#include "core/log/exception_ext.h"
#include "core/text/text_bytes.h"
#include "data/xml/limits.h"
#include "data/xml/xml_nodes.h"
#include "data/xml/xml_serializer.h"
#include "data/xml/xml_util.h"
#include "files/properties.h"
#include "io/codec/clone_utils.h"
#include "io/files/file_stream.h"
#include "io/files/xml_objects.h"
#include "io/json/json_parser.h"
#include "io/memory_streams.h"

// Objects as documents and texts.
namespace QuarnCore::Xml {
namespace {

// The ValidateBin methods put this in both texts when they fail.
std::string Describe(const std::exception& error) {
  return std::string(error.what()) + "\r\n" + ExceptionExt::StackTrim(error);
}

// False, with the error behind what was written, when the object has no whole text.
bool TryWrite(const Any& data, std::string& text) {
  try {
    text = XmlUtil::ObjectToXmlString(data);
    return true;
  } catch (const std::exception& error) {
    text = std::string(error.what()) + "\n" + ExceptionExt::StackTrim(error) + "\n";
    return false;
  }
}

Json::JsonParser& JsonCodec() {
  // One parser, made at the first use, serves both JSON methods and all their callers.
  static Json::JsonParser parser;
  return parser;
}

// What reads back of an object that `write` puts on a stream.
template <class Write, class Read>
Any Travel(const IO::IExternalizableFactory& factory, const Write& write, const Read& read) {
  // Both streams get the same factory, and the result is boxed in an Any before either of them
  // ends.
  IO::MemoryOutputStream output(&factory);
  write(output);
  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), &factory);
  return Any(read(input));
}

}  // namespace

XmlDocument XmlUtil::ObjectToXml(const Any& data, const Text& root_name) {
  return XmlSerializer().ObjectToXml(data, root_name);
}
std::string XmlUtil::ObjectToXmlString(const Any& data, const Text& root_name) {
  return ToXmlString(*ObjectToXml(data, root_name));
}
Any XmlUtil::XmlToObject(const pugi::xml_document& doc) {
  return XmlSerializer().XmlToObject(doc);
}
Any XmlUtil::XmlToObject(const Type& type, const pugi::xml_document& doc) {
  return XmlSerializer().XmlToObject(type, doc);
}
Any XmlUtil::XmlTextToObject(const Type& type, std::string_view xml) {
  return XmlToObject(type, *FromString(xml));
}

Any XmlUtil::CloneObject(const Any& src) {
  // Null, value types and strings come back as they are, without a serializer. For the rest the
  // flag `true` below makes AcceptProperty leave out what is marked IgnoreClone.
  if (src.IsNull() || src.GetType()->IsValueType() || src.GetType()->IsString()) return src;
  return XmlSerializer(true).CloneObject(src);
}

void XmlUtil::SaveToXML(IO::Stream& output, const Any& mData, bool autoDisposeStream) {
  // The document is complete before SaveXML is called, so an object that can't be written throws
  // before the stream is touched.
  SaveXML(output, *ObjectToXml(mData), autoDisposeStream);
}

std::string XmlUtil::DataToXmlText(const Any& data) {
  std::string text;
  // The result is not needed: after a failure the text holds the error's message and stack, and
  // nothing is thrown.
  TryWrite(data, text);
  return text;
}

bool XmlUtil::EaualsAndDump(XmlSerializer& ser, const Any& a, const Any& b, const std::string& fileA,
                            const std::string& fileB) {
  // The same serializer writes both, so its handlers and overrides bear on both texts alike.
  const std::string textA = ToXmlString(*ser.ObjectToXml(a)), textB = ToXmlString(*ser.ObjectToXml(b));
  if (textA == textB) return true;
  // The files are written only when the texts differ; equal objects leave older dumps as they are.
  for (const auto& [file, text] : {std::pair(&fileA, &textA), std::pair(&fileB, &textB)}) {
    const auto folder = std::filesystem::path(*file).parent_path();
    // A bare file name has an empty parent path, and then there is no folder to make.
    if (!folder.empty()) std::filesystem::create_directories(folder);
    IO::ReplaceFile(*file, [&, bytes = text](IO::Stream& output) { output.Write(BytesOfText(*bytes)); });
  }
  return false;
}

bool XmlUtil::ValidateBin(const Any& data, const IO::IExternalizableFactory& factory, std::string& xml,
                          std::string& retxml) {
  try {
    // Taken before the clone and the stream, so a loss in either of them shows as a difference.
    xml = ObjectToXmlString(data);
    Ref<Object> written = data.As<Ref<Object>>();
    if (const auto record = As<IO::ISerializable>(written)) {
      // For a record the clone is what goes on the stream, so the result covers cloning as well as
      // writing and reading.
      written = IO::CloneUtils::Clone(factory, record);
    }
    retxml = ObjectToXmlString(Travel(
        factory, [&](IO::IOutputStream& output) { output.PutObj(written); },
        [](IO::IInputStream& input) { return input.GetObjAny(); }));
    return xml == retxml;
  } catch (const std::exception& error) {
    xml = retxml = Describe(error);
    // The caller gets the same exception, with its text in both strings. The other ValidateBin
    // gives false instead.
    throw;
  }
}

bool XmlUtil::ValidateBin(const Ref<IO::IExternalizable>& data, const IO::IExternalizableFactory& factory,
                          std::string& xml, std::string& retxml) {
  try {
    const bool is_written = TryWrite(Any(data), xml);
    const bool is_read = TryWrite(Travel(
                                      factory, [&](IO::IOutputStream& output) { output.PutExt(data); },
                                      [](IO::IInputStream& input) { return input.GetExtAny(); }),
                                  retxml);
    // Both flags count, because two failed writes could leave the same error text and so look
    // equal. Errors from the streams don't reach TryWrite and end in the handler below.
    return is_written && is_read && xml == retxml;
  } catch (const std::exception& error) {
    xml = retxml = Describe(error);
    return false;
  }
}

void XmlUtil::AppendChilds(pugi::xml_node xml, const Properties& prop, bool replace, std::string_view subSplit) {
  // With `replace`, the first child of that name is used again if there is one. A name is checked
  // only when a new element is made from it.
  const auto child = [&](const std::string& name) {
    const auto found = replace ? xml.child(name.c_str()) : pugi::xml_node();
    if (found) return found;
    CheckName(name);
    return xml.append_child(name.c_str());
  };
  for (const auto& [key, value] : prop) {
    // An empty separator turns the nesting off; searching for it would find it at position 0 of
    // every key.
    const size_t split = subSplit.empty() ? std::string::npos : key.find(subSplit);
    // With the separator ".", the key "a.b" splits at 1, so the element "a" takes the
    // sub-properties of "a.". The key ".b" splits at 0, which leaves no name in front, and is
    // taken whole.
    if (split != std::string::npos && split > 0) {
      const std::string name = key.substr(0, split);
      AppendChilds(child(name), prop.SubProperties(name + subSplit[0]), replace, subSplit);
    } else {
      // A property without a value becomes an element with an empty text.
      child(key).text().set(value.value_or("").c_str());
    }
  }
}

std::string XmlUtil::ObjectToJson(const Any& data) {
  return JsonCodec().EncodeObject(data, nullptr);
}
Any XmlUtil::JsonToObject(std::string_view text, const Type& type) {
  return JsonCodec().DecodeObject(text, &type);
}

// The installed functions capture nothing, so they hold no object that could end before them. The
// root name is passed on as given: it must pass CheckName, and the class name doesn't step in for
// an empty one.
void XmlUtil::InstallOnStreams() {
  IO::XmlObjects::Install(
      [](const Any& data, std::string_view root_name) { return ObjectToXmlString(data, std::string(root_name)); },
      [](std::string_view xml, const Type& type) { return XmlTextToObject(type, xml); });
}

}  // namespace QuarnCore::Xml
