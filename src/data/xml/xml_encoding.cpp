/*
 * Turns an object into a tree of pugi nodes by recursion. ObjectToXml makes the root element and
 * hands it to EncodeToXML, which looks at the value's own type and fills the element with a text,
 * an array, a map, a list or members. The container methods make one child element per part and
 * pass it back to EncodeToXML with the type that its place declares. That declared type decides
 * whether a "type" attribute is needed. SortedEntries gives map entries an order by the text of
 * their keys.
 */
#include <algorithm>
#include <pugixml.hpp>

#include "core/collections/array.h"
#include "core/text/compare.h"
#include "data/xml/converters.h"
#include "data/xml/limits.h"
#include "data/xml/members.h"
#include "data/xml/xml_serializer.h"
#include "reflection/access/conversions.h"
#include "reflection/access/property_ext.h"
#include "reflection/text/leaf_text.h"
#include "reflection/text/parser.h"

namespace QuarnCore::Xml {
namespace {

// What the text parser can't name, a combination of flags, goes by the names of its parts or by number.
std::string LeafText(const Any& leaf) {
  // A type held as a value is written by EncodeTypeName, as in the attributes, not by the text
  // parser.
  if (const Type* type = nullptr; leaf.GetType() == &TypeOf<const Type*>() && leaf.TryGet(type)) {
    return XmlSerializer::EncodeTypeName(*type);
  }
  const Text text = Parser::ObjectToString(leaf);
  return text ? *text : leaf.GetType()->IsEnum() ? CUtils::EnumToString(leaf, ",") : "";
}

pugi::xml_node AddElement(pugi::xml_node parent, const char* name) {
  return parent.append_child(name);
}

void SetLeafText(pugi::xml_node e, const Any& leaf) {
  const std::string text = LeafText(leaf);
  // set_value takes a C string, so "ab", a zero and "cd" would be cut to "ab" without a word. The
  // error ends the writing instead.
  if (text.find('\0') != std::string::npos) throw XmlError("XML can't hold the character 0");
  e.append_child(pugi::node_pcdata).set_value(text.c_str());
}

}  // namespace

// The text of a key is made once per entry and kept for the sort. Keys whose texts compare equal
// stay in the order in which ForEach gave them, as the sort is stable.
std::vector<MapEntry> SortedEntries(const Any& map) {
  std::vector<MapEntry> entries;
  map.GetType()->Map()->ForEach(map.Address(), [&](const Any& key, const Any& value) {
    entries.push_back({LeafText(key), key, value});
  });
  std::stable_sort(entries.begin(), entries.end(),
                   [](const MapEntry& a, const MapEntry& b) { return CompareText(a.text, b.text) < 0; });
  return entries;
}

// A byte array counts as one value, so it becomes one text and not an element per byte.
// EncodeToXML has to ask this before it looks at ranks and lists.
bool IsSingleValue(const Type& type) {
  return type.IsString() || IsLeaf(type) || &type == &TypeOf<Array<uint8_t>>() || &type == &TypeOf<const Type*>();
}

bool XmlSerializer::AcceptField(const Type&, const FieldInfo& field) const {
  return !field.IsStatic && !field.IsConstant;
}

bool XmlSerializer::AcceptProperty(const Type&, const PropertyInfo& property) const {
  // Asked first, since the next line dereferences the property's attribute without a test.
  if (!Members::IsShown(property)) return false;
  return !cloning || !PropertyExt::GetAttribute<XmlSerializableAttribute>(property)->IgnoreClone();
}

Ref<pugi::xml_document> XmlSerializer::ObjectToXml(const Any& data, const Text& root_name) {
  if (data.IsNull()) throw ArgumentNullError("There is no object to write");
  // A given name that is empty is not replaced by the class name; CheckName refuses it.
  const std::string name = root_name ? *root_name : std::string(data.GetType()->Name());
  CheckName(name);
  auto doc = New<pugi::xml_document>();
  // With no declared type the root gets its "type" in every case, and XmlToObject without a type
  // depends on that.
  EncodeToXML(doc->append_child(name.c_str()), data, nullptr);
  return doc;
}

void XmlSerializer::EncodeToXML(pugi::xml_node data_element, const Any& data, const Type* decleardType) {
  // The caller has already made the element, so a null entry of a list stays as an empty element
  // and the entries after it keep their places.
  if (data.IsNull()) return;
  const NestingLevel<XmlError> level(depth_);
  const Type& type = *data.GetType();
  // Types are compared by address. A field declared as a base class gets the attribute when it
  // holds a derived object, and none when it holds the base itself.
  if (&type != decleardType) SetTypeToAttribute(data_element, "type", type);
  if (IsSingleValue(type)) return SetLeafText(data_element, data);
  // Must come before the test for lists: arrays have ListOps too, and as plain lists they would
  // lose their rank and lengths.
  if (type.Rank() > 0) return EncodeToXMLElementArray(data_element, data);
  if (type.Map()) return EncodeToXMLElementMap(data_element, data);
  if (type.List()) return EncodeToXMLElementList(data_element, data);
  EncodeToXMLElementFields(data_element, data);
}

void XmlSerializer::EncodeToXMLElementFields(pugi::xml_node data_element, const Any& data) {
  const Type& type = *data.GetType();
  const Members& members = Members::Of(type);
  for (const FieldInfo* field : members.Fields) {
    // A refused member is not read at all. A null one gets no element, unlike a null entry of a
    // list.
    const Any value = AcceptField(type, *field) ? field->GetValue(data.Address()) : Any();
    if (!value.IsNull())
      EncodeToXML(AddElement(data_element, std::string(field->Name).c_str()), value, &field->FieldType());
  }
  for (const PropertyInfo* property : members.Properties) {
    const Any value = AcceptProperty(type, *property) ? property->GetValue(data.Address()) : Any();
    if (value.IsNull()) continue;
    // The prefix keeps a property apart from a field of the same name.
    EncodeToXML(AddElement(data_element, ("property." + std::string(property->Name)).c_str()), value,
                &property->PropertyType());
  }
}

void XmlSerializer::EncodeToXMLElementArray(pugi::xml_node data_element, const Any& array) {
  const ListOps& list = *array.GetType()->List();
  SetTypeToAttribute(data_element, "element_type", list.element());
  data_element.append_attribute("rank").set_value(list.rank());
  std::string lengths;
  for (int32_t i = 0; i < list.rank(); ++i) {
    lengths += (i > 0 ? "," : "") + std::to_string(list.length(array.Address(), i));
  }
  // An array of 4 gets rank "1" and length "4"; one of 2 by 3 gets rank "2" and ranges "2,3". The
  // cells follow as one flat row of elements.
  data_element.append_attribute(list.rank() == 1 ? "length" : "ranges").set_value(lengths.c_str());
  for (int32_t i = 0; i < list.count(array.Address()); ++i) {
    EncodeToXML(AddElement(data_element, "element"), list.get(array.Address(), i), &list.element());
  }
}

void XmlSerializer::EncodeToXMLElementMap(pugi::xml_node data_element, const Any& map) {
  const MapOps& ops = *map.GetType()->Map();
  SetTypeToAttribute(data_element, "key_type", ops.key());
  SetTypeToAttribute(data_element, "value_type", ops.value());
  for (const MapEntry& entry : SortedEntries(map)) {
    const auto element = AddElement(data_element, "element");
    EncodeToXML(AddElement(element, "key"), entry.key, &ops.key());
    // A null value still leaves an empty "value" element beside its key.
    EncodeToXML(AddElement(element, "value"), entry.value, &ops.value());
  }
}

void XmlSerializer::EncodeToXMLElementList(pugi::xml_node data_element, const Any& list) {
  const ListOps& ops = *list.GetType()->List();
  // Written for an empty list too. No length goes with it, as the number of child elements tells
  // it.
  SetTypeToAttribute(data_element, "element_type", ops.element());
  for (int32_t i = 0; i < ops.count(list.Address()); ++i) {
    EncodeToXML(AddElement(data_element, "element"), ops.get(list.Address(), i), &ops.element());
  }
}

}  // namespace QuarnCore::Xml
