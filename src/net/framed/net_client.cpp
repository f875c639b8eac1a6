/*
 * Matches responses to requests through a table keyed by message id. A request is filed there and
 * its message then goes to the session; the receive path or a sweep once a second takes it out
 * again and runs the fitting handler. Closing, disposing and destruction empty the table without
 * calling a handler.
 */
#include "net/framed/net_client.h"

#include "core/cutils.h"
#include "core/log/logger.h"
#include "core/threading/task.h"
#include "net/dispatch/request_table.h"

namespace QuarnCore::Net::Client {

// The session's listener. It holds nothing of the client, which holds the session.
class NetClient::Pending final : public INetSessionListener {
 public:
  // Until the client is disposed or gone.
  static void CheckEverySecond(WeakRef<Pending> weak) {
    Threading::RunOnPoolAfter(1000, [weak] {
      const Ref<Pending> pending = weak.lock();
      if (!pending || pending->disposed) return;
      const int64_t now = CUtils::TickTimeMS();
      // A request sent at 5000 with a limit of 15000 has the EndTime 20000, so the first round at
      // 20001 or later takes it, up to about a second late.
      const auto expired = pending->table.TakeIf([now](const Ref<Request>& request) { return request->EndTime < now; });
      for (const Ref<Request>& request : *expired) request->onTimeout();
      CheckEverySecond(weak);
    });
  }

  void messageReceived(INetSession&, const Ref<Object>& data) override {
    const auto message = As<IMessage>(data);
    Ref<Request> request;
    // A message whose id has no entry, such as a response that comes after its time-out, is passed
    // over here.
    if (message && table.TryTake(message->MessageID(), request)) request->onRecivedMessage(message);
  }
  void sessionClosed(INetSession&) override { table.TakeAll(); }
  void sessionOpened(INetSession&) override {}
  void messageSent(INetSession&, const Ref<Object>&) override {}
  void onError(INetSession&, const std::exception_ptr&) override {}

  RequestTable<int32_t, Ref<Request>> table;
  std::atomic<bool> disposed{false};
};

NetClient::NetClient(Ref<INetSession> session, Ref<Protocol::INetPackageCodec> codec)
    : Session(std::move(session)), Codec(std::move(codec)), mListenRequests(New<Pending>()) {
  Pending::CheckEverySecond(mListenRequests);
}

NetClient::~NetClient() {
  mListenRequests->table.TakeAll();  // they refer to this client
}

bool NetClient::Connect(const std::string& url) {
  return Session->Open(url, Codec, mListenRequests);
}

void NetClient::Dispose() {
  mListenRequests->disposed = true;
  mListenRequests->table.TakeAll();
  Session->Close();
  Session->Dispose();
}

void NetClient::SendResponse(const Ref<IMessage>& rsponse, int32_t requestMessageID) {
  rsponse->SetMessageID(requestMessageID);
  Session->Send(rsponse);
}

Ref<NetClient::Request> NetClient::SendRequest(Ref<IMessage> msg, OnResponseHandler handler,
                                               OnRequestTimeoutHandler timeout, int32_t timeOutMS) {
  const auto request = New<Request>(*this, timeOutMS, std::move(msg), std::move(handler), std::move(timeout));
  FileAndSend(request);
  return request;
}

void NetClient::FileAndSend(const Ref<Request>& request) {
  // Filed before it is sent, because the response may arrive on another thread before Send returns
  // and would find no entry. If the session drops the message, the entry waits for the sweep.
  mListenRequests->table.Add(request->MessageID, request);
  Session->Send(request->RequestMessage);
}

NetClient::Request::Request(NetClient& client, int32_t timeOutMS, Ref<IMessage> msg, OnResponseHandler handler,
                            OnRequestTimeoutHandler timeout)
    : Client(client),
      MessageID(client.MessageIDGen++),
      RequestMessage(std::move(msg)),
      TimeOutMS(timeOutMS),
      SendTime(CUtils::TickTimeMS()),
      EndTime(SendTime + timeOutMS),
      mHandler(std::move(handler)),
      mTimeout(std::move(timeout)) {
  RequestMessage->SetMessageID(MessageID);
}

void NetClient::Request::onRecivedMessage(const Ref<IMessage>& msg) {
  // Stored before End, since the handler reads the response from the request.
  response_ = msg;
  End(std::move(mHandler));
}

void NetClient::Request::onTimeout() {
  End(std::move(mTimeout));
}

void NetClient::Request::End(OnResponseHandler handler) {
  static Log::LazyLogger& log = *new Log::LazyLogger("NetClient.Request");  // pool threads outlive the statics
  // Lets go of both handlers before the call. One that captured a Ref to this request would
  // otherwise keep it alive in a cycle.
  mHandler = mTimeout = nullptr;
  if (handler) log.Guarded([&] { handler(*this); });
}

}  // namespace QuarnCore::Net::Client
