#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/streams/forward_stream.h"

namespace QuarnCore::Http {

class Uri;
struct HttpRequest;

// One blocking TCP connection, with TLS for "https". The handshake and every read and write give up with an IOError
// after the time-out; one below 1 is none.
class HttpConnection final : public IO::ForwardStream {
 public:
  // Connects. With `force_ipv6` an IPv4 host is reached by its mapped address.
  HttpConnection(const Uri& url, const HttpRequest& request, bool force_ipv6, int32_t timeoutMS);
  ~HttpConnection() override;

  bool IsIPv6() const;
  void Send(std::string_view bytes);
  int32_t Read(std::span<uint8_t> data) override;
  // Without its CR LF; bytes outside ASCII read as "?". An IOError for a line that is cut, or longer than any head's.
  std::string ReadLine();
  // Closes the connection.
  void Dispose() override;

 private:
  class Socket;

  bool Refill();

  const std::unique_ptr<Socket> socket_;
  uint8_t buffer_[16384];  // what has come beyond the last line
  std::span<uint8_t> unread_;
};

}  // namespace QuarnCore::Http
