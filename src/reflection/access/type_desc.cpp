#include "reflection/access/type_desc.h"

#include "core/log/logger.h"
#include "reflection/access/dynamic_type_factory.h"
#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"
#include "reflection/comparers.h"

namespace QuarnCore::Reflection {

TypeDescAttribute::TypeDescAttribute(const Type& type) : Desc(PropertyUtil::GetDesc(type)), DataType(&type) {}

std::string TypeDescAttribute::ToString() const {
  return std::string(Desc ? Desc->Desc : DataType->Name());
}

int TypeDescAttribute::CompareTo(const TypeDescAttribute& other) const {
  return TypeComparer::Compare(*DataType, *other.DataType);
}

std::string_view TypeDescAttribute::GetDescText(const Type& type) {
  const DescAttribute* desc = PropertyUtil::GetDesc(type);
  return desc ? desc->Desc : std::string_view();
}

std::string_view TypeDescAttribute::GetCatgoryName(const Type& type) {
  const DescAttribute* desc = PropertyUtil::GetDesc(type);
  return desc ? desc->Category : std::string_view();
}

// ---- MemberDescAttribute ----

MemberDescAttribute::MemberDescAttribute(const MemberInfo& member)
    : Desc(PropertyUtil::GetDesc(member)), DataField(&member) {
  switch (member.Kind) {
    case MemberKind::Field:
      FieldType = &static_cast<const FieldInfo&>(member).FieldType();
      break;
    case MemberKind::Property:
      FieldType = &static_cast<const PropertyInfo&>(member).PropertyType();
      break;
    case MemberKind::Method:
      FieldType = &static_cast<const MethodInfo&>(member).ReturnType();
      break;
    default:
      throw Exception("Error MemberDescAttribute : " + std::string(member.Name));
  }
  DynamicField = DynamicTypeFactory::Instance().CreateMemberInfo(member);
}

std::string MemberDescAttribute::ToString() const {
  std::string text = std::string(DataField->DeclaringType->Name()).append(" -> ").append(DataField->Name);
  text += DataField->Kind == MemberKind::Method ? "(); " : "; ";
  return Desc ? text.append(" - ").append(Desc->Desc) : text;
}

int MemberDescAttribute::CompareTo(const MemberDescAttribute& other) const {
  return MemberComparer::Compare(*DataField, *other.DataField);
}

namespace {

template <class F>
Any OrLog(F&& access) {
  try {
    return access();
  } catch (const std::exception& error) {
    static Log::LazyLogger log("PropertyUtil");
    log.Error(error.what(), error);
    return Any();
  }
}

}  // namespace

Any MemberDescAttribute::GetValue(const Any& owner) const {
  return OrLog([&] {
    if (DynamicField) return DynamicField->GetValue(owner);
    if (DataField->Kind == MemberKind::Method) {
      return PropertyUtil::Invoke(static_cast<const MethodInfo&>(*DataField), owner);
    }
    return PropertyUtil::GetMemberValue(DataField, owner);
  });
}

void MemberDescAttribute::SetValue(const Any& owner, const Any& value) const {
  OrLog([&] {
    if (DynamicField) {
      DynamicField->SetValue(owner, value);
    } else if (DataField->Kind == MemberKind::Method) {
      PropertyUtil::Invoke(static_cast<const MethodInfo&>(*DataField), owner, {&value, 1});
    } else {
      PropertyUtil::SetMemberValue(DataField, owner, value);
    }
    return Any();
  });
}

// ---- Catgorys ----

Catgorys::Catgorys(const Type& baseType) : base_(&baseType) {
  for (const Type* type : ReflectionUtil::GetNoneVirtualSubTypes(baseType, false)) {
    TypeDescAttribute entry(*type);
    if (!entry.Desc) continue;
    std::string name(entry.Desc->Category);
    if (catgorysMap_.TryAdd(name, {})) catgorysName_.Add(name);
    catgorysMap_.At(name).Add(entry);
  }
}

const Catgorys& Catgorys::GetCatgory(const Type& baseType) {
  static HashMap<const Type*, Ref<const Catgorys>> CatgorysMap;
  Ref<const Catgorys> made;
  CatgorysMap.TryGetOrCreate(&baseType, made, [](const Type* type) { return New<const Catgorys>(*type); });
  return *made;
}

const TypeDescAttribute* Catgorys::GetTypeDescAttribute(const Type& type) const {
  const DescAttribute* desc = PropertyUtil::GetDesc(type);
  const ArrayList<TypeDescAttribute>* entries = desc ? GetCatgoryTypes(desc->Category) : nullptr;
  if (!entries) return nullptr;
  for (const TypeDescAttribute& entry : *entries) {
    if (entry.DataType == &type) return &entry;
  }
  return nullptr;
}

}  // namespace QuarnCore::Reflection
