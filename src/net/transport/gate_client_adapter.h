#pragma once

#include <exception>
#include <functional>
#include <string>

#include "core/event.h"
#include "core/time/date_time.h"
#include "io/binary_message.h"
#include "net/messages/package.h"
#include "net/transport/close_reason.h"

namespace QuarnCore::SandrelClient {

// Takes the answer to the login object.
using ConnectCallback = std::function<void(const Ref<IO::ISerializable>& token)>;

// The transport below a connector: it carries packages over one connection at a time.
//
// Its events may come from any thread. Those of the connection's begin and end come in order and once each; their
// subscribers must be short, and must not wait for a thread that uses the transport.
class IGateClientAdapter {
 public:
  virtual ~IGateClientAdapter() = default;

  virtual bool IsConnected() const = 0;
  virtual bool IsHandshake() const = 0;
  virtual int64_t TotalRecvBytes() const = 0;
  virtual int64_t TotalSentBytes() const = 0;
  virtual int32_t Ping() const = 0;
  // When the last connection came up, in local time.
  virtual DateTime ConnectTime() const = 0;

  // True when a connect was started, false while there is a connection. `user` is the login object; the callback gets
  // its answer, on the connector's own thread. An unknown host is an error.
  virtual bool Connect(const std::string& host, int32_t port, int32_t timeout, Ref<IO::ISerializable> user,
                       ConnectCallback callback) = 0;
  virtual bool Disconnect() = 0;
  // A message is dropped while there is no connection. Errors come as events.
  virtual void Send(const Ref<IO::ISerializable>& message, Sandrel::MessageType msgType, uint32_t sendID) = 0;
  virtual void Send(const IO::BinaryMessage& message, Sandrel::MessageType msgType, uint32_t sendID) = 0;
  // Called once per frame by the connector's owner.
  virtual void Update() = 0;
  // Ends the connection for good. Once it has returned, no event comes any more; called by an event, it does not wait.
  virtual void Dispose() = 0;
  virtual std::string ToString() const = 0;

  // The package is the transport's again once the subscribers have returned.
  Event<Sandrel::IRecvMessage&> OnReceivedMessage;
  Event<std::exception_ptr> OnError;
  Event<CloseReason, Text> OnDisconnected;
  Event<Ref<Sandrel::SystemHandshakeAck>, Ref<IO::ISerializable>> OnConnected;
};

}  // namespace QuarnCore::SandrelClient
