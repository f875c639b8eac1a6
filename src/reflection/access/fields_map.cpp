#include "reflection/access/fields_map.h"

#include <algorithm>

#include "core/log/logger.h"
#include "reflection/access/property_util.h"

namespace QuarnCore::Reflection {

FieldsMap::FieldsMap(const Type& objType, const Type& fieldType, std::initializer_list<const Type*> compatibilityTypes)
    : objectType_(objType) {
  compatibilityTypes_.Add(&fieldType);
  compatibilityTypes_.AddRange(compatibilityTypes);
  for (const FieldInfo* field : PropertyUtil::GetFields(objType, false)) {
    if (!field->IsStatic && compatibilityTypes_.Contains(&field->FieldType())) Add(*field);
  }
  for (const PropertyInfo* property : PropertyUtil::GetProperties(objType)) {
    if (compatibilityTypes_.Contains(&property->PropertyType())) Add(*property);
  }
  for (const MethodInfo* method : PropertyUtil::GetMethods(objType)) {
    if (!method->IsStatic && method->Parameters.empty() && compatibilityTypes_.Contains(&method->ReturnType())) {
      Add(*method);
    }
  }
  std::stable_sort(listFields_.begin(), listFields_.end(),
                   [](const auto& a, const auto& b) { return a->CompareTo(*b) < 0; });
}

void FieldsMap::Add(const MemberInfo& member) {
  static Log::LazyLogger log("FieldsMap");
  log.Guarded([&] {
    auto described = New<const MemberDescAttribute>(member);
    fieldmap_.Put(std::string(member.Name), described);
    listFields_.Add(described);
  });
}

bool FieldsMap::TryGetValue(const Any& owner, std::string_view fieldName, Any& ret) const {
  const auto* field = fieldmap_.Find(fieldName);
  ret = field ? (*field)->GetValue(owner) : Any();
  return field != nullptr;
}

Any FieldsMap::GetValue(const Any& owner, std::string_view fieldName) const {
  Any value;
  TryGetValue(owner, fieldName, value);
  return value;
}

void FieldsMap::SetValue(const Any& owner, std::string_view fieldName, const Any& value) const {
  if (const auto* field = fieldmap_.Find(fieldName)) (*field)->SetValue(owner, value);
}

FieldsType::FieldsType(const Type& objectType, std::initializer_list<Ref<const FieldsMap>> fields)
    : ObjectType(&objectType) {
  for (const auto& map : fields) FieldsTypes.Add(&map->FieldType(), map);
}

void FieldManager::AddFieldsType(Ref<const FieldsType> fm) {
  const Type* type = fm->ObjectType;
  AllMaps.Add(type, std::move(fm));
}

Ref<const FieldsMap> FieldManager::GetFields(const Type& objectType, const Type& fieldType) const {
  const Ref<const FieldsType> maps = AllMaps.Get(&objectType);
  return maps ? maps->FieldsTypes.Get(&fieldType) : nullptr;
}

}  // namespace QuarnCore::Reflection
