#include "files/file_types.h"

#include "files/properties.h"
#include "reflection/type.h"

namespace QuarnCore {

const Module& FileTypes() {
  static const Module& module = *new Module{"QuarnCore", {&TypeOf<Properties>}};
  return module;
}

}  // namespace QuarnCore
