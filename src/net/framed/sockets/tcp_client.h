#pragma once

#include <atomic>
#include <optional>
#include <vector>

#include "core/streams/forward_stream.h"
#include "net/transport/ip_address.h"

namespace QuarnCore::Net {

// A blocking TCP connection as a stream. One thread reads and one writes; any may close it, which wakes both.
// Every failure is an IOError.
class TcpClient final : public IO::ForwardStream {
 public:
  struct Options {
    bool NoDelay = true;
    int32_t BufferSize = 0;  // 0 leaves these two to the system
    int32_t TimeoutMS = 0;
  };

  explicit TcpClient(const Options& options) : options_(options) {}
  ~TcpClient() override;

  // Once, to the first address that accepts. All are of one family.
  void Connect(const std::vector<IPAddress>& addresses, int32_t port);
  // From the connect until it is closed or the socket fails. The end of the stream changes nothing.
  bool Connected() const { return state_ == State::Connected; }
  // Also where it was never connected.
  bool Closed() const { return state_ == State::Closed; }
  std::optional<IPEndPoint> RemoteEndPoint() const { return Connected() ? remote_ : std::nullopt; }
  // True for the one call that ends a living connection.
  bool Close();

  int32_t Read(std::span<uint8_t> data) override;
  void Write(std::span<const uint8_t> data) override;
  void Flush() override {}

 private:
  enum class State { Fresh, Connected, Closed };

  [[noreturn]] void Fail();

  const Options options_;
  // Open until the end, so that its number is never another's while a thread still uses it.
  std::atomic<int> socket_{-1};
  std::atomic<State> state_{State::Fresh};
  std::optional<IPEndPoint> remote_;
};

}  // namespace QuarnCore::Net
