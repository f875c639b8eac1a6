#pragma once

#include <memory>
#include <thread>

namespace asio {
class io_context;
}

namespace QuarnCore::SandrelClient {

// The thread on which the sockets of one transport work. It takes one completion after another, and so is the strand
// of its connections.
class NetworkThread {
 public:
  NetworkThread();
  NetworkThread(const NetworkThread&) = delete;
  NetworkThread& operator=(const NetworkThread&) = delete;
  // Not to be destroyed on the thread itself.
  ~NetworkThread();

  asio::io_context& Context() { return *context_; }
  // Waits until every socket and timer is closed, then ends the thread. On the thread itself it does nothing.
  void End();

 private:
  struct Work;

  const std::unique_ptr<asio::io_context> context_;
  std::unique_ptr<Work> work_;
  std::thread thread_;
};

}  // namespace QuarnCore::SandrelClient
