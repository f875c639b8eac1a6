/*
 * Runs the connector's TCP connection. Connect resolves the host and opens a Connecting, which
 * hands what happens on its link back to the transport: Greet supplies the handshake, Received
 * leads to Handle, and Broken to Fail or Close. Packages go out through Post, whether they come
 * from Send or from the heartbeat in Update. The pointer tcp marks the current connection; Close
 * clears it and tells the subscribers. Where both locks are needed, delivery_ is taken before
 * lock_.
 */
#include "net/transport/gate_tcp.h"

#include <algorithm>

#include "core/log/logger.h"
#include "core/text/text_arg.h"
#include "core/time/time_interval.h"
#include "net/connector/gate_client_factory.h"
#include "net/connector/gate_connector.h"
#include "net/transport/ip_util.h"
#include "net/transport/network_thread.h"
#include "net/transport/tcp_link.h"

namespace QuarnCore::SandrelClient {

using Sandrel::PackageType;

namespace {

// Update compares the count before raising it: beats one to four go out at counts 0 to 3, and the
// fifth one due finds 4 and closes. With a beat each second, that is about five seconds after the
// last answer.
constexpr int32_t kMostUnansweredBeats = 4;

}  // namespace

// ---- One connection ----

class GateTCP::Connecting final : public TcpLink {
 public:
  Connecting(GateTCP& owner, std::string name, std::string text, const GateClientConfig& config,
             Ref<IO::ISerializable> user, ConnectCallback callback)
      : TcpLink(*owner.thread_, owner.msg_pool, config),
        name(std::move(name)),
        text(std::move(text)),
        max_package_size(config.MaxPackageSize),
        _user(std::move(user)),
        _callback(std::move(callback)),
        owner_(owner) {}

  // The owning pointer that Close needs, since the link's callbacks have only a reference.
  Ref<Connecting> Self() { return StaticCast<Connecting>(shared_from_this()); }

  const std::string name;  // the host and port that were asked for
  const std::string text;  // the addresses and the port
  // Exclusive: a package of exactly this length is already too long. Copied here, so a later
  // change of the configuration leaves this connection alone.
  const int32_t max_package_size;
  std::atomic<bool> is_handshake{false};
  std::atomic<int32_t> unanswered_beats{0};      // those sent since the server's last one
  Ref<SystemTimeInterval<int>> heartbeat_timer;  // set under the owner's lock, advanced by the main thread

  const Ref<IO::ISerializable> _user;
  // Taken out with std::exchange by the handshake's answer or by Close, whichever comes first, so
  // it runs at most once.
  ConnectCallback _callback;

 private:
  Loan<MessagePool::SendMessage> Greet() override;
  void CountReceived(size_t bytes) override { owner_.total_recv_bytes += bytes; }
  void Received(MessagePool::RecvMessage& package) override { owner_.Handle(*this, package); }
  // With an error, Fail logs it and raises OnError as well; without one, the connection just
  // closes and carries no message.
  void Broken(CloseReason reason, const std::exception_ptr& error) override {
    if (error) {
      owner_.Fail(*this, reason, error);
    } else {
      owner_.Close(Self(), reason, std::nullopt);
    }
  }

  GateTCP& owner_;
};

// Builds the connection's first package and returns it instead of sending it. It does not pass
// through Post, so the check of the length and the count of sent bytes are repeated here.
Loan<MessagePool::SendMessage> GateTCP::Connecting::Greet() {
  {
    std::lock_guard guard(owner_.lock_);
    owner_.last_connect_time = DateTime::Now();
  }
  owner_.log->Info("end connect : " + text);
  owner_.log->Info("send handshake!");
  auto handshake = New<Sandrel::SystemHandshake>();
  handshake->user = _user;
  auto package = owner_.msg_pool.AllocSend();
  package->InitWithSystemMessage(std::move(handshake));
  if (package->PkgLength >= max_package_size) Sandrel::FailAtLength(package->PkgLength, max_package_size);
  owner_.total_sent_bytes += package->BufferLength();
  return package;
}

// ---- The transport ----

GateTCP::GateTCP(GateConnector& connector) : client(connector), log(connector.Log()), msg_pool(*connector.Codec()) {}

GateTCP::~GateTCP() {
  GateTCP::Dispose();
}

// Copies the pointer under the lock, which keeps the connection alive for the caller even if
// another thread closes it meanwhile. It may no longer be the current one by the time it is used.
Ref<GateTCP::Connecting> GateTCP::Current() const {
  std::lock_guard guard(lock_);
  return tcp;
}

bool GateTCP::IsConnected() const {
  std::lock_guard guard(lock_);
  return tcp && tcp->IsUp();
}

bool GateTCP::IsHandshake() const {
  std::lock_guard guard(lock_);
  return tcp && tcp->is_handshake;
}

DateTime GateTCP::ConnectTime() const {
  std::lock_guard guard(lock_);
  return last_connect_time;
}

std::string GateTCP::ToString() const {
  std::lock_guard guard(lock_);
  return "GateTCP:" + host;
}

bool GateTCP::Connect(const std::string& host, int32_t port, int32_t timeout, Ref<IO::ISerializable> user,
                      ConnectCallback callback) {
  if (port < 0 || port > 65535) throw ArgumentOutOfRangeError("A port lies between 0 and 65535");
  const std::string name = host + ":" + std::to_string(port);
  // Needs lock_ to be held. It is asked twice: before the look-up, to refuse early, and after it,
  // because the look-up runs without the lock and another Connect or a Dispose may have come in
  // between.
  const auto is_free = [this] {
    if (tcp) log->Warn("the socket already connected!");
    return !tcp && !disposed_;
  };
  {
    std::lock_guard guard(lock_);
    this->host = name;
    if (!is_free()) return false;
  }

  Net::AddressFamily family;
  Ref<Net::IPHostEntry> entries;
  // The time-out can only shorten the look-up; zero or less means the usual limit.
  const int32_t limit = timeout > 0 ? std::min(timeout, Net::IPUtil::kResolveLimitMS) : Net::IPUtil::kResolveLimitMS;
  std::vector<Net::IPEndPoint> addresses;
  std::string text = "host=";
  for (const Net::IPAddress& address : Net::IPUtil::GetIPAddress(host, port, family, entries, limit)) {
    text += (addresses.empty() ? "" : ", ") + address.ToString();
    addresses.push_back({address, port});
  }
  text += " port=" + std::to_string(port);

  std::lock_guard guard(lock_);
  if (!is_free()) return false;
  log->Info("begin connect : " + text);
  // Made once and kept for later connections; only Dispose ends it.
  if (!thread_) thread_ = std::make_unique<NetworkThread>();
  tcp = New<Connecting>(*this, name, std::move(text), GateClientFactory::Instance().Config, std::move(user),
                        std::move(callback));
  tcp->Open(std::move(addresses), timeout);
  return true;
}

bool GateTCP::Disconnect() {
  return Close(Current(), CloseReason::ClientClose, "the socket already disconnected!");
}

void GateTCP::Dispose() {
  {
    // Waits for a package that is just being handed on, unless this call comes from its
    // subscriber: the locks are recursive.
    std::lock_guard delivery(delivery_), guard(lock_);
    // A Connect that is still looking up its host sees this afterwards and returns false.
    disposed_ = true;
    Close(tcp, CloseReason::ClientClose, std::nullopt);
  }
  // Outside the locks, because the network thread may need them to finish. The pool goes last, as
  // that thread still uses its packages.
  if (thread_) thread_->End();  // also when an event has disposed it before, which could not wait
  msg_pool.Dispose();
}

// The connection is taken by value on purpose: Dispose passes tcp itself, which is cleared below
// while the connection is still needed. The result is false only without a connection.
bool GateTCP::Close(Ref<Connecting> connection, CloseReason reason, const Text& message) {
  if (!connection) return false;
  std::lock_guard delivery(delivery_), guard(lock_);
  const bool was_current = tcp == connection;
  // Cleared before the subscribers are told, so they already find no connection, and closing the
  // same one again raises no second OnDisconnected.
  if (was_current) tcp = nullptr;
  if (connection->Close()) {
    if (connection->heartbeat_timer) log->Info("stop heartbeat");
    if (const auto remote = connection->RemoteEndPoint()) log->InfoFormat("closing : {0}", *remote);
    log->InfoFormat("disconnected : {0} : {1}", NameOf(reason), message);
  }
  if (was_current) OnDisconnected(reason, message);
  // The callback of a connect that failed may hold the session, whose end would wait for this thread.
  if (auto unused = std::exchange(connection->_callback, nullptr)) client.QueueTask([unused = std::move(unused)] {});
  return true;
}

// OnDisconnected comes before OnError, since Close runs first. The text of the error becomes the
// message of the disconnect.
void GateTCP::Fail(Connecting& connection, CloseReason reason, const std::exception_ptr& error) {
  const std::string message = MessageOf(error);
  log->Error(message + " : " + connection.name, error);
  Close(connection.Self(), reason, message);
  OnError(error);
}

// ---- Sending ----

void GateTCP::Send(const Ref<IO::ISerializable>& message, Sandrel::MessageType msgType, uint32_t sendID) {
  SendMessage(message, msgType, sendID);
}

void GateTCP::Send(const IO::BinaryMessage& message, Sandrel::MessageType msgType, uint32_t sendID) {
  SendMessage(message, msgType, sendID);
}

// Shared by both forms of Send. It holds its own reference to the connection throughout, and drops
// the message silently when none is up.
template <class Body>
void GateTCP::SendMessage(const Body& message, Sandrel::MessageType msgType, uint32_t sendID) {
  const Ref<Connecting> connection = Current();
  if (!connection || !connection->IsUp()) return;
  auto package = msg_pool.AllocSend();
  try {
    package->InitWithMessage(msgType, sendID, message);
  } catch (const Sandrel::PackageLengthError&) {
    // Unlike the other failures of encoding, a wrong length ends the connection.
    return Fail(*connection, CloseReason::Error, std::current_exception());
  } catch (...) {
    // A message that can't be encoded is the sender's fault: the connection stays.
    const auto error = std::current_exception();
    log->Error(MessageOf(error) + " : " + connection->name, error);
    return OnError(error);
  }
  Post(*connection, std::move(package));
}

// The common way out for messages and heartbeats. With a limit of 1000, a length of 999 is sent
// and 1000 ends the connection.
void GateTCP::Post(Connecting& connection, Loan<MessagePool::SendMessage> package) {
  if (package->PkgLength >= connection.max_package_size) {
    try {
      // Thrown and caught on the spot, because Fail wants an exception pointer; the caller of Send
      // sees no exception.
      Sandrel::FailAtLength(package->PkgLength, connection.max_package_size);
    } catch (...) {
      return Fail(connection, CloseReason::Error, std::current_exception());
    }
  }
  // Counted when handed to the link, not when the bytes have left.
  total_sent_bytes += package->BufferLength();
  connection.Send(std::move(package));
}

void GateTCP::Update() {
  Ref<Connecting> connection;
  Ref<SystemTimeInterval<int>> heartbeat;
  {
    std::lock_guard guard(lock_);
    // There is no timer before the handshake is answered, nor when the server wants no heartbeat;
    // then silence is not watched either.
    if (!tcp || !tcp->heartbeat_timer) return;
    connection = tcp;
    heartbeat = tcp->heartbeat_timer;
  }
  // Runs on the copies, without the lock, so closing below can take delivery_ first as the order
  // of the locks demands.
  if (!heartbeat->Update()) return;

  // The silence is counted in beats: none goes out while the owner pauses.
  if (connection->unanswered_beats++ >= kMostUnansweredBeats) {
    Close(connection, CloseReason::TimeOut, std::nullopt);
    return;
  }
  auto beat = New<Sandrel::SystemHeartbeat>();
  beat->time = CUtils::TickTimeMS();
  auto package = msg_pool.AllocSend();
  package->InitWithSystemMessage(std::move(beat));
  Post(*connection, std::move(package));
}

// ---- Receiving, on the network thread ----

void GateTCP::Handle(Connecting& connection, MessagePool::RecvMessage& package) {
  // Held until the subscribers return. A Close on another thread waits for it, so no package is
  // handed on after OnDisconnected. lock_ is not held for messages, so Send and the state queries
  // go on meanwhile.
  std::lock_guard delivery(delivery_);
  if (Current().get() != &connection) return;
  switch (package.PkgType) {
    case PackageType::PKG_HANDSHAKE_ACK:
      return HandleHandshake(connection, package);
    case PackageType::PKG_HEARTBEAT: {
      const auto beat = StaticCast<Sandrel::SystemHeartbeat>(package.ReadBodySystemMessage());
      // The server's beat carries back the time that Update put in: sent at 5000 and returned at
      // 5040 gives a ping of 40 ms.
      current_ping = static_cast<int32_t>(CUtils::TickTimeMS() - beat->time);
      // Only a heartbeat resets the count; messages do not.
      connection.unanswered_beats = 0;
      return;
    }
    case PackageType::PKG_MESSAGE:
      package.BeginBody();
      package.SetBufferPosition(package.BodyStartPistion());
      // The position was set to the start of the body, where subscribers begin to read.
      return OnReceivedMessage(package);
    case PackageType::PKG_KICK: {
      const auto kick = StaticCast<Sandrel::SystemKick>(package.ReadBodySystemMessage());
      // Close takes delivery_ again on this same thread, which works because the mutex is
      // recursive.
      Close(connection.Self(), CloseReason::KickByServer, kick->reason);
      return;
    }
    // Packages of other types are dropped without an error.
    default:
      return;
  }
}

// Runs with delivery_ held by Handle, so no other thread can close the connection before the
// handshake is complete.
void GateTCP::HandleHandshake(Connecting& connection, MessagePool::RecvMessage& package) {
  log->Info("received handshake!");
  const auto ack = StaticCast<Sandrel::SystemHandshakeAck>(package.ReadBodySystemMessage());

  std::lock_guard guard(lock_);
  connection.Confirm();
  connection.is_handshake = true;
  connection.heartbeat_timer = nullptr;
  if (ack->heartbeat_interval_ms >= 1) {
    log->InfoFormat("start heartbeat : {0} ms", ack->heartbeat_interval_ms);
    // At least one second apart: 300 becomes 1000, while 5000 stays.
    connection.heartbeat_timer = New<SystemTimeInterval<int>>(std::max(1000, ack->heartbeat_interval_ms));
  }
  OnConnected(ack, ack->token);
  // Empty if a subscriber of OnConnected has just closed the connection, as Close has then taken
  // the callback; the login is not reported in that case.
  if (auto callback = std::exchange(connection._callback, nullptr)) {
    client.QueueTask([callback = std::move(callback), token = ack->token] { callback(token); });
  }
}

}  // namespace QuarnCore::SandrelClient
