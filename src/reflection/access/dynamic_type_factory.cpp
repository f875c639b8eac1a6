#include "reflection/access/dynamic_type_factory.h"

#include "reflection/access/property_util.h"
#include "reflection/desc_attributes.h"

namespace QuarnCore::Reflection {
namespace {

template <class T, class Create>
DynamicMemberMap<T> Describe(const ArrayList<const T*>& members, const DynamicTypeFactory::Select<T>& select,
                             Create&& create) {
  DynamicMemberMap<T> infos;
  for (const T* member : members) {
    if (!select(*member)) continue;
    if (auto info = create(*member)) infos.Add(std::string(member->Name), std::move(info));
  }
  return infos;
}

}  // namespace

bool DynamicTypeFactory::IsDynamicType(const Type& type) const {
  return type.Kind() == TypeKind::Class || type.Kind() == TypeKind::Object;
}

bool DynamicTypeFactory::IsDynamicMember(const MemberInfo& info) const {
  switch (info.Kind) {
    case MemberKind::Field:
      return IsDynamicField(static_cast<const FieldInfo&>(info));
    case MemberKind::Property:
      return IsDynamicProperty(static_cast<const PropertyInfo&>(info));
    case MemberKind::Method:
      return IsDynamicMethod(static_cast<const MethodInfo&>(info));
    default:
      return false;
  }
}

bool DynamicTypeFactory::IsDynamicField(const FieldInfo& field) const {
  return !field.IsStatic;
}

bool DynamicTypeFactory::IsDynamicProperty(const PropertyInfo& field) const {
  return PropertyUtil::GetAttribute<DynamicPropertyAttribute>(field) != nullptr;
}

bool DynamicTypeFactory::IsDynamicMethod(const MethodInfo& field) const {
  const bool hasResult = &field.ReturnType() != &TypeOf<void>();
  if (hasResult) return field.Parameters.empty() && PropertyUtil::GetAttribute<DynamicGetMethodAttribute>(field);
  return field.Parameters.size() == 1 && PropertyUtil::GetAttribute<DynamicSetMethodAttribute>(field);
}

Ref<IDynamicMemberInfo> DynamicTypeFactory::CreateMemberInfo(const MemberInfo& field) {
  switch (field.Kind) {
    case MemberKind::Field:
      return CreateFieldInfo(static_cast<const FieldInfo&>(field));
    case MemberKind::Property:
      return CreatePropertyInfo(static_cast<const PropertyInfo&>(field));
    case MemberKind::Method:
      return CreateMethodInfo(static_cast<const MethodInfo&>(field));
    default:
      return nullptr;
  }
}

DynamicMemberMap<FieldInfo> DynamicTypeFactory::GetFields(const Type& type, const Select<FieldInfo>& select) {
  return Describe<FieldInfo>(
      PropertyUtil::GetFields(type, false),
      select ? select : [this](const FieldInfo& field) { return IsDynamicField(field); },
      [this](const FieldInfo& field) { return CreateFieldInfo(field); });
}

DynamicMemberMap<PropertyInfo> DynamicTypeFactory::GetProperties(const Type& type, const Select<PropertyInfo>& select) {
  return Describe<PropertyInfo>(
      PropertyUtil::GetProperties(type),
      select ? select : [this](const PropertyInfo& property) { return IsDynamicProperty(property); },
      [this](const PropertyInfo& property) { return CreatePropertyInfo(property); });
}

DynamicMemberMap<MethodInfo> DynamicTypeFactory::GetMethods(const Type& type, const Select<MethodInfo>& select) {
  return Describe<MethodInfo>(
      PropertyUtil::GetMethods(type),
      select ? select : [this](const MethodInfo& method) { return IsDynamicMethod(method); },
      [this](const MethodInfo& method) { return CreateMethodInfo(method); });
}

}  // namespace QuarnCore::Reflection
