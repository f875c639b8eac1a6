#pragma once

#include "io/codec/deep_copy.h"
#include "io/codec/wire_codec.h"

// For source files: what QUARN_STREAMED and QUARN_RECORD (io/serializable.h) declare, made from the description.
//
//   QUARN_DESCRIBE_RECORD(LaunchBuff) {
//     d.Class("QuarnCore.GameData.Zone.LaunchBuff", Base<ISNData>, IO::MessageTypeAttribute(0x400C));
//     QUARN_FIELD(BuffID);                               // in the form of its type: see wire.h
//     QUARN_FIELD(Level, IO::WireAs::VS32());            // in another form
//     QUARN_FIELD(Note, Mark::NotWritten);               // in XML alone: neither written nor cloned
//     QUARN_FIELD(Cache, IO::WireAs::Nothing());         // cloned, but not written
//     QUARN_PRIVATE_FIELD(flags_);                       // written and cloned, but not in XML
//   }
//
// A body is that of the base, however that one is made, then the class's own fields: as listed, or in its WireOrder.
// A body that depends on flags or values is written by hand behind a plain QUARN_DESCRIBE. It may begin with
// `IO::WriteBody(output, *this)` for the base and the listed fields; a record then adds QUARN_DEFINE_CLONE.

#define QUARN_DESCRIBE_STREAMED(T)                                      \
  void T::WriteExternal(::QuarnCore::IO::IOutputStream& output) const { \
    ::QuarnCore::IO::WriteBody(output, *this);                          \
  }                                                                     \
  void T::ReadExternal(::QuarnCore::IO::IInputStream& input) {          \
    ::QuarnCore::IO::ReadBody(input, *this);                            \
  }                                                                     \
  QUARN_DESCRIBE(T)

#define QUARN_DEFINE_CLONE(T)                                    \
  ::QuarnCore::Ref<::QuarnCore::Object> T::CloneObject() const { \
    return ::QuarnCore::IO::Detail::CloneRecord(*this);          \
  }                                                              \
  void T::CopyInto(T& copy) const {                              \
    ::QuarnCore::IO::Detail::CopyRecord(*this, copy);            \
  }

#define QUARN_DESCRIBE_RECORD(T) \
  QUARN_DEFINE_CLONE(T)          \
  QUARN_DESCRIBE_STREAMED(T)

namespace QuarnCore::IO {

namespace Detail {

// A base that is only described would lose its fields without a word.
template <class B>
consteval bool HasBody() {
  if constexpr (std::derived_from<B, IExternalizable>) {
    using Owner = QuarnCore::Detail::OwnerOf<decltype(&B::WriteExternal)>;
    static_assert(std::is_same_v<Owner, B> || std::is_same_v<Owner, IExternalizable>,
                  "the base of a streamed class is QUARN_STREAMED too, or writes its body by hand");
    return std::is_same_v<Owner, B> && !std::is_same_v<B, IExternalizable>;
  } else {
    return !std::is_same_v<B, ISerializable>;
  }
}

template <class T>
struct WriteBodyStep : WriteStep<T> {
  template <class B>
  void Base() {
    if constexpr (HasBody<B>()) this->value.B::WriteExternal(this->output);
  }
};
template <class T>
struct ReadBodyStep : ReadStep<T> {
  template <class B>
  void Base() {
    if constexpr (HasBody<B>()) this->value.B::ReadExternal(this->input);
  }
};

template <class T>
struct DeepCopyStep {
  static constexpr bool kInWireOrder = false;
  const T& from;
  T& to;
  template <class B>
  void Base() {
    if constexpr (!std::is_same_v<B, IExternalizable>) {
      static_assert(CopiesItself<B>, "the base of a record is a QUARN_RECORD too, or has its own CopyInto");
      from.B::CopyInto(to);
    }
  }
  template <class Form, class Member>
  void Do(Member member) {
    to.*member = DeepCopy(from.*member);
  }
};

template <class T>
void CopyRecord(const T& from, T& to) {
  FieldVisitor<DeepCopyStep<T>, true> visitor({from, to});
  T::Describe(visitor);
}

template <class T>
Ref<Object> CloneRecord(const T& from) {
  if constexpr (std::is_default_constructible_v<T>) {
    if (typeid(from) == typeid(T)) {
      Ref<Object> copy = CreateObject<T>();
      from.CopyInto(static_cast<T&>(*copy));
      return copy;
    }
  }
  return from.IExternalizable::CloneObject();  // refuses: the copy of a base would not be the object's
}

}  // namespace Detail

template <class T>
void WriteBody(IOutputStream& output, const T& value) {
  Detail::FieldVisitor<Detail::WriteBodyStep<T>, true> visitor(Detail::WriteBodyStep<T>{{output, value}});
  T::Describe(visitor);
}
template <class T>
void ReadBody(IInputStream& input, T& value) {
  Detail::FieldVisitor<Detail::ReadBodyStep<T>, true> visitor(Detail::ReadBodyStep<T>{{input, value}});
  T::Describe(visitor);
}

}  // namespace QuarnCore::IO
