#include "net/connector/gate_connector.h"

#include <algorithm>
#include <condition_variable>

#include "core/log/exception_ext.h"
#include "core/log/logger.h"
#include "core/text/text_arg.h"
#include "net/connector/gate_client_factory.h"
#include "net/transport/ip_util.h"

namespace QuarnCore::SandrelClient {

using IO::BinaryMessage;
using IO::ISerializable;
using Sandrel::MessageType;

GateConnector::GateConnector(Ref<IO::IExternalizableFactory> codec, const Text& name, std::string_view class_name,
                             int32_t request_timer_tick_ms)
    : Name(name.value_or("")),
      log(Log::LoggerFactory::GetLogger(name ? std::string_view(*name) : class_name)),
      codec(std::move(codec)),
      request_timer(request_timer_tick_ms, request_timer_tick_ms),
      adapter(GateClientFactory::Instance().CreateAdapter(*this)) {
  request_timer.SetFirstTimeEnable(false);  // each check stands for an interval
  adapter->OnReceivedMessage.Subscribe([this](Sandrel::IRecvMessage& msg) { process_message(msg); });
  adapter->OnError.Subscribe([this](const std::exception_ptr& error) { onError(error); });
  adapter->OnDisconnected.Subscribe(
      [this](CloseReason reason, const Text& message) { adapter_OnDisconnected(reason, message); });
  adapter->OnConnected.Subscribe([this](const auto& ack, const auto& token) { adapter_OnConnected(ack, token); });
}

GateConnector::~GateConnector() = default;

void GateConnector::onError(const std::exception_ptr& error) noexcept {
  try {
    NetError(error);
  } catch (...) {
    ExceptionExt::PrintStackTrace(std::current_exception(), "NetError : ");
  }
}

void GateConnector::Reporting(WeakRef<GateConnector> connector, FunctionRef<void()> call) noexcept {
  try {
    call();
  } catch (...) {
    if (GateConnector* alive = connector.lock().get()) alive->onError(std::current_exception());
  }
}

// ---- The connection ----

namespace {

// What follows a second colon does not count.
std::pair<std::string, int32_t> SplitAddress(const std::string& address) {
  Text host;
  int32_t port = 0;
  if (!Net::IPUtil::TryParseHostPort(address.substr(0, address.find(':', address.find(':') + 1)), host, port)) {
    throw FormatError("An address is a host, a colon and a port : " + address);
  }
  return {*host, port};
}

}  // namespace

bool GateConnector::Connect(const std::string& address, int32_t timeout, Ref<ISerializable> user,
                            ConnectCallback callback) {
  auto [host, port] = SplitAddress(address);
  return Connect(std::move(host), port, timeout, std::move(user), std::move(callback));
}

bool GateConnector::Connect(std::string host, int32_t port, int32_t timeout, Ref<ISerializable> user,
                            ConnectCallback callback) {
  RequireAlive();
  GateClientFactory::Instance().TryAddressMapping(host, port);
  request_timer.Tag = timeout;
  ConnectHost = host;
  ConnectPort = port;
  ConnectUser = user;
  ConnectTimeoutMS = timeout;
  if (!adapter->Connect(host, port, timeout, std::move(user), std::move(callback))) return false;
  silent_since = -1;
  return true;
}

Ref<ISerializable> GateConnector::ConnectSync(const std::string& address, int32_t timeout, Ref<ISerializable> user) {
  const auto [host, port] = SplitAddress(address);
  return ConnectSync(host, port, timeout, std::move(user));
}

Ref<ISerializable> GateConnector::ConnectSync(const std::string& host, int32_t port, int32_t timeout,
                                              Ref<ISerializable> user) {
  struct Outcome {
    std::mutex lock;
    std::condition_variable came;
    bool done = false;
    Ref<ISerializable> token;

    void Set(const Ref<ISerializable>& value) {
      std::lock_guard guard(lock);
      if (!std::exchange(done, true)) token = value;
      came.notify_all();
    }
  };
  const auto outcome = New<Outcome>();
  const auto connected =
      adapter->OnConnected.Listen([outcome](const auto&, const auto& token) { outcome->Set(token); });
  const auto closed = adapter->OnDisconnected.Listen([outcome](CloseReason, const Text&) { outcome->Set(nullptr); });
  if (!Connect(host, port, timeout, std::move(user), nullptr)) return nullptr;

  std::unique_lock guard(outcome->lock);
  outcome->came.wait_for(guard, std::chrono::milliseconds(int64_t{2} * timeout), [&] { return outcome->done; });
  return outcome->token;
}

bool GateConnector::Disconnect() {
  const bool disconnected = adapter->Disconnect();
  clear_response(false);
  return disconnected;
}

void GateConnector::adapter_OnConnected(const Ref<Sandrel::SystemHandshakeAck>& ack, const Ref<ISerializable>& token) {
  Connected = true;
  ConnectedToken.SetValue(token);
  QueueTask([this, ack, token] { OnConnected(ack, token); });
}

void GateConnector::adapter_OnDisconnected(CloseReason reason, const Text& message) {
  Connected = false;
  clear_response(true);
  QueueTask([this, reason, message] { OnDisconnected(reason, message); });
}

void GateConnector::Update() {
  adapter->Update();
  const WeakRef<GateConnector> self = self_;
  UpdateTask();
  if (!self.expired()) check_request_timeout();
}

void GateConnector::Dispose() {
  if (disposing_.exchange(true)) return;
  response_map.Close();
  const WeakRef<GateConnector> self = self_;
  Disposing();
  if (self.expired()) return;
  disposing_events();
  disposed = true;
}

void GateConnector::disposing_events() {
  NetHandleMessageImmediately.Clear();
  NetHandleResponseImmediately.Clear();
  NetHandleBodyImmediately.Clear();
  NetHandleNoListeningPush.Clear();
  NetError.Clear();
  OnBeforeRequest.Clear();
  OnRequestStart.Clear();
  OnRequestEnd.Clear();
  OnConnected.Clear();
  OnDisconnected.Clear();
}

void GateConnector::Disposing() {
  adapter->Dispose();
  last_response.Clear();
  clear_response(false);
  push_handler.Clear();
  rpc_request_handler.Clear();
  CleanTask();
}

void GateConnector::RequireAlive() const {
  if (disposing_) throw InvalidOperationError("The connector is disposed");
}

// ---- Requests ----

uint32_t GateConnector::NextSendID() {
  const uint32_t id = req_id_gen.GetAndIncrement();
  return id != 0 ? id : NextSendID();  // 0 is a notification's
}

void GateConnector::Request(const Ref<ISerializable>& req, ResponseCallback cb, const Any& state) {
  RequireAlive();
  if (!req) throw ArgumentNullError("There is no request to send");
  const IO::TypeCodec* type_codec = codec->GetCodec(req->RuntimeType());
  if (!type_codec) throw Exception("Can not find object codec : Type=" + Sandrel::TextOf(req.get()));
  const std::string& route = type_codec->MessageType.FullName();
  bool allowed = true;
  Reporting([&] { OnBeforeRequest.Each([&](bool answer) { allowed = allowed && answer; }, route, req, state); });
  if (!allowed) return;
  Reporting([&] { OnRequestStart(route, req, state); });

  const uint32_t send_id = NextSendID();
  auto ended = [this, &route, cb = std::move(cb), state](const Ref<GateException>& error,
                                                         const Ref<ISerializable>& response) {
    Reporting([&] { OnRequestEnd(route, error, response, state); });
    if (cb) cb(error, response);
  };
  response_map.Add(send_id, RequestHandler(*this, route, send_id, std::move(ended), nullptr));
  send_request(req, send_id);
}

void GateConnector::RequestBinary(const BinaryMessage& data, BinaryResponseCallback action) {
  RequireAlive();
  const uint32_t send_id = NextSendID();
  if (action) {
    response_map.Add(send_id, RequestHandler(*this, std::to_string(data.Route()), send_id, nullptr, std::move(action)));
  }
  send_request(data, send_id);
}

// It is filed already, so a connection that ends from now on fails it.
template <class Message>
void GateConnector::send_request(const Message& message, uint32_t sendID) {
  if (adapter->IsConnected()) return send(message, MessageType::MSG_REQUEST_C2S, sendID);
  QueueTask([this, sendID] {
    RequestHandler request;
    if (response_map.TryTake(sendID, request)) request.Invoke(New<GateException>("closed"));
  });
}

void GateConnector::Notify(const Ref<ISerializable>& msg) {
  send(msg, MessageType::MSG_NOTIFY, 0);
}
void GateConnector::NotifyBinary(const BinaryMessage& data) {
  send(data, MessageType::MSG_NOTIFY, 0);
}

template <class Message>
void GateConnector::send(const Message& message, MessageType msgType, uint32_t sendID) {
  Reporting([&] { adapter->Send(message, msgType, sendID); });
}
template void GateConnector::send(const Ref<ISerializable>&, MessageType, uint32_t);
template void GateConnector::send(const BinaryMessage&, MessageType, uint32_t);

Ref<GateException> GateConnector::WrongResponse(const ISerializable& response, const Type& expected) {
  const std::string text =
      FormatText("The response is a {0}, not a {1}", response.RuntimeType().FullName(), expected.FullName());
  auto error = New<GateException>(text, std::make_exception_ptr(InvalidCastError(text)));
  onError(error->InnerException());
  return error;
}

void GateConnector::clear_response(bool async) {
  const auto pending = response_map.TakeAll();
  for (RequestHandler& request : *pending) {
    auto error = New<GateException>("closed");
    if (async) {
      QueueTask([request = std::move(request), error = std::move(error)] { request.Invoke(error); });
    } else {
      request.Invoke(error);
    }
  }
}

void GateConnector::check_request_timeout() {
  if (!request_timer.Update()) return;
  checked_ms += RequestTimerTickMS();
  const int32_t timeout = RequestTimeoutMS();
  const auto expired =
      response_map.TakeIf([&](const RequestHandler& request) { return request.CheckTimeout(timeout, checked_ms); });
  const int64_t received = TotalRecvBytes();
  if (std::ranges::any_of(*expired, [&](const auto& request) { return request.StartRecvBytes() == received; })) {
    silent_since = received;
  }
  for (const RequestHandler& request : *expired) {
    auto error =
        New<GateException>(FormatText("Request Timeout : Route={0} SendID={1}", request.Route, request.SendID()));
    error->Timeout = true;
    request.Invoke(error);
  }
}

// ---- Listeners ----

Ref<PushHandler> GateConnector::listen_push(int32_t route, PushCallback cb, BinaryPushCallback cbb,
                                            bool recursion_base_type, bool once) {
  auto listener = New<PushHandler>(self_, route, std::move(cb), std::move(cbb), recursion_base_type, once);
  const IO::TypeCodec* base = recursion_base_type ? codec->GetCodec(route) : nullptr;
  push_handler.Add(listener, Net::RoutesWithSubTypes(*codec, route, base ? &base->MessageType : nullptr));
  return listener;
}

Ref<PushHandler> GateConnector::Listen(const Type& type, PushCallback action, bool recursion_base_type) {
  const IO::TypeCodec* type_codec = codec->GetCodec(type);
  return type_codec ? listen_push(type_codec->MessageID, std::move(action), nullptr, recursion_base_type) : nullptr;
}

Ref<PushHandler> GateConnector::ListenBinary(int32_t route, BinaryPushCallback action, bool recursion_base_type) {
  return listen_push(route, nullptr, std::move(action), recursion_base_type);
}

void GateConnector::ListenOnce(const Type& type, PushCallback action, bool recursion_base_type) {
  if (const IO::TypeCodec* type_codec = codec->GetCodec(type)) {
    listen_push(type_codec->MessageID, std::move(action), nullptr, recursion_base_type, true);
  }
}

void GateConnector::ListenBinaryOnce(int32_t route, BinaryPushCallback action, bool recursion_base_type) {
  listen_push(route, nullptr, std::move(action), recursion_base_type, true);
}

void GateConnector::FailAtPush(const ISerializable& message, const Type& expected) {
  throw InvalidCastError(
      FormatText("The push is a {0}, not a {1}", message.RuntimeType().FullName(), expected.FullName()));
}

Ref<RpcRequestHandler> GateConnector::listen_request(RpcCallback cb, BinaryRpcCallback cbb) {
  auto handler = New<RpcRequestHandler>(self_, std::move(cb), std::move(cbb));
  rpc_request_handler.Add(handler);
  return handler;
}

Ref<RpcRequestHandler> GateConnector::HandleRpcRequest(RpcCallback handle) {
  return listen_request(std::move(handle), nullptr);
}

Ref<RpcRequestHandler> GateConnector::HandleRpcRequest(BinaryRpcCallback handle) {
  return listen_request(nullptr, std::move(handle));
}

}  // namespace QuarnCore::SandrelClient
