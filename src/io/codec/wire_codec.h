#pragma once

#include <tuple>

#include "io/codec/clone_utils.h"
#include "io/codec/wire.h"
#include "io/registry/message_factory_generator.h"

// The straight-line writer, reader and copy of a described class, made from its description at compile time:
//
//   WriteFields(output, value)       the fields of the described bases, then its own
//   WriteOwnFields(output, value)    its own alone, for a class whose base writes itself by hand
//   CodecOf<T>(id)                   its row of a codec table
//
// Fields travel in the order of the description unless the class is marked with a WireOrder. These serve classes whose
// whole chain of descriptions can be seen; those that write themselves have streamed.h.

namespace QuarnCore::IO {

namespace Detail {

// Whether T itself says what a copy takes over from it.
template <class T>
concept CopiesItself = std::same_as<decltype(&T::CopyInto), void (T::*)(T&) const>;

// The first mark that is a WireForm, or the usual form of F.
template <class F, class... Marks>
struct FormOf : std::type_identity<Wire<F>> {};
template <class F, class First, class... Marks>
struct FormOf<F, First, Marks...>
    : std::conditional_t<std::is_base_of_v<WireForm, First>, std::type_identity<First>, FormOf<F, Marks...>> {};

// Visits the fields in the order they travel. `Step` handles one: step.Base<B>() and step.template Do<Form>(member).
template <class Step, bool kWithBase>
class FieldVisitor : public DescriptionVisitor {
 public:
  explicit FieldVisitor(Step step) : step_(step) {}

  template <class B, class... M>
  [[gnu::always_inline]] void Class(std::string_view, BaseTag<B>, const M&... marks) {
    if constexpr (kWithBase && !std::is_same_v<B, Object>) step_.template Base<B>();
    (Order(marks), ...);
  }
  template <class... M>
  void Struct(std::string_view, const M&... marks) {
    (Order(marks), ...);
  }
  template <class C, class F, class... M>
  [[gnu::always_inline]] void Field(std::string_view, F C::*member, const M&...) {
    if constexpr (!HasMark<Mark::NotWrittenType, M...>) {
      if (!ordered_) step_.template Do<typename FormOf<F, M...>::type>(member);
    }
  }
  template <class Member, class... M>
  [[gnu::always_inline]] void PrivateField(std::string_view name, Member member, const M&... marks) {
    Field(name, member, marks...);
  }

 private:
  template <class M>
  void Order(const M&) {}
  template <class... Members>
  requires Step::kInWireOrder void Order(const WireOrder<Members...>& order) {
    ordered_ = true;
    std::apply([this](const Members&... members) { (Visit(members), ...); }, order.fields);
  }
  template <class C, class F>
  void Visit(F C::*member) {
    step_.template Do<Wire<F>>(member);
  }
  template <class Form, class Member>
  void Visit(const FormedMember<Form, Member>& formed) {
    step_.template Do<Form>(formed.member);
  }

  Step step_;
  bool ordered_ = false;  // known once the class line was visited; the compiler then drops the fields
};

}  // namespace Detail

template <class T>
void WriteFields(IOutputStream& output, const T& value);
template <class T>
void ReadFields(IInputStream& input, T& value);
template <class T>
void CopyFields(const IExternalizableFactory& factory, const T& from, T& to);

namespace Detail {

template <class T>
struct WriteStep {
  static constexpr bool kInWireOrder = true;
  IOutputStream& output;
  const T& value;
  template <class B>
  [[gnu::always_inline]] void Base() {
    WriteFields<B>(output, value);
  }
  template <class Form, class Member>
  [[gnu::always_inline]] void Do(Member member) {
    Form::Put(output, value.*member);
  }
};
template <class T>
struct ReadStep {
  static constexpr bool kInWireOrder = true;
  IInputStream& input;
  T& value;
  template <class B>
  [[gnu::always_inline]] void Base() {
    ReadFields<B>(input, value);
  }
  template <class Form, class Member>
  [[gnu::always_inline]] void Do(Member member) {
    Form::Get(input, value.*member);
  }
};
template <class F>
requires std::is_trivially_copyable_v<F>
void CopyField(const IExternalizableFactory&, const F& from, F& to) {
  to = from;
}
// Compiled once for a type of field, not into every class that has one.
template <class F>
[[gnu::noinline]] void CopyField(const IExternalizableFactory& factory, const F& from, F& to) {
  if constexpr (std::is_same_v<F, Text>) {
    to = from;
  } else {
    to = CloneUtils::CloneValue(factory, from);
  }
}
template <class T>
struct CopyStep {
  static constexpr bool kInWireOrder = false;
  const IExternalizableFactory& factory;
  const T& from;
  T& to;
  template <class B>
  [[gnu::always_inline]] void Base() {
    CopyFields<B>(factory, from, to);
  }
  template <class Form, class Member>
  [[gnu::always_inline]] void Do(Member member) {
    CopyField(factory, from.*member, to.*member);
  }
};

}  // namespace Detail

template <class T>
void WriteFields(IOutputStream& output, const T& value) {
  Detail::FieldVisitor<Detail::WriteStep<T>, true> visitor({output, value});
  DescribeInto<T>(visitor);
}
template <class T>
void WriteOwnFields(IOutputStream& output, const T& value) {
  Detail::FieldVisitor<Detail::WriteStep<T>, false> visitor({output, value});
  DescribeInto<T>(visitor);
}
template <class T>
void ReadFields(IInputStream& input, T& value) {
  Detail::FieldVisitor<Detail::ReadStep<T>, true> visitor({input, value});
  DescribeInto<T>(visitor);
}
template <class T>
void ReadOwnFields(IInputStream& input, T& value) {
  Detail::FieldVisitor<Detail::ReadStep<T>, false> visitor({input, value});
  DescribeInto<T>(visitor);
}
// Fills `to` with copies of the fields of `from`.
template <class T>
void CopyFields([[maybe_unused]] const IExternalizableFactory& factory, const T& from, T& to) {
  if constexpr (Detail::CopiesItself<T>) {
    from.CopyInto(to);
  } else {
    Detail::FieldVisitor<Detail::CopyStep<T>, true> visitor({factory, from, to});
    DescribeInto<T>(visitor);
  }
}

// A T whose fields are filled next: it may lack what its constructor would give it.
template <class T>
Ref<Object> CreateToFill() {
  if constexpr (std::is_constructible_v<T, ToBeFilled>) {
    return CreateObject<T, ToBeFilled>();
  } else {
    return CreateObject<T>();
  }
}

template <class T>
constexpr CodecRow CodecOf(int32_t id) {
  return {
      id,
      &TypeOf<T>,
      [](IInputStream& input, Object& value) { ReadFields(input, static_cast<T&>(value)); },
      [](IOutputStream& output, const Object& value) { WriteFields(output, static_cast<const T&>(value)); },
      [](const IExternalizableFactory& factory, const Object& value) -> Ref<Object> {
        Ref<Object> copy = CreateToFill<T>();
        CopyFields(factory, static_cast<const T&>(value), static_cast<T&>(*copy));
        return copy;
      },
      &CreateToFill<T>,
  };
}

}  // namespace QuarnCore::IO
