#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/threading/atomic_reference.h"
#include "net/framed/session_parts.h"

namespace QuarnCore::Net::Sockets {

// The base of the two framed sessions (see framing.h). A session is held by a Ref, and while it is open also by its
// connection. Any thread may call it, also from inside a notification. An error that the listener or an event raises
// over an error or over the close is only logged.
class BaseNetSession : public SessionParts<INetSession>, public std::enable_shared_from_this<BaseNetSession> {
 public:
  std::string URL() const override { return mURL.Value(); }
  Ref<Protocol::INetPackageCodec> Codec() const { return mCodec.Value(); }
  int64_t TotalSentPackages() const override { return mSendPacks; }
  int64_t TotalRecvPackages() const override { return mRecvPacks; }
  void Dispose() override { Close(); }
  std::string ToString() const override;

 protected:
  struct HostAndPort {
    std::string host;
    int32_t port;
  };

  using SessionParts::SessionParts;

  // Keeps both. An error for an address that is not "host:port".
  HostAndPort Adopt(const std::string& url, Ref<Protocol::INetPackageCodec> codec);

  // Each tells the listener, then the event.
  void NotifyOpened(INetSessionListener& listener);
  void NotifyClosed(INetSessionListener& listener);
  void NotifyReceived(INetSessionListener& listener, const Ref<Object>& data);  // passes an error on to the next
  void NotifyError(INetSessionListener& listener, const std::exception_ptr& error);
  void NotifySent(INetSessionListener& listener, const Ref<Object>& data);

  // A NetException that tells all about `error` under the label, each piece behind `line_break`.
  std::exception_ptr Account(std::string_view line_break, std::string_view label,
                             const std::exception_ptr& error) const;

 private:
  Concurrent::AtomicReference<std::string> mURL;
  Concurrent::AtomicReference<Ref<Protocol::INetPackageCodec>> mCodec;
};

}  // namespace QuarnCore::Net::Sockets
