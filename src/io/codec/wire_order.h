#pragma once

#include <bit>
#include <span>
#include <tuple>
#include <typeinfo>

#include "reflection/type.h"

namespace QuarnCore::IO {

// A mark on a field that travels in another form than Wire gives its type: QUARN_FIELD(id, WireAs::VU32()).
struct WireForm : Attribute {
  constexpr std::string_view AttributeName() const override { return "WireForm"; }
};

template <class Form, class Member>
struct FormedMember {
  Member member;
};
// A member of a WireOrder in another form than Wire gives its type.
template <class Form, class Member>
constexpr FormedMember<Form, Member> In(Form, Member member) {
  return {member};
}

namespace Detail {

struct OrderedField {
  template <class C, class F>
  OrderedField(F C::*member) : offset(std::bit_cast<ptrdiff_t>(member)) {}
  template <class Form, class Member>
  OrderedField(FormedMember<Form, Member> formed) : OrderedField(formed.member) {
    form = &typeid(Form);
  }

  ptrdiff_t offset;
  const std::type_info* form = nullptr;
};
void CheckWireOrder(std::initializer_list<OrderedField> order, const FieldInfo& field);

}  // namespace Detail

// The mark of a class whose own fields travel in another order than they are listed:
//
//   d.Class("Full.Name", Base<B>, WireOrder(&T::second, &T::first, In(WireAs::VU32(), &T::third)));
//
// The order has the last word, so it must agree with the list, or the class's record is refused with an
// InvalidOperationError: it names each field once, but for those marked NotWritten or WireAs::Nothing, and gives a
// field that is marked with a form that same form.
template <class... Members>
struct WireOrder : Attribute {
  constexpr explicit WireOrder(Members... members) : fields(members...) {}
  constexpr std::string_view AttributeName() const override { return "WireOrder"; }

  void CheckField(const FieldInfo& field) const {
    std::apply([&](const Members&... members) { Detail::CheckWireOrder({members...}, field); }, fields);
  }

  std::tuple<Members...> fields;
};

}  // namespace QuarnCore::IO
