#pragma once

#include "reflection/any.h"

namespace QuarnCore::CUtils {

// A new array with elements of type `etype`, filled from any list or array in its order. An element of another type
// fails with InvalidCastError, a null list with NullReferenceError.
Any ToArray(const Any& list, const Type& etype);

}  // namespace QuarnCore::CUtils
