#pragma once

#include <array>
#include <atomic>
#include <chrono>
#include <deque>
#include <exception>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

#include "net/connector/gate_client_factory.h"
#include "net/messages/message_pool.h"
#include "net/transport/close_reason.h"
#include "net/transport/ip_address.h"

namespace QuarnCore::SandrelClient {

class NetworkThread;

// One TCP connection that carries packages, from the connect on. It works on the network thread: the hooks run there,
// one at a time, and none begins once the connection is closed.
class TcpLink : public std::enable_shared_from_this<TcpLink> {
 public:
  TcpLink(NetworkThread& thread, MessagePool& pool, const GateClientConfig& config);
  virtual ~TcpLink();

  // Tries the addresses in order, each until it refuses or its part of the time has passed. The connection is closed as
  // timed out unless it is confirmed in time; below 1 the time is not limited. Called once.
  void Open(std::vector<Net::IPEndPoint> addresses, int32_t timeout_ms);
  // Any thread. False when it was closed before.
  bool Close();

  // Sends the package behind all earlier ones. Any thread; the package is dropped while the connection is not up.
  void Send(Loan<MessagePool::SendMessage> package);
  // From the moment the greeting is under way until the end.
  bool IsUp() const { return up_ && !closed_; }
  // Ends the time limit. Network thread.
  void Confirm();
  // Whom it is connected to.
  std::optional<Net::IPEndPoint> RemoteEndPoint() const;

 protected:
  // The connection is up; gives the package that precedes all others.
  virtual Loan<MessagePool::SendMessage> Greet() = 0;
  virtual void CountReceived(size_t bytes) = 0;
  virtual void Received(MessagePool::RecvMessage& package) = 0;
  // The connection broke; an end without an error has none. The hook closes it.
  virtual void Broken(CloseReason reason, const std::exception_ptr& error) = 0;

 private:
  struct Socket;

  template <class Step>
  auto Guard(Step step);
  void Connect(size_t index);
  void LimitTime(size_t index, bool accepted);
  void Begin(const Net::IPEndPoint& remote);
  void LeaveSocket();
  void Read();
  void Arrived(std::span<const uint8_t> bytes);
  void Write();
  void StopWriting(std::exception_ptr error);
  bool Written(size_t bytes);

  MessagePool& pool_;
  const GateClientConfig config_;
  std::vector<Net::IPEndPoint> addresses_;
  std::atomic<size_t> address_{0};  // that is being tried, or used
  std::optional<std::chrono::steady_clock::time_point> end_;
  const std::unique_ptr<Socket> socket_;
  std::atomic<bool> closed_{false};
  Loan<MessagePool::RecvMessage> incoming_;  // its position tells how much of it is there
  bool head_read_ = false;
  std::array<uint8_t, 4096> ahead_;  // small packages come several at a time
  bool confirmed_ = false;
  std::exception_ptr write_error_;

  // Guards what follows, and keeps the socket open while another thread writes to it.
  mutable std::mutex write_lock_;
  std::atomic<bool> up_{false};
  std::optional<Net::IPEndPoint> remote_;
  std::deque<Loan<MessagePool::SendMessage>> outgoing_;  // the first one is being written by the network thread
  size_t written_ = 0;                                   // of the first one
};

}  // namespace QuarnCore::SandrelClient
