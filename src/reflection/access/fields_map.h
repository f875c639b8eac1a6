#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/access/type_desc.h"

namespace QuarnCore::Reflection {

// The members of one object type that give values of one type, by name: fields, properties and methods without
// parameters. No type is converted.
class FieldsMap {
 public:
  FieldsMap(const Type& objType, const Type& fieldType, std::initializer_list<const Type*> compatibilityTypes = {});

  const Type& ObjectType() const { return objectType_; }
  const Type& FieldType() const { return *compatibilityTypes_[0]; }
  // `FieldType`, then the others that are taken for it.
  const ArrayList<const Type*>& CompatibilityTypes() const { return compatibilityTypes_; }
  // In the order of their names.
  const ArrayList<Ref<const MemberDescAttribute>>& Fields() const { return listFields_; }
  std::string ToString() const { return objectType_.FullName(); }

  // Null for a name that isn't mapped.
  Ref<const MemberDescAttribute> GetFieldDesc(std::string_view fieldName) const { return fieldmap_.Get(fieldName); }
  bool TryGetValue(const Any& owner, std::string_view fieldName, Any& ret) const;
  Any GetValue(const Any& owner, std::string_view fieldName) const;
  void SetValue(const Any& owner, std::string_view fieldName, const Any& value) const;

  // The default of T, and false, for a name that isn't mapped; an InvalidCastError for a value of another kind.
  template <class T>
  bool TryGetValueAs(const Any& owner, std::string_view fieldName, T& ret) const {
    Any value;
    const bool mapped = TryGetValue(owner, fieldName, value);
    ret = mapped ? value.As<T>() : T();
    return mapped;
  }
  template <class T>
  T GetValueAs(const Any& owner, std::string_view fieldName) const {
    T value{};
    TryGetValueAs(owner, fieldName, value);
    return value;
  }

 private:
  void Add(const MemberInfo& member);

  const Type& objectType_;
  ArrayList<const Type*> compatibilityTypes_;
  ArrayList<Ref<const MemberDescAttribute>> listFields_;
  HashMap<std::string, Ref<const MemberDescAttribute>> fieldmap_;
};

// The maps of one object type. Two for the same field type fail with a DuplicateKeyError.
struct FieldsType {
  const Type* ObjectType;
  HashMap<const Type*, Ref<const FieldsMap>> FieldsTypes;

  FieldsType(const Type& objectType, std::initializer_list<Ref<const FieldsMap>> fields);
};

// The maps of many object types.
class FieldManager {
 public:
  // A DuplicateKeyError for an object type that was added before.
  void AddFieldsType(Ref<const FieldsType> fm);
  // The map for exactly these two types, or null.
  Ref<const FieldsMap> GetFields(const Type& objectType, const Type& fieldType) const;

 private:
  HashMap<const Type*, Ref<const FieldsType>> AllMaps;
};

}  // namespace QuarnCore::Reflection
