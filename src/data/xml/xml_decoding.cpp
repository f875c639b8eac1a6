/*
 * Builds objects from XML. DecodeFromXml is the recursive step: it asks the type converters,
 * settles the type that the element names and passes on to the way for a leaf, array, map, list or
 * object. Their parts come back to it, mostly through DecodeMember, which asks the field
 * converters first. An exception inside it becomes a warning and a null value, so a broken part
 * needn't cost the rest. One outermost call shares depth_ and spare_cells_ with all that it nests.
 */
#include <iterator>

#include "core/collections/array.h"
#include "core/log/logger.h"
#include "core/text/parser.h"
#include "core/text/text_utils.h"
#include "data/xml/converters.h"
#include "data/xml/limits.h"
#include "data/xml/members.h"
#include "data/xml/xml_nodes.h"
#include "data/xml/xml_serializer.h"
#include "reflection/access/or_default.h"
#include "reflection/access/reflection_util.h"
#include "reflection/text/parser.h"

namespace QuarnCore::Xml {

using Reflection::ReflectionUtil;

namespace {

constexpr std::string_view kPropertyPrefix = "property.";

// An array's type in a document doesn't tell its dimensions.
bool Fits(const Type& place, const Type& type) {
  return place.Accepts(type) ||
         (place.Rank() > 0 && type.Rank() > 0 && place.List()->element().Accepts(type.List()->element()));
}

void RequireFit(const Type& place, const Type& type) {
  if (!Fits(place, type)) throw InvalidCastError(type.FullName() + " does not fit a place of type " + place.FullName());
}

int32_t ParseLength(std::string_view text) {
  int32_t length = 0;
  if (!TryParseValue(text, length) || length < 0) throw XmlError("Not a length : " + std::string(text));
  return length;
}

// The lengths of an array's dimensions, at most as many as `max_cells` in all.
std::vector<int32_t> LengthsOf(const pugi::xml_node& e, int64_t max_cells) {
  std::vector<int32_t> lengths;
  if (const auto ranges = e.attribute("ranges")) {
    for (std::string_view length : CUtils::Split(ranges.value(), ',')) lengths.push_back(ParseLength(length));
  } else {
    lengths.push_back(ParseLength(e.attribute("length").as_string("0")));
  }
  // The product is checked after each factor, before it can overflow. The ranges 2,3 ask for 6
  // cells; with 4 allowed, the second step throws.
  int64_t cells = 1;
  for (const int32_t length : lengths) {
    cells *= length;
    if (cells > max_cells) throw XmlError("The array is too large");
  }
  return lengths;
}

Any GetLeaf(const pugi::xml_node& e, const Type& type) {
  const std::string text = XmlUtil::GetXmlNodeText(e);
  return &type == &TypeOf<const Type*>() ? Any(XmlSerializer::DecodeTypeName(text))
                                         : Parser::StringToObject(text, type);
}

}  // namespace

void XmlSerializer::Warn(const std::exception& error) {
  static Log::LazyLogger log("XmlUtil");
  log.Warn(error.what(), error);
  OnError(&error);
}

Any XmlSerializer::XmlToObject(const pugi::xml_document& doc) {
  const auto root = doc.document_element();
  const Type* type = GetTypeFromAttribute(root, "type", nullptr);
  if (!type) throw XmlError("type Attribute not found");
  return DecodeFromXml(root, *type);
}

Any XmlSerializer::XmlToObject(const Type& type, const pugi::xml_document& doc) {
  const auto root = doc.document_element();
  // This error and the misfit below reach the caller, as they are thrown outside the catch in
  // DecodeFromXml.
  if (!root) throw XmlError("The document has no element");
  RequireFit(type, *GetTypeFromAttribute(root, "type", &type));
  return DecodeFromXml(root, type);
}

Any XmlSerializer::DecodeFromXml(const pugi::xml_node& data_element, const Type& type) {
  try {
    // Depth 0 marks the outermost call, so nested arrays draw on one allowance. The test must
    // precede the level, which raises the depth.
    if (depth_ == 0) spare_cells_ = kMostSpareCells;
    const NestingLevel<XmlError> level(depth_);
    if (!data_element) throw XmlError("An element is missing");
    Any value;
    // A converter gets the declared type, before the element's own type attribute is looked at,
    // and may settle on null.
    for (const TypeConverter& convert : Converters().OfTypes) {
      if (convert(*this, data_element, type, value)) return value;
    }
    const Type& named = *GetTypeFromAttribute(data_element, "type", &type);
    RequireFit(type, named);
    if (IsSingleValue(named)) return GetLeaf(data_element, named);
    // If the two types fit both ways, the place's type is kept, and with it the dimensions; a name
    // with more special elements wins over it.
    if (named.Rank() > 0) return DecodeFromXMLElementArray(data_element, Fits(named, type) ? type : named);
    if (named.Map()) return DecodeFromXMLElementMap(data_element, named);
    if (named.List()) return DecodeFromXMLElementList(data_element, named);
    // Without children and attributes the element stands for null; a type attribute alone is
    // enough for a new object with its constructor's values.
    if (!data_element.first_child() && !data_element.first_attribute()) return Any();
    return DecodeFromXMLElementFields(data_element, named);
  } catch (const std::exception& error) {
    Warn(error);
    return Any();
  }
}

Any XmlSerializer::DecodeMember(const pugi::xml_node& e, const Type& type, const Any& owner, const MemberInfo* field,
                                const Any& key) {
  Any value;
  for (const FieldConverter& convert : Converters().OfFields) {
    if (convert(*this, e, owner, field, key, value)) return value;
  }
  // A missing node ends here too, as its type is node_null. The converters have already had their
  // chance at it.
  if (e.type() != pugi::node_element) return Any();
  // A misfit throws outside the catch of the call below. For a member it ends in
  // DecodeFromXMLElementFields, which leaves the constructor's value; for an element it ends the
  // whole array, list or map.
  if (e.first_attribute())
    RequireFit(type, *GetTypeFromAttribute(e, "type", &type));  // or the member would lose its value
  return DecodeFromXml(e, type);
}

Any XmlSerializer::DecodeFromXMLElementFields(const pugi::xml_node& data_element, const Type& type) {
  Any object = ReflectionUtil::CreateInstance(type);
  const Members& members = Members::Of(type);
  for (const pugi::xml_node child : data_element) {
    try {
      DecodeChild(child, members, type, object);
    } catch (const std::exception& error) {
      Warn(error);
    }
  }
  return object;
}

void XmlSerializer::DecodeChild(const pugi::xml_node& child, const Members& members, const Type& type,
                                const Any& object) {
  const bool is_element = child.type() == pugi::node_element;
  bool done = false;
  // Handlers also hear of texts, with a null node. Of several answers the last one counts.
  OnTrySetField.Each([&](bool answer) { done = answer; }, this, object, is_element ? child : pugi::xml_node());
  if (done || !is_element) return;

  std::string_view name = child.name();
  if (!name.starts_with(kPropertyPrefix)) {
    const FieldInfo* field = members.FindField(name);
    if (!field || !AcceptField(type, *field)) return;
    const Any value = DecodeMember(child, field->FieldType(), object, field, Any());
    // A nullable slot can take the null of an empty or failed element; for others it goes through
    // OrDefault.
    field->SetValue(object.Address(), field->Slot->nullable ? value : OrDefault(value, field->FieldType()));
    return;
  }
  name.remove_prefix(kPropertyPrefix.size());
  for (const PropertyInfo* property : members.Properties) {
    if (property->Name != name || !AcceptProperty(type, *property)) continue;
    const Any value = DecodeMember(child, property->PropertyType(), object, property, Any());
    // The value is decoded first, so converters have run by now. The caller turns the exception
    // into a warning and goes on with the next child.
    if (!property->CanWrite()) {
      throw InvalidOperationError("The property can't be set : " + std::string(property->Name));
    }
    return property->SetValue(object.Address(), OrDefault(value, property->PropertyType()));
  }
}

Any XmlSerializer::DecodeFromXMLElementArray(const pugi::xml_node& data_element, const Type& type) {
  int64_t rank = 0;
  if (!TryParseInteger(data_element.attribute("rank").value(), rank)) throw XmlError("The array has no rank");
  const Type& element = *GetTypeFromAttribute(data_element, "element_type", &type.List()->element());
  const int64_t children = std::distance(data_element.begin(), data_element.end());
  // Cells that have an element cost nothing; the others come out of the allowance.
  const auto lengths = LengthsOf(data_element, children + spare_cells_);

  const auto dimensions = static_cast<int32_t>(lengths.size());
  const bool is_declared = type.Rank() == dimensions && &type.List()->element() == &element;
  const Type& made = is_declared ? type : ReflectionUtil::GetArrayType(element, dimensions);
  const Any array = made.List()->create(lengths);
  const int32_t cells = made.List()->count(array.Address());
  // Past this test the difference below isn't negative, and LengthsOf has kept it within the
  // allowance: 1000 cells with 10 elements take 990.
  if (children > cells) throw XmlError("The array has more elements than cells");
  spare_cells_ -= cells - children;
  int32_t index = 0;
  for (const pugi::xml_node child : data_element) {
    const Any value = DecodeMember(child, element, array, nullptr, Any(index));
    made.List()->set(array.Address(), index++, OrDefault(value, element));
  }
  return array;
}

Any XmlSerializer::DecodeFromXMLElementMap(const pugi::xml_node& data_element, const Type& type) {
  const Type& key_type = *GetTypeFromAttribute(data_element, "key_type", &type.Map()->key());
  const Type& value_type = *GetTypeFromAttribute(data_element, "value_type", &type.Map()->value());
  // A document that names other types gets a generic hash map of those instead of the declared
  // type.
  const bool is_declared = &key_type == &type.Map()->key() && &value_type == &type.Map()->value();
  const Any map = is_declared ? type.Create() : ReflectionUtil::CreateGenericHashMap(key_type, value_type);
  const MapOps& ops = *map.GetType()->Map();
  for (const pugi::xml_node entry : data_element) {
    const auto key_element = entry.first_child();
    // Keys bypass the field converters. An entry without children yields a null key and a warning
    // from this call.
    const Any key = DecodeFromXml(key_element, key_type);
    const auto value_element = key_element.next_sibling();
    if (!value_element) Warn(XmlError("An entry of a map has no value"));
    const Any value = DecodeMember(value_element, value_type, map, nullptr, key);
    ops.add(map.Address(), key, OrDefault(value, value_type));
  }
  return map;
}

Any XmlSerializer::DecodeFromXMLElementList(const pugi::xml_node& data_element, const Type& type) {
  const Type& element = *GetTypeFromAttribute(data_element, "element_type", &type.List()->element());
  const Any list =
      &element == &type.List()->element() ? type.Create() : ReflectionUtil::CreateGenericArrayList(element);
  const ListOps& ops = *list.GetType()->List();
  int32_t index = 0;
  // Texts among the children count as well: each takes an index and, if no converter handles it,
  // adds what OrDefault makes of null.
  for (const pugi::xml_node child : data_element) {
    const Any value = DecodeMember(child, element, list, nullptr, Any(index++));
    ops.add(list.Address(), OrDefault(value, element));
  }
  return list;
}

}  // namespace QuarnCore::Xml
