#pragma once

#include <functional>
#include <span>
#include <string_view>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/in_force.h"
#include "reflection/type.h"

// Data objects seen member by member. Code that fills or dumps them goes through the current factory, so that a game
// may put its own in place.
namespace QuarnCore::Reflection {

struct IDynamicTypeInfo;

// One data member: how to read and write it. Errors of the member itself reach the caller.
struct IDynamicMemberInfo {
  virtual ~IDynamicMemberInfo() = default;
  // Whether the member holds data objects, rather than plain values or containers.
  virtual bool IsDynamicFieldType() const = 0;
  virtual std::string_view Name() const = 0;
  virtual const Type& MemberType() const = 0;
  virtual const MemberInfo& Member() const = 0;
  // Of the member's type; null when it has none.
  virtual Ref<IDynamicTypeInfo> DynamicType() const = 0;
  virtual bool CanRead() const = 0;
  virtual bool CanWrite() const = 0;
  virtual Any GetValue(const Any& owner) const = 0;
  virtual void SetValue(const Any& owner, const Any& fieldValue) const = 0;
};

template <class T>
struct IDynamicMemberInfoOf : IDynamicMemberInfo {
  virtual const T& Field() const = 0;
};
using IDynamicFieldInfo = IDynamicMemberInfoOf<FieldInfo>;
using IDynamicPropertyInfo = IDynamicMemberInfoOf<PropertyInfo>;
using IDynamicMethodInfo = IDynamicMemberInfoOf<MethodInfo>;

template <class T>
using DynamicMembers = ArrayList<Ref<IDynamicMemberInfoOf<T>>>;
template <class T>
using DynamicMemberMap = HashMap<std::string, Ref<IDynamicMemberInfoOf<T>>>;

// A data class: its own fields come first, then inherited ones, nearest base first.
struct IDynamicTypeInfo {
  virtual ~IDynamicTypeInfo() = default;
  virtual const Type& DataType() const = 0;
  virtual Any CreateInstance(std::span<const Any> args = {}) const = 0;
  // The lookups by name give null for an unknown one.
  virtual const DynamicMembers<FieldInfo>& GetFields() const = 0;
  virtual Ref<IDynamicFieldInfo> GetField(std::string_view fieldName) const = 0;
  virtual const DynamicMembers<PropertyInfo>& GetProperties() const = 0;
  virtual Ref<IDynamicPropertyInfo> GetProperty(std::string_view fieldName) const = 0;
  virtual const DynamicMembers<MethodInfo>& GetMethods() const = 0;
  virtual Ref<IDynamicMethodInfo> GetMethod(std::string_view fieldName) const = 0;
};

class DynamicTypeFactory : public Replaceable<DynamicTypeFactory> {
 public:
  static DynamicTypeFactory& Instance();

  // A class that is no text and no container.
  virtual bool IsDynamicType(const Type& type) const;
  // What counts as a data member: instance fields; marked properties, getters and setters.
  virtual bool IsDynamicMember(const MemberInfo& info) const;
  virtual bool IsDynamicField(const FieldInfo& field) const;
  virtual bool IsDynamicProperty(const PropertyInfo& field) const;
  virtual bool IsDynamicMethod(const MethodInfo& field) const;

  // Null for a type without data members of its own kind: a value, a text, a list, a map. From any thread.
  virtual Ref<IDynamicTypeInfo> GetTypeInfo(const Type& type) = 0;
  // Null when the factory makes none of that kind.
  virtual Ref<IDynamicFieldInfo> CreateFieldInfo(const FieldInfo& field) = 0;
  virtual Ref<IDynamicPropertyInfo> CreatePropertyInfo(const PropertyInfo& field) = 0;
  virtual Ref<IDynamicMethodInfo> CreateMethodInfo(const MethodInfo& field) = 0;
  Ref<IDynamicMemberInfo> CreateMemberInfo(const MemberInfo& field);

  // By name, in the order of the type's listings: the data members, or those that `select` takes. Two members of one
  // name fail with a DuplicateKeyError.
  template <class T>
  using Select = std::function<bool(const T&)>;
  DynamicMemberMap<FieldInfo> GetFields(const Type& type, const Select<FieldInfo>& select = {});
  DynamicMemberMap<PropertyInfo> GetProperties(const Type& type, const Select<PropertyInfo>& select = {});
  DynamicMemberMap<MethodInfo> GetMethods(const Type& type, const Select<MethodInfo>& select = {});
};

}  // namespace QuarnCore::Reflection
