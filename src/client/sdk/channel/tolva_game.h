#pragma once

#include <functional>
#include <string>

#include "client/sdk/channel/tolva_game_imp.h"
#include "client/sdk/channel/tolva_game_listener.h"
#include "client/sdk/platform_values.h"

namespace QuarnCore::Client::tolvaGame {

// The client's side of the channel SDK: it carries logins and payments there, and their results back to the callbacks
// of the last request of their kind. When the player switches accounts or logs out inside the SDK, it sends the scripts
// back to their login screen a second later.
class TolvaGame final : public TolvaGameListener, public TolvaGameImp {
 public:
  using UserAction = std::function<void(const Ref<UserInfo>& user)>;

  // On the scene object "TolvaSDKCallbacks"; made again when that has been destroyed.
  static Ref<TolvaGame> getInstance();

  // Tells the SDK where to send its results.
  void setListener() { Ask("setListener", {Name()}); }
  // An account that the SDK has switched to is the answer at once.
  void login(UserAction callback, TextAction errCallback);
  // The listeners get the empty text. An ArgumentError for a price that `TolvaSdkContract::Amount` refuses.
  void pay(const std::string& orderId, const std::string& productId, const std::string& notifyUrl,
           const std::string& productName, const std::string& price, TextAction listener, TextAction errListener,
           TextAction cancelListener);

  // The role goes with every later payment.
  void createRole(const GameRoleInfo& info) { Report(info, true); }
  void enterGame(const GameRoleInfo& info) { Report(info, false); }
  void updateRole(const GameRoleInfo& info) { Report(info, false); }

  void onInitSuccess() override;
  void onInitFailed(const Ref<ErrorMsg>& message) override;
  void onLoginSuccess(const Ref<UserInfo>& user) override;
  void onSwitchAccountSuccess(const Ref<UserInfo>& user) override;
  void onLoginFailed(const Ref<ErrorMsg>& error) override;
  void onLogoutSuccess() override { onSwitchAccountSuccess(nullptr); }
  void onPaySuccess(const Ref<PayResult>&) override;
  void onPayFailed(const Ref<PayResult>&) override;
  void onPayCancel(const Ref<PayResult>&) override;
  void onExitSuccess() override { exitGame(); }
  void onPermissionResult(const Text& code);

  QUARN_DESCRIBED(TolvaGame);

 private:
  // The back key is the activity's to handle.
  void OnUpdate() override;
  void Report(const GameRoleInfo& info, bool isCreateRole);
  Engine::Routine ReturnToLogin();

  Ref<UserInfo> pendingSwitchAccount;
  bool returningToLogin = false;
};

}  // namespace QuarnCore::Client::tolvaGame
