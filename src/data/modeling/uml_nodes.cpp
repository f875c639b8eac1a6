/*
 * Mirrors an object graph as a tree of named nodes, by reflection. Binding a value to a node
 * discards its children and generates new ones, each of which is created by the document for its
 * type, attached and then bound in turn, so one bind builds a whole subtree. Writes take the
 * opposite way: a node asks its parent, which stores the value in the owning object and binds the
 * child again.
 */
#include "data/modeling/uml_nodes.h"

#include <algorithm>

#include "core/nesting.h"
#include "core/text/compare.h"
#include "core/text/text_arg.h"
#include "core/text/text_utils.h"
#include "reflection/access/instance_fields.h"

namespace QuarnCore::Reflection::Modeling {

int UmlNode::CompareTo(const UmlNode& other) const {
  return CompareText(Name, other.Name);
}

void UmlNode::AppendChild(const Ref<UmlNode>& child) {
  if (child->mParent)
    throw InvalidOperationError(
        FormatText("Child already have a parent : child={0} parent={1}", child->Name, child->mParent->Name));
  // The map comes first because it refuses a repeated name by throwing, before the ordered list or
  // the parent link has changed.
  mChildNodesMap.Add(child->Name, child);
  // A binary search for the first child that does not sort before the new one. It relies on the
  // list being in order already: "10" goes between "1" and "2".
  const auto place = std::partition_point(mChildNodes.begin(), mChildNodes.end(),
                                          [&](const auto& each) { return each->CompareTo(*child) < 0; });
  mChildNodes.Insert(static_cast<int32_t>(place - mChildNodes.begin()), child);
  child->mParent = this;
}

void UmlNode::ClearChilds() {
  // A child may live on through a reference held elsewhere. Without a parent it can be appended
  // again, and it keeps no pointer to a node that may be destroyed.
  for (const auto& child : mChildNodes) child->mParent = nullptr;
  mChildNodes.Clear();
  mChildNodesMap.Clear();
}

// ---- Values ----

std::string UmlValueNode::GetUMLPath(std::string_view separator) const {
  std::string path;
  // Climbs from this node and puts each name in front. The document element has no owner and so
  // ends the climb: node b under a, with "/" as separator, gives "a/b/".
  for (const UmlValueNode* node = this; node && !node->IsRoot(); node = node->ParentValueNode())
    path.insert(0, node->Name + std::string(separator));
  return path;
}

// A structure is a copy at an address of its own, so only objects can repeat.
bool UmlValueNode::RepeatsAnAncestor() const {
  int32_t depth = 0;
  for (const UmlValueNode* above = ParentValueNode(); above; above = above->ParentValueNode()) {
    // The address identifies the object, so an equal but separate object is no repeat.
    if (above->mValue.Address() == mValue.Address()) return true;
    CheckNesting<InvalidOperationError>(++depth);
  }
  return false;
}

void UmlValueNode::BindValue(Any value, Indexer key) {
  mValue = std::move(value);
  mOwnerIndexer = std::move(key);
  ClearChilds();
  // This ends cycles: where a refers to b and b back to a, the second a gets a node without
  // children. The value must be set by now, as both calls read it.
  if (mValue && !RepeatsAnAncestor()) GenChilds();
}

void UmlValueNode::AddValue(std::string name, const Type& type, const Any& value, Indexer place) {
  const auto child = Required(Root).CreateValueNode(std::move(name), type, mValue);
  // Attaching must come before binding. RepeatsAnAncestor follows the parent links, and an
  // unattached child would see no ancestors, so a cyclic graph would be expanded without end.
  AppendChild(child);
  child->BindValue(value, std::move(place));
}

void UmlValueNode::SetValue(const Any& value) {
  // The parent of the document element is no value node, so setting a value there does nothing.
  if (UmlValueNode* parent = ParentValueNode()) parent->SetFieldValue(*this, value);
}

void UmlValueNode::SetFieldValue(const UmlValueNode& child, const Any& value) {
  // The child is looked up by name, so the node passed in may belong to another tree; the one
  // changed is this node's own.
  const auto own = As<UmlValueNode>(GetChild(child.Name));
  if (!own || !mValue) return;
  Store(own->mOwnerIndexer, value);
  // The child node itself stays, but its children are replaced, and references to the old ones now
  // point to detached nodes.
  own->BindValue(value, own->mOwnerIndexer);
}

void UmlFieldsValueNode::GenChilds() {
  for (const FieldInfo& field : InstanceFieldsOf(*Value().GetType())) {
    // A present value is described by its own class, so a field declared with a base class shows
    // the fields of the derived object. An empty one falls back on the declared type.
    const Any value = field.GetValue(Value().Address());
    AddValue(std::string(field.Name), value ? *value.GetType() : field.FieldType(), value, {&field, {}});
  }
}

void UmlFieldsValueNode::Store(const Indexer& place, const Any& value) {
  Required(place.Field).SetValue(Value().Address(), value);
}

const ListOps& UmlElementsNode::Elements() const {
  // The node's kind was chosen from its first type, but a value of another class may have been
  // bound since. One that is no list is refused here.
  if (!Value().GetType()->List()) Value().ThrowInvalidCast(ValueType());
  return *Value().GetType()->List();
}

void UmlElementsNode::GenChilds() {
  for (int32_t i = 0; i < Elements().count(Value().Address()); ++i) {
    // Skipped elements still count: a list of x, none, y gives children "0" and "2", and the index
    // stored with each stays right for Store.
    if (const Any element = Elements().get(Value().Address(), i))
      AddValue(std::to_string(i), *element.GetType(), element, {nullptr, i});
  }
}

void UmlElementsNode::Store(const Indexer& place, const Any& value) {
  Elements().set(Value().Address(), place.Key.As<int32_t>(), value);
}

const MapOps& UmlMapNode::Entries() const {
  if (!Value().GetType()->Map()) Value().ThrowInvalidCast(ValueType());
  return *Value().GetType()->Map();
}

void UmlMapNode::GenChilds() {
  Entries().ForEach(Value().Address(), [this](const Any& key, const Any& value) {
    // The key itself is kept beside its text, so that Store needs no parsing. Two keys with the
    // same text fail in AppendChild.
    if (value) AddValue(key.ToString(), *value.GetType(), value, {nullptr, key});
  });
}

void UmlMapNode::Store(const Indexer& place, const Any& value) {
  Entries().put(Value().Address(), place.Key, value);
}

// ---- The document ----

UmlDocument::UmlDocument(Any data)
    : UmlNode(nullptr, std::string(Required(data.GetType()).Name())),
      Data(std::move(data)),
      DocumentElement(CreateValueNode("Document", *Data.GetType(), {})) {
  // The empty owner given above makes this element the root of paths. Data is declared before
  // DocumentElement and so is ready when the element is created.
  DocumentElement->BindValue(Data, {});
  AppendChild(DocumentElement);
}

Ref<UmlValueNode> UmlDocument::CreateValueNode(std::string name, const Type& type, Any owner) {
  // Arrays have list operations too, so they must be tested before lists to get their own node.
  if (type.Kind() == TypeKind::Array) return New<UmlArrayNode>(this, std::move(name), type, std::move(owner));
  if (UmlValueNode::IsLeafType(type)) return New<UmlLeafValueNode>(this, std::move(name), type, std::move(owner));
  if (type.Map()) return New<UmlMapNode>(this, std::move(name), type, std::move(owner));
  if (type.List()) return New<UmlListNode>(this, std::move(name), type, std::move(owner));
  return New<UmlFieldsValueNode>(this, std::move(name), type, std::move(owner));
}

Ref<UmlValueNode> UmlDocument::GetPath(std::string_view path) const {
  Ref<UmlNode> node = DocumentElement;
  for (const std::string_view name : CUtils::Split(path, '.')) {
    // After the first name that is not found, the remaining ones are passed over and the result is
    // none.
    if (node) node = node->GetChild(name);
  }
  return As<UmlValueNode>(node);
}

}  // namespace QuarnCore::Reflection::Modeling
