/*
 * Connects the network client with the rest of the game. InitNetWork subscribes to the phases of a
 * request and registers as observer of the game socket; from then on OnRequestEndEvent sorts the
 * replies into tips and log lines, and OnNetStateChanged starts the player data once the game
 * socket is connected.
 */
#include "client/network/game_scene_mgr.h"

#include "client/account/data_mgr.h"
#include "client/events/event_manager.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "net/messages/message.h"
#include "reflection/type.h"

namespace QuarnCore::Client {
namespace {

using Hollen3D::Debugger;

}  // namespace

GameSceneMgr& GameSceneMgr::Instance() {
  return Engine::PerEngine<GameSceneMgr>();
}

void GameSceneMgr::OnRequestEndEvent(const Text& route, int32_t code, const Text& msg, const Ref<GateException>& exp,
                                     const Any& opt) {
  // Code -1 is logged with its exception, if there is one, and gives no tip.
  if (code == -1) {
    if (exp) Debugger::LogError("route: " + route.value_or("") + "\n" + exp->Message() + "\n" + exp->StackTrace());
    return;
  }
  if (code == Protocol::Response::CODE_OK) return;

  Ref<VQNetManage::PackExtData> options;
  // Absent options, or options of another type, count as permission to show the error.
  const bool showError = !opt.TryGet(options) || !options || options->IsShowError;
  const std::string text = msg.value_or("");
  // A text of one blank counts as no text.
  if (showError && !text.empty() && text != " ") {
    const auto tip = New<EventManager::Params>(EventManager::Params{{"msg", text}, {"code", code}});
    EventManager::Fire("Event.Floating.ShowErrorTips", {tip});
  }
  Debugger::Log("[response] " + route.value_or("") + " " + text);
}

void GameSceneMgr::InitNetWork() {
  VQNetManage& net = VQNetManage::Instance();
  net.InitNetWork();
  net.OnBeforeRequest.Subscribe(Bind(this, &GameSceneMgr::OnBeforeRequestEvent));
  net.OnRequestStart.Subscribe(Bind(this, &GameSceneMgr::OnRequestStartEvent));
  net.OnRequestEnd.Subscribe(Bind(this, &GameSceneMgr::OnRequestEndEvent));
  // The reference has no owner, so it neither keeps this object alive nor deletes it.
  net.AttachObserverGame(Ref<IOrvelNetObserver>(Ref<Object>(), this));  // the engine owns both
}

void GameSceneMgr::OnNetStateChanged(const VQNetManage::NetEventData& data) {
  const bool isGameSocket = data.Type == VQNetManage::SocketType::GameSocket;
  // During a reconnect the data manager is not set up again.
  if (isGameSocket && data.State == VQNetManage::NetWorkState::CONNECTED && !Reconnecting()) {
    DataMgr::Instance().InitNetWork();
  }
}

}  // namespace QuarnCore::Client
