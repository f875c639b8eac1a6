/*
 * Sends requests to the store SDK over the bridge and hands its replies to the listeners that
 * scripts passed in. A request with listeners first puts them in StoreState, which is held once
 * per engine, and then goes through AskStore, which drops it in test mode. The reply arrives at
 * one of the receivers ending in "Back", and those with a stored listener call it if it is set.
 */
#include "client/sdk/sdk_helper.h"

#include "client/account/login_mgr.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "reflection/type.h"

namespace QuarnCore::Client::sdkHelper {

// Messages find their receivers by these strings, so each must stay the same as the name that the
// sender uses.
QUARN_DESCRIBE(SdkHelper) {
  d.Class("sdkHelper.SdkHelper", Base<Engine::Component>);
  d.Method("loginBack", &SdkHelper::loginBack);
  d.Method("logOutBack", &SdkHelper::logOutBack);
  d.Method("paySucBack", &SdkHelper::paySucBack);
  d.Method("payFailBack", &SdkHelper::payFailBack);
  d.Method("QueryWithProductsBack", &SdkHelper::QueryWithProductsBack);
}

namespace {

// A listener stays here after it has been called, until a new request of its kind replaces it; a
// second reply calls it again.
struct StoreState {
  Ref<SdkHelper> _instance;
  TextAction loginCallback, loginErrCallback;
  TextAction payCallback, payErrCallback, payCancelCallback, productInfoCallback;
};

StoreState& Store() {
  return Engine::PerEngine<StoreState>();
}

// The one way out. `logLine` is written only for a request that leaves.
void AskStore(const char* method, Engine::Bridge::Arguments arguments = {}, const char* logLine = nullptr) {
  if (LoginMgr::isDebug()) return;
  if (logLine) Engine::EngineLog::Info(logLine);
  Engine::Bridge::CallStatic(SdkHelper::SdkHollenSupportAndroid::JavaClass, method, std::move(arguments));
}

void LogStoreMessage(const std::string& receiver, const std::string& info) {
  Engine::EngineLog::Info(receiver + ":" + LengthInPlaceOf(info));
}

}  // namespace

// Uses the same Java method as LogOut, but goes past AskStore, so test mode doesn't hold it back.
void SdkHelper::SdkHollenSupportAndroid::exit() {
  Engine::Bridge::CallStatic(JavaClass, "loginOut");
}

Ref<SdkHelper> SdkHelper::getInstance() {
  if (!Store()._instance) Store()._instance = New<SdkHelper>();
  return Store()._instance;
}

void SdkHelper::Login(TextAction listener, TextAction errListener) {
  // Returns before the listeners are stored, so those of an earlier request stay in place.
  if (LoginMgr::isDebug()) return CallIfSet(errListener, "测试模式已禁用SDK");
  // Stored before the request leaves, so that even a reply that comes during the call finds the
  // new listeners.
  Store().loginCallback = std::move(listener);
  Store().loginErrCallback = std::move(errListener);
  AskStore("loginIn", {}, "Login");
}

void SdkHelper::QueryWithProducts(const Any&, TextAction listener) {
  if (LoginMgr::isDebug()) return CallIfSet(listener, "{}");
  Store().productInfoCallback = std::move(listener);
  AskStore("queryWithProducts", {""});
}

void SdkHelper::PayWithProductID(const Text& productId, const Text& tip, TextAction listener, TextAction errListener,
                                 TextAction cancelListener) {
  // Only the cancel listener runs, so a test purchase counts neither as paid nor as failed.
  if (LoginMgr::isDebug()) return CallIfSet(cancelListener, "");
  // There is one slot for each outcome, not for each product: if a purchase of B starts before A
  // has answered, A's reply goes to B's listeners.
  Store().payCallback = std::move(listener);
  Store().payErrCallback = std::move(errListener);
  Store().payCancelCallback = std::move(cancelListener);
  AskStore("payWithProductID", {productId, tip});
}

void SdkHelper::LogOut() {
  AskStore("loginOut", {}, "LogOut");
}

void SdkHelper::LogChange() {
  AskStore("loginChange");
}

void SdkHelper::saveAccountData(const Text& serverID, const Text& roleId, const Text& roleName, int32_t level,
                                const Text& version) {
  AskStore("saveAccountData", {serverID, roleId, roleName, level, version});
}

void SdkHelper::BugReport(const Text& serverID, const Text& roleId, const Text& roleName, int32_t level,
                          const Text& version) {
  AskStore("bugReport", {serverID, roleId, roleName, level, version});
}

void SdkHelper::UserCenter(const Text& serverID, const Text& roleId, const Text& roleName, int32_t level,
                           const Text& version) {
  AskStore("userCenter", {serverID, roleId, roleName, level, version});
}

void SdkHelper::AppReview(const Text& serverID, const Text& roleId, const Text& roleName, int32_t level,
                          const Text& version) {
  AskStore("appReview", {serverID, roleId, roleName, level, version});
}

void SdkHelper::evtTrack(const Text& eventName) {
  AskStore("evtTrack", {eventName});
}

void SdkHelper::QueryPendingTransaction(const Text& info) {
  AskStore("queryPendingTransaction", {info});
}

void SdkHelper::loginBack(const std::string& info) {
  LogStoreMessage("loginBack", info);
  CallIfSet(Store().loginCallback, info);
}

// LogOut and LogChange take no listener, so there is none to call here.
void SdkHelper::logOutBack(const std::string& info) {
  LogStoreMessage("logOutBack", info);
}

void SdkHelper::paySucBack(const std::string& info) {
  LogStoreMessage("paySucBack", info);
  CallIfSet(Store().payCallback, info);
}

void SdkHelper::payFailBack(const std::string& info) {
  LogStoreMessage("payFailBack", info);
  // The listener learns that the payment failed but not why; the message goes no further than the
  // log call.
  CallIfSet(Store().payErrCallback, "");
}

void SdkHelper::QueryWithProductsBack(const std::string& info) {
  CallIfSet(Store().productInfoCallback, info);
}

}  // namespace QuarnCore::Client::sdkHelper
