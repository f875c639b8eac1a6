#include "reflection/access/property_ext.h"

#include <algorithm>

namespace QuarnCore {
namespace {

const Attribute* FindByName(const Attributes& marks, std::string_view name) {
  auto found = std::ranges::find(marks, name, &Attribute::AttributeName);
  return found == marks.end() ? nullptr : *found;
}

}  // namespace

const Attribute* PropertyExt::GetAttributeByName(const Type& type, std::string_view name, bool inherit) {
  for (const Type* each = &type; each; each = inherit ? each->BaseType() : nullptr) {
    if (const Attribute* found = FindByName(each->OwnMarks(), name)) return found;
  }
  return nullptr;
}

const Attribute* PropertyExt::GetAttributeByName(const MemberInfo& member, std::string_view name, bool inherit) {
  for (const MemberInfo* each = &member; each; each = inherit ? GetOverridden(*each) : nullptr) {
    if (const Attribute* found = FindByName(each->Marks, name)) return found;
  }
  return nullptr;
}

const MemberInfo* PropertyExt::GetOverridden(const MemberInfo& member) {
  if (member.Kind != MemberKind::Property && member.Kind != MemberKind::Method) return nullptr;
  for (const Type* type = member.DeclaringType->BaseType(); type; type = type->BaseType()) {
    if (member.Kind == MemberKind::Property) {
      for (const PropertyInfo& property : type->OwnProperties()) {
        if (property.Name == member.Name) return &property;
      }
    } else {
      for (const MethodInfo& method : type->OwnMethods()) {
        if (method.Name == member.Name &&
            method.ParameterTypes() == static_cast<const MethodInfo&>(member).ParameterTypes()) {
          return &method;
        }
      }
    }
  }
  return nullptr;
}

}  // namespace QuarnCore
