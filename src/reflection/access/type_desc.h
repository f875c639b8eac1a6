#pragma once

#include <string>
#include <string_view>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/desc_attributes.h"

namespace QuarnCore::Reflection {

struct IDynamicMemberInfo;

// A type with its description, own or of the nearest base class; null when none is described.
struct TypeDescAttribute {
  const DescAttribute* Desc = nullptr;
  const Type* DataType = nullptr;

  TypeDescAttribute() = default;
  explicit TypeDescAttribute(const Type& type);

  // The description, else the type's short name.
  std::string ToString() const;
  // By full name.
  int CompareTo(const TypeDescAttribute& other) const;

  // Empty without a description.
  static std::string_view GetDescText(const Type& type);
  static std::string_view GetCatgoryName(const Type& type);
};

// A field, property or method with its description; the way to read and write it.
struct MemberDescAttribute {
  const DescAttribute* Desc = nullptr;
  const MemberInfo* DataField = nullptr;
  // A method's is that of its result.
  const Type* FieldType = nullptr;
  Ref<IDynamicMemberInfo> DynamicField;

  // Fails for another kind of member.
  explicit MemberDescAttribute(const MemberInfo& member);

  std::string_view Name() const { return DataField->Name; }
  // "Class -> field;  - description".
  std::string ToString() const;
  // By name.
  int CompareTo(const MemberDescAttribute& other) const;

  // A failure is logged; it gives none, or leaves the member as it is. A method is called, to write it with the value.
  Any GetValue(const Any& owner) const;
  void SetValue(const Any& owner, const Any& value) const;
};

// The described concrete subclasses of a base type, grouped by the category of their descriptions.
// Types stand in registry order, categories in the order of their first type.
class Catgorys {
 public:
  explicit Catgorys(const Type& baseType);
  // Built at the first request. For the main thread only.
  static const Catgorys& GetCatgory(const Type& baseType);

  const Type& BaseType() const { return *base_; }
  const ArrayList<std::string>& CatgoryNames() const { return catgorysName_; }
  // Null for an unknown category.
  const ArrayList<TypeDescAttribute>* GetCatgoryTypes(std::string_view name) const { return catgorysMap_.Find(name); }
  // Null for a type that isn't listed.
  const TypeDescAttribute* GetTypeDescAttribute(const Type& type) const;

 private:
  const Type* base_;
  HashMap<std::string, ArrayList<TypeDescAttribute>> catgorysMap_;
  ArrayList<std::string> catgorysName_;
};

}  // namespace QuarnCore::Reflection
