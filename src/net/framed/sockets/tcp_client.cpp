#include "net/framed/sockets/tcp_client.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <system_error>

namespace QuarnCore::Net {
namespace {

IOError LastSocketError() {
  return IOError(std::system_category().message(errno));
}

template <class T>
void SetSocketOption(int socket, int level, int name, const T& value) {
  ::setsockopt(socket, level, name, &value, sizeof value);
}

bool ConnectSocket(int socket, const IPAddress& address, uint16_t port) {
  if (address.Family() == AddressFamily::IPv4) {
    sockaddr_in peer{AF_INET, htons(port), {}, {}};
    std::memcpy(&peer.sin_addr, address.Bytes().data(), sizeof peer.sin_addr);
    return ::connect(socket, reinterpret_cast<sockaddr*>(&peer), sizeof peer) == 0;
  }
  sockaddr_in6 peer{AF_INET6, htons(port), 0, {}, address.ScopeId()};
  std::memcpy(&peer.sin6_addr, address.Bytes().data(), sizeof peer.sin6_addr);
  return ::connect(socket, reinterpret_cast<sockaddr*>(&peer), sizeof peer) == 0;
}

int OpenSocket(AddressFamily family, const TcpClient::Options& options) {
  const int opened = ::socket(family == AddressFamily::IPv4 ? AF_INET : AF_INET6, SOCK_STREAM | SOCK_CLOEXEC, 0);
  if (opened < 0) throw LastSocketError();
  SetSocketOption(opened, IPPROTO_TCP, TCP_NODELAY, int{options.NoDelay});
  if (options.BufferSize > 0) {
    for (const int name : {SO_SNDBUF, SO_RCVBUF}) SetSocketOption(opened, SOL_SOCKET, name, options.BufferSize);
  }
  if (options.TimeoutMS > 0) {
    const timeval timeout{options.TimeoutMS / 1000, options.TimeoutMS % 1000 * 1000};
    for (const int name : {SO_SNDTIMEO, SO_RCVTIMEO}) SetSocketOption(opened, SOL_SOCKET, name, timeout);
  }
  return opened;
}

}  // namespace

TcpClient::~TcpClient() {
  if (socket_ >= 0) ::close(socket_);
}

void TcpClient::Connect(const std::vector<IPAddress>& addresses, int32_t port) {
  if (port < 0 || port > UINT16_MAX) throw ArgumentOutOfRangeError("port");
  socket_ = OpenSocket(addresses.at(0).Family(), options_);
  const auto peer = std::ranges::find_if(addresses, [&](const IPAddress& address) {
    return state_ == State::Fresh && ConnectSocket(socket_, address, static_cast<uint16_t>(port));
  });
  if (peer != addresses.end()) {
    remote_ = IPEndPoint{*peer, port};
  } else if (state_ == State::Fresh) {
    throw LastSocketError();
  }
  State fresh = State::Fresh;
  if (state_.compare_exchange_strong(fresh, State::Connected)) return;
  Close();
  throw IOError("The socket was closed while it connected");
}

bool TcpClient::Close() {
  const bool living = state_.exchange(State::Closed) == State::Connected;
  ::shutdown(socket_, SHUT_RDWR);
  return living;
}

void TcpClient::Fail() {
  const IOError error = LastSocketError();
  Close();
  throw error;
}

int32_t TcpClient::Read(std::span<uint8_t> data) {
  for (;;) {
    const ssize_t count = ::recv(socket_, data.data(), std::min<size_t>(data.size(), INT32_MAX), 0);
    if (count >= 0) return static_cast<int32_t>(count);
    if (errno != EINTR) Fail();
  }
}

void TcpClient::Write(std::span<const uint8_t> data) {
  while (!data.empty()) {
    const ssize_t count = ::send(socket_, data.data(), data.size(), MSG_NOSIGNAL);
    if (count >= 0) {
      data = data.subspan(count);
    } else if (errno != EINTR) {
      Fail();
    }
  }
}

}  // namespace QuarnCore::Net
