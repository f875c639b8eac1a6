#pragma once

#include <functional>
#include <string_view>

#include "core/collections/array_list.h"
#include "reflection/access/property_ext.h"

namespace QuarnCore::Reflection {

struct DescAttribute;
struct ListAttribute;

// A marked field that a walk found, with the object that holds it.
template <class A, class T = Any>
struct FieldAttributeValue {
  const A* AttributeData;
  const FieldInfo* Field;
  Any FieldOwner;
  T FieldValue;
};

// Sees inside objects: lists members in fixed orders, walks object graphs, copies fields. Objects are given as values
// of any kind; a member of another class than the object's fails with an InvalidCastError.
struct PropertyUtil : PropertyExt {
  // ---- Members ----

  // The fields of the class itself, then the instance fields it inherits, nearest base first. With `recursion_base`
  // those of the root first and the class's own last, the bases' static fields and constants included.
  static ArrayList<const FieldInfo*> GetFields(const Type& type, bool recursion_base);
  // Appends those that the list doesn't hold yet.
  static void GetFields(const Type& type, ArrayList<const FieldInfo*>& list, bool recursion_base);
  // Own members, then inherited ones, nearest base first; an overridden member is listed once, at its last override.
  static ArrayList<const PropertyInfo*> GetProperties(const Type& type);
  static ArrayList<const MethodInfo*> GetMethods(const Type& type);

  // The nearest field of that name, static ones of the bases included, or null.
  static const FieldInfo* GetField(const Type& type, std::string_view fieldName);
  static const PropertyInfo* GetProperty(const Type& type, std::string_view name);
  static const MethodInfo* GetMethod(const Type& type, std::string_view name);

  // By name, in place.
  static ArrayList<const FieldInfo*>& SortFields(ArrayList<const FieldInfo*>& fields);
  static ArrayList<const PropertyInfo*>& SortProperties(ArrayList<const PropertyInfo*>& properties);

  // ---- Descriptions ----

  static const DescAttribute* GetDesc(const Type& type);
  static const DescAttribute* GetDesc(const MemberInfo& member);
  static const ListAttribute* GetListDesc(const MemberInfo& member);

  // Null when the value has no name.
  template <class A>
  static const A* GetEnumAttribute(const Any& value) {
    const EnumValueInfo* info = GetEnumValue(value);
    return info ? info->Get<A>() : nullptr;
  }
  // The description of an enumeration's value, else its name, else its number.
  static std::string GetEnumDescriptionText(const Any& value);
  // The first value with that description; else the one of that name, whatever its letter case, or an ArgumentError.
  static Any GetEnumFromDescription(const Type& enumType, std::string_view descText);
  // By description only; an error when there is none.
  template <class E>
  static E GetEnumFromDescription(std::string_view descText) {
    const EnumValueInfo* found = FindEnumDescription(TypeOf<E>(), descText);
    if (!found) ThrowNoDescription(descText);
    return static_cast<E>(found->Value);
  }

  // ---- Walks ----
  //
  // Depth first, in the order of fields, elements and map entries. An object that is reached along two paths is
  // reported twice; one that holds itself is not entered again. A graph nested too deep is logged and cut off there.

  // `field` is null for elements, whose `key` is their 32-bit index or their map key.
  // True from a field ends the walk of its owner's fields.
  using CollectFieldValue =
      std::function<bool(const Any& owner, const FieldInfo* field, const Any& key, const Any& value)>;
  static void CollectFieldValues(const Any& data, const CollectFieldValue& action);

  // Every T (a Ref or a plain value) below `data`, itself included.
  template <class T>
  static void CollectFieldTypeValues(const Any& data, ArrayList<T>& collection) {
    VisitValues(data, kIsRef<T>, [&](const Any& value) {
      if (T found{}; value.TryGet(found)) collection.Add(std::move(found));
    });
  }

  // The values, other than null, of the fields marked with an A. What lies below a marked field is not searched.
  template <class A, class T = Any>
  static void CollectFieldAttributeValues(const Any& data, ArrayList<FieldAttributeValue<A, T>>& collection) {
    VisitFields(data, [&](const Any& owner, const FieldInfo& field, const Any& value) {
      const A* attribute = field.Get<A>();
      if (T found{}; attribute && value.TryGet(found)) collection.Add({attribute, &field, owner, std::move(found)});
      return attribute != nullptr;
    });
  }
  template <class A, class T = Any>
  static ArrayList<FieldAttributeValue<A, T>> CollectFieldAttributeValues(const Any& data) {
    ArrayList<FieldAttributeValue<A, T>> collection;
    CollectFieldAttributeValues(data, collection);
    return collection;
  }

  // ---- Access ----

  // The field of that name, else the property, else the result of the method without arguments. One that can't be read
  // as a T is logged and passed over; the default of T when none is left.
  template <class T>
  static T GetFieldOrPropertyOrMethodValue(const Any& componentData, std::string_view fieldName) {
    T value{};
    ReadMember(componentData, fieldName, [&](const Any& read) { value = read.As<T>(); });
    return value;
  }
  // Null, or nothing done, for a member that can't be read or written.
  static Any GetMemberValue(const MemberInfo* field, const Any& obj);
  static void SetMemberValue(const MemberInfo* field, const Any& obj, const Any& value);
  // `obj` is unused for a static method.
  static Any Invoke(const MethodInfo& method, const Any& obj, std::span<const Any> arguments = {});

  // Every instance field, references shared. Objects of different types fail with "Type not same !!!".
  static void CopyFieldsTo(const Any& src, const Any& dst);
  static void CopyFieldsTo(const Object& src, Object& dst);
  static void CopyFieldTo(std::string_view fieldName, const Any& src, const Any& dst);

 private:
  static const EnumValueInfo* GetEnumValue(const Any& value);
  static const EnumValueInfo* FindEnumDescription(const Type& enumType, std::string_view descText);
  [[noreturn]] static void ThrowNoDescription(std::string_view descText);
  // With `objectsOnly`, fields that are declared as plain values or texts are not even read.
  static void VisitValues(const Any& data, bool objectsOnly, const std::function<void(const Any&)>& visit);
  // True from `visit` leaves out what lies below the field.
  static void VisitFields(const Any& data,
                          const std::function<bool(const Any& owner, const FieldInfo&, const Any& value)>& visit);
  static void ReadMember(const Any& owner, std::string_view name, const std::function<void(const Any&)>& read);
};

}  // namespace QuarnCore::Reflection
