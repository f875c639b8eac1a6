#include "net/framed/sockets/net_session_threaded.h"

#include "io/byte_order.h"
#include "net/framed/framing.h"
#include "net/framed/sockets/threaded_link.h"
#include "net/transport/ip_util.h"

namespace QuarnCore::Net::Sockets {
namespace {

constexpr std::string_view kSlashN = "/n";  // two characters, as those who read these reports know them
constexpr int32_t kEmptyFrame = -1;

// Each loop has a thread of its own, and so a buffer that lasts exactly as long as it does.
IO::MemoryStream& BufferOfThisLoop() {
  thread_local IO::MemoryStream buffer(8192);
  return buffer;
}

}  // namespace

bool NetSession::Open(const std::string& url, Ref<Protocol::INetPackageCodec> codec,
                      Ref<INetSessionListener> listener) {
  RequireArgument(listener, "listener");
  std::unique_lock guard(opening_);
  if (mTCP.Value()) return false;
  const std::exception_ptr error = log->Guarded([&] {
    const auto [host, port] = Adopt(url, std::move(codec));
    const auto link = New<ThreadedLink>(TcpClient::Options());
    mTCP.SetValue(link);
    AddressFamily family{};
    Ref<IPHostEntry> entries;
    link->client.Connect(IPUtil::GetIPAddress(host, port, family, entries), port);
    const auto self = StaticCast<NetSession>(shared_from_this());
    link->Start([=](ThreadedLink& own) { self->RunRead(own, *listener); },
                [=](ThreadedLink& own) { self->RunWrite(own, *listener); });
  });
  const Ref<TcpClient> failed = error ? Session() : nullptr;
  if (failed) failed->Close();  // from now on it takes no messages
  guard.unlock();
  if (error) NotifyError(*listener, Account(kSlashN, "[Open:]", error));
  return !error;
}

bool NetSession::Close() {
  const Ref<ThreadedLink> link = mTCP.GetAndSet(nullptr);
  if (link) link->Close();
  return link != nullptr;
}

void NetSession::Send(const Ref<Object>& data) {
  const Ref<ThreadedLink> link = mTCP.Value();
  if (link && !link->client.Closed()) link->Enqueue(data);
}

Ref<TcpClient> NetSession::Session() const {
  const Ref<ThreadedLink> link = mTCP.Value();
  return link ? Ref<TcpClient>(link, &link->client) : nullptr;
}

bool NetSession::IsConnected() const {
  const Ref<TcpClient> client = Session();
  return client && client->Connected();
}

std::optional<IPEndPoint> NetSession::RemoteAddress() const {
  const Ref<TcpClient> client = Session();
  return client ? client->RemoteEndPoint() : std::nullopt;
}

void NetSession::RunRead(ThreadedLink& link, INetSessionListener& listener) {
  try {
    while (link.client.Connected()) {
      Ref<Object> message;
      int32_t bytes = 0;
      if (doDecode(link.client, message, bytes)) NotifyReceived(listener, message);
      mRecvBytes += bytes;
    }
  } catch (...) {
    CloseAfter(std::current_exception(), link, listener);
  }
}

void NetSession::RunWrite(ThreadedLink& link, INetSessionListener& listener) {
  if (const std::exception_ptr error = log->Guarded([&] { NotifyOpened(listener); })) {
    link.client.Close();
    NotifyError(listener, Account(kSlashN, "[runWrite:]", error));
  }
  for (Ref<Object> message; link.Next(message);) {
    try {
      int32_t bytes = 0;
      const bool written = doEncode(link.client, message, bytes);
      mSendBytes += bytes;
      mSendPacks += written;
      if (written) NotifySent(listener, message);
    } catch (...) {
      CloseAfter(std::current_exception(), link, listener);
    }
  }
  link.TakeUnsent();
  NotifyClosed(listener);
}

void NetSession::CloseAfter(const std::exception_ptr& error, ThreadedLink& link, INetSessionListener& listener) {
  if (!link.client.Close()) return;  // the error only follows from the connection's end
  log->Error(MessageOf(error), error);
  NotifyError(listener, std::make_exception_ptr(NetException(MessageOf(error), error)));
}

bool NetSession::doEncode(IO::Stream& output, const Ref<Object>& send_msg, int32_t& sendBytes) {
  IO::MemoryStream& send_buff = BufferOfThisLoop();
  send_buff.SetPosition(0);
  send_buff.SetLength(0);
  sendBytes = 0;
  if (!Framing::Append(*Codec(), send_buff, send_msg)) return false;
  output.Write(send_buff.Bytes());
  sendBytes = static_cast<int32_t>(send_buff.Length());
  return true;
}

bool NetSession::doDecode(IO::Stream& input, Ref<Object>& msg, int32_t& readBytes) {
  msg = nullptr;
  readBytes = 0;
  const int32_t length = IO::LittleEdian::GetS32(input);
  if (length == kEmptyFrame) return false;
  IO::MemoryStream& recv_buff = BufferOfThisLoop();
  IO::IOUtil::ReadToEnd(input, Framing::MakeRoom(recv_buff, length));
  readBytes = Framing::kHeadSize + length;
  return Framing::Decode(*Codec(), recv_buff, msg);
}

}  // namespace QuarnCore::Net::Sockets
