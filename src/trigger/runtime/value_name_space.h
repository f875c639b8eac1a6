#pragma once

#include <span>
#include <string>
#include <string_view>

#include "reflection/access/fields_map.h"
#include "trigger/model/node_bases.h"

namespace QuarnCore::EventTrigger {

// The families of value nodes that an editor offers, and the members that scripts may read of objects by name.
// Once it is filled, any thread may read it.
class ValueNameSpace {
 public:
  // A family, and the node that a new argument of its kind starts as.
  struct BaseTypeDefine {
    Reflection::TypeDescAttribute BaseType;
    const Type* DefaultType = nullptr;

    std::string ToString() const { return BaseType.ToString(); }
  };
  using Types = std::initializer_list<const Type*>;

  // Knows the families of texts, integers, reals and booleans.
  ValueNameSpace();
  virtual ~ValueNameSpace() = default;
  ValueNameSpace(const ValueNameSpace&) = delete;
  ValueNameSpace& operator=(const ValueNameSpace&) = delete;

  // ---- Families ----

  // An error for a class that is not the root of a family, and for one that is known already.
  void RegistBaseValueType(const Type& valueType, const Type* defaultValueType);
  // By full name.
  const ArrayList<BaseTypeDefine>& DescTypes() const { return families_; }
  // The family of a node class, or null.
  const BaseTypeDefine* GetBaseValueType(const Type& type) const;
  // None for a class that is not the root of a known family.
  virtual Ref<AbstractValue> MakeDefault(const Type& desc) const;

  // ---- Members: fields, properties and methods without parameters, of an object's exact class ----

  const Reflection::FieldManager& Fields() const { return fields_; }
  // An error for a class that is known already.
  void AddObjectType(const Type& objType);
  // Passes over interfaces.
  void RegistClassFields(Types dataTypes);
  // Every class of the registry that implements one of them.
  void RegistInterfaceFields(Types interfaces);
  // A concrete class, not nested in another, that can stand for `baseType`.
  static bool IsAssignableType(const Type& type, const Type& baseType);
  // The kinds of number that are read as `type` is: all integers of up to 32 bits, or both reals.
  static std::span<const Type* const> GetCompatibilityTypes(const Type& type);

  // False for a member that is unknown or of another kind. One that fails is logged, and gives none.
  bool TryGetValue(const Any& owner, std::string_view fieldname, const Type& fieldType, Any& value) const;
  Any GetValue(const Any& owner, std::string_view fieldname, const Type& fieldType) const;

  // The same with the default of T for none.
  template <class T>
  bool TryGetValueAs(const Any& owner, std::string_view fieldname, T& value) const {
    Any read;
    const bool known = TryGetValue(owner, fieldname, TypeOf<T>(), read);
    value = read ? read.As<T>() : T();
    return known;
  }
  template <class T>
  T GetValueAs(const Any& owner, std::string_view fieldname) const {
    T value{};
    TryGetValueAs(owner, fieldname, value);
    return value;
  }

 private:
  ArrayList<BaseTypeDefine> families_;
  Reflection::FieldManager fields_;
};

}  // namespace QuarnCore::EventTrigger
