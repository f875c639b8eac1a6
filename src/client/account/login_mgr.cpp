/*
 * Carries the login screens' calls to the game server, and those that concern the application
 * itself. Entering has two steps, EnterServerRequest and then EnterGameRequest. Both note their
 * data in the AccountData record and leave the connection to LoginRoad, which reports back through
 * the callback.
 */
#include "client/account/login_mgr.h"

#include "client/account/data_mgr.h"
#include "client/config/deployment.h"
#include "client/network/vq_net_manage.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "engine/platform/application.h"
#include "engine/platform/bridge.h"
#include "engine/platform/device.h"
#include "net/messages/message.h"

namespace QuarnCore::Client {

LoginMgr::LoginMgr() : secretKey_(DeploymentSetting("SIGNING_KEY")) {
  // Without the setting the address stays none, rather than becoming a bare "/account/".
  if (const std::string url = DeploymentSetting("LOGIN_URL"); !url.empty()) _login_url = AccountBase(url);
}

LoginMgr& LoginMgr::Instance() {
  return Engine::PerEngine<LoginMgr>();
}

void LoginMgr::SetIsDebug(bool isTest) {
  Instance()._projectIsTest = isTest;
  // Set for either value: it records that a script has chosen, not what it chose.
  Instance().sdkModeConfigured_ = true;
}

void LoginMgr::EnterServerRequest(const std::string& address, const Text& account, const Text& token, int32_t sessionId,
                                  const LuaFunction& callBack) {
  Hollen3D::Debugger::Log("EnterServerRequest=address=" + address);
  AccountData& stored = *DataMgr::Instance().AccountData();
  stored.ServerAddress = address;
  stored.Account = account;
  stored.Token = token;
  // Makes an account login that is still under way count as replaced, so its late reply is
  // dropped.
  ++Instance().logins_;
  // The callback is captured by value, as the answer may come after this call has returned.
  LoginRoad::Instance().LogIn(sessionId, [callBack](const auto& answer) { CallScript(callBack, {answer}); });
}

void LoginMgr::EnterGameRequest(const Text&, const Text& c2s_accountUUID, const Text& c2s_serverID,
                                const LuaFunction& callBack) {
  DataMgr::Instance().AccountData()->ServerID = c2s_serverID;
  LoginRoad::Instance().Enter(c2s_accountUUID, c2s_serverID,
                              [callBack](const auto& response) { CallScript(callBack, {response}); });
}

void LoginMgr::QuickLogin(const OnEntered& cb) {
  // Counts as a login too, with the same effect on a pending account login.
  ++Instance().logins_;
  LoginRoad::Instance().QuickLogin([cb](const auto& response) {
    if (cb) cb(response);
  });
}

void LoginMgr::DisConnertor() {
  VQNetManage::Instance().Disconnect();
}

void LoginMgr::QuitGame() {
  Engine::Application::Quit();
}

void LoginMgr::OpenUrl(const std::string& url) {
  Engine::Application::OpenUrl(url);
}

void LoginMgr::RestartGame() {
  using enum Engine::PlatformKind;
  const Engine::PlatformKind platform = Engine::Device::Settings().Platform;
  // All other platforms take the Java road below.
  if (platform == WindowsEditor || platform == MacEditor || platform == WindowsPlayer) return QuitGame();

  using Engine::Bridge;
  using JavaObject = Ref<Engine::BridgeObject>;
  // Android's flags for a new task, 0x10000000, and for clearing the old one, 0x00008000.
  constexpr int32_t kNewAndClearedTask = 0x10008000;
  constexpr const char* kProcess = "android.os.Process";
  const JavaObject activity = Bridge::CurrentActivity();
  const auto packages = Bridge::Call(activity, "getPackageManager").As<JavaObject>();
  const std::string& identifier = Engine::Application::Settings().Identifier;
  const auto intent = Bridge::Call(packages, "getLaunchIntentForPackage", {identifier}).As<JavaObject>();
  Bridge::Call(intent, "setFlags", {kNewAndClearedTask});
  Bridge::Call(activity, "startActivity", {intent});
  Bridge::Call(activity, "finish");
  // Must come last: it ends this very process, after the new start has been asked for.
  Bridge::CallStatic(kProcess, "killProcess", {Bridge::CallStatic(kProcess, "myPid")});
}

}  // namespace QuarnCore::Client
