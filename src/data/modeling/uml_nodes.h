#pragma once

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/desc_attributes.h"

// An object and all that its public fields, elements and map values reach, as a tree of named nodes.
namespace QuarnCore::Reflection::Modeling {

class UmlDocument;

// A node owns its children, and its document must outlive it.
class UmlNode {
 public:
  UmlNode(UmlDocument* root, std::string name) : Name(std::move(name)), Root(root) {}
  UmlNode(const UmlNode&) = delete;
  UmlNode& operator=(const UmlNode&) = delete;
  virtual ~UmlNode() { ClearChilds(); }

  const std::string Name;
  HashMap<std::string, Any> Attributes;
  UmlDocument* const Root;  // null for the document itself

  UmlNode* ParentNode() const { return mParent; }
  // Ordered by name: "10" stands before "2".
  const ArrayList<Ref<UmlNode>>& ChildNodes() const { return mChildNodes; }
  // None without one of that name.
  Ref<UmlNode> GetChild(std::string_view name) const { return mChildNodesMap.Get(name); }
  Ref<UmlNode> operator[](std::string_view name) const { return GetChild(name); }
  virtual int CompareTo(const UmlNode& other) const;

  // A node that has a parent, and a second one of a name, are refused.
  void AppendChild(const Ref<UmlNode>& child);
  void ClearChilds();

 private:
  UmlNode* mParent = nullptr;
  ArrayList<Ref<UmlNode>> mChildNodes;
  HashMap<std::string, Ref<UmlNode>> mChildNodesMap;
};

// Stands for one value. One that is also the value of an ancestor has no children.
class UmlValueNode : public UmlNode {
 public:
  // How the value is reached from its owner: by a field, or by an element's index or key.
  struct Indexer {
    const FieldInfo* Field = nullptr;
    Any Key;
    bool operator==(const Indexer&) const = default;
  };

  UmlValueNode(UmlDocument* root, std::string name, const Type& type, Any owner)
      : UmlNode(root, std::move(name)), mValueType(type), mOwnerObject(std::move(owner)) {}

  // As it was made, whatever is bound later.
  const Type& ValueType() const { return mValueType; }
  const Any& OwnerObject() const { return mOwnerObject; }
  const Indexer& OwnerIndexer() const { return mOwnerIndexer; }
  const Any& Value() const { return mValue; }
  UmlValueNode* ParentValueNode() const { return dynamic_cast<UmlValueNode*>(ParentNode()); }
  bool IsRoot() const { return mOwnerObject.IsNull(); }
  bool IsLeaf() const { return IsLeafType(mValueType); }
  static bool IsLeafType(const Type& type) { return type.IsPrimitive() || type.IsEnum() || type.IsString(); }
  bool RepeatsAnAncestor() const;
  // Of the field that holds the value, or null.
  const DescAttribute* FieldDesc() const { return FieldMark<DescAttribute>(); }
  // The names from below the document element down to this node, each followed by the separator.
  std::string GetUMLPath(std::string_view separator) const;

  // Makes the children anew.
  void BindValue(Any value, Indexer key);
  // Writes the value into the owner, and binds it.
  void SetValue(const Any& value);
  // The same for the child of that node's name, if there is one.
  void SetFieldValue(const UmlValueNode& child, const Any& value);

 protected:
  // Both are called only while there is a value.
  virtual void GenChilds() = 0;
  virtual void Store(const Indexer& place, const Any& value) = 0;

  void AddValue(std::string name, const Type& type, const Any& value, Indexer place);
  template <class A>
  const A* FieldMark() const {
    return mOwnerIndexer.Field ? mOwnerIndexer.Field->Get<A>() : nullptr;
  }

 private:
  const Type& mValueType;
  const Any mOwnerObject;
  Indexer mOwnerIndexer;
  Any mValue;
};

class UmlLeafValueNode final : public UmlValueNode {
 public:
  using UmlValueNode::UmlValueNode;

 private:
  void GenChilds() override {}
  void Store(const Indexer&, const Any&) override {}
};

// A child for each public field of the bound value's class, also for one that is none.
class UmlFieldsValueNode final : public UmlValueNode {
 public:
  using UmlValueNode::UmlValueNode;

 private:
  void GenChilds() override;
  void Store(const Indexer& place, const Any& value) override;
};

// A child for each element that is not none, named by its position.
class UmlElementsNode : public UmlValueNode {
 public:
  using UmlValueNode::UmlValueNode;
  const ListAttribute* ListDesc() const { return FieldMark<ListAttribute>(); }

 private:
  void GenChilds() override;
  void Store(const Indexer& place, const Any& value) override;
  const ListOps& Elements() const;
};

class UmlArrayNode final : public UmlElementsNode {
 public:
  using UmlElementsNode::UmlElementsNode;
  const Type& ElementType() const { return ValueType().List()->element(); }
  int32_t Rank() const { return ValueType().Rank(); }
  const Any& ArrayValue() const { return Value(); }
};

class UmlListNode final : public UmlElementsNode {
 public:
  using UmlElementsNode::UmlElementsNode;
  const Type& GenericElementType() const { return ValueType().List()->element(); }
  const Any& ListValue() const { return Value(); }
};

// A child for each value that is not none, named by its key's text.
class UmlMapNode final : public UmlValueNode {
 public:
  using UmlValueNode::UmlValueNode;
  const Type& GenericKeyType() const { return ValueType().Map()->key(); }
  const Type& GenericValueType() const { return ValueType().Map()->value(); }
  const Any& MapValue() const { return Value(); }

 private:
  void GenChilds() override;
  void Store(const Indexer& place, const Any& value) override;
  const MapOps& Entries() const;
};

class UmlDocument : public UmlNode {
 public:
  // Builds the whole tree. None is a NullReferenceError.
  explicit UmlDocument(Any data);

  const Any Data;
  Ref<UmlValueNode> DocumentElement;

  const TableClassAttribute* DataTypeDesc() const { return Data.GetType()->FindMark<TableClassAttribute>(); }
  // Of the kind that the type asks for; neither bound nor attached.
  Ref<UmlValueNode> CreateValueNode(std::string name, const Type& type, Any owner);
  // By the names below the document element, joined with dots; or none.
  Ref<UmlValueNode> GetPath(std::string_view path) const;
};

}  // namespace QuarnCore::Reflection::Modeling
