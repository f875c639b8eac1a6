#pragma once

#include <cstdint>

#include "reflection/type.h"

// In place of QUARN_DESCRIBED, for an IExternalizable or a plain structure whose description also gives its body. The
// source file has QUARN_DESCRIBE_STREAMED: see io/codec/streamed.h.
#define QUARN_STREAMED(T)                                                               \
  QUARN_MAY_OVERRIDE(void WriteExternal(::QuarnCore::IO::IOutputStream& output) const;) \
  QUARN_MAY_OVERRIDE(void ReadExternal(::QuarnCore::IO::IInputStream& input);)          \
  QUARN_DESCRIBED(T)

// The same for an IExternalizable that also has a deep `Clone`: a new object of its run-time class, into which
// `CopyInto` has copied the fields of the bases and its own. The source file has QUARN_DESCRIBE_RECORD.
#define QUARN_RECORD(T)                                               \
  ::QuarnCore::Ref<T> Clone() const {                                 \
    return ::QuarnCore::StaticCast<T>(CloneObject());                 \
  }                                                                   \
  ::QuarnCore::Ref<::QuarnCore::Object> CloneObject() const override; \
  void CopyInto(T& copy) const;                                       \
  QUARN_STREAMED(T)

namespace QuarnCore::IO {

class IOutputStream;
class IInputStream;

// The marker of everything a stream carries as a message or record: data, which names in bytes may create.
struct ISerializable : Object {
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.IO.ISerializable", Base<Object>, Mark::Data);
  }
};

// An object that writes and reads its own body, without a head. It does so even when a codec is registered for it.
struct IExternalizable : ISerializable {
  virtual void WriteExternal(IOutputStream& output) const = 0;
  virtual void ReadExternal(IInputStream& input) = 0;
  // The deep copy of a record. Others fail with "Can Not Clone Type : "; CloneUtils copies them through a stream.
  virtual Ref<Object> CloneObject() const;

  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.IO.IExternalizable", Base<ISerializable>);
  }
};

// Hooks that a stream calls just before and just after the body of an object that has them, whoever writes the body.
struct IBeforeExternalizable {
  virtual ~IBeforeExternalizable() = default;
  virtual void BeforeWrite(IOutputStream& output) const = 0;
  virtual void BeforeRead(IInputStream& input) = 0;
};
struct IAfterExternalizable {
  virtual ~IAfterExternalizable() = default;
  virtual void AfterWrite(IOutputStream& output) const = 0;
  virtual void AfterRead(IInputStream& input) = 0;
};

// Marks objects that the stream pool hands on without copying.
struct IRpcNoneSerializable {
  virtual ~IRpcNoneSerializable() = default;
};

// Says that all fields are about to be read or copied. A class whose constructor makes containers or objects may offer
// one that takes this and leaves them out.
struct ToBeFilled {};

// The 32-bit type id of a class, which also applies to derived classes that declare none.
struct MessageTypeAttribute : Attribute {
  constexpr explicit MessageTypeAttribute(int32_t messageType) : MessageTypeID(messageType) {}
  constexpr std::string_view AttributeName() const override { return "MessageTypeAttribute"; }

  int32_t MessageTypeID;
};

}  // namespace QuarnCore::IO
