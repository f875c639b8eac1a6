#include "client/account/login_road.h"

#include <utility>

#include "client/account/data_mgr.h"
#include "client/developer/hollen_debug_gui.h"
#include "client/events/event_manager.h"
#include "client/network/vq_net_manage.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "protocol/client/session.h"

namespace QuarnCore::Client {
namespace {

namespace Session = Tabrine::Core::Protocol::Client;
using Hollen3D::Debugger;
using Protocol::Response;
using SandrelClient::CloseReason;

constexpr int32_t kMostRetries = 6;
constexpr float kSecondsBetween = 1;

VQNetManage& Net() {
  return VQNetManage::Instance();
}

void TellDisconnected(const Ref<EventManager::Params>& how = EventManager::defaultParam()) {
  Engine::Guarded([&] { EventManager::Fire(GameEvent::SYS_NOTWORK_DISCONNECTED, {how}); });
}

void ConnectAs(const AccountData& account, int32_t sessionId, LoginRoad::OnAnswered answered) {
  const auto handshake = New<Session::ClientEnterServerRequest>();
  handshake->c2s_accountUUID = account.Account;
  handshake->c2s_token = account.Token;
  handshake->c2s_debug = HollenDebugGUI::DEBUG_MODE;
  handshake->c2s_sessionId = sessionId;
  Net().Connect(account.ServerAddress.value_or(""), LoginRoad::Instance().TimeoutMS, handshake, std::move(answered));
}

// The callback gets none when there was no response.
void RequestEntry(const Text& accountUUID, const Text& serverID, LoginRoad::OnEntered ended) {
  const auto request = New<Session::ClientEnterGameRequest>();
  request->c2s_accountUUID = accountUUID;
  request->c2s_serverID = serverID;
  Net().Request(request, [login = Net().Login(), ended](const auto& error, const Ref<IO::ISerializable>& answer) {
    if (login != Net().Login()) return;
    if (error) Debugger::LogError("ClientEnterGameRequest error" + error->Message());
    ended(As<Response>(answer));
  });
}

}  // namespace

LoginRoad& LoginRoad::Instance() {
  return Engine::PerEngine<LoginRoad>();
}

// ---- Logins and entries ----

void LoginRoad::LogIn(int32_t sessionId, OnAnswered answered) {
  ConnectAs(*DataMgr::Instance().AccountData(), sessionId, std::move(answered));
  EndReconnect();
}

void LoginRoad::Enter(const Text& accountUUID, const Text& serverID, OnEntered entered) {
  RequestEntry(accountUUID, serverID, [entered](const Ref<Response>& response) {
    if (!response) return TellDisconnected();
    if (Response::CheckSuccess(response)) entered(response);
  });
}

void LoginRoad::QuickLogin(OnEntered entered) {
  LogInAndEnter(std::move(entered));
  EndReconnect();
}

void LoginRoad::LogInAndEnter(OnEntered entered) {
  const Ref<AccountData> stored = DataMgr::Instance().AccountData();
  ConnectAs(*stored, 0, [this, stored, entered](const Ref<IO::ISerializable>& answer) {
    if (!Response::CheckSuccess(As<Response>(answer))) {
      Debugger::Log("error connect");
      EndReconnect();
      return Fail();
    }
    RequestEntry(stored->Account, stored->ServerID, [this, entered](const Ref<Response>& response) {
      if (Response::CheckSuccess(response)) {
        Debugger::Log("Reconnect Success");
        return entered(response);
      }
      if (response) EndReconnect();
      Fail();
    });
  });
}

void LoginRoad::Fail() {
  if (Net().IsConnectorUp()) Net().Connector().Disconnect();
  TellDisconnected();
}

void LoginRoad::LineEnded(CloseReason reason) {
  const int32_t login = Net().Login();
  if (std::exchange(Net().server_connecting, false)) {
    TellDisconnected(EventManager::SimpleParam("reason", Any(reason)));
  }
  const bool goesOn = reconnect_ == Reconnect::Trying || reconnect_ == Reconnect::Wanted;
  if (goesOn && login == Net().Login()) TryReConnect();
}

// ---- Reconnecting ----

void LoginRoad::ReConnect() {
  Debugger::Log("重连中");
  if (reconnect_ == Reconnect::Trying || reconnect_ == Reconnect::Pausing) return;
  if (Net().server_connecting || Net().IsConnectorUp()) {
    Debugger::Log("连接状态");
    return EndReconnect();
  }
  reconnect_ = Reconnect::Trying;
  try {
    LogInAndEnter([this](const Ref<Response>& response) {
      Debugger::Log("msg is " + response->ToString());
      EndReconnect();
    });
  } catch (const Exception& error) {  // without a network the look-up of the host fails, and no line will end
    Debugger::LogError(error.Message());
    TryReConnect();
  }
}

void LoginRoad::TryReConnect() {
  if (failures_++ < kMostRetries) {
    Debugger::Log("尝试重连2");
    reconnect_ = Reconnect::Pausing;
    pause_ = Engine::Countdown(kSecondsBetween);
    return;
  }
  EndReconnect();
  Debugger::Log("重连结束");
  TellDisconnected();
}

void LoginRoad::Update() {
  if (reconnect_ != Reconnect::Pausing || !pause_.AdvanceUnscaled()) return;
  Debugger::Log(" HollenHelper.WaitForSeconds ReConnect");
  reconnect_ = Reconnect::Wanted;
  ReConnect();
}

void LoginRoad::SetReconnecting(bool reconnecting) {
  if (!reconnecting) {
    reconnect_ == Reconnect::Trying ? Net().Disconnect() : EndReconnect();
  } else if (reconnect_ == Reconnect::Off) {
    reconnect_ = Reconnect::Wanted;
  }
}

void LoginRoad::EndReconnect() {
  reconnect_ = Reconnect::Off;
  failures_ = 0;
}

}  // namespace QuarnCore::Client
