#include "io/registry/type_names.h"

#include "reflection/access/reflection_util.h"

namespace QuarnCore::IO {

const Type& ResolveName(const Text& name, const Type* expect) {
  const Type* type = name ? Reflection::ReflectionUtil::GetDataType(*name, expect) : nullptr;
  if (!type) type = expect;
  if (!type) throw Exception("Can not resolve type : " + name.value_or(std::string()));
  return *type;
}

}  // namespace QuarnCore::IO
