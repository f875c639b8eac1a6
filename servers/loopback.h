#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>

namespace Support {

// The far end of a TCP connection, for servers that decide every byte.
class LoopbackPeer {
 public:
  explicit LoopbackPeer(int socket) : socket_(socket) {}
  LoopbackPeer(LoopbackPeer&& other) noexcept : socket_(std::exchange(other.socket_, -1)) {}
  ~LoopbackPeer();

  // False for what a listener gives once it is closed.
  explicit operator bool() const { return socket_ >= 0; }
  // False when the connection has ended.
  bool Write(std::string_view bytes) const;
  // Fewer bytes when the connection ends first.
  std::string Read(size_t count) const;
  // The same into `room`; false when it isn't filled.
  bool Fill(std::span<uint8_t> room) const;
  // What has come, as soon as there is any; empty when the connection has ended.
  std::string ReadSome() const;
  // Also wakes a thread that reads.
  void HangUp() const;

 private:
  int socket_;
};

// Listens on a free port of the loopback address.
class LoopbackListener {
 public:
  // A wait, for a connection or for its bytes, ends after so long; 0 is never.
  explicit LoopbackListener(int patienceSeconds = 30);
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
