#pragma once

#include <atomic>
#include <memory>
#include <mutex>

#include "net/messages/message_pool.h"
#include "net/transport/gate_client_adapter.h"

namespace QuarnCore::Log {
class Logger;
}

namespace QuarnCore::SandrelClient {

class GateConnector;
class NetworkThread;

// Carries the packages of a connector over TCP: logs in with the handshake, keeps the heartbeat, and closes the
// connection with a reason when the server goes away, kicks, falls silent or fails.
//
// The begin and the end of connections, and the events that tell of them, happen one at a time. Whatever arrives for a
// connection that is no longer the current one is ignored.
class GateTCP final : public IGateClientAdapter {
 public:
  explicit GateTCP(GateConnector& connector);
  ~GateTCP() override;

  bool IsConnected() const override;
  bool IsHandshake() const override;
  int64_t TotalRecvBytes() const override { return total_recv_bytes; }
  int64_t TotalSentBytes() const override { return total_sent_bytes; }
  int32_t Ping() const override { return current_ping; }
  DateTime ConnectTime() const override;

  // Blocks while the host's name is looked up, at most for the time-out.
  bool Connect(const std::string& host, int32_t port, int32_t timeout, Ref<IO::ISerializable> user,
               ConnectCallback callback) override;
  bool Disconnect() override;
  void Send(const Ref<IO::ISerializable>& message, Sandrel::MessageType msgType, uint32_t sendID) override;
  void Send(const IO::BinaryMessage& message, Sandrel::MessageType msgType, uint32_t sendID) override;
  // Sends the heartbeat when it is due, and notices a server that has fallen silent.
  void Update() override;
  void Dispose() override;
  std::string ToString() const override;

 private:
  class Connecting;

  Ref<Connecting> Current() const;
  template <class Body>
  void SendMessage(const Body& message, Sandrel::MessageType msgType, uint32_t sendID);
  // Sends a package of the given connection; one that is too long ends it.
  void Post(Connecting& connection, Loan<MessagePool::SendMessage> package);
  void Handle(Connecting& connection, MessagePool::RecvMessage& package);
  void HandleHandshake(Connecting& connection, MessagePool::RecvMessage& package);
  bool Close(Ref<Connecting> connection, CloseReason reason, const Text& message);
  void Fail(Connecting& connection, CloseReason reason, const std::exception_ptr& error);

  GateConnector& client;
  const Ref<Log::Logger> log;
  MessagePool msg_pool;
  std::atomic<int64_t> total_recv_bytes{0};
  std::atomic<int64_t> total_sent_bytes{0};
  std::atomic<int32_t> current_ping{0};

  // Held while a package is handed on and while a connection is closed, so that nothing follows the word of its end.
  // Taken before the other lock.
  std::recursive_mutex delivery_;
  // Guards what follows, and is held while a connection's begin or end is told.
  mutable std::recursive_mutex lock_;
  bool disposed_ = false;
  DateTime last_connect_time;
  std::string host;  // of the last connect, with its port
  Ref<Connecting> tcp;
  std::unique_ptr<NetworkThread> thread_;  // from the first connect on; ends before all else
};

}  // namespace QuarnCore::SandrelClient
