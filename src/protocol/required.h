#pragma once

#include "core/errors.h"
#include "core/values.h"

namespace Tabrine::Core {

// What an operation can't do without; a NullReferenceError when it is none.
template <class T>
T& Required(const QuarnCore::Ref<T>& reference) {
  if (!reference) throw QuarnCore::NullReferenceError("Object reference not set to an instance of an object.");
  return *reference;
}

}  // namespace Tabrine::Core
