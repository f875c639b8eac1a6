/*
 * Builds scene object trees and data assets from XML, with members found by reflection.
 * TemplateXml parses the text, checks its depth and gathers the names of assets; TemplateReader
 * then walks the nodes. A tree takes two passes: ReadObject creates the objects and their
 * components, then Fill sets the members of the components. Values go through ReadElement or
 * ReadText, according to the type of the member, and references are looked up in the tree or by
 * the finder. A text that doesn't fit raises a FormatError.
 */
#include "engine/assets/object_template.h"

#include <algorithm>
#include <pugixml.hpp>

#include "core/nesting.h"
#include "core/text/text_utils.h"
#include "engine/engine_types.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene_object.h"
#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"
#include "reflection/text/leaf_text.h"

namespace QuarnCore::Engine {
namespace {

using Reflection::PropertyUtil;

constexpr int32_t kMostLevels = 101;

[[noreturn]] void FailTemplate(std::string_view what, std::string_view where) {
  throw FormatError(std::string(what) + " : " + std::string(where));
}

// The elements of a text, of which none lies too deep.
class TemplateXml : pugi::xml_tree_walker {
 public:
  explicit TemplateXml(std::string_view xml) {
    const pugi::xml_parse_result result = document_.load_buffer(xml.data(), xml.size());
    if (!result) FailTemplate("No XML", result.description());
    document_.traverse(*this);
  }

  pugi::xml_node Root(std::string_view name) const {
    const pugi::xml_node root = document_.document_element();
    if (root.name() != name) FailTemplate("Unexpected element", root.name());
    return root;
  }

  std::vector<std::string> assetNames;

 private:
  // Called for each node of the walk; returning false would end it. ReadObject and ReadElement
  // recurse without a count of their own, so this check is what bounds them. Types of members are
  // not known here, so any value that starts with '@' is listed: "@ui/icon" as "ui/icon". An empty
  // value is safe to index, since it still has its terminating zero.
  bool for_each(pugi::xml_node& node) override {
    CheckNesting<FormatError>(depth(), kMostLevels);
    for (const pugi::xml_attribute attribute : node.attributes()) {
      if (attribute.value()[0] == '@') assetNames.emplace_back(attribute.value() + 1);
    }
    return true;
  }

  pugi::xml_document document_;
};

// Components are filled when the whole tree stands, so that a path may lead anywhere in it.
class TemplateReader {
 public:
  // The finder is kept by reference and must outlive the reader.
  explicit TemplateReader(const AssetFinder& find) : find_(find) {
    Reflection::ReflectionUtil::RegistAssembly(EngineTypes());
  }

  // On any failure the half-built tree is destroyed before the error goes on, so the caller gets a
  // whole tree or none.
  Ref<SceneObject> ReadTree(pugi::xml_node element) {
    root_ = SceneObject::CreateTemplate({});
    try {
      ReadObject(element, *root_);
      for (const auto& [component, source] : components_) Fill(component, source);
    } catch (...) {
      DestroyNow(root_);
      throw;
    }
    return root_;
  }

  // An object of the class that the element names, or else of the declared one.
  Any ReadInstance(pugi::xml_node element, const Type& declared) {
    Any object = ClassOf(element, declared).Create();
    Fill(object, element);
    return object;
  }

 private:
  static const Type& ClassOf(pugi::xml_node element, const Type& declared) {
    const pugi::xml_attribute name = element.attribute("class");
    const Type* type = name ? SceneObject::FindClass(name.value()) : &declared;
    // A class named in the text must fit the declared one and be creatable. This stops a component
    // element from naming a class that is no Component.
    if (!type || !declared.Accepts(*type) || !type->CanCreate()) FailTemplate("No class for this place", name.value());
    return *type;
  }

  void ReadObject(pugi::xml_node element, SceneObject& object) {
    for (const pugi::xml_attribute attribute : element.attributes()) Place(object, attribute.name(), attribute.value());
    for (const pugi::xml_node child : element.children()) {
      const std::string_view name = child.name();
      if (name == "object") {
        ReadObject(child, *SceneObject::Create({}, object.GetTransform()));
      } else if (name == "component" && child.attribute("class")) {
        // The node is stored beside its component for the second pass, so the document must stay
        // alive until then.
        components_.emplace_back(AddComponent(object, ClassOf(child, TypeOf<Component>())), child);
      } else {
        FailTemplate("Unexpected element", name);
      }
    }
  }

  // One that an earlier component has required, and no element has filled, is taken instead of a second one.
  Ref<Component> AddComponent(SceneObject& object, const Type& type) {
    for (const Ref<Component>& present : object.Components()) {
      if (&present->RuntimeType() != &type) continue;
      if (std::ranges::none_of(components_, [&](const auto& read) { return read.first == present; })) return present;
    }
    return object.Add(type);
  }

  void Place(SceneObject& object, std::string_view name, std::string_view text) {
    Transform& transform = *object.GetTransform();
    if (name == "name") return object.SetName(std::string(text));
    if (name == "active") return object.SetActive(Read<bool>(text));
    if (name == "position") return transform.SetLocalPosition(Read<Vector3>(text));
    if (name == "angles") return transform.SetLocalAngles(Read<Vector3>(text));
    if (name == "scale") return transform.SetLocalScale(Read<Vector3>(text));
    if (name != "layer") FailTemplate("Unexpected attribute", name);
    const auto layer = Read<int32_t>(text);
    if (layer < 0 || layer > 31) FailTemplate("No layer", text);
    object.SetLayer(layer);
  }

  void Fill(const Any& object, pugi::xml_node element) {
    const bool isComponent = element.name() == std::string_view("component");
    for (const pugi::xml_attribute attribute : element.attributes()) {
      const std::string_view name = attribute.name();
      if (isComponent && name == "enabled") {
        object.As<Ref<Component>>()->SetEnabled(Read<bool>(attribute.value()));
      } else if (name != "class") {
        // The reader is passed as a function because the type to read is known only once Set has
        // found the member.
        Set(object, name, [&](const Type& type) { return ReadText(attribute.value(), type); });
      }
    }
    for (const pugi::xml_node child : element.children()) {
      Set(object, child.name(), [&](const Type& type) { return ReadElement(child, type); });
    }
  }

  static void Set(const Any& object, std::string_view name, FunctionRef<Any(const Type&)> read) {
    const Type& type = *object.GetType();
    // Fields come before properties of the same name. A static field is passed over, and the name
    // is then tried as a property.
    if (const FieldInfo* field = PropertyUtil::GetField(type, name); field && !field->IsStatic) {
      return field->SetValue(object.Address(), read(field->FieldType()));
    }
    const PropertyInfo* property = PropertyUtil::GetProperty(type, name);
    if (!property || property->IsStatic || !property->CanWrite()) FailTemplate("No member of " + type.FullName(), name);
    property->SetValue(object.Address(), read(property->PropertyType()));
  }

  Any ReadElement(pugi::xml_node element, const Type& type) {
    // A `value` attribute goes first, for lists and structs too; child elements are then not read.
    if (const pugi::xml_attribute value = element.attribute("value")) return ReadText(value.value(), type);
    // Without this, a reference would go on to ReadInstance and create a new object instead of
    // pointing to one.
    if (TypeOf<EngineObject>().Accepts(type)) FailTemplate("A reference needs a value", element.name());
    const ListOps* list = type.List();
    if (!list) return ReadInstance(element, type);

    const auto items = element.children("item");
    // The items are counted first, since a list that can't grow needs its full length now. Three
    // items then go to the indices 0, 1 and 2, while a list that grows gets them by `add`.
    Any read = list->create(static_cast<int32_t>(std::distance(items.begin(), items.end())));
    int32_t index = 0;
    for (const pugi::xml_node item : items) {
      const Any value = ReadElement(item, list->element());
      list->grows() ? list->add(read.Address(), value) : list->set(read.Address(), index++, value);
    }
    return read;
  }

  template <class T>
  T Read(std::string_view text) {
    return ReadText(text, TypeOf<T>()).template As<T>();
  }

  Any ReadText(std::string_view text, const Type& type) {
    // Strings come first and are taken as they are, with their commas and outer spaces.
    if (type.IsString()) return text;
    if (TypeOf<EngineObject>().Accepts(type)) return ReadReference(text, type);
    const bool isNumberWithComma = type.IsPrimitive() && text.find(',') != text.npos;  // 10,5 would be 105
    if (Any leaf; IsLeaf(type) && !isNumberWithComma && DecodeLeaf(CUtils::Trim(text), type, leaf)) return leaf;

    // One piece for each field: a Color has four, so "1,0.5,0" fails. Pieces hold no commas, so a
    // field that is itself split this way can have only one field. A number with a comma ends up
    // here as well and fails, being no struct.
    const std::vector<std::string_view> pieces = CUtils::Split(text, ',');
    if (type.Kind() != TypeKind::Struct || pieces.size() != type.OwnFields().size()) {
      FailTemplate("No " + type.FullName(), text);
    }
    Any value = type.Create();
    for (size_t i = 0; i < pieces.size(); ++i) {
      const FieldInfo& field = type.OwnFields()[i];
      field.SetValue(value.Address(), ReadText(pieces[i], field.FieldType()));
    }
    return value;
  }

  Ref<EngineObject> ReadReference(std::string_view text, const Type& type) {
    if (text.empty()) return nullptr;
    if (text.starts_with('@')) {
      const std::string name(text.substr(1));
      Ref<EngineObject> asset = find_ ? find_(name, type) : nullptr;
      // A missing asset only leaves the member empty, with a warning, while a path that leads
      // nowhere fails the whole template.
      if (!asset) EngineLog::Warning("A template names an asset that is not there : " + name);
      return asset;
    }
    // Paths start at the root of the template, not at the object that holds the component. A data
    // asset has no root, so a path in it fails.
    const Ref<Transform> place = root_ ? root_->GetTransform()->Find(text == "." ? "" : text) : nullptr;
    // A member declared as SceneObject or a base of it gets the object itself; for other types the
    // component is sought on that object.
    if (place && type.Accepts(TypeOf<SceneObject>())) return place->Owner();
    Ref<Component> component = place ? place->Owner()->Get(type) : nullptr;
    if (!component) FailTemplate("No " + type.FullName() + " in the template", text);
    return component;
  }

  const AssetFinder& find_;
  Ref<SceneObject> root_;
  std::vector<std::pair<Ref<Component>, pugi::xml_node>> components_;
};

}  // namespace

Ref<SceneObject> ReadObjectTemplate(std::string_view xml, const AssetFinder& find) {
  // The reader keeps only node handles. The temporary TemplateXml owns the document and lives
  // until the end of this full expression, by which time the tree is filled.
  return TemplateReader(find).ReadTree(TemplateXml(xml).Root("object"));
}

Ref<Asset> ReadDataAsset(std::string_view xml, const AssetFinder& find) {
  return TemplateReader(find).ReadInstance(TemplateXml(xml).Root("asset"), TypeOf<Asset>()).As<Ref<Asset>>();
}

// Creates no objects and looks up no classes. Names come in document order and repeat as often as
// the text has them; malformed XML raises a FormatError.
std::vector<std::string> AssetsNamedIn(std::string_view xml) {
  return TemplateXml(xml).assetNames;
}

}  // namespace QuarnCore::Engine
