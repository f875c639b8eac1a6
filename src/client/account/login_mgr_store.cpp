/*
 * Passes the scripts' logins, payments, logouts and role reports on to one of two SDKs and brings
 * the answers back to Lua functions. The channel SDK serves when `isTolvaSDK` holds; otherwise the
 * SDK helper does, unless debug mode is on. Debug mode keeps logins and payments from both. Both
 * login paths end in a script call with the same three positions, so a script need not know which
 * SDK answered. Role reports, tracking and pending transactions go to the helper alone and are
 * dropped without it.
 */
#include "client/account/login_mgr.h"
#include "client/sdk/channel/tolva_game.h"
#include "client/sdk/channel/tolva_sdk_contract.h"
#include "client/sdk/channel/tolva_sdk_mgr.h"
#include "client/sdk/sdk_helper.h"
#include "engine/log/debugger.h"
#include "reflection/type.h"

namespace QuarnCore::Client {
namespace {

using sdkHelper::SdkHelper;
using tolvaGame::TolvaGame;

// The SDK helper's answer to a login.
struct SdkLoginResultInfo : Object {
  Text uid;
  Text session;

  const Type& RuntimeType() const override { return TypeOf<SdkLoginResultInfo>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("SdkLoginResultInfo", Base<Object>);
    d.Field("uid", &SdkLoginResultInfo::uid);
    d.Field("session", &SdkLoginResultInfo::session, Mark::Secret);
  }
};

// The action keeps its own copy of the Lua function, so it may be called long after the method
// that made it has returned.
TextAction Telling(const LuaFunction& callback) {
  return [callback](const std::string& text) { CallScript(callback, {text}); };
}

// False does not mean that the channel SDK is in use, since debug mode makes it false as well.
// Code that goes on to the channel must rule out debug mode first, as `ThirdPlatformPay` does.
bool UsesSdkHelper() {
  return !LoginMgr::isDebug() && !TolvaSDKMgr::isTolvaSDK();
}

void LogInThroughChannel(const LuaFunction& callback, const LuaFunction& errCallback) {
  const auto loggedIn = [callback, errCallback](const Ref<tolvaGame::UserInfo>& user) {
    // An `ArgumentError` raised here becomes a call of the script's error function instead of
    // leaving through the SDK's callback.
    try {
      const std::string channel = TolvaSDKMgr::ChannelCode(user->channelCode.value_or(""));
      CallScript(callback, {user->token, TolvaSdkContract::Account(channel, user->uid.value_or("")), user->userName});
    } catch (const ArgumentError& error) {
      CallScript(errCallback, {error.Message()});
    }
  };
  TolvaGame::getInstance()->login(loggedIn, Telling(errCallback));
}

void LogInThroughHelper(const LuaFunction& callback, const LuaFunction& errCallback) {
  const auto loggedIn = [callback](const std::string& json) {
    SdkLoginResultInfo result;
    tolvaGame::FillFromJson(result, json);
    // Same order as for the channel: session, account, user name. The helper's answer has no name,
    // so the third is empty.
    CallScript(callback, {result.session, result.uid, ""});
  };
  SdkHelper::getInstance()->Login(loggedIn, Telling(errCallback));
}

// The pointer's type is taken from `AppReview`, so only helper methods with the same parameters
// can be passed. A null log line writes nothing.
void ReportRoleToHelper(decltype(&SdkHelper::AppReview) report, const LoginMgr::Role& role, const char* logLine) {
  if (!UsesSdkHelper()) return;
  if (logLine) Hollen3D::Debugger::Log(logLine);
  (*SdkHelper::getInstance().*report)(role.serverId, role.roleId, role.roleName, role.roleLevel, role.version);
}

}  // namespace

void LoginMgr::ThirdPlatformLogin(const Text& platformName, const LuaFunction& callback,
                                  const LuaFunction& errCallback) {
  // Debug mode is asked first, so it wins over the channel. Without a channel, platform "0" calls
  // neither function, while a null name differs from "0" and goes to the helper.
  if (isDebug()) {
    CallScript(errCallback, {"测试模式已禁用SDK"});
  } else if (TolvaSDKMgr::isTolvaSDK()) {
    LogInThroughChannel(callback, errCallback);
  } else if (platformName != "0") {
    LogInThroughHelper(callback, errCallback);
  }
}

void LoginMgr::ThirdPlatformPay(const Text& orderId, const Text& productId, const Text& notifyUrl,
                                const Text& productName, const Text& price, const LuaFunction& callback,
                                const LuaFunction& errCallback, const LuaFunction& cancelCallback) {
  const TextAction paid = Telling(callback), failed = Telling(errCallback), cancelled = Telling(cancelCallback);
  // A payment in debug mode ends at once as a cancelled one with an empty text.
  if (isDebug()) return cancelled("");
  // The helper takes the product before the order, the channel the order before the product. Null
  // texts reach the helper as they are, but the channel as empty ones.
  if (UsesSdkHelper()) return SdkHelper::getInstance()->PayWithProductID(productId, orderId, paid, failed, cancelled);
  try {
    TolvaGame::getInstance()->pay(orderId.value_or(""), productId.value_or(""), notifyUrl.value_or(""),
                                  productName.value_or(""), price.value_or(""), paid, failed, cancelled);
  } catch (const ArgumentError& error) {
    failed(error.Message());
  }
}

void LoginMgr::LogOut() {
  // At most one of the two lines acts, since the helper is in use only without the channel. The
  // channel is logged out in debug mode, too.
  if (TolvaSDKMgr::isTolvaSDK()) TolvaGame::getInstance()->logout();
  if (UsesSdkHelper()) SdkHelper::getInstance()->LogOut();
}

void LoginMgr::LogChange() {
  // On the channel a change of account is a plain logout; only the helper has a call of its own
  // for it.
  if (TolvaSDKMgr::isTolvaSDK()) TolvaGame::getInstance()->logout();
  if (UsesSdkHelper()) SdkHelper::getInstance()->LogChange();
}

void LoginMgr::GetGPProductInfo(const Any& skus, const LuaFunction& callback) {
  // Without the helper the script is answered before this returns, with an empty JSON object, so
  // it does not wait for products in vain.
  UsesSdkHelper() ? SdkHelper::getInstance()->QueryWithProducts(skus, Telling(callback)) : Telling(callback)("{}");
}

void LoginMgr::eventTrack(const Text& eveName) {
  if (!UsesSdkHelper()) return;
  Hollen3D::Debugger::Log("eventTrack" + eveName.value_or(""));
  SdkHelper::getInstance()->evtTrack(eveName);
}

void LoginMgr::queryPendingTransaction(const Text& info) {
  if (UsesSdkHelper()) SdkHelper::getInstance()->QueryPendingTransaction(info);
}

void LoginMgr::appReview(const Role& role) {
  ReportRoleToHelper(&SdkHelper::AppReview, role, nullptr);
}

void LoginMgr::bugInfoSdk(const Role& role) {
  ReportRoleToHelper(&SdkHelper::BugReport, role, "bugInfoSdk");
}

void LoginMgr::UpdateRoleInfoSdk(const Role& role) {
  ReportRoleToHelper(&SdkHelper::UserCenter, role, "UpdateRoleInfoSdk");
}

void LoginMgr::SaveAccountData(const Role& role) {
  ReportRoleToHelper(&SdkHelper::saveAccountData, role, nullptr);
}

}  // namespace QuarnCore::Client
