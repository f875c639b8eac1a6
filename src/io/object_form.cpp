#include "io/object_form.h"

#include <array>

namespace QuarnCore::IO {

ObjectForm ObjectForm::Of(const Type& type, const Object& object) {
  struct Known {
    const Type* type = nullptr;
    ObjectForm form;
  };
  static thread_local std::array<Known, 256> table;
  Known& known = table[(reinterpret_cast<uintptr_t>(&type) >> 6) % table.size()];
  if (known.type != &type) {
    known = {&type,
             {dynamic_cast<const IBeforeExternalizable*>(&object) != nullptr,
              dynamic_cast<const IAfterExternalizable*>(&object) != nullptr}};
  }
  return known.form;
}

}  // namespace QuarnCore::IO
