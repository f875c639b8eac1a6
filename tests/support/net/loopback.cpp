/*
 * Plain TCP sockets on the loopback address for tests that play one side of a connection. The
 * listener passes each accepted socket to a peer, which owns it and closes it. HangUp and Close
 * only shut the socket down: that wakes a blocked thread, while the descriptor stays reserved
 * until the destructor.
 */
#include "support/net/loopback.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include "core/errors.h"

namespace Support {

LoopbackPeer::~LoopbackPeer() {
  if (socket_ >= 0) ::close(socket_);
}

void LoopbackPeer::Write(std::string_view bytes) const {
  ::send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
}

std::string LoopbackPeer::Read(size_t count) const {
  std::string bytes(count, '\0');
  // A timeout or an error gives -1, which becomes an empty text. If 10 bytes are wanted and the
  // connection ends after 4, the result has 4.
  bytes.resize(std::max<ssize_t>(0, ::recv(socket_, bytes.data(), count, MSG_WAITALL)));
  return bytes;
}

void LoopbackPeer::HangUp() const {
  ::shutdown(socket_, SHUT_RDWR);
}

LoopbackListener::LoopbackListener() : socket_(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  // Accepted sockets inherit the options.
  const timeval patience{30, 0};
  const int on = 1;
  ::setsockopt(socket_, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  ::setsockopt(socket_, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);

  // Port 0 lets the system choose a free port, which getsockname then reports.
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
  // A failed accept gives -1, and the peer made of it tests false.
  return LoopbackPeer(::accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC));
}

void LoopbackListener::Close() const {
  ::shutdown(socket_, SHUT_RDWR);
}

}  // namespace Support
