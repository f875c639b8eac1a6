#pragma once

#include <string>
#include <string_view>

#include "reflection/type.h"

namespace QuarnCore {

// Readable names of types, and tests on them. The names stand in diagnostics and serve as keys.
struct ReflectionExt {
  // "int", "string", "object"...; empty for a type that is not built in.
  static std::string_view ToPrimitiveName(const Type& type);
  // "ArrayList<int>": without namespaces.
  static std::string ToTypeDefineName(const Type& type);
  // "QuarnCore.ArrayList<int>": with namespaces and enclosing classes, joined by ".".
  static std::string ToTypeDefineFullName(const Type& type);

  // An enumeration, number, character, boolean, text, date-time or time span.
  static bool IsPrimitiveData(const Type& type);
  // An interface doesn't implement itself.
  static bool IsInterfaceOf(const Type& type, const Type& interfaceType);
  // Whether it is a list (arrays are none) or a map, and of what; null when not.
  static bool IsGenericList(const Type& type, const Type*& etype);
  static bool IsGenericMap(const Type& type, const Type*& ktype, const Type*& vtype);
};

}  // namespace QuarnCore
