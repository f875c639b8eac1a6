#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/streams/memory_stream.h"
#include "reflection/type.h"

namespace pugi {
class xml_document;
class xml_node;
}  // namespace pugi

namespace QuarnCore {
class Properties;
}
namespace QuarnCore::IO {
class IExternalizableFactory;
struct IExternalizable;
}  // namespace QuarnCore::IO

namespace QuarnCore::Xml {

class XmlSerializer;
using XmlDocument = Ref<pugi::xml_document>;

// XML texts, files and resources. Walks over nodes and attributes are in data/xml/xml_nodes.h.
namespace XmlUtil {

// ---- Reading. A malformed text, and one that nests too deep, is an XmlError. ----

// Keeps comments. Texts of white space alone are dropped unless they are to be preserved.
XmlDocument FromString(std::string_view xmltext, bool preserveWhitespace = false);
bool TryFromString(std::string_view xmltext, XmlDocument& doc, bool preserveWhitespace = false);
// These drop comments. The stream is disposed when that is asked for, also after an error.
XmlDocument LoadXML(const Ref<IO::ByteArray>& data);
XmlDocument LoadXML(IO::Stream& input, bool autoDisposeStream = false);
// Null when there is no such resource. With `macro`, defines and includes are worked out.
XmlDocument LoadXML(const std::string& path, bool macro = false);
XmlDocument LoadXML(const std::string& path, bool macro, IO::Stream& stream);
// A file of the file system, whose includes are such files too. With `macro`, `onRead` gets each of them as it was
// read, before its macros.
using ReadVisitor = std::function<void(const std::string& file, pugi::xml_document& document)>;
XmlDocument LoadXMLFile(const std::string& path, bool macro, const ReadVisitor& onRead = nullptr);

// ---- Macros ----
//
//   <define name="hp" value="100"/>           every "${hp}" below becomes 100
//   <define name="row" param1="id"> ... </define>
//   <define_ref name="row"/>                  becomes what the define holds
//   <define_call name="row" param1="7"/>      the same, with 7 for every "#{id}"
//   <INCLUDE lv="3">other.xml</INCLUDE>       becomes what the root of that file holds, with 3 for every "${lv}" that
//                                             its <parameter name="lv" default="1"/> declares
//
// What takes an element's place comes after the last child of its parent. Defines serve their own file. What can't be
// resolved stays, and so does a template inside itself and a file inside itself.

void ProcessMacroDefine(pugi::xml_document& doc);
// Null for an element that is to stay.
using LoadInclude = std::function<XmlDocument(const pugi::xml_node& include)>;
XmlDocument IncludeXML(const XmlDocument& document, const LoadInclude& loadInclude);
// Loads resources, without their own macros.
XmlDocument IncludeXML(const XmlDocument& document);
void ProcessMacroParameter(pugi::xml_node function, const pugi::xml_node& invoker);
// In the texts and attributes below the node.
void ReplaceAllText(pugi::xml_node node, std::string_view src, std::string_view dst);

// ---- Writing ----

struct XmlWriterSettings {
  bool Indent = true;
  std::string IndentChars = "  ";
  bool OmitXmlDeclaration = false;
};

std::string ToXmlString(const pugi::xml_document& doc, const XmlWriterSettings& settings = {});
std::string ToXmlString(const pugi::xml_node& element, const XmlWriterSettings& settings = {});
inline std::string ToString(const pugi::xml_document& doc, const XmlWriterSettings& settings = {}) {
  return ToXmlString(doc, settings);
}
// UTF-8 with a byte-order mark.
void SaveXML(IO::Stream& output, const pugi::xml_document& doc, bool autoDisposeStream = false);
// A file that is there already is replaced once the new one is whole.
void SaveXML(const std::string& path, const pugi::xml_document& xml);
inline void SaveXmlTo(const pugi::xml_document& xml, const std::string& path) {
  SaveXML(path, xml);
}
void SaveToXML(IO::Stream& output, const Any& mData, bool autoDisposeStream = false);

// Properties as child elements; "a.b" is the child b of the child a. With `replace`, elements that are there serve.
void AppendChilds(pugi::xml_node xml, const Properties& prop, bool replace = true, std::string_view subSplit = ".");

// ---- Objects: see XmlSerializer ----

XmlDocument ObjectToXml(const Any& data, const Text& root_name = std::nullopt);
std::string ObjectToXmlString(const Any& data, const Text& root_name = std::nullopt);
Any XmlToObject(const pugi::xml_document& doc);
Any XmlToObject(const Type& type, const pugi::xml_document& doc);
template <class T>
T XmlToObject(const pugi::xml_document& doc) {
  return XmlToObject(TypeOf<T>(), doc).template As<T>();
}
Any XmlTextToObject(const Type& type, std::string_view xml);
template <class T>
T XmlTextToObject(std::string_view xml) {
  return XmlTextToObject(TypeOf<T>(), xml).template As<T>();
}
// A deep copy, without properties marked IgnoreClone. Values that are no class objects are copies already.
Any CloneObject(const Any& src);
template <class T>
T CloneObject(const T& src) {
  return CloneObject(Any(src)).template As<T>();
}

// The text of an object. It never fails; an error stands at its end.
std::string DataToXmlText(const Any& data);
// Whether two objects read the same. If not, each text goes to its file.
bool EaualsAndDump(XmlSerializer& ser, const Any& a, const Any& b, const std::string& fileA, const std::string& fileB);
// Whether an object is the same after a way through the binary codec. An error stands in both texts; the first form
// passes it on, the second answers false.
bool ValidateBin(const Any& data, const IO::IExternalizableFactory& factory, std::string& xml, std::string& retxml);
bool ValidateBin(const Ref<IO::IExternalizable>& data, const IO::IExternalizableFactory& factory, std::string& xml,
                 std::string& retxml);

// Typed JSON.
std::string ObjectToJson(const Any& data);
Any JsonToObject(std::string_view text, const Type& type);
template <class T>
T JsonToObject(std::string_view text) {
  return JsonToObject(text, TypeOf<T>()).template As<T>();
}

// Lets binary streams carry objects as XML.
void InstallOnStreams();

}  // namespace XmlUtil
}  // namespace QuarnCore::Xml
