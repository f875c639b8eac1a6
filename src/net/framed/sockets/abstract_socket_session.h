#pragma once

#include <memory>

#include "core/threading/atomic_reference.h"
#include "net/framed/session_parts.h"
#include "net/framed/sockets/tcp_client.h"

namespace QuarnCore::Net {

class ThreadedLink;

// A TCP session with a reader and a writer thread and no format of its own: a derived class turns messages into bytes
// and back. It is held by a Ref, and while connected also by its threads. After a connection has failed or ended,
// `Close` comes before the next connect.
class AbstractSocketSession : public SessionParts<AbstractSession>,
                              public std::enable_shared_from_this<AbstractSocketSession> {
 public:
  virtual bool Connect(const std::string& host, int32_t port) { return Open(host, port, false); }
  // Only looking the name up blocks.
  virtual bool ConnectAsync(const std::string& host, int32_t port) { return Open(host, port, true); }
  // True when a connection was held.
  virtual bool Close();
  // Dropped unless it is connected.
  virtual void Send(const Ref<Object>& data);
  virtual void Dispose();

  bool IsConnected() const override;
  Ref<TcpClient> Client() const;
  int64_t TotalSentPackages() const { return mSendPacks; }
  int64_t TotalRecvPackages() const { return mRecvPacks; }

  // Read by each connect.
  int32_t BufferSize = 4096;
  int32_t TimeoutMS = 30000;
  bool NoDelay = true;

  // On the writer.
  Event<AbstractSocketSession&> OnConnected;
  Event<AbstractSocketSession&> OnClosed;
  // On the writer for every message that it has taken, written or not; and in `Close` for those that were left.
  Event<AbstractSocketSession&, Ref<Object>> OnSent;
  // On the reader. An error of a handler ends the connection.
  Event<AbstractSocketSession&, Ref<Object>> OnReceived;
  // On the thread that met it.
  Event<AbstractSocketSession&, std::exception_ptr> OnError;

 protected:
  AbstractSocketSession() : SessionParts("SocketSession") {}

  // One message each; reading blocks until it is whole. False for none.
  virtual bool doEncode(IO::Stream& output, const Ref<Object>& send_msg, int32_t& sendBytes);
  virtual bool doDecode(IO::Stream& input, Ref<Object>& msg, int32_t& readBytes);

 private:
  bool Open(const std::string& host, int32_t port, bool async);
  void RunRead(ThreadedLink& link);
  void RunWrite(ThreadedLink& link);
  // False after an error, which goes to the log and to OnError.
  bool Reporting(FunctionRef<void()> work);

  Concurrent::AtomicReference<Ref<ThreadedLink>> mTCP;
};

}  // namespace QuarnCore::Net
