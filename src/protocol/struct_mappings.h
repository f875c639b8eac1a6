#pragma once

#include "reflection/type.h"

// The forms in which the store may keep a value inside its owner. No class of the protocol is marked with one yet.
namespace QuarnCore::ORM {

struct IBinaryStructMapping {};
struct ITextStructMapping {};
struct IStructWrapper {};

template <class D>
void Describe(D& d, IBinaryStructMapping*) {
  d.Interface("QuarnCore.ORM.IBinaryStructMapping");
}
template <class D>
void Describe(D& d, ITextStructMapping*) {
  d.Interface("QuarnCore.ORM.ITextStructMapping");
}
template <class D>
void Describe(D& d, IStructWrapper*) {
  d.Interface("QuarnCore.ORM.IStructWrapper");
}

}  // namespace QuarnCore::ORM
