#pragma once

#include "client/network/vq_net_manage.h"

namespace QuarnCore::Client {

// Turns failed requests into tips for the player, and brings the client back into the game after a lost line: one
// attempt, and up to six more a second apart. Main thread only; it lasts as long as the engine.
class GameSceneMgr final : public IOrvelNetObserver {
 public:
  static GameSceneMgr& Instance();

  // ---- The phases of a request, which scripts hand over ----

  bool OnBeforeRequestEvent(const Text& /*route*/, const Any& /*opt*/) { return true; }
  void OnRequestStartEvent(const Text& /*route*/, const Any& /*opt*/) {}
  // Fires "Event.Floating.ShowErrorTips" for a failure with a text, unless the options forbid it.
  void OnRequestEndEvent(const Text& route, int32_t code, const Text& msg, const Ref<GateException>& exp,
                         const Any& opt);

  // ---- Reconnecting ----

  // Does nothing more while the connection is up. It stays `Reconnecting` when there is no server to return to, and
  // when the server refuses without closing. Giving up fires "EVENT_SYS_NOTWORK_DISCONNECTED".
  void ReConnect(const Any& param = {});
  // After a failed attempt.
  void TryReConnect();
  bool Reconnecting() const { return mReconnecting; }
  void SetReconnecting(bool reconnecting) { mReconnecting = reconnecting; }
  // For the end of the pump: makes the attempt that was asked for before the pump knew of the drop.
  void BeginOnceDropped();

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

 private:
  void Attempt();
  void EndReconnect();

  bool mReconnecting = false;
  int32_t mReConnectCount = 0;
  bool awaitsDrop_ = false;
};

}  // namespace QuarnCore::Client
