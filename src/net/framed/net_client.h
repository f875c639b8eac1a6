#pragma once

#include <atomic>
#include <functional>
#include <string>

#include "net/framed/net_message.h"
#include "net/framed/net_session.h"

namespace QuarnCore::Net::Client {

// Requests and responses over a framed session, matched by their `MessageID`. Any thread may send. A response handler
// runs on the thread that receives, a time-out handler on a pool thread that looks once a second; errors of both are
// logged. When the session closes, the requests that wait are dropped without a call.
class NetClient {
 public:
  using IMessage = Protocol::IMessage;
  class Request;
  template <class REQ, class RES>
  class TRequest;

  using OnResponseHandler = std::function<void(Request& request)>;
  using OnRequestTimeoutHandler = OnResponseHandler;
  template <class REQ, class RES>
  using OnTResponseHandler = std::function<void(TRequest<REQ, RES>& request)>;
  template <class REQ, class RES>
  using OnTRequestTimeoutHandler = OnTResponseHandler<REQ, RES>;

  static constexpr int32_t kDefaultTimeOutMS = 15000;

  NetClient(Ref<INetSession> session, Ref<Protocol::INetPackageCodec> codec);
  virtual ~NetClient();

  bool Connect(const std::string& url);
  bool IsConnected() const { return Session->IsConnected(); }
  virtual void Dispose();

  void Send(const Ref<IMessage>& msg) { Session->Send(msg); }
  // The answer to a request of the peer.
  void SendResponse(const Ref<IMessage>& rsponse, int32_t requestMessageID);
  Ref<Request> SendRequest(Ref<IMessage> msg, OnResponseHandler handler, OnRequestTimeoutHandler timeout = nullptr,
                           int32_t timeOutMS = kDefaultTimeOutMS);
  template <class REQ, class RES>
  Ref<TRequest<REQ, RES>> SendTRequest(Ref<REQ> msg, OnTResponseHandler<REQ, RES> handler,
                                       OnTRequestTimeoutHandler<REQ, RES> timeout = nullptr,
                                       int32_t timeOutMS = kDefaultTimeOutMS) {
    const auto request =
        New<TRequest<REQ, RES>>(*this, timeOutMS, std::move(msg), std::move(handler), std::move(timeout));
    FileAndSend(request);
    return request;
  }

  const Ref<INetSession> Session;
  const Ref<Protocol::INetPackageCodec> Codec;

 private:
  class Pending;

  void FileAndSend(const Ref<Request>& request);

  const Ref<Pending> mListenRequests;
  std::atomic<int32_t> MessageIDGen{1};
};

class NetClient::Request {
 public:
  // Takes the client's next id, and writes it into the message.
  Request(NetClient& client, int32_t timeOutMS, Ref<IMessage> msg, OnResponseHandler handler,
          OnRequestTimeoutHandler timeout);
  virtual ~Request() = default;

  // None until it has arrived.
  const Ref<IMessage>& ResponseMessage() const { return response_; }

  NetClient& Client;
  const int32_t MessageID;
  const Ref<IMessage> RequestMessage;
  const int32_t TimeOutMS;
  const int64_t SendTime;
  const int64_t EndTime;

 protected:
  // One of them is called, once.
  virtual void onRecivedMessage(const Ref<IMessage>& msg);
  virtual void onTimeout();

 private:
  friend class Pending;

  void End(OnResponseHandler handler);

  OnResponseHandler mHandler;
  OnRequestTimeoutHandler mTimeout;
  Ref<IMessage> response_;
};

template <class REQ, class RES>
class NetClient::TRequest : public Request {
 public:
  TRequest(NetClient& client, int32_t timeOutMS, Ref<REQ> msg, OnTResponseHandler<REQ, RES> handler,
           OnTRequestTimeoutHandler<REQ, RES> timeout)
      : Request(client, timeOutMS, std::move(msg), Untyped(std::move(handler)), Untyped(std::move(timeout))) {}

  Ref<REQ> TRequestMessage() const { return Cast<REQ>(RequestMessage); }
  // A response of another type is an InvalidCastError.
  Ref<RES> TResponseMessage() const { return Cast<RES>(ResponseMessage()); }

 private:
  static OnResponseHandler Untyped(OnTResponseHandler<REQ, RES> typed) {
    if (!typed) return nullptr;
    return [typed = std::move(typed)](Request& request) { typed(static_cast<TRequest&>(request)); };
  }
};

}  // namespace QuarnCore::Net::Client
