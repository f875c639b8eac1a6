#pragma once

#include <mutex>

#include "net/framed/sockets/base_net_session.h"

namespace QuarnCore::Net {
class TcpClient;
class ThreadedLink;
}  // namespace QuarnCore::Net

namespace QuarnCore::Net::Sockets {

// A framed session with a blocking connect and two threads. The reader tells of what is received, possibly before the
// writer has told of the opening; the writer tells of what is sent, and last of the close. A frame whose length is -1
// carries nothing. After a connection has failed or ended, `Close` comes before the next `Open`.
class NetSession : public BaseNetSession {
 public:
  NetSession() : BaseNetSession("NetSession") {}

  bool Open(const std::string& url, Ref<Protocol::INetPackageCodec> codec, Ref<INetSessionListener> listener) override;
  // Waits up to a second for each of the threads that is not the caller's.
  bool Close() override;
  // Encoded later, on the writer. What other threads send while `Open` connects waits for it; without a connection it
  // is dropped.
  void Send(const Ref<Object>& data) override;
  bool IsConnected() const override;
  std::optional<IPEndPoint> RemoteAddress() const override;
  Ref<TcpClient> Session() const;

 protected:
  // One frame each, on the connection itself. False for none.
  virtual bool doEncode(IO::Stream& output, const Ref<Object>& send_msg, int32_t& sendBytes);
  virtual bool doDecode(IO::Stream& input, Ref<Object>& msg, int32_t& readBytes);

 private:
  void RunRead(ThreadedLink& link, INetSessionListener& listener);
  void RunWrite(ThreadedLink& link, INetSessionListener& listener);
  void CloseAfter(const std::exception_ptr& error, ThreadedLink& link, INetSessionListener& listener);

  std::mutex opening_;
  Concurrent::AtomicReference<Ref<ThreadedLink>> mTCP;
};

}  // namespace QuarnCore::Net::Sockets
