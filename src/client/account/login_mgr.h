#pragma once

#include <string>

#include "client/account/login_road.h"
#include "client/scripting/script_call.h"

namespace QuarnCore::Client {

// The road from an account into the game, as the login screens drive it. Callbacks come on the main thread, and each
// may be none. Its state lasts as long as the engine.
class LoginMgr {
 public:
  static LoginMgr& Instance();

  // In test mode no SDK is started or asked. It is on until a script says otherwise, which configures it either way.
  static bool isDebug() { return Instance()._projectIsTest; }
  static void SetIsDebug(bool isTest);
  static bool SdkModeConfigured() { return Instance().sdkModeConfigured_; }

  // ---- The account service (login_mgr_accounts.cpp) ----

  // It ends in "/account/", whatever was set. Both begin as the deployment's settings LOGIN_URL and SIGNING_KEY.
  static Text login_url() { return Instance()._login_url; }
  static void SetLoginUrl(const Text& url) { Instance()._login_url = AccountBase(url.value_or("")); }
  static std::string secretKey() { return Instance().secretKey_; }
  static void SetSecretKey(const Text& key) { Instance().secretKey_ = key.value_or(""); }

  // The callback gets the reply's JSON object as a map. When there is none, for whatever reason, it is not called and
  // "EVENT_SYS_NOTWORK_DISCONNECTED" is fired, though a line to the game server stays. Any later login, also one at
  // the game server, takes the place of an account login, whose end reaches nobody then.
  static void AccountLoginRequest(const Text& platform, const Text& uuid, const Text& account, const Text& token,
                                  const LuaFunction& callBack, const Text& serverId);
  static void AutoLoginRequest(const Text& platform, const Text& uuid, const LuaFunction& callBack,
                               const Text& serverId);
  static void GuestLogin(const Text& uuid, const LuaFunction& callBack, const Text& serverId);
  static void PlatformLoginRequest(const Text& platform, const Text& account, const Text& token,
                                   const LuaFunction& callBack, const Text& serverId);
  static void BindAccountRequest(const Text& uuid, const Text& platform, const Text& account, const Text& token,
                                 const LuaFunction& callBack);
  // Holds the main thread for up to ten seconds, unless the application quits. The callback gets a ServerData, or
  // nothing after a failure; a reply that reports an "errcode" calls nobody.
  static void GetServerUrl(bool isDebug, const LuaFunction& callBack);

  // ---- The game server ----

  using OnEntered = LoginRoad::OnEntered;

  // Connects to "host:port", in the place of any login before it. The callback gets the server's answer, good or bad.
  static void EnterServerRequest(const std::string& address, const Text& account, const Text& token, int32_t sessionId,
                                 const LuaFunction& callBack);
  // These two call back only with a successful response. How all else ends, `LoginRoad` tells.
  static void EnterGameRequest(const Text& address, const Text& c2s_accountUUID, const Text& c2s_serverID,
                               const LuaFunction& callBack);
  // Both steps again, with what they were last given.
  static void QuickLogin(const OnEntered& cb);
  static void DisConnertor();

  // ---- The store: the channel SDK, else the SDK helper, and neither in test mode (login_mgr_store.cpp) ----

  // The callback gets token, account and user name.
  static void ThirdPlatformLogin(const Text& platformName, const LuaFunction& callback, const LuaFunction& errCallback);
  static void ThirdPlatformPay(const Text& orderId, const Text& productId, const Text& notifyUrl,
                               const Text& productName, const Text& price, const LuaFunction& callback,
                               const LuaFunction& errCallback, const LuaFunction& cancelCallback);
  // The channel SDK logs out even in test mode.
  static void LogOut();
  static void LogChange();
  static void GetGPProductInfo(const Any& skus, const LuaFunction& callback);

  // These reach the SDK helper alone.
  static void eventTrack(const Text& eveName);
  static void queryPendingTransaction(const Text& info);
  struct Role {
    Text roleId;
    int32_t roleLevel = 0;
    Text roleName;
    Text serverId;
    Text version;
  };
  static void appReview(const Role& role);
  static void bugInfoSdk(const Role& role);
  static void UpdateRoleInfoSdk(const Role& role);
  static void SaveAccountData(const Role& role);

  // ---- The application ----

  // Only kept, for the scripts.
  static LuaFunction waitResUpdateFun() { return Instance().waitResUpdateFun_; }
  static void WaitResUpdate(LuaFunction callBack) { Instance().waitResUpdateFun_ = std::move(callBack); }
  static void QuitGame();
  static void OpenUrl(const std::string& url);
  // Through the Java bridge; in the editor and on Windows it only quits.
  static void RestartGame();

  LoginMgr();

 private:
  static std::string AccountBase(std::string url);

  bool _projectIsTest = true;
  bool sdkModeConfigured_ = false;
  Text _login_url;
  std::string secretKey_;
  int32_t logins_ = 0;  // of any kind
  LuaFunction waitResUpdateFun_;
};

}  // namespace QuarnCore::Client
