/*
 * Carries logins, payments and role reports to the channel SDK and hands its answers to the stored
 * callbacks. Callbacks and the current role sit in a per-engine session, so a component that
 * getInstance makes anew can still answer an earlier request. The pending account and the return
 * flag belong to the component and go with it. An account change stores the new account, clears
 * the role and, a second later, has Lua return to the login screen; the next login call then takes
 * the stored account.
 */
#include "client/sdk/channel/tolva_game.h"

#include <utility>

#include "client/scripting/lua_mgr.h"
#include "client/sdk/channel/tolva_sdk_contract.h"
#include "client/sdk/channel/tolva_sdk_mgr.h"
#include "client/sdk/vessik_sdk.h"
#include "engine/input/input.h"
#include "engine/log/engine_log.h"
#include "engine/platform/preferences.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client::tolvaGame {

using Engine::EngineLog;

QUARN_DESCRIBE(TolvaGame) {
  d.Class("tolvaGame.TolvaGame", Base<TolvaGameListener>);
  d.Method("onPermissionResult", &TolvaGame::onPermissionResult);
}

namespace {

// It outlives the listener's scene object.
struct ChannelSession {
  Ref<TolvaGame> instance;
  TolvaGame::UserAction loginCallback;
  TextAction loginErrCallback, payCallback, payErrCallback, payCancelCallback;
  GameRoleInfo curGameRoleInfo;

  // Only tells the log whether a login callback is set.
  std::string LoginCallbackText() const { return loginCallback ? "UserAction" : ""; }
};

ChannelSession& Session() {
  return Engine::PerEngine<ChannelSession>();
}

}  // namespace

Ref<TolvaGame> TolvaGame::getInstance() {
  // A reference can outlast its destroyed scene object, so Alive is asked here rather than a plain
  // null test.
  if (!Alive(Session().instance)) {
    const auto object = Engine::SceneObject::Create("TolvaSDKCallbacks");
    object->SurvivesSceneLoads = true;
    Session().instance = object->Add<TolvaGame>();
  }
  return Session().instance;
}

void TolvaGame::login(UserAction callback, TextAction errCallback) {
  Session().loginCallback = callback;
  Session().loginErrCallback = std::move(errCallback);
  // Taking the account out before the callback runs makes it answer a single login. After a logout
  // the stored account is null, so the request goes on to the SDK.
  if (const Ref<UserInfo> switched = std::exchange(pendingSwitchAccount, nullptr)) {
    if (callback) callback(switched);
    return;
  }
  EngineLog::Info("loginCallback1: " + Session().LoginCallbackText());
  Ask("login");
}

void TolvaGame::pay(const std::string& orderId, const std::string& productId, const std::string& notifyUrl,
                    const std::string& productName, const std::string& price, TextAction listener,
                    TextAction errListener, TextAction cancelListener) {
  Session().payCallback = std::move(listener);
  Session().payErrCallback = std::move(errListener);
  Session().payCancelCallback = std::move(cancelListener);
  OrderInfo order;
  order.goodsID = productId;
  order.goodsName = order.goodsDesc = productName;
  order.quantifier = "个";
  order.cpOrderID = order.extrasParams = orderId;
  order.callbackUrl = notifyUrl;
  // One item is ordered, so the unit price and the total are the same: "6.50" gives 6.5 for both,
  // with a count of 1.
  order.price = order.amount = TolvaSdkContract::Amount(price).ToDouble();
  order.count = 1;
  Ask("pay", {ToJson(order), ToJson(Session().curGameRoleInfo)});
}

void TolvaGame::onInitSuccess() {
  TolvaSDKMgr::SetIsInitSuccess(true);
  EngineLog::Info("TolvaSDK initialization succeeded; channel=" + std::to_string(channelType()));
}

void TolvaGame::onInitFailed(const Ref<ErrorMsg>& message) {
  TolvaSDKMgr::SetIsInitSuccess(false);
  // A null record is logged as "unknown", a record without errMsg as an empty text.
  EngineLog::Error("TolvaSDK initialization failed: " + (message ? message->errMsg.value_or("") : "unknown"));
}

void TolvaGame::onLoginSuccess(const Ref<UserInfo>& user) {
  EngineLog::Info("loginCallback2: " + Session().LoginCallbackText());
  // With the last report forgotten, the next ReportRole counts as an entry into the game, even for
  // the same role at a new level.
  TolvaSDKMgr::ResetReportedRole();
  // The callback is copied first, so it may start another login, which replaces the stored one,
  // without destroying the function that is running.
  if (const UserAction callback = Session().loginCallback) callback(user);
}

void TolvaGame::onSwitchAccountSuccess(const Ref<UserInfo>& user) {
  pendingSwitchAccount = user;
  Engine::Preferences::SetInt("TolvaSDKForceLogin", 1);
  // The role belonged to the previous account and would otherwise be sent with the next payment.
  Session().curGameRoleInfo = {};
  // A second change while the return is under way replaces the pending account but starts no
  // second routine. A logout followed at once by a switch thus leads to one return, with the
  // switched account waiting.
  if (std::exchange(returningToLogin, true)) return;
  EngineLog::Info("TolvaSDK returning to game login after account change");
  StartRoutine(ReturnToLogin());
}

void TolvaGame::onLoginFailed(const Ref<ErrorMsg>& error) {
  CallIfSet(Session().loginErrCallback, error ? error->errMsg.value_or("") : "");
}

void TolvaGame::onPaySuccess(const Ref<PayResult>&) {
  CallIfSet(Session().payCallback, "");
}

void TolvaGame::onPayFailed(const Ref<PayResult>&) {
  CallIfSet(Session().payErrCallback, "");
}

void TolvaGame::onPayCancel(const Ref<PayResult>&) {
  CallIfSet(Session().payCancelCallback, "");
}

// The listener's hook table has no entry of this name, so OnMessage leaves it to Component, and
// the method is described above.
void TolvaGame::onPermissionResult(const Text&) {
  if (const auto callback = VessikSdk::permissionCallback()) callback->Call({});
}

void TolvaGame::OnUpdate() {
  using Engine::Bridge;
  if (!Engine::Input::WentDown(Engine::Key::Escape) || !TolvaSDKMgr::isTolvaSDK()) return;
  // Android expects onBackPressed on its UI thread, hence the detour through callOnUiThread.
  Bridge::CallStatic(Bridge::PlayerClass, "callOnUiThread", {Bridge::CurrentActivity(), "onBackPressed"});
}

void TolvaGame::Report(const GameRoleInfo& info, bool isCreateRole) {
  // Kept before the SDK is told, so that pay sends this role even if the bridge call throws.
  Session().curGameRoleInfo = info;
  updateRoleInfoWith(info, isCreateRole);
}

Engine::Routine TolvaGame::ReturnToLogin() {
  co_await Engine::Wait::RealSeconds(1);
  Engine::Guarded(
      [] { LuaMgr::Instance().LuaSystem->DoString("require('Logic/SDK/Channels/TolvaGame').ReturnToLogin()"); });
  // Cleared only after the script has run, so account changes up to then don't start another
  // return.
  returningToLogin = false;
}

}  // namespace QuarnCore::Client::tolvaGame
