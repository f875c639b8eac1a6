#pragma once

#include "core/text/compare.h"
#include "reflection/type.h"

namespace QuarnCore {

// Orders by name, as names are ordered everywhere. `Compare` is negative when x comes first.
struct TypeComparer {
  static int Compare(const Type& x, const Type& y) { return CompareText(x.FullName(), y.FullName()); }
  bool operator()(const Type* x, const Type* y) const { return Compare(*x, *y) < 0; }
};

struct MemberComparer {
  static int Compare(const MemberInfo& x, const MemberInfo& y) { return CompareText(x.Name, y.Name); }
  bool operator()(const MemberInfo* x, const MemberInfo* y) const { return Compare(*x, *y) < 0; }
};
using FieldComparer = MemberComparer;
using PropertyComparer = MemberComparer;

// Orders objects by their text forms.
template <class T>
struct ToStringComparer {
  static int Compare(const T& x, const T& y) { return CompareText(x.ToString(), y.ToString()); }
  bool operator()(const T& x, const T& y) const { return Compare(x, y) < 0; }
};

}  // namespace QuarnCore
