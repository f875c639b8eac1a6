#pragma once

#include "io/serializable.h"

namespace QuarnCore::Protocol {

// A message of a framed session. Its id matches a response to its request.
struct IMessage : IO::IExternalizable {
  virtual int32_t MessageID() const = 0;
  virtual void SetMessageID(int32_t id) = 0;

  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.Protocol.IMessage", Base<IO::IExternalizable>);
  }
};

// The base of those messages, which write and read their own fields.
struct NetMessage : IMessage {
  int32_t MessageID() const override { return message_id_; }
  void SetMessageID(int32_t id) override { message_id_ = id; }

  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.Protocol.NetMessage", Base<IMessage>);
  }

 private:
  int32_t message_id_ = 0;
};

}  // namespace QuarnCore::Protocol
