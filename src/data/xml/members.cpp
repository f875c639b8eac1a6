/*
 * Collects the fields and properties of a type in sorted order, once, for the code that reads and
 * copies its objects.
 */
#include "data/xml/members.h"

#include "core/collections/concurrent_hash_map.h"
#include "reflection/access/property_ext.h"
#include "reflection/access/property_util.h"
#include "reflection/xml_serializable.h"

namespace QuarnCore::Xml {

using Reflection::PropertyUtil;

Members::Members(const Type& type) {
  auto fields = PropertyUtil::GetFields(type, false);
  for (const FieldInfo* field : PropertyUtil::SortFields(fields)) {
    Fields.push_back(field);
    // With two fields of one name, the lookup keeps the first in sorted order, while Fields lists
    // both. The keys are views of the names, so the fields must outlive the table.
    fields_by_name_.TryAdd(field->Name, field);
  }
  auto properties = PropertyUtil::GetProperties(type);
  PropertyUtil::SortProperties(properties);
  Properties.assign(properties.begin(), properties.end());
}

bool Members::IsShown(const PropertyInfo& property) {
  const auto* mark = PropertyExt::GetAttribute<XmlSerializableAttribute>(property);
  return mark && !mark->NoSerialize();
}

const Members& Members::Of(const Type& type) {
  static auto& known = *new ConcurrentHashMap<const Type*, Ref<const Members>>();
  return *known.GetOrAdd(&type, [&](const Type*) { return Ref<const Members>(new Members(type)); });
}

}  // namespace QuarnCore::Xml
