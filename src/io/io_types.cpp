#include "io/io_types.h"

#include "io/serializable.h"
#include "reflection/type.h"

namespace QuarnCore {

const Module& IoTypes() {
  static const Module& module = *new Module{"QuarnCore", {&TypeOf<IO::ISerializable>, &TypeOf<IO::IExternalizable>}};
  return module;
}

}  // namespace QuarnCore
