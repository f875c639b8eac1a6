#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

#include "net/framed/sockets/tcp_client.h"
#include "net/messages/package_codec.h"

namespace QuarnCore::Net {

// One connection of a threaded session: the socket, the messages that wait for it, and its reader and writer. Each
// connect has its own, so the threads of an old one can't disturb a session that was opened again.
class ThreadedLink : public std::enable_shared_from_this<ThreadedLink> {
 public:
  using Loop = std::function<void(ThreadedLink& link)>;
  using Messages = std::deque<Ref<Object>>;

  explicit ThreadedLink(const TcpClient::Options& options) : client(options) {}
  ~ThreadedLink();

  // The loops raise nothing. When either ends, the connection is closed.
  void Start(Loop read, Loop write);
  void Enqueue(Ref<Object> message);
  Messages TakeUnsent();

  // For the writer: waits for a message. False once the connection has ended and the reader has told why, or `Close`
  // has been called; so what the writer does next is the last thing that the owner hears.
  bool Next(Ref<Object>& message);
  bool ClosedByOwner() const { return closed_by_owner_; }

  // Gives each loop a second to end, except the caller's own.
  void Close();

  TcpClient client;

 private:
  struct Worker {
    std::thread thread;
    bool ended = false;
  };
  void Run(Worker& worker, const char* name, Loop loop);
  void Await(Worker& worker);

  std::mutex lock_;
  std::condition_variable changed_;
  Messages mSendQueue;
  Worker reader_;
  Worker writer_;
  std::atomic<bool> closed_by_owner_{false};
};

}  // namespace QuarnCore::Net
