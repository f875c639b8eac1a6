#include "resources/http/http_connection.h"

#include "net/transport/asio.h"

#include <asio/ssl/context.hpp>
#include <asio/ssl/error.hpp>
#include <asio/ssl/stream.hpp>
#include <asio/write.hpp>
#include <cstdio>

#include "core/function_ref.h"
#include "net/transport/ip_util.h"
#include "resources/http/http_request.h"
#include "resources/http/tls_policy.h"

namespace QuarnCore::Http {

namespace {

using Net::AddressFamily;
using Net::IPAddress;
using Net::IPUtil;

void Tell(const std::string& line) {
  std::puts(line.c_str());
}

const char* NameOf(AddressFamily family) {
  return family == AddressFamily::IPv6 ? "IPv6" : "IPv4";
}

// The first IPv6 address among them, or else the first IPv4 one, mapped.
IPAddress AsIPv6(const std::vector<IPAddress>& addresses) {
  for (const IPAddress& address : addresses) {
    if (address.Family() == AddressFamily::IPv6) return address;
  }
  const IPAddress mapped = IPUtil::MapToIPv6(addresses.at(0));
  Tell("ipv4 to ipv6 : " + addresses[0].ToString() + " - " + mapped.ToString());
  return mapped;
}

std::vector<IPAddress> AddressesOf(const Uri& url, bool force_ipv6) {
  const std::optional<IPAddress> literal = IPAddress::TryParse(url.BareHost());
  Tell((literal ? "ip : " : "dns : ") + url.ToString() + "  " + (literal ? NameOf(literal->Family()) : "Dns"));
  AddressFamily family{};
  Ref<Net::IPHostEntry> entry;
  const std::vector<IPAddress> addresses = IPUtil::GetIPAddress(url.BareHost(), url.Port(), family, entry);
  if (family == AddressFamily::IPv6 || !force_ipv6) return addresses;
  return {AsIPv6(entry ? entry->AddressList : addresses)};
}

}  // namespace

class HttpConnection::Socket {
 public:
  explicit Socket(int32_t timeoutMS) : timeoutMS_(timeoutMS) {}

  void Connect(const std::vector<IPAddress>& addresses, const Uri& url) {
    asio::error_code error = asio::error::host_not_found;
    for (const IPAddress& address : addresses) {
      Close();
      tcp_.connect({asio::ip::make_address(address.ToString()), static_cast<uint16_t>(url.Port())}, error);
      if (error) continue;
      family = address.Family();
      return;
    }
    throw IOError("Can not connect to " + url.ToString() + " : " + error.message());
  }

  void Secure(const Uri& url, const HttpRequest& request) {
    policy_.emplace(request, url.BareHost());
    policy_->Apply(context_.emplace(asio::ssl::context::tls_client).native_handle());
    policy_->NameServer(tls_.emplace(tcp_, *context_).native_handle());
    const auto shake = [&](Done done) { tls_->async_handshake(asio::ssl::stream_base::client, done); };
    const asio::error_code error = Await(shake).error;
    if (error) policy_->RaiseRefusal();
    Check(error, "The TLS handshake failed");
  }

  void Send(std::string_view bytes) {
    const asio::const_buffer all(bytes.data(), bytes.size());
    const auto write = [&](Done done) {
      tls_ ? asio::async_write(*tls_, all, done) : asio::async_write(tcp_, all, done);
    };
    Check(Await(write).error, "Can not write to the connection");
  }

  // 0 at the end. Whether that came too early, the framing of the reply tells.
  size_t Receive(std::span<uint8_t> data) {
    const asio::mutable_buffer room(data.data(), std::min<size_t>(data.size(), INT32_MAX));
    const Outcome outcome =
        Await([&](Done done) { tls_ ? tls_->async_read_some(room, done) : tcp_.async_read_some(room, done); });
    if (outcome.error == asio::error::eof || outcome.error == asio::ssl::error::stream_truncated) return 0;
    Check(outcome.error, "Can not read from the connection");
    return outcome.count;
  }

  void Close() {
    asio::error_code ignored;
    tcp_.close(ignored);
  }

  AddressFamily family{};

 private:
  struct Outcome {
    asio::error_code error;
    size_t count = 0;
  };
  struct Done {
    void operator()(const asio::error_code& error, size_t count = 0) const { *outcome = {error, count}; }
    Outcome* outcome;
  };

  // Asio's blocking calls know no time-out, so the other kind is started and waited for.
  Outcome Await(FunctionRef<void(Done)> start) {
    Outcome outcome;
    start(Done{&outcome});
    io_.restart();
    timeoutMS_ > 0 ? io_.run_for(std::chrono::milliseconds(timeoutMS_)) : io_.run();
    if (io_.stopped()) return outcome;
    Close();
    io_.run();
    return {asio::error::timed_out};
  }

  static void Check(const asio::error_code& error, const std::string& what) {
    if (error) throw IOError(what + " : " + error.message());
  }

  const int32_t timeoutMS_;
  asio::io_context io_;
  asio::ip::tcp::socket tcp_{io_};
  std::optional<TlsPolicy> policy_;
  std::optional<asio::ssl::context> context_;
  std::optional<asio::ssl::stream<asio::ip::tcp::socket&>> tls_;
};

HttpConnection::HttpConnection(const Uri& url, const HttpRequest& request, bool force_ipv6, int32_t timeoutMS)
    : socket_(std::make_unique<Socket>(timeoutMS)) {
  socket_->Connect(AddressesOf(url, force_ipv6), url);
  Tell(std::string("RemoteEndPoint AddressFamily : ") + NameOf(socket_->family));
  if (url.Scheme() == "https") socket_->Secure(url, request);
}

HttpConnection::~HttpConnection() = default;

bool HttpConnection::IsIPv6() const {
  return socket_->family == AddressFamily::IPv6;
}

void HttpConnection::Send(std::string_view bytes) {
  socket_->Send(bytes);
}

bool HttpConnection::Refill() {
  unread_ = {buffer_, socket_->Receive(buffer_)};
  return !unread_.empty();
}

int32_t HttpConnection::Read(std::span<uint8_t> data) {
  if (unread_.empty() && data.size() >= sizeof buffer_) return static_cast<int32_t>(socket_->Receive(data));
  if (data.empty() || (unread_.empty() && !Refill())) return 0;
  const size_t count = std::min(data.size(), unread_.size());
  std::copy_n(unread_.begin(), count, data.begin());
  unread_ = unread_.subspan(count);
  return static_cast<int32_t>(count);
}

std::string HttpConnection::ReadLine() {
  constexpr size_t kLongestLine = 32768;
  std::string line;
  while (!line.ends_with("\r\n")) {
    if (line.size() > kLongestLine) throw IOError("A line of the reply is too long");
    if (unread_.empty() && !Refill()) IO::IOUtil::FailAtEnd();
    line += unread_[0] < 0x80 ? static_cast<char>(unread_[0]) : '?';
    unread_ = unread_.subspan(1);
  }
  line.resize(line.size() - 2);
  return line;
}

void HttpConnection::Dispose() {
  socket_->Close();
}

}  // namespace QuarnCore::Http
