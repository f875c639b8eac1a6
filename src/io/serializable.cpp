#include "io/serializable.h"

namespace QuarnCore::IO {

Ref<Object> IExternalizable::CloneObject() const {
  throw Exception("Can Not Clone Type : " + RuntimeType().FullName());
}

}  // namespace QuarnCore::IO
