/*
 * Searches the classes below a base for members whose type is among the declared ones. The
 * constructor does the whole search, asking IsDeclaredType about each field and property, and
 * GenInfo only formats the nodes that were kept, in the order found.
 */
#include "reflection/text/check_code_struct.h"

#include <algorithm>

#include "core/text/text_arg.h"
#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::CheckCode {

const Type* CheckCodeStruct::CodeStructNode::MemberType() const {
  if (Member->Kind == MemberKind::Field) return &static_cast<const FieldInfo*>(Member)->FieldType();
  return Member->Kind == MemberKind::Property ? &static_cast<const PropertyInfo*>(Member)->PropertyType() : nullptr;
}

CheckCodeStruct::CheckCodeStruct(const Type& baseType, ArrayList<const Type*> declears)
    : BaseType(&baseType), DeclaredTypes(std::move(declears)) {
  const auto take = [this](const Type* owner, const auto& members) {
    for (const MemberInfo* member : members) {
      const CodeStructNode node{owner, member};
      // MemberType can be null in general, but these lists hold fields and properties only, so it
      // is dereferenced unchecked here and in GenInfo.
      if (IsDeclaredType(*node.MemberType())) StructNodes.Add(node);
    }
  };
  for (const Type* owner : Reflection::ReflectionUtil::GetSubTypes(baseType, false)) {
    take(owner, Reflection::PropertyUtil::GetFields(*owner, false));
    take(owner, Reflection::PropertyUtil::GetProperties(*owner));
  }
}

bool CheckCodeStruct::IsDeclaredType(const Type& type) const {
  // The direction matters: a declared base finds members of a derived type, while a declared
  // derived type does not find members of its base.
  return std::ranges::any_of(DeclaredTypes, [&](const Type* declared) { return declared->Accepts(type); });
}

std::string CheckCodeStruct::GenInfo() const {
  std::string info;
  for (const CodeStructNode& node : StructNodes)
    info += FormatText("{0}\n\t{1} : {2}\n", node.OwnerType->FullName(), node.Member->Name, node.MemberType()->Name());
  return info;
}

}  // namespace QuarnCore::CheckCode
