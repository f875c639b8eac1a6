#include "client/network/game_scene_mgr.h"

#include <utility>

#include "client/account/data_mgr.h"
#include "client/account/login_mgr.h"
#include "client/adapter/hollen_helper.h"
#include "client/events/event_manager.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "net/messages/message.h"
#include "reflection/type.h"

namespace QuarnCore::Client {
namespace {

using Hollen3D::Debugger;

constexpr int32_t kMostRetries = 6;

bool SeemsConnected() {
  const VQNetManage& net = VQNetManage::Instance();
  return net.IsGameSocketConnected() || net.IsGateSocketConnected();
}

}  // namespace

GameSceneMgr& GameSceneMgr::Instance() {
  return Engine::PerEngine<GameSceneMgr>();
}

void GameSceneMgr::OnRequestEndEvent(const Text& route, int32_t code, const Text& msg, const Ref<GateException>& exp,
                                     const Any& opt) {
  if (code == -1) {
    if (exp) Debugger::LogError("route: " + route.value_or("") + "\n" + exp->Message() + "\n" + exp->StackTrace());
    return;
  }
  if (code == Protocol::Response::CODE_OK) return;

  Ref<VQNetManage::PackExtData> options;
  const bool showError = !opt.TryGet(options) || !options || options->IsShowError;
  const std::string text = msg.value_or("");
  if (showError && !text.empty() && text != " ") {
    const auto tip = New<EventManager::Params>(EventManager::Params{{"msg", text}, {"code", code}});
    EventManager::Fire("Event.Floating.ShowErrorTips", {tip});
  }
  Debugger::Log("[response] " + route.value_or("") + " " + text);
}

void GameSceneMgr::ReConnect(const Any&) {
  Debugger::Log("重连中");
  const bool wasAttempting = std::exchange(mReconnecting, true) && !awaitsDrop_;
  awaitsDrop_ = false;
  const VQNetManage& net = VQNetManage::Instance();
  if (!SeemsConnected()) {
    Attempt();
  } else if (net.IsConnectorUp()) {
    Debugger::Log("连接状态");
    EndReconnect();
  } else {
    // As from a request's "closed", which comes before the news of the drop. That of an attempt's own line is left to
    // count as its failure, or a server that accepts and hangs up would be called without pause and without end.
    awaitsDrop_ = !(wasAttempting && net.IsGameSocketConnected());
  }
}

void GameSceneMgr::Attempt() {
  try {
    LoginMgr::QuickLogin([this](const Ref<Protocol::Response>& response) {
      Debugger::Log("msg is " + response->ToString());
      EndReconnect();
    });
  } catch (const Exception& error) {  // without a network the look-up of the host fails, and no drop will follow
    Debugger::LogError(error.Message());
    TryReConnect();
  }
}

void GameSceneMgr::BeginOnceDropped() {
  if (!awaitsDrop_ || SeemsConnected()) return;
  awaitsDrop_ = false;
  if (mReconnecting) ReConnect();
}

void GameSceneMgr::TryReConnect() {
  if (awaitsDrop_) return;  // that drop is no failed attempt
  if (mReConnectCount++ < kMostRetries) {
    Debugger::Log("尝试重连2");
    Hollen3D::HollenHelper::WaitForSeconds(1, [this] {
      Debugger::Log(" HollenHelper.WaitForSeconds ReConnect");
      ReConnect();
    });
    return;
  }
  EndReconnect();
  EventManager::Fire(GameEvent::SYS_NOTWORK_DISCONNECTED, {EventManager::defaultParam()});
  Debugger::Log("重连结束");
}

void GameSceneMgr::EndReconnect() {
  mReconnecting = false;
  mReConnectCount = 0;
}

void GameSceneMgr::InitNetWork() {
  VQNetManage& net = VQNetManage::Instance();
  net.InitNetWork();
  net.OnBeforeRequest.Subscribe(Bind(this, &GameSceneMgr::OnBeforeRequestEvent));
  net.OnRequestStart.Subscribe(Bind(this, &GameSceneMgr::OnRequestStartEvent));
  net.OnRequestEnd.Subscribe(Bind(this, &GameSceneMgr::OnRequestEndEvent));
  net.AttachObserverGame(Ref<IOrvelNetObserver>(Ref<Object>(), this));  // the engine owns both
}

void GameSceneMgr::OnNetStateChanged(const VQNetManage::NetEventData& data) {
  const bool isGameSocket = data.Type == VQNetManage::SocketType::GameSocket;
  if (isGameSocket && data.State == VQNetManage::NetWorkState::CONNECTED && !mReconnecting) {
    DataMgr::Instance().InitNetWork();
  }
}

}  // namespace QuarnCore::Client
