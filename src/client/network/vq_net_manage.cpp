/*
 * Keeps the client of the game server running and carries its news to the main thread. Callbacks
 * from the connector only put entries in `mNetStateQueue`. `Update` pumps the client and drains
 * that queue, telling the game observers first, before the flags and the line count change and
 * `LoginRoad` learns of the end. `OpenLine` raises the count that a later DISCONNECTED entry
 * lowers again. Because a callback may run `InitNetWork`, `Update` holds its own reference to the
 * client and compares it before it goes on.
 */
#include "client/network/vq_net_manage.h"

#include <algorithm>

#include "client/account/data_mgr.h"
#include "client/account/login_road.h"
#include "client/events/event_manager.h"
#include "client/scripting/lua_mgr.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "engine/platform/device.h"
#include "net/messages/message.h"
#include "net/messages/package.h"
#include "protocol/serializer.h"
#include "reflection/type.h"

namespace QuarnCore::SandrelClient {

QUARN_DESCRIBE_ENUM(CloseReason) {
  d.Enum("QuarnCore.SandrelClient.CloseReason");
  QUARN_VALUE(Unknown);
  QUARN_VALUE(ClientClose);
  QUARN_VALUE(Disconnect);
  QUARN_VALUE(KickByServer);
  QUARN_VALUE(Error);
  QUARN_VALUE(TimeOut);
}

}  // namespace QuarnCore::SandrelClient

namespace QuarnCore::Client {

QUARN_DESCRIBE_ENUM(VQNetManage::SocketType) {
  d.Enum("VQNetManage+SocketType");
  QUARN_VALUE(GateSocket);
  QUARN_VALUE(GameSocket);
}

QUARN_DESCRIBE_ENUM(VQNetManage::NetWorkState) {
  d.Enum("VQNetManage+NetWorkState");
  QUARN_VALUE(CONNECTED);
  QUARN_VALUE(DISCONNECTED);
  QUARN_VALUE(ERROR);
}

QUARN_DESCRIBE(VQNetManage::PackExtData) {
  d.Class("VQNetManage+PackExtData", Base<Object>);
}

namespace {

using Hollen3D::Debugger;

// What the scripts' table says for a code of a response class.
Text TextOfCode(const std::string& className, int32_t code) {
  // A missing class table or code gives no text rather than an error, so that `RequestEnd` can
  // choose a fallback.
  const Ref<Lua::ILuaSystem>& lua = LuaMgr::Instance().LuaSystem;
  try {
    const auto classes = lua->CastToLuaTable(lua->GetGlobalValue("MessageCodeAttribute"));
    const auto texts = classes ? lua->CastToLuaTable(classes->Get(className)) : nullptr;
    const Any text = texts ? texts->Get(code) : Any();
    return text ? Text(text.ToString()) : std::nullopt;
  } catch (const Exception&) {  // of a metamethod
    return std::nullopt;
  }
}

// Unknown and Error get a prefix, as in "reason:Error"; others stand bare, as in "TimeOut", and a
// kick becomes "Kicked".
std::string LogWordFor(CloseReason reason) {
  if (reason == CloseReason::KickByServer) return "Kicked";
  const bool named = reason != CloseReason::Unknown && reason != CloseReason::Error;
  return (named ? "" : "reason:") + std::string(NameOf(reason));
}

}  // namespace

VQNetManage& VQNetManage::Instance() {
  VQNetManage& manager = Engine::PerEngine<VQNetManage>();
  // The test is on `built_`, not on the client, so a call made while `InitNetWork` still runs gets
  // this manager and does not build again.
  if (!manager.built_) manager.InitNetWork();
  return manager;
}

void VQNetManage::InitNetWork() {
  built_ = true;  // the script below asks for the instance
  // The subscriptions go before the old client is disposed of, so its closing cannot put a
  // DISCONNECTED entry into the queue that now serves the new one. That is why `LoginRoad` is told
  // of the end directly below.
  Clear();
  const Ref<NetworkClient> old = std::exchange(client_, New<NetworkClient>(New<Tabrine::Core::Serializer>()));
  FollowRequests();
  FollowConnection();
  if (old) {
    LoginRoad::Instance().Fail(CloseReason::ClientClose);
    old->Connector().Dispose();  // its callbacks may use the new one
  }
  // Scripts and `DataMgr` come last, when the new client and its listeners are in place, so both
  // may already send and listen. The guard keeps a failing script from stopping `DataMgr`.
  Engine::Guarded([] { LuaMgr::Instance().CallFunction("DataCenter.InitNetWork", {true}); });
  DataMgr::Instance().InitNetWork();
}

void VQNetManage::Clear() {
  subscriptions_.clear();
  mNetStateQueue.Clear();
  // The count falls back to zero together with the queue, since the entries that would have
  // lowered it are gone.
  lines_ = 0;
  mGateServerConnected = false;
  mObserversGate.clear();
  mObserversGame.clear();
  OnBeforeRequest.Clear();
  OnRequestStart.Clear();
  OnRequestEnd.Clear();
}

void VQNetManage::FollowRequests() {
  using Message = Ref<IO::ISerializable>;
  SandrelClient::GateConnector& connector = client_->Connector();
  subscriptions_.push_back(
      connector.OnBeforeRequest.Listen([this](const std::string& route, const Message&, const Any& option) {
        OnBeforeRequest(route, option);
        return true;
      }));
  subscriptions_.push_back(connector.OnRequestStart.Listen(
      [this](const std::string& route, const Message&, const Any& option) { OnRequestStart(route, option); }));
  subscriptions_.push_back(connector.OnRequestEnd.Listen(Bind(this, &VQNetManage::RequestEnd)));
  // The captured connector is the one that raises the event, so it is alive whenever this runs. A
  // route that the codec knows goes to the debug log, an unknown one to the engine's. The text
  // ends in the fixed words "System.Byte[]", not in the bytes received.
  subscriptions_.push_back(connector.NetHandleNoListeningPush.Listen([&connector](Sandrel::IRecvMessage& push) {
    const std::string text = "[HandleNoListeningPush] Msg ID: " + std::to_string(push.MsgRoute) + " System.Byte[]";
    const bool is_known = connector.Codec()->GetCodec(push.MsgRoute);
    is_known ? Debugger::Log(text) : Engine::EngineLog::Info(text);
  }));
}

// No flag changes in these listeners, as they may run outside the main thread. All entries leave
// `Type` at its default, the game socket.
void VQNetManage::FollowConnection() {
  SandrelClient::GateConnector& connector = client_->Connector();
  subscriptions_.push_back(
      client_->OnError.Listen([](const std::exception_ptr& error) { Debugger::LogError(MessageOf(error)); }));
  subscriptions_.push_back(connector.OnConnected.Listen(
      [this](const auto&, const auto&) { mNetStateQueue.Enqueue({.State = NetWorkState::CONNECTED}); }));
  subscriptions_.push_back(connector.OnDisconnected.Listen(Bind(this, &VQNetManage::OnDisconnected)));
  subscriptions_.push_back(connector.NetError.Listen([this](const std::exception_ptr& failure) {  // on any thread
    mNetStateQueue.Enqueue({.State = NetWorkState::ERROR});
    // The queued entry carries only the state, so the cause is recorded here. Rethrowing is the
    // way to reach the message and stack trace behind the pointer.
    try {
      std::rethrow_exception(failure);
    } catch (const std::exception& error) {
      Debugger::LogError(error.what() + Engine::EngineLog::StackTraceOf(error));
    }
  }));
}

void VQNetManage::Update(float deltaTime) {
  if (!client_) return;
  const Ref<NetworkClient> client = client_;  // a callback may replace it
  client->Update(frameMS_.Next(deltaTime));
  // If pumping put another client in place, the rest of this frame is dropped: the queue was
  // cleared and now belongs to the new one.
  if (client != client_) return;
  mNetStateQueue.ProcessMessages([&](const NetEventData& state) {
    // Tested for each entry, so entries of a replaced client reach neither observers nor flags.
    if (client != client_) return;
    // The loop walks a copy of the list, so an observer may attach or detach while it is told. One
    // that is detached in the middle of a round still hears of this change.
    for (const Ref<IOrvelNetObserver>& observer : Observers(mObserversGame)) {
      Engine::Guarded([&] { observer->OnNetStateChanged(state); });
    }
    if (client == client_) OnNetStateChanged(state);
  });
  LoginRoad::Instance().Update();
}

Ref<SandrelClient::GateConnector> VQNetManage::Connector() const {
  if (!client_) throw InvalidOperationError("NetClient == null");
  // The reference points at the connector but shares ownership of the client, which keeps both
  // alive through the call.
  return {client_, &client_->Connector()};
}

// ---- Traffic ----

void VQNetManage::RequestBinary(const IO::BinaryMessage& data, SandrelClient::BinaryResponseCallback callback) const {
  Connector()->RequestBinary(data, std::move(callback));
}

void VQNetManage::ListenBinary(int32_t route, SandrelClient::BinaryPushCallback callback) const {
  RequireArgument(callback, "callback");
  Connector()->ListenBinary(route, std::move(callback), false);
}

void VQNetManage::Request(const Ref<IO::ISerializable>& req, SandrelClient::ResponseCallback callback,
                          const Any& option) const {
  // Only the message is required; an empty callback is passed on as it is.
  RequireArgument(req, "req");
  Connector()->Request(req, std::move(callback), option);
}

Ref<SandrelClient::PushHandler> VQNetManage::Listen(const Type& type, SandrelClient::PushCallback callback) const {
  RequireArgument(callback, "callback");
  return Connector()->Listen(type, std::move(callback), true);
}

void VQNetManage::Notify(const Ref<IO::ISerializable>& req) const {
  // A null message is an error even when there is no client, while a missing client is not.
  RequireArgument(req, "req");
  if (client_) Connector()->Notify(req);
}

void VQNetManage::Disconnect() {
  if (client_) LoginRoad::Instance().Leave();
}

void VQNetManage::RequestEnd(const std::string& route, const Ref<GateException>& excep,
                             const Ref<IO::ISerializable>& answer, const Any& option) {
  // With no handler the answer is left untouched, so a missing text is not filled in either.
  if (OnRequestEnd.Empty()) return;
  const auto response = As<Protocol::Response>(answer);
  // This also covers an answer that is not a `Response`: it has no code to report.
  if (!response) return OnRequestEnd(route, -1, "", excep, option);
  // The response's own class is looked up first, then the default error, which may be empty as
  // well. The text is written into the response itself, so others who hold the same object see it
  // too.
  if (response->s2c_code != Protocol::Response::CODE_OK && response->s2c_msg.value_or("").empty()) {
    const Text listed = TextOfCode(response->RuntimeType().FullName(), response->s2c_code);
    response->s2c_msg = listed ? *listed : GetDefaultError();
  }
  OnRequestEnd(route, response->s2c_code, response->s2c_msg, excep, option);
}

std::string VQNetManage::GetDefaultError() {
  // Kept only once found. While the scripts' table has no such text, each call looks again, so a
  // table loaded later still counts.
  if (!mDefaultError) mDefaultError = TextOfCode("QuarnMMO.Protocol.Response", Protocol::Response::CODE_ERROR);
  return mDefaultError.value_or("");
}

// ---- The connection ----

void VQNetManage::OpenLine(const std::string& address, int32_t timeoutMS, const Ref<IO::ISerializable>& login,
                           const SandrelClient::ConnectCallback& answered) {
  while (!Connector()->Connect(address, timeoutMS, login, answered)) Connector()->Disconnect();
  // Reached only after `Connect` has accepted; an error thrown by it leaves the count and the flag
  // as they were. A line that was disconnected to make room is still counted until its own entry
  // is handled.
  ++lines_;
  server_connecting = true;
}

// Without a line this would end, inside this call, what scripts have asked since: they may ask again, and so on.
void VQNetManage::CloseLine() {
  // The exchange stands first so that the flag is cleared in every case. The count is not touched
  // here: it falls when the queued end is handled.
  if (std::exchange(server_connecting, false) || IsConnectorUp()) Connector()->Disconnect();
}

int32_t VQNetManage::IsReachable() {
  return static_cast<int32_t>(Engine::Device::Settings().Network);
}

void VQNetManage::Attach(Observers& observers, const Ref<IOrvelNetObserver>& ob) {
  RequireArgument(ob, "ob");
  // An observer attached twice is kept once, and so is told once for each change. The order of
  // attaching is the order of telling.
  if (std::ranges::find(observers, ob) == observers.end()) observers.push_back(ob);
}

void VQNetManage::OnDisconnected(CloseReason reason, const Text& message) {
  mNetStateQueue.Enqueue({.State = NetWorkState::DISCONNECTED, .Reason = reason, .errStr = message});
  Debugger::Log("-----------------OnDisconnected " + std::string(NameOf(reason)));
}

void VQNetManage::OnNetStateChanged(const NetEventData& state) {
  switch (state.State) {
    case NetWorkState::CONNECTED:
      Debugger::Log("[VQNET]connected");
      mGateServerConnected = true;
      break;
    case NetWorkState::ERROR:  // a line that it has ended tells so, too
      Debugger::Log("[VQNET]ERROR");
      break;
    case NetWorkState::DISCONNECTED:
      Debugger::Log("[VQNET]" + LogWordFor(state.Reason));
      mGateServerConnected = false;
      // Suppose a line is replaced: the count is 2, the end of the old one makes it 1, and
      // `LoginRoad` hears nothing. The end of the second makes it 0 and is passed on.
      if (--lines_ > 0) break;
      LoginRoad::Instance().LineEnded(state.Reason);
      // The event goes out after `LoginRoad` has been told, and only for the last line.
      if (state.Reason == CloseReason::KickByServer) {
        Engine::Guarded(
            [] { EventManager::Fire(GameEvent::EVENT_SYS_NOTWORK_KICKED, {EventManager::defaultParam()}); });
      }
      break;
  }
}

}  // namespace QuarnCore::Client
