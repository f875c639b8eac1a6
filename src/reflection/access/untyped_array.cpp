#include "reflection/access/untyped_array.h"

#include "core/collections/support/container_errors.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::CUtils {

Any ToArray(const Any& list, const Type& etype) {
  if (list.IsNull()) FailNullReference();
  const ListOps* source = list.GetType()->List();
  if (!source) FailInvalidCast();
  const int32_t count = source->count(list.Address());
  const Any length[] = {count};
  using Reflection::ReflectionUtil;
  Any array = ReflectionUtil::CreateInstance(ReflectionUtil::GetArrayType(etype), length);
  const ListOps& target = *array.GetType()->List();
  for (int32_t i = 0; i < count; ++i) target.set(array.Address(), i, source->get(list.Address(), i));
  return array;
}

}  // namespace QuarnCore::CUtils
