#pragma once

#include <string_view>

#include "reflection/type.h"

namespace QuarnCore {

// The marks of types and members. With `inherit`, a type answers with the nearest class that has the mark, and
// a property or method also with the member it overrides. Null when there is none.
struct PropertyExt {
  template <class A>
  static const A* GetAttribute(const Type& type, bool inherit = true) {
    return inherit ? type.FindMark<A>() : FindAttribute<A>(type.OwnMarks());
  }
  template <class A>
  static const A* GetAttribute(const MemberInfo& member, bool inherit = true) {
    for (const MemberInfo* each = &member; each; each = inherit ? GetOverridden(*each) : nullptr) {
      if (const A* found = each->Get<A>()) return found;
    }
    return nullptr;
  }
  template <class A, class Member>
  static bool TryGetAttribute(const Member& member, const A*& attr, bool inherit = true) {
    attr = GetAttribute<A>(member, inherit);
    return attr != nullptr;
  }

  // The first mark of class A, or of one derived from it.
  template <class A, class Member>
  static const A* GetAttributeByType(const Member& member, bool inherit = true) {
    return GetAttribute<A>(member, inherit);
  }

  // By the short name of the attribute's class.
  static const Attribute* GetAttributeByName(const Type& type, std::string_view name, bool inherit = true);
  static const Attribute* GetAttributeByName(const MemberInfo& member, std::string_view name, bool inherit = true);

  // The property or method of a base class that this one overrides, or null.
  static const MemberInfo* GetOverridden(const MemberInfo& member);
};

}  // namespace QuarnCore
