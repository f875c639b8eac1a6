#pragma once

#include <string_view>
#include <vector>

#include "core/collections/hash_map.h"
#include "reflection/type.h"

namespace QuarnCore::Xml {

// What objects of a class may show in XML, inherited members included. Sorted by name.
struct Members {
  std::vector<const FieldInfo*> Fields;
  std::vector<const PropertyInfo*> Properties;

  const FieldInfo* FindField(std::string_view name) const { return fields_by_name_.Get(name); }

  // Whether documents hold the property: reading passes over all others.
  static bool IsShown(const PropertyInfo& property);

  // Made once for each type and kept. From any thread.
  static const Members& Of(const Type& type);

 private:
  explicit Members(const Type& type);

  HashMap<std::string_view, const FieldInfo*> fields_by_name_;
};

}  // namespace QuarnCore::Xml
