#pragma once

#include "io/codec/streamed.h"

// A body that depends on flags or values, written once for both directions. It stands behind a plain QUARN_DESCRIBE:
//
//   QUARN_DEFINE_BODY(Steer) {
//     body.Inherited(Base<Order>);
//     body(self.distance);
//     if (self.distance != 0) body(self.angle, IO::WireAs::VS32());
//   }
//
// What only one direction does stands under `if constexpr (body.kReads)`.
#define QUARN_DEFINE_BODY(T)                                                                       \
  static void TransferBody(::std::type_identity<T>, auto body, auto& self);                        \
  void T::WriteExternal(::QuarnCore::IO::IOutputStream& output) const {                            \
    TransferBody(::std::type_identity<T>(), ::QuarnCore::IO::BodyWriter<T>{output, *this}, *this); \
  }                                                                                                \
  void T::ReadExternal(::QuarnCore::IO::IInputStream& input) {                                     \
    TransferBody(::std::type_identity<T>(), ::QuarnCore::IO::BodyReader<T>{input, *this}, *this);  \
  }                                                                                                \
  static void TransferBody(::std::type_identity<T>, auto body, auto& self)

namespace QuarnCore::IO {

template <class T>
struct BodyWriter {
  static constexpr bool kReads = false;
  IOutputStream& output;
  const T& self;

  template <class B>
  void Inherited(BaseTag<B>) const {
    self.B::WriteExternal(output);
  }
  template <class F, class Form = Wire<F>>
  void operator()(const F& value, Form = {}) const {
    Form::Put(output, value);
  }
};

template <class T>
struct BodyReader {
  static constexpr bool kReads = true;
  IInputStream& input;
  T& self;

  template <class B>
  void Inherited(BaseTag<B>) const {
    self.B::ReadExternal(input);
  }
  template <class F, class Form = Wire<F>>
  void operator()(F& value, Form = {}) const {
    Form::Get(input, value);
  }
};

}  // namespace QuarnCore::IO
