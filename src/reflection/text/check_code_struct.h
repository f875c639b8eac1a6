#pragma once

#include <string>

#include "core/collections/array_list.h"
#include "reflection/type.h"

namespace QuarnCore::CheckCode {

// A developer's report: the fields and properties, of all registered classes below a base, that hold certain types.
struct CheckCodeStruct {
  struct CodeStructNode {
    const Type* OwnerType;
    const MemberInfo* Member;

    // Null for what is neither a field nor a property.
    const Type* MemberType() const;
  };

  const Type* BaseType;
  ArrayList<const Type*> DeclaredTypes;
  ArrayList<CodeStructNode> StructNodes;  // an inherited member once for each class

  CheckCodeStruct(const Type& baseType, ArrayList<const Type*> declears);

  // Whether it is one of the declared types, or derives from one.
  bool IsDeclaredType(const Type& type) const;
  // Two lines for each member: its class, then "\tname : Type".
  std::string GenInfo() const;
};

}  // namespace QuarnCore::CheckCode
