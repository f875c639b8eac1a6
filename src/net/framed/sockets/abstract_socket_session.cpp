/*
 * Runs a TCP connection with a reader and a writer thread and reports through events. Open puts a
 * link into mTCP and connects, in place or on the pool; then the reader decodes in a loop while
 * the writer encodes what Send has queued, and raises OnClosed as it ends. The link stays in mTCP
 * until Close takes it out, even after a failure, and until then Open refuses.
 */
#include "net/framed/sockets/abstract_socket_session.h"

#include "core/threading/task.h"
#include "net/framed/sockets/threaded_link.h"
#include "net/transport/ip_util.h"

namespace QuarnCore::Net {

bool AbstractSocketSession::Open(const std::string& host, int32_t port, bool async) {
  bool held = false;
  const bool begun = Reporting([&] {
    AddressFamily family{};
    Ref<IPHostEntry> entries;
    const std::vector<IPAddress> addresses = IPUtil::GetIPAddress(host, port, family, entries);
    const Ref<ThreadedLink> link = mTCP.GetOrCreate(held, [&] {
      return New<ThreadedLink>(TcpClient::Options{NoDelay, BufferSize, TimeoutMS});
    });
    if (held) return log->Error("the socket already connected!");

    // Held by the connect task and the thread bodies, so the session outlives them even if its
    // owner lets go.
    const Ref<AbstractSocketSession> self = shared_from_this();
    const auto connect = [=] {
      link->client.Connect(addresses, port);
      link->Start(Bind(self, &AbstractSocketSession::RunRead), Bind(self, &AbstractSocketSession::RunWrite));
    };
    async ? Threading::RunOnPool([=] { self->Reporting(connect); }) : connect();
  });
  // For an async open, true means only that connecting was handed to the pool; a failure there
  // comes through OnError.
  return begun && !held;
}

void AbstractSocketSession::RunRead(ThreadedLink& link) {
  Reporting([&] {
    while (link.client.Connected()) {
      Ref<Object> message;
      int32_t bytes = 0;
      if (doDecode(link.client, message, bytes)) {
        ++mRecvPacks;
        OnReceived(*this, message);
      }
      // Added after the handlers have run, so inside OnReceived the total still lacks this
      // message.
      mRecvBytes += bytes;
    }
  });
}

void AbstractSocketSession::RunWrite(ThreadedLink& link) {
  Reporting([&] {
    OnConnected(*this);
    for (Ref<Object> message; link.Next(message);) {
      int32_t bytes = 0;
      // The bool is added as 0 or 1, so a refused message is not counted and the connection goes
      // on. An exception closes the socket, yet OnSent still follows for that message.
      if (!Reporting([&] { mSendPacks += doEncode(link.client, message, bytes); })) link.client.Close();
      mSendBytes += bytes;
      OnSent(*this, message);
    }
  });
  link.client.Close();
  // After a close by the owner the queue is left alone, because Close raises OnSent for what is in
  // it.
  if (!link.ClosedByOwner()) link.TakeUnsent();
  log->Guarded([this] { OnClosed(*this); });
}

bool AbstractSocketSession::Reporting(FunctionRef<void()> work) {
  const std::exception_ptr error = log->Guarded(work);
  if (error) log->Guarded([&] { OnError(*this, error); });
  return !error;
}

bool AbstractSocketSession::Close() {
  const Ref<ThreadedLink> link = mTCP.GetAndSet(nullptr);
  if (!link) return false;
  link->Close();
  for (const Ref<Object>& message : link->TakeUnsent()) OnSent(*this, message);
  return true;
}

void AbstractSocketSession::Send(const Ref<Object>& data) {
  const Ref<ThreadedLink> link = mTCP.Value();
  if (link && link->client.Connected()) link->Enqueue(data);
}

void AbstractSocketSession::Dispose() {
  Close();
  ClearAll(OnConnected, OnClosed, OnSent, OnReceived, OnError);
  ClearAttributes();
}

bool AbstractSocketSession::IsConnected() const {
  const Ref<TcpClient> client = Client();
  return client && client->Connected();
}

Ref<TcpClient> AbstractSocketSession::Client() const {
  const Ref<ThreadedLink> link = mTCP.Value();
  // Shares ownership of the whole link while pointing at its client, so the client stays valid as
  // long as the caller holds the Ref.
  return link ? Ref<TcpClient>(link, &link->client) : nullptr;
}

bool AbstractSocketSession::doEncode(IO::Stream&, const Ref<Object>&, int32_t& sendBytes) {
  sendBytes = 0;
  return false;
}

bool AbstractSocketSession::doDecode(IO::Stream&, Ref<Object>& msg, int32_t& readBytes) {
  msg = nullptr;
  readBytes = 0;
  return false;
}

}  // namespace QuarnCore::Net
