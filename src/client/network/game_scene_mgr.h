#pragma once

#include "client/account/login_road.h"
#include "client/network/vq_net_manage.h"

namespace QuarnCore::Client {

// Turns failed requests into tips for the player, and is the scripts' door to the reconnect. Main thread only; it lasts
// as long as the engine.
class GameSceneMgr final : public IOrvelNetObserver {
 public:
  static GameSceneMgr& Instance();

  // ---- The phases of a request, which scripts hand over ----

  bool OnBeforeRequestEvent(const Text& /*route*/, const Any& /*opt*/) { return true; }
  void OnRequestStartEvent(const Text& /*route*/, const Any& /*opt*/) {}
  // Fires "Event.Floating.ShowErrorTips" for a failure with a text, unless the options forbid it.
  void OnRequestEndEvent(const Text& route, int32_t code, const Text& msg, const Ref<GateException>& exp,
                         const Any& opt);

  // ---- Reconnecting, as the login road does it ----

  void ReConnect(const Any& /*param*/ = {}) { LoginRoad::Instance().ReConnect(); }
  void TryReConnect() { LoginRoad::Instance().ReConnect(); }
  bool Reconnecting() const { return LoginRoad::Instance().Reconnecting(); }
  void SetReconnecting(bool reconnecting) { LoginRoad::Instance().SetReconnecting(reconnecting); }

  // ---- Scenes ----

  // Builds the network client anew, and follows its requests and its state.
  void InitNetWork();
  void LoginInit() { InitNetWork(); }
  void EnterLoginScene() { InitNetWork(); }
  // The scripts change scenes themselves.
  void ExitGame(const Any& /*param*/) {}
  void EnterGameScene() {}
  void EnterLoadingScene(bool /*showLoading*/) {}
  void OnEnterSceneEvent(const Ref<IO::ISerializable>& /*data*/) {}

  void OnNetStateChanged(const VQNetManage::NetEventData& data) override;
};

}  // namespace QuarnCore::Client
