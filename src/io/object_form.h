#pragma once

#include "io/serializable.h"

namespace QuarnCore::IO {

// The hooks of an object, asked once per type: looking for an interface across a class tree is slow.
struct ObjectForm {
  bool before = false;
  bool after = false;

  static ObjectForm Of(const Type& type, const Object& object);
};

inline bool IsExternalizable(const Type& type) {
  return TypeOf<IExternalizable>().Accepts(type);
}

}  // namespace QuarnCore::IO
