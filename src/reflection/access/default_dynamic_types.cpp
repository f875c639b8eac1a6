#include "reflection/access/default_dynamic_types.h"

#include <mutex>

#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Reflection {
namespace {

template <class T>
class DefaultMemberInfo : public IDynamicMemberInfoOf<T> {
 public:
  DefaultMemberInfo(const T& field, const Type& memberType)
      : field_(field), type_(memberType), dynamic_(DynamicTypeFactory::Instance().IsDynamicType(memberType)) {}

  const T& Field() const override { return field_; }
  bool IsDynamicFieldType() const override { return dynamic_; }
  std::string_view Name() const override { return field_.Name; }
  const Type& MemberType() const override { return type_; }
  const MemberInfo& Member() const override { return field_; }
  // Found at the first request, for types refer to each other.
  Ref<IDynamicTypeInfo> DynamicType() const override {
    std::call_once(found_, [this] { ftype_ = DynamicTypeFactory::Instance().GetTypeInfo(type_); });
    return ftype_;
  }
  Any GetValue(const Any& owner) const override { return PropertyUtil::GetMemberValue(&field_, owner); }
  void SetValue(const Any& owner, const Any& fieldValue) const override {
    PropertyUtil::SetMemberValue(&field_, owner, fieldValue);
  }

 private:
  const T& field_;
  const Type& type_;
  const bool dynamic_;
  mutable std::once_flag found_;
  mutable Ref<IDynamicTypeInfo> ftype_;
};

struct DefaultFieldInfo : DefaultMemberInfo<FieldInfo> {
  explicit DefaultFieldInfo(const FieldInfo& field) : DefaultMemberInfo(field, field.FieldType()) {}
  bool CanRead() const override { return true; }
  bool CanWrite() const override { return true; }
};

struct DefaultPropertyInfo : DefaultMemberInfo<PropertyInfo> {
  explicit DefaultPropertyInfo(const PropertyInfo& field) : DefaultMemberInfo(field, field.PropertyType()) {}
  bool CanRead() const override { return Field().CanRead(); }
  bool CanWrite() const override { return Field().CanWrite(); }
};

// A method with a result reads, one without writes.
struct DefaultMethodInfo : DefaultMemberInfo<MethodInfo> {
  explicit DefaultMethodInfo(const MethodInfo& field)
      : DefaultMemberInfo(field, HasResult(field) ? field.ReturnType() : field.Parameters.at(0)()) {}
  bool CanRead() const override { return HasResult(Field()); }
  bool CanWrite() const override { return !CanRead(); }
  Any GetValue(const Any& owner) const override { return CanRead() ? PropertyUtil::Invoke(Field(), owner, {}) : Any(); }
  void SetValue(const Any& owner, const Any& fieldValue) const override {
    if (CanWrite()) PropertyUtil::Invoke(Field(), owner, std::span(&fieldValue, 1));
  }

 private:
  static bool HasResult(const MethodInfo& method) { return &method.ReturnType() != &TypeOf<void>(); }
};

template <class T>
DynamicMembers<T> ValuesOf(const DynamicMemberMap<T>& map) {
  return DynamicMembers<T>(map.Values());
}

class DefaultDynamicTypeInfo : public IDynamicTypeInfo {
 public:
  explicit DefaultDynamicTypeInfo(const Type& type)
      : type_(type),
        fields_map_(DynamicTypeFactory::Instance().GetFields(type)),
        property_map_(DynamicTypeFactory::Instance().GetProperties(type)),
        methods_map_(DynamicTypeFactory::Instance().GetMethods(type)),
        fields_(ValuesOf(fields_map_)),
        properties_(ValuesOf(property_map_)),
        methods_(ValuesOf(methods_map_)) {}

  const Type& DataType() const override { return type_; }
  Any CreateInstance(std::span<const Any> args) const override { return ReflectionUtil::CreateInstance(type_, args); }
  const DynamicMembers<FieldInfo>& GetFields() const override { return fields_; }
  Ref<IDynamicFieldInfo> GetField(std::string_view fieldName) const override { return fields_map_.Get(fieldName); }
  const DynamicMembers<PropertyInfo>& GetProperties() const override { return properties_; }
  Ref<IDynamicPropertyInfo> GetProperty(std::string_view fieldName) const override {
    return property_map_.Get(fieldName);
  }
  const DynamicMembers<MethodInfo>& GetMethods() const override { return methods_; }
  Ref<IDynamicMethodInfo> GetMethod(std::string_view fieldName) const override { return methods_map_.Get(fieldName); }

 private:
  const Type& type_;
  const DynamicMemberMap<FieldInfo> fields_map_;
  const DynamicMemberMap<PropertyInfo> property_map_;
  const DynamicMemberMap<MethodInfo> methods_map_;
  const DynamicMembers<FieldInfo> fields_;
  const DynamicMembers<PropertyInfo> properties_;
  const DynamicMembers<MethodInfo> methods_;
};

// An array has elements, but no members.
class ArrayDynamicTypeInfo : public IDynamicTypeInfo {
 public:
  explicit ArrayDynamicTypeInfo(const Type& type) : type_(type) {}

  const Type& DataType() const override { return type_; }
  // More lengths than one make an array of as many dimensions.
  Any CreateInstance(std::span<const Any> args) const override {
    if (args.size() < 2) return ReflectionUtil::CreateInstance(type_, args);
    const Type& element = type_.List()->element();
    return ReflectionUtil::CreateInstance(ReflectionUtil::GetArrayType(element, static_cast<int32_t>(args.size())),
                                          args);
  }
  const DynamicMembers<FieldInfo>& GetFields() const override { Fail(); }
  Ref<IDynamicFieldInfo> GetField(std::string_view) const override { Fail(); }
  const DynamicMembers<PropertyInfo>& GetProperties() const override { Fail(); }
  Ref<IDynamicPropertyInfo> GetProperty(std::string_view) const override { Fail(); }
  const DynamicMembers<MethodInfo>& GetMethods() const override { Fail(); }
  Ref<IDynamicMethodInfo> GetMethod(std::string_view) const override { Fail(); }

 private:
  [[noreturn]] static void Fail() { throw NotImplementedError("An array has no members"); }

  const Type& type_;
};

// Goes by the types' own records. It makes no infos of methods.
class DefaultDynamicTypeFactory : public DynamicTypeFactory {
 public:
  Ref<IDynamicTypeInfo> GetTypeInfo(const Type& type) override {
    if (type.Kind() == TypeKind::Array) return New<ArrayDynamicTypeInfo>(type);
    if (!IsDynamicType(type)) return nullptr;
    std::lock_guard guard(lock_);
    Ref<IDynamicTypeInfo> info;
    types_.TryGetOrCreate(&type, info, [](const Type* key) { return New<DefaultDynamicTypeInfo>(*key); });
    return info;
  }
  Ref<IDynamicFieldInfo> CreateFieldInfo(const FieldInfo& field) override { return New<DefaultFieldInfo>(field); }
  Ref<IDynamicPropertyInfo> CreatePropertyInfo(const PropertyInfo& field) override {
    return New<DefaultPropertyInfo>(field);
  }
  Ref<IDynamicMethodInfo> CreateMethodInfo(const MethodInfo&) override { return nullptr; }

 private:
  std::recursive_mutex lock_;  // a game may describe members by their types
  HashMap<const Type*, Ref<IDynamicTypeInfo>> types_;
};

}  // namespace

Ref<IDynamicMethodInfo> NewDefaultMethodInfo(const MethodInfo& field) {
  return New<DefaultMethodInfo>(field);
}

DynamicTypeFactory& DynamicTypeFactory::Instance() {
  return CurrentOr<DefaultDynamicTypeFactory>();
}

}  // namespace QuarnCore::Reflection
