#include "servers/loopback.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>

#include "core/errors.h"

namespace Support {

LoopbackPeer::~LoopbackPeer() {
  if (socket_ >= 0) ::close(socket_);
}

bool LoopbackPeer::Write(std::string_view bytes) const {
  return ::send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(bytes.size());
}

std::string LoopbackPeer::Read(size_t count) const {
  std::string bytes(count, '\0');
  bytes.resize(std::max<ssize_t>(0, ::recv(socket_, bytes.data(), count, MSG_WAITALL)));
  return bytes;
}

bool LoopbackPeer::Fill(std::span<uint8_t> room) const {
  return room.empty() || ::recv(socket_, room.data(), room.size(), MSG_WAITALL) == std::ssize(room);
}

std::string LoopbackPeer::ReadSome() const {
  std::string bytes(16384, '\0');
  bytes.resize(std::max<ssize_t>(0, ::recv(socket_, bytes.data(), bytes.size(), 0)));
  return bytes;
}

void LoopbackPeer::HangUp() const {
  ::shutdown(socket_, SHUT_RDWR);
}

LoopbackListener::LoopbackListener(int patienceSeconds) : socket_(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  // Accepted sockets inherit the options.
  const timeval patience{patienceSeconds, 0};
  const int on = 1;
  ::setsockopt(socket_, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  ::setsockopt(socket_, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);

  sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
  auto* plain = reinterpret_cast<sockaddr*>(&address);
  socklen_t size = sizeof address;
  if (::bind(socket_, plain, size) != 0 || ::listen(socket_, 64) != 0 || ::getsockname(socket_, plain, &size) != 0) {
    throw QuarnCore::IOError("Can not listen on the loopback address");
  }
  port_ = ntohs(address.sin_port);
}

LoopbackListener::~LoopbackListener() {
  ::close(socket_);
}

LoopbackPeer LoopbackListener::Accept() const {
  int connection = -1;
  do {
    connection = ::accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC);
  } while (connection < 0 && (errno == EINTR || errno == ECONNABORTED));
  return LoopbackPeer(connection);
}

void LoopbackListener::Close() const {
  ::shutdown(socket_, SHUT_RDWR);
}

}  // namespace Support
