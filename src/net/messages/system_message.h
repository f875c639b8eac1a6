#pragma once

#include <string>

#include "io/serializable.h"

namespace QuarnCore::Sandrel {

// What the packages carry that are no messages.
class SystemMessage {
 public:
  virtual ~SystemMessage() = default;
  virtual std::string ToString() const = 0;
  virtual void DoDecode(IO::IInputStream& input) = 0;
  virtual void DoEncode(IO::IOutputStream& output) const = 0;
};

// The client's first package.
class SystemHandshake final : public SystemMessage {
 public:
  Ref<IO::ISerializable> user;  // the login object
  Text local_info;

  std::string ToString() const override;
  void DoDecode(IO::IInputStream& input) override;
  void DoEncode(IO::IOutputStream& output) const override;
};

class SystemHandshakeAck final : public SystemMessage {
 public:
  Ref<IO::ISerializable> token;  // the answer to the login object
  Text remote_info;
  int32_t heartbeat_interval_ms = 0;  // below 1: no heartbeat

  std::string ToString() const override;
  void DoDecode(IO::IInputStream& input) override;
  void DoEncode(IO::IOutputStream& output) const override;
};

class SystemHeartbeat final : public SystemMessage {
 public:
  int64_t time = 0;  // the client's tick time when it sent the beat

  std::string ToString() const override;
  void DoDecode(IO::IInputStream& input) override;
  void DoEncode(IO::IOutputStream& output) const override;
};

// The server closes the connection.
class SystemKick final : public SystemMessage {
 public:
  Text reason;

  std::string ToString() const override;
  void DoDecode(IO::IInputStream& input) override;
  void DoEncode(IO::IOutputStream& output) const override;
};

// How errors and log lines name a message. It never shows what the fields of a request hold.
std::string TextOf(const Object* message);

}  // namespace QuarnCore::Sandrel
