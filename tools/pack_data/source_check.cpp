/*
 * Compares a tree of XML elements with the types it is to be read as, and tells of what doesn't
 * fit, with its place. CheckValue resolves the type and sends single values to CheckSingle,
 * entries of maps and lists back to itself, and members of objects to CheckMember, which returns
 * to CheckValue with the member's type and marks. On the way, references to templates and terrains
 * and the names of scene objects and events are only gathered. Check closes the names of a source
 * at its end; the references are left for the caller to look up.
 */
#include "tools/pack_data/source_check.h"

#include <algorithm>

#include "core/text/encoding.h"
#include "core/text/text_utils.h"
#include "data/xml/converters.h"
#include "data/xml/members.h"
#include "data/xml/xml_nodes.h"
#include "reflection/text/parser.h"
#include "trigger/model/node_bases.h"
#include "zone/data/records/field_marks.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/scene/scene_events.h"
#include "zone/data/scene/scene_objects.h"

using namespace QuarnCore;
using EventTrigger::AbstractValue;
using GameData::Zone::NewUnitNameAttribute;
using GameData::Zone::SceneEventIDAttribute;
using GameData::Zone::SceneObjectIDAttribute;
using GameData::Zone::TemplateIDAttribute;
using GameData::Zone::TemplatesIDAttribute;
namespace Editor = GameData::Zone::ZoneEditor;
using Xml::XmlSerializer;

namespace {

constexpr std::string_view kProperty = "property.";
constexpr std::string_view kAttributes[] = {"type",         "rank",     "ranges",    "length",
                                            "element_type", "key_type", "value_type"};
// Of XML itself, and of editors with schemas.
constexpr std::string_view kForeignAttributes[] = {"xmlns", "xml:", "xsi:"};

std::string Quoted(std::string_view text) {
  return "\"" + std::string(text) + "\"";
}
std::string Tag(const pugi::xml_node& element) {
  return "<" + std::string(element.name()) + ">";
}

bool Fits(const Type& place, const Type& type) {
  return place.Accepts(type) || (place.Rank() > 0 && type.Rank() > 0);  // the reader compares their elements
}

// Whether it gives a variable of a scene its value. Battles pass over all but nodes, and arrays of them.
bool IsVariable(const FieldInfo& field, const pugi::xml_node& element) {
  if (&field != Xml::Members::Of(TypeOf<Editor::ZoneVar>()).FindField("Value")) return false;
  // A missing or unknown type counts as a variable too; only a named array is left to the field's
  // own type.
  const Type* type = XmlSerializer::GetTypeFromAttribute(element, "type", nullptr);
  return !type || type->Kind() != TypeKind::Array;
}

// The reader leaves out commas, as those of thousands: "5,5" would be 55.
bool HasDecimalComma(std::string_view text, const Type& type) {
  if (!type.IsPrimitive()) return false;
  for (size_t at = text.find(','); at != text.npos; at = text.find(',', at + 1)) {
    const size_t end = std::min(text.find_first_not_of("0123456789", at + 1), text.size());
    // A good comma has exactly three digits behind it and a digit from 1 to 9 somewhere before it.
    // 1,000 passes: the comma is at 1, the end at 5. In 5,5 the end is at 3, a distance of 2, and
    // 0,500 has its first such digit behind the comma, so both are told.
    if (end - at != 4 || text.find_first_of("123456789") > at) return true;
  }
  return false;
}

// Whether the reader makes no object of it.
bool IsNone(const pugi::xml_node& element, const Type& type) {
  const bool isObject = !Xml::IsSingleValue(type) && !type.IsValueType() && !type.List() && !type.Map();
  return isObject && !element.first_child() && !element.first_attribute();
}

const Type* TemplateNamedBy(const Attributes& marks) {
  if (const auto* one = FindAttribute<TemplateIDAttribute>(marks)) return &one->TemplateType();
  const auto* several = FindAttribute<TemplatesIDAttribute>(marks);
  return several ? &several->TemplateType() : nullptr;
}

}  // namespace

void SourceCheck::Check(const pugi::xml_node& element, const Type& place) {
  CheckValue(element, place, {});
  // Also called for what is no scene, as it clears the names and uses for the next source.
  names_.EndSource(&place == &TypeOf<Editor::SceneData>());
}

void SourceCheck::Tell(const pugi::xml_node& element, const std::string& text) {
  mistakes_.Tell(source_.PlaceOf(element), text);
}

const Type* SourceCheck::NamedType(const pugi::xml_node& element, const char* attribute, const Type& place) {
  const std::string name = element.attribute(attribute).value();
  // Without the attribute, the place itself gives the type. Null means that the mistake is told
  // already, and callers skip what depends on the type.
  if (name.empty()) return &place;
  const Type* type = XmlSerializer::GetTypeFromAttribute(element, attribute, nullptr);
  if (type && Fits(place, *type)) return type;
  const bool isUnresolved = name.find("${") != name.npos;
  Tell(element, std::string(attribute) + "=" + Quoted(name) +
                    (type           ? " does not fit " + Tag(element) + ", a " + place.FullName()
                     : isUnresolved ? " needs a define that is missing, or stands above the one that uses it"
                                    : " names no class"));
  return nullptr;
}

std::vector<pugi::xml_node> SourceCheck::ElementsIn(const pugi::xml_node& element) {
  std::vector<pugi::xml_node> elements;
  // Text and unresolved children are told here and left out, so callers get only elements they can
  // go on with.
  for (const pugi::xml_node child : element) {
    if (child.type() != pugi::node_element) {
      Tell(element, Tag(element) + " holds elements, not the text " + Quoted(CUtils::Trim(child.value())));
    } else if (!source_.TellUnresolved(child, mistakes_)) {
      elements.push_back(child);
    }
  }
  return elements;
}

// The marks are those of the field that holds the value. They pass on to the elements of lists and
// the values of maps, so a list of IDs has each ID looked up; keys get none.
void SourceCheck::CheckValue(const pugi::xml_node& element, const Type& place, const Marks& marks) {
  for (const pugi::xml_attribute attribute : element.attributes()) {
    const std::string_view name = attribute.name();
    const bool isForeign = std::ranges::any_of(kForeignAttributes, [&](auto it) { return name.starts_with(it); });
    if (std::ranges::count(kAttributes, name) == 0 && !isForeign) {
      Tell(element, Tag(element) + " takes no attribute " + Quoted(name));
    }
  }
  const Type* type = NamedType(element, "type", place);
  if (!type) return;
  if (Xml::IsSingleValue(*type)) return CheckSingle(element, *type, marks);

  const std::vector<pugi::xml_node> children = ElementsIn(element);
  if (const MapOps* map = type->Map()) {
    const Type* key = NamedType(element, "key_type", map->key());
    const Type* value = NamedType(element, "value_type", map->value());
    for (const pugi::xml_node& entry : children) {
      const std::vector<pugi::xml_node> parts = ElementsIn(entry);
      if (parts.size() != 2) {
        Tell(entry, Tag(entry) + " of a map holds a key and a value");
      } else if (key && value) {
        CheckValue(parts[0], *key, {});
        CheckValue(parts[1], *value, marks);
      }
    }
  } else if (const ListOps* list = type->List()) {
    const Type* each = NamedType(element, "element_type", list->element());
    for (const pugi::xml_node& child : children) {
      // The reader makes no object of such an element, which would leave a gap in the list. Arrays
      // with a rank aren't held to this.
      if (each && type->Rank() == 0 && IsNone(child, *each)) {
        Tell(child, Tag(element) + " holds an empty " + Tag(child) + " in place of a " + each->FullName());
      } else if (each) {
        CheckValue(child, *each, marks);
      }
    }
  } else if (type->IsAbstract() && element.first_child()) {
    Tell(element, Tag(element) + " needs a type, which names a class of " + type->FullName());
  } else {
    // Here the type that the element really has is known, and it decides whether this is an object
    // of a scene, an event or neither.
    CollectNames(element, *type);
    for (const pugi::xml_node& child : children) CheckMember(child, *type);
  }
}

void SourceCheck::CollectNames(const pugi::xml_node& element, const Type& type) {
  const pugi::xml_node child = element.child("Name");
  const std::string name = Xml::XmlUtil::GetXmlNodeText(child);
  if (TypeOf<Editor::SceneObjectData>().Accepts(type)) {
    names_.AddObject(type, child ? &name : nullptr, source_.PlaceOf(element));
  } else if (TypeOf<Editor::ZoneEvent>().Accepts(type)) {
    // Events without a Name share one, so two of them in a scene are told as a clash.
    names_.AddEvent(child ? name : "Unnamed", source_.PlaceOf(element));
  }
}

void SourceCheck::CheckMember(const pugi::xml_node& element, const Type& owner) {
  const Xml::Members& members = Xml::Members::Of(owner);
  const std::string_view name = element.name();
  if (name.starts_with(kProperty)) {
    // Elements such as property.Speed name a property, others a field. A property that is hidden
    // or can't be written falls through to the message below, as an unknown name does.
    const auto property = std::ranges::find(members.Properties, name.substr(kProperty.size()), &PropertyInfo::Name);
    if (property != members.Properties.end() && Xml::Members::IsShown(**property) && (*property)->CanWrite()) {
      return CheckValue(element, (*property)->PropertyType(), (*property)->Marks);
    }
  } else if (const FieldInfo* field = members.FindField(name); field && !field->IsStatic && !field->IsConstant) {
    if (field == Xml::Members::Of(TypeOf<Editor::SceneData>()).FindField("VoxelFileName")) {
      // A null kind marks the name of a terrain, which DataPacker looks for among drawn worlds and
      // files instead of among IDs.
      references_.push_back({source_.PlaceOf(element), nullptr, Xml::XmlUtil::GetXmlNodeText(element)});
    }
    if (FindAttribute<NewUnitNameAttribute>(field->Marks)) {
      const std::string unit = Xml::XmlUtil::GetXmlNodeText(element);
      names_.AddNewcomer(Xml::IsSingleValue(field->FieldType()) ? &unit : nullptr);
    }
    return CheckValue(element, IsVariable(*field, element) ? TypeOf<AbstractValue>() : field->FieldType(),
                      field->Marks);
  }
  Tell(element, owner.FullName() + " has no field " + Quoted(name));
}

void SourceCheck::CheckSingle(const pugi::xml_node& element, const Type& type, const Marks& marks) {
  const std::string text = Xml::XmlUtil::GetXmlNodeText(element);
  // Broken bytes don't come through the conversion unchanged, which gives them away.
  if (CUtils::UTF8.GetBytes(text) != text) {
    return Tell(element, Tag(element) + " holds a text whose encoding can't be read; UTF-8 can");
  }
  Any value;
  // For a field that holds a type, an empty text is accepted, and another has to name a type that
  // is found. value stays null then, so no ID is taken from it below.
  const bool isRead = &type == &TypeOf<const Type*>() ? text.empty() || XmlSerializer::DecodeTypeName(text)
                                                      : Parser::TryStringToObject(text, type, value);
  const bool isNested = std::ranges::any_of(element, [](const auto& it) { return it.type() == pugi::node_element; });
  if (!isRead || isNested || HasDecimalComma(text, type)) {
    return Tell(element, Tag(element) + " takes a value of " + type.FullName() + ", not " + Quoted(text));
  }
  // An empty text names nothing and isn't looked for.
  if (const auto* object = FindAttribute<SceneObjectIDAttribute>(marks); object && !text.empty()) {
    names_.Use(&object->ObjectType(), text, source_.PlaceOf(element));
  } else if (FindAttribute<SceneEventIDAttribute>(marks) && !text.empty()) {
    names_.Use(nullptr, text, source_.PlaceOf(element));
  }
  // 0 is none.
  const Type* kind = TemplateNamedBy(marks);
  int32_t id = 0;
  // The number is turned back into text, so that 1,200 is looked for as 1200, the form that the
  // keys of places_ in DataPacker have.
  if (kind && value.TryGet(id) && id != 0) references_.push_back({source_.PlaceOf(element), kind, std::to_string(id)});
}
