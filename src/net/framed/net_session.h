#pragma once

#include <exception>
#include <optional>
#include <string>
#include <vector>

#include "core/errors.h"
#include "core/event.h"
#include "net/framed/abstract_net_session.h"
#include "net/messages/package_codec.h"
#include "net/transport/ip_address.h"
#include "reflection/any.h"

// A session that carries whole messages, each in one frame, over a connection to a battle server.
namespace QuarnCore::Net {

class INetSession;

QUARN_ERROR(NetException, Exception);

// The one listener that is passed to `Open`. It is told everything before the events of the session are raised.
class INetSessionListener {
 public:
  virtual ~INetSessionListener() = default;
  virtual void sessionOpened(INetSession& session) = 0;
  virtual void sessionClosed(INetSession& session) = 0;
  virtual void messageReceived(INetSession& session, const Ref<Object>& data) = 0;
  virtual void messageSent(INetSession& session, const Ref<Object>& data) = 0;
  virtual void onError(INetSession& session, const std::exception_ptr& err) = 0;
};

// What an owner hangs on a session.
class AbstractSession : public IAbstractNetSession {
 public:
  // An absent key is a KeyNotFoundError.
  virtual Any GetAttribute(const std::string& key) const = 0;
  virtual void SetAttribute(const std::string& key, const Any& value) = 0;
  virtual void RemoveAttribute(const std::string& key) = 0;
  virtual bool ContainsAttribute(const std::string& key) const = 0;
  virtual std::vector<std::string> GetAttributeKeys() const = 0;
};

class INetSession : public AbstractSession {
 public:
  // The address given to `Open`: the host, a colon and the port.
  virtual std::string URL() const = 0;
  virtual std::optional<IPEndPoint> RemoteAddress() const = 0;
  virtual int64_t TotalSentPackages() const = 0;
  virtual int64_t TotalRecvPackages() const = 0;

  virtual bool Open(const std::string& url, Ref<Protocol::INetPackageCodec> codec,
                    Ref<INetSessionListener> listener) = 0;
  virtual bool Close() = 0;
  virtual void Send(const Ref<Object>& data) = 0;
  virtual void Dispose() = 0;
  virtual std::string ToString() const = 0;

  Event<INetSession&> OnSessionOpened;
  Event<INetSession&> OnSessionClosed;
  Event<INetSession&, Ref<Object>> OnMessageReceived;
  Event<INetSession&, Ref<Object>> OnMessageSent;
  Event<INetSession&, std::exception_ptr> OnError;
};

}  // namespace QuarnCore::Net
