#pragma once

#include <string>
#include <string_view>
#include <utility>

namespace Support {

// The far end of a TCP connection, for tests that decide every byte. A wait ends after half a minute.
class LoopbackPeer {
 public:
  explicit LoopbackPeer(int socket) : socket_(socket) {}
  LoopbackPeer(LoopbackPeer&& other) noexcept : socket_(std::exchange(other.socket_, -1)) {}
  ~LoopbackPeer();

  // False for what a listener gives once it is closed.
  explicit operator bool() const { return socket_ >= 0; }
  void Write(std::string_view bytes) const;
  // Fewer bytes when the connection ends first.
  std::string Read(size_t count) const;
  // Also wakes a thread that reads.
  void HangUp() const;

 private:
  int socket_;
};

// Listens on a free port of the loopback address.
class LoopbackListener {
 public:
  LoopbackListener();
  ~LoopbackListener();

  int Port() const { return port_; }
  std::string Address() const { return "127.0.0.1:" + std::to_string(port_); }
  LoopbackPeer Accept() const;
  // From now on connects are refused. Also wakes a thread that accepts.
  void Close() const;

 private:
  const int socket_;
  int port_ = 0;
};

}  // namespace Support
