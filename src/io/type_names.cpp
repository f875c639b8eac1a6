#include "io/type_names.h"

namespace QuarnCore::IO {

const Type* TypeNames::FindData(std::string_view, const Type* expected) {
  return expected;
}

}  // namespace QuarnCore::IO
