#pragma once

#include <span>

#include "net/framed/sockets/base_net_session.h"

namespace QuarnCore::Net::Sockets {

// A framed session without threads of its own: the completions of all such sessions share a small pool, where the
// listener is told, so it should be brief. Any failure, also of the connect, is told as an error and closes the
// session.
class NetSessionAsync : public BaseNetSession {
 public:
  NetSessionAsync() : BaseNetSession("NetSessionAsync") {}

  // Only begins the connect.
  bool Open(const std::string& url, Ref<Protocol::INetPackageCodec> codec, Ref<INetSessionListener> listener) override;
  // Hands over what was sent before, as far as the socket takes it without blocking. Tells of the close before it
  // returns.
  bool Close() override;
  // Encodes on the caller's thread; what is sent before the connect has ended waits for it.
  void Send(const Ref<Object>& data) override;
  bool IsConnected() const override { return RemoteAddress().has_value(); }
  std::optional<IPEndPoint> RemoteAddress() const override;

 protected:
  virtual int32_t GetBodyLength(std::span<const uint8_t, 4> buffer);
  // Appends one frame.
  virtual bool doEncode(IO::Stream& output, const Ref<Object>& send_msg);
  // From one whole body.
  virtual bool doDecode(IO::Stream& input, Ref<Object>& msg);

 private:
  class Link;

  Concurrent::AtomicReference<Ref<Link>> mTCP;
};

}  // namespace QuarnCore::Net::Sockets
