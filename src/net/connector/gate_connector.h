#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <utility>

#include "core/event.h"
#include "core/function_ref.h"
#include "core/threading/atomic_number.h"
#include "core/threading/atomic_reference.h"
#include "core/time/time_interval.h"
#include "net/connector/push_handler.h"
#include "net/connector/request_handler.h"
#include "net/connector/rpc_request_handler.h"
#include "net/dispatch/request_table.h"
#include "net/dispatch/route_table.h"
#include "net/framed/abstract_net_session.h"
#include "net/messages/body_cache.h"
#include "net/transport/gate_client_adapter.h"
#include "reflection/any.h"

namespace QuarnCore::Log {
class Logger;
}

namespace QuarnCore::SandrelClient {

// The client's end of the game-server protocol: one connection, requests with their responses, pushes, and calls that
// the server makes.
//
// It belongs to one thread, the main thread, which calls `Update` once per frame. All callbacks run there, and so do
// the events, except those that say otherwise. `Connect` may be called again after a close.
class GateConnector : public Net::IAbstractNetSession {
 public:
  GateConnector(const GateConnector&) = delete;
  GateConnector& operator=(const GateConnector&) = delete;
  ~GateConnector() override;

  // ---- The connection ----

  // The timeout, in milliseconds, bounds the look-up of the host and then the way to the server's answer; it is also
  // the time-out of all requests from now on, which count it by the connector's updates, not by a clock. `user` is the
  // login object, and the callback gets the server's answer to it; when the connect fails, it is not called and the
  // connection closes. False, with no other effect than that the properties below are set, while there is a connection.
  //
  // The address is "host:port".
  virtual bool Connect(const std::string& address, int32_t timeout, Ref<IO::ISerializable> user,
                       ConnectCallback callback);
  virtual bool Connect(std::string host, int32_t port, int32_t timeout, Ref<IO::ISerializable> user,
                       ConnectCallback callback);
  // Waits for the server's answer, at most twice the time-out. Null when none came. Callbacks still need `Update`.
  Ref<IO::ISerializable> ConnectSync(const std::string& address, int32_t timeout, Ref<IO::ISerializable> user);
  Ref<IO::ISerializable> ConnectSync(const std::string& host, int32_t port, int32_t timeout,
                                     Ref<IO::ISerializable> user);
  // Fails the pending requests with "closed". False when there was no connection.
  bool Disconnect();
  virtual void Update();
  // Ends the connector. Everything pending ends inside: requests with "closed", then OnDisconnected. What these
  // callbacks send is refused. A callback may call this too, and OnDisconnected may destroy the connector.
  virtual void Dispose();

  std::string Name;
  std::string ConnectHost;
  int32_t ConnectPort = 0;
  int32_t ConnectTimeoutMS = 0;
  Ref<IO::ISerializable> ConnectUser;
  Concurrent::AtomicReference<Ref<IO::ISerializable>> ConnectedToken;
  std::atomic<bool> Connected{false};  // the server has answered the login object
  Any UserTag;

  const Ref<IO::IExternalizableFactory>& Codec() const { return codec; }
  const Ref<Log::Logger>& Log() const { return log; }
  bool IsDisposed() const { return disposed; }
  int32_t RequestTimeoutMS() const { return request_timer.Tag; }
  int32_t RequestTimerTickMS() const { return request_timer.IntervalTimeMS(); }

  bool IsConnected() const override { return adapter->IsConnected(); }
  bool AwaitsResponse() const { return response_map.Count() > 0; }
  // A request has timed out, and not a byte has come since it was sent. The connection stays: an answer may be late.
  bool IsSilent() const { return IsConnected() && silent_since == TotalRecvBytes(); }
  bool IsHandshake() const { return adapter->IsHandshake(); }
  int32_t CurrentPing() const { return adapter->Ping(); }
  int64_t TotalRecvBytes() const override { return adapter->TotalRecvBytes(); }
  int64_t TotalSentBytes() const override { return adapter->TotalSentBytes(); }
  DateTime ConnectTime() const { return adapter->ConnectTime(); }
  virtual std::string ToString() const { return adapter->ToString(); }

  // ---- Requests and notifications ----

  // The callback is called once, with an error or the response, unless OnBeforeRequest vetoes the request. Without a
  // connection nothing is sent, and the next `Update` fails the request with "closed". A request of a type without
  // codec is an error.
  void Request(const Ref<IO::ISerializable>& req, ResponseCallback cb, const Any& state = {});
  // A response that is no RSP is an error too.
  template <class RSP>
  void Request(const Ref<IO::ISerializable>& req,
               std::function<void(const Ref<GateException>& error, const Ref<RSP>& response)> cb,
               const Any& state = {});
  // Raises none of the request events.
  void RequestBinary(const IO::BinaryMessage& data, BinaryResponseCallback action);
  void Notify(const Ref<IO::ISerializable>& msg);
  void NotifyBinary(const IO::BinaryMessage& data);

  // The last decoded body of exactly that type.
  Ref<IO::ISerializable> GetLastResponse(const Type& type) const { return last_response.Get(type); }
  template <class T>
  Ref<T> GetLastResponse() const {
    return As<T>(GetLastResponse(TypeOf<T>()));
  }
  void ClearLastResponse() { last_response.Clear(); }
  bool IsSaveResponse() const { return last_response.IsEnabled(); }
  void SetIsSaveResponse(bool save) { last_response.SetEnabled(save); }

  // ---- Pushes ----
  // A listener gets the pushes of its type or route, and of all registered subtypes when `recursion_base_type` is on.

  // Null when the type has no codec.
  Ref<PushHandler> Listen(const Type& type, PushCallback action, bool recursion_base_type = false);
  template <class T>
  Ref<PushHandler> Listen(std::function<void(const Ref<T>& message)> action, bool recursion_base_type = false) {
    return Listen(TypeOf<T>(), Typed<T>(std::move(action)), recursion_base_type);
  }
  Ref<PushHandler> ListenBinary(int32_t route, BinaryPushCallback action, bool recursion_base_type = false);
  // These deliver one push.
  void ListenOnce(const Type& type, PushCallback action, bool recursion_base_type = false);
  template <class T>
  void ListenOnce(std::function<void(const Ref<T>& message)> action, bool recursion_base_type = false) {
    ListenOnce(TypeOf<T>(), Typed<T>(std::move(action)), recursion_base_type);
  }
  void ListenBinaryOnce(int32_t route, BinaryPushCallback action, bool recursion_base_type = false);

  // ---- Calls that the server makes ----
  // The handlers are asked in the order of filing until one takes the call.

  Ref<RpcRequestHandler> HandleRpcRequest(RpcCallback handle);
  Ref<RpcRequestHandler> HandleRpcRequest(BinaryRpcCallback handle);
  // Takes no calls of other types.
  template <class REQ>
  Ref<RpcRequestHandler> HandleRpcRequest(std::function<bool(const Ref<REQ>& request, const RpcReply& reply)> handle);

  // ---- Events ----

  // These come from the network thread, and the last one from any thread. Their subscribers must be short, and must not
  // keep the message: it is used again once they have returned. The first consumes a message by answering true; with
  // several subscribers the last answer counts.
  EventOf<bool, Sandrel::IRecvMessage&> NetHandleMessageImmediately;
  Event<Sandrel::IRecvMessage&> NetHandleResponseImmediately;
  Event<Ref<IO::ISerializable>> NetHandleBodyImmediately;
  Event<Sandrel::IRecvMessage&> NetHandleNoListeningPush;
  Event<std::exception_ptr> NetError;

  // Of typed requests: the full name of the request's type, the request (the last event: its error, its response), and
  // what the caller passed as state.
  VetoEvent<std::string, Ref<IO::ISerializable>, Any> OnBeforeRequest;
  Event<std::string, Ref<IO::ISerializable>, Any> OnRequestStart;
  Event<std::string, Ref<GateException>, Ref<IO::ISerializable>, Any> OnRequestEnd;

  Event<Ref<Sandrel::SystemHandshakeAck>, Ref<IO::ISerializable>> OnConnected;
  Event<CloseReason, Text> OnDisconnected;

  // Any thread: the action runs on the main thread.
  virtual void QueueTask(std::function<void()> action) = 0;

 protected:
  // Without a name the logger takes the class's.
  GateConnector(Ref<IO::IExternalizableFactory> codec, const Text& name, std::string_view class_name,
                int32_t request_timer_tick_ms);

  // Run what was queued.
  virtual void UpdateTask() = 0;
  virtual void CleanTask() = 0;

  virtual void Disposing();
  // The end of the connection, before anything that the network thread uses ends.
  void EndTransport() { adapter->Dispose(); }

  virtual void process_message(Sandrel::IRecvMessage& msg);
  virtual void process_response(Sandrel::IRecvMessage& msg);
  virtual void process_push(Sandrel::IRecvMessage& msg);
  virtual void process_request(Sandrel::IRecvMessage& msg);

  // Takes the subscribers off all events, as the last step of Dispose.
  virtual void disposing_events();

  // Raises NetError. It never fails.
  void onError(const std::exception_ptr& error) noexcept;
  // Runs a callback, a subscriber or a step that others must not suffer from: its error goes to NetError, unless the
  // connector has ended by then.
  static void Reporting(WeakRef<GateConnector> connector, FunctionRef<void()> call) noexcept;
  void Reporting(FunctionRef<void()> call) noexcept { Reporting(self_, call); }

 private:
  friend class RequestHandler;
  friend class PushHandler;
  friend class RpcRequestHandler;

  template <class T>
  static PushCallback Typed(std::function<void(const Ref<T>& message)> action);
  // The error of a response of another type, which is reported as well.
  Ref<GateException> WrongResponse(const IO::ISerializable& response, const Type& expected);
  [[noreturn]] static void FailAtPush(const IO::ISerializable& message, const Type& expected);

  void RequireAlive() const;
  uint32_t NextSendID();
  template <class Message>
  void send(const Message& message, Sandrel::MessageType msgType, uint32_t sendID);
  template <class Message>
  void send_request(const Message& message, uint32_t sendID);
  void clear_response(bool async);
  void check_request_timeout();
  void addLastResponse(const Ref<IO::ISerializable>& body);
  Ref<PushHandler> listen_push(int32_t route, PushCallback cb, BinaryPushCallback cbb, bool recursion_base_type,
                               bool once = false);
  Ref<RpcRequestHandler> listen_request(RpcCallback cb, BinaryRpcCallback cbb);

  void adapter_OnConnected(const Ref<Sandrel::SystemHandshakeAck>& ack, const Ref<IO::ISerializable>& token);
  void adapter_OnDisconnected(CloseReason reason, const Text& message);

  const Ref<Log::Logger> log;
  const Ref<IO::IExternalizableFactory> codec;
  SystemTimeInterval<int32_t> request_timer;  // its tag is the requests' time-out
  // The time by which requests wait: one interval for each check, even one that comes after an hour's sleep.
  int64_t checked_ms = 0;
  int64_t silent_since = -1;  // bytes received, at the last time-out of a request that nothing had followed
  std::atomic<bool> disposing_{false};
  std::atomic<bool> disposed{false};

  Net::RequestTable<uint32_t, RequestHandler> response_map;
  Concurrent::AtomicUInt req_id_gen{1};
  Net::RouteTable<PushHandler> push_handler;
  RpcHandlers rpc_request_handler;
  BodyCache last_response;

  // What listeners hold of the connector: it owns nothing and ends with it.
  const Ref<GateConnector> self_{this, [](GateConnector*) {}};
  const std::unique_ptr<IGateClientAdapter> adapter;
};

template <class RSP>
void GateConnector::Request(const Ref<IO::ISerializable>& req,
                            std::function<void(const Ref<GateException>& error, const Ref<RSP>& response)> cb,
                            const Any& state) {
  ResponseCallback typed;
  if (cb) {
    typed = [this, cb = std::move(cb)](const Ref<GateException>& error, const Ref<IO::ISerializable>& response) {
      auto expected = As<RSP>(response);
      const bool wrong = response && !expected;
      cb(wrong ? WrongResponse(*response, TypeOf<RSP>()) : error, expected);
    };
  }
  Request(req, std::move(typed), state);
}

template <class T>
PushCallback GateConnector::Typed(std::function<void(const Ref<T>& message)> action) {
  return [action = std::move(action)](const Ref<IO::ISerializable>& message) {
    auto expected = As<T>(message);
    if (!expected) FailAtPush(*message, TypeOf<T>());
    action(expected);
  };
}

template <class REQ>
Ref<RpcRequestHandler> GateConnector::HandleRpcRequest(
    std::function<bool(const Ref<REQ>& request, const RpcReply& reply)> handle) {
  return HandleRpcRequest(
      RpcCallback([handle = std::move(handle)](const Ref<IO::ISerializable>& request, const RpcReply& reply) {
        auto expected = As<REQ>(request);
        return expected && handle(expected, reply);
      }));
}

}  // namespace QuarnCore::SandrelClient
