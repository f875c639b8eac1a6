#include "net/transport/tcp_link.h"

#include <sys/socket.h>

#include "core/errors.h"
#include "net/transport/asio.h"
#include "net/transport/network_thread.h"

namespace QuarnCore::SandrelClient {

using asio::error_code;
using asio::ip::tcp;

struct TcpLink::Socket {
  explicit Socket(asio::io_context& context) : context(context), tcp(context), deadline(context) {}

  asio::io_context& context;
  asio::ip::tcp::socket tcp;
  asio::steady_timer deadline;
};

namespace {

tcp::endpoint ToAsio(const Net::IPEndPoint& endpoint) {
  const auto port = static_cast<uint16_t>(endpoint.Port);
  const auto bytes = endpoint.Address.Bytes();
  if (endpoint.Address.Family() == Net::AddressFamily::IPv4) {
    asio::ip::address_v4::bytes_type v4;
    std::ranges::copy(bytes, v4.begin());
    return {asio::ip::address_v4(v4), port};
  }
  asio::ip::address_v6::bytes_type v6;
  std::ranges::copy(bytes, v6.begin());
  return {asio::ip::address_v6(v6, endpoint.Address.ScopeId()), port};
}

std::exception_ptr ToError(const error_code& code) {
  return std::make_exception_ptr(IOError(code.message()));
}

}  // namespace

// A step of the network thread: skipped once the connection is closed or tries another address, and the end of it when
// it fails.
template <class Step>
auto TcpLink::Guard(Step step) {
  return [self = shared_from_this(), address = address_.load(), step = std::move(step)](auto... results) {
    if (self->closed_ || self->address_ != address) return;
    try {
      step(results...);
    } catch (...) {
      self->Broken(CloseReason::Error, std::current_exception());
    }
  };
}

TcpLink::TcpLink(NetworkThread& thread, MessagePool& pool, const GateClientConfig& config)
    : pool_(pool), config_(config), socket_(new Socket(thread.Context())) {}

TcpLink::~TcpLink() = default;

// ---- Begin and end ----

void TcpLink::Open(std::vector<Net::IPEndPoint> addresses, int32_t timeout_ms) {
  addresses_ = std::move(addresses);
  if (timeout_ms > 0) end_ = std::chrono::steady_clock::now() + std::chrono::milliseconds(timeout_ms);
  asio::post(socket_->context, Guard([this] { Connect(0); }));
}

void TcpLink::Connect(size_t index) {
  address_ = index;
  const tcp::endpoint target = ToAsio(addresses_[index]);
  tcp::socket& socket = socket_->tcp;
  LeaveSocket();
  socket.open(target.protocol());
  socket.set_option(tcp::no_delay(config_.NoDelay));
  socket.set_option(tcp::socket::send_buffer_size(config_.BufferSize));
  socket.set_option(tcp::socket::receive_buffer_size(config_.BufferSize));
  LimitTime(index, false);
  socket.async_connect(target, Guard([this, index](const error_code& error) {
                         if (!error) {
                           LimitTime(index, true);
                           Begin(addresses_[index]);
                         } else if (index + 1 < addresses_.size()) {
                           Connect(index + 1);
                         } else {
                           const bool late = error == asio::error::timed_out;
                           Broken(late ? CloseReason::TimeOut : CloseReason::Error, ToError(error));
                         }
                       }));
}

// While others follow, an address has its share of the time that is left. One that has accepted may be slow to answer,
// as on a busy day, and has most of it.
void TcpLink::LimitTime(size_t index, bool accepted) {
  if (!end_) return;
  const auto following = std::ssize(addresses_) - static_cast<ptrdiff_t>(index) - 1;
  auto time = *end_ - std::chrono::steady_clock::now();
  if (following > 0) time = accepted ? time * 3 / 4 : time / (following + 1);
  socket_->deadline.expires_after(time);
  socket_->deadline.async_wait(Guard([this, index, following](const error_code& cancelled) {
    if (cancelled || confirmed_) return;
    following > 0 ? Connect(index + 1) : Broken(CloseReason::TimeOut, nullptr);
  }));
}

void TcpLink::Begin(const Net::IPEndPoint& remote) {
  auto greeting = Greet();
  {
    std::lock_guard guard(write_lock_);
    if (closed_) return;
    remote_ = remote;
    outgoing_.push_back(std::move(greeting));
    up_ = true;
  }
  Write();
  incoming_ = pool_.AllocRecv();
  head_read_ = false;
  Read();
}

void TcpLink::Confirm() {
  confirmed_ = true;
  socket_->deadline.cancel();
}

bool TcpLink::Close() {
  if (closed_.exchange(true)) return false;
  asio::post(socket_->context, [self = shared_from_this()] {
    self->LeaveSocket();
    self->socket_->deadline.cancel();
  });
  return true;
}

void TcpLink::LeaveSocket() {
  std::lock_guard guard(write_lock_);
  up_ = false;
  error_code ignored;
  socket_->tcp.shutdown(tcp::socket::shutdown_both, ignored);
  socket_->tcp.close(ignored);
  outgoing_.clear();
  written_ = 0;
}

std::optional<Net::IPEndPoint> TcpLink::RemoteEndPoint() const {
  std::lock_guard guard(write_lock_);
  return remote_;
}

// ---- Reading ----

// What a package still lacks is read straight into it when it is long. All else comes by way of `ahead_`, so that many
// small packages take one call.
void TcpLink::Read() {
  std::span<uint8_t> room = incoming_->Bytes().subspan(incoming_->BufferPosition());
  const bool direct = room.size() >= ahead_.size();
  if (!direct) room = ahead_;
  socket_->tcp.async_read_some(
      asio::buffer(room.data(), room.size()), Guard([this, direct](const error_code& error, size_t bytes) {
        if (error == asio::error::eof) return Broken(CloseReason::Disconnect, write_error_);
        if (error) return Broken(CloseReason::Disconnect, ToError(error));
        CountReceived(bytes);
        if (direct) {
          incoming_->SetBufferPosition(incoming_->BufferPosition() + static_cast<int32_t>(bytes));
          Arrived({});
        } else {
          Arrived(std::span(ahead_).first(bytes));
        }
        if (!closed_) Read();
      }));
}

// Takes the bytes apart into packages; the last one may stay incomplete.
void TcpLink::Arrived(std::span<const uint8_t> bytes) {
  do {
    const size_t lacking = incoming_->BufferLength() - incoming_->BufferPosition();
    const auto taken = bytes.first(std::min(bytes.size(), lacking));
    incoming_->FillBuffer(taken);
    bytes = bytes.subspan(taken.size());
    if (incoming_->BufferPosition() < incoming_->BufferLength()) return;
    if (!std::exchange(head_read_, true)) {
      incoming_->ReadHead();
      if (incoming_->PkgLength > 0) continue;
    }
    Received(*incoming_);
    incoming_->Disposing();
    head_read_ = false;
  } while (!bytes.empty() && !closed_);
}

// ---- Writing ----

void TcpLink::Send(Loan<MessagePool::SendMessage> package) {
  std::lock_guard guard(write_lock_);
  if (!up_) return;
  if (!outgoing_.empty()) {
    outgoing_.push_back(std::move(package));
    return;
  }
  // Mostly the socket takes a package whole, and the network thread need not be woken. What it does not take, and what
  // it has to say, are the network thread's.
  const auto bytes = package->Bytes();
  const ssize_t sent = ::send(socket_->tcp.native_handle(), bytes.data(), bytes.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
  if (sent == static_cast<ssize_t>(bytes.size())) return;
  written_ = sent > 0 ? sent : 0;
  outgoing_.push_back(std::move(package));
  asio::post(socket_->context, Guard([this] { Write(); }));
}

// As many of the waiting packages as one call takes. They stay where they are until they are written.
void TcpLink::Write() {
  std::array<asio::const_buffer, 16> buffers;
  {
    std::lock_guard guard(write_lock_);
    for (size_t i = 0; i < std::min(buffers.size(), outgoing_.size()); ++i) {
      const auto bytes = outgoing_[i]->Bytes().subspan(i == 0 ? written_ : 0);
      buffers[i] = asio::const_buffer(bytes.data(), bytes.size());
    }
  }
  socket_->tcp.async_write_some(buffers, Guard([this](const error_code& error, size_t bytes) {
                                  if (error) return StopWriting(ToError(error));
                                  if (!Written(bytes)) Write();
                                }));
}

// What has arrived may tell why the server is gone, so it is read before the connection breaks.
void TcpLink::StopWriting(std::exception_ptr error) {
  write_error_ = std::move(error);
  error_code ignored;
  socket_->tcp.shutdown(tcp::socket::shutdown_receive, ignored);
}

// Lets go of what is written. True when that is all.
bool TcpLink::Written(size_t bytes) {
  std::lock_guard guard(write_lock_);
  written_ += bytes;
  while (!outgoing_.empty() && written_ >= outgoing_.front()->Bytes().size()) {
    written_ -= outgoing_.front()->Bytes().size();
    outgoing_.pop_front();
  }
  return outgoing_.empty();
}

}  // namespace QuarnCore::SandrelClient
