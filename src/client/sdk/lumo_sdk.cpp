#include "client/sdk/lumo_sdk.h"

#include "client/sdk/publisher/wrappers.h"
#include "core/text/number_text.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/view/screen.h"

namespace QuarnCore::Client {
namespace {

struct LumoResult {
  int32_t code;
  std::string_view line;  // one that ends in a blank goes on with the message
  TextAction LumoSdk::*callback;
};

constexpr int32_t kProductInfoCode = 30019;

constexpr LumoResult kLumoResults[] = {
    {HBSdk::UserWrapper::ACTION_RET_INIT_SUCCESS, "Init成功", nullptr},
    {HBSdk::UserWrapper::ACTION_RET_INIT_FAIL, "Init失败", nullptr},
    {HBSdk::UserWrapper::ACTION_RET_LOGIN_SUCCESS, "登录成功", &LumoSdk::loginCallback},
    {HBSdk::UserWrapper::ACTION_RET_LOGIN_FAIL, "登录失败", &LumoSdk::loginErrCallback},
    {HBSdk::UserWrapper::ACTION_RET_LOGIN_CANCEL, "登录取消", nullptr},
    {HBSdk::UserWrapper::ACTION_RET_LOGOUT_SUCCESS, "Logout成功", &LumoSdk::logoutCallback},
    {HBSdk::UserWrapper::ACTION_RET_LOGOUT_FAIL, "Logout失败", &LumoSdk::logoutErrCallback},
    {HBSdk::PaymentWrapper::PAYRESULT_SUCCESS, "支付成功", &LumoSdk::payCallback},
    {HBSdk::PaymentWrapper::PAYRESULT_FAIL, "支付失败 | ", &LumoSdk::payErrCallback},
    {HBSdk::PaymentWrapper::PAYRESULT_CANCEL, "支付取消", &LumoSdk::payCancelCallback},
    {HBSdk::PaymentWrapper::PAYRESULT_INIT_SUCCESS, "支付初始化成功", nullptr},
    {HBSdk::PaymentWrapper::PAYRESULT_INIT_FAIL, "支付初始化失败 | ", &LumoSdk::payErrCallback},
    {HBSdk::NotchScreenWrapper::NOTCH_GET_SCREEN_RECT, "", &LumoSdk::notchScreenCallback},
    {kProductInfoCode, "", &LumoSdk::productInfoCallback},
};

}  // namespace

const Ref<LumoSdk>& LumoSdk::Instance() {
  struct Holder {
    Ref<LumoSdk> instance = New<LumoSdk>();
  };
  return Engine::PerEngine<Holder>().instance;
}

void LumoSdk::platformLogin(const std::string&, TextAction listener, TextAction errListener) {
  loginCallback = std::move(listener);
  loginErrCallback = std::move(errListener);
  CallIfSet(loginCallback, "");
}

void LumoSdk::platformPay(const std::string&, const std::string&, const std::string&, const std::string&,
                          const std::string&, TextAction listener, TextAction errListener, TextAction cancelListener) {
  payCallback = std::move(listener);
  payErrCallback = std::move(errListener);
  payCancelCallback = std::move(cancelListener);
  CallIfSet(payCallback, "");
}

void LumoSdk::getProductInfo(const std::vector<std::string>&, TextAction listener) {
  productInfoCallback = std::move(listener);
  CallIfSet(productInfoCallback, R"({"1001":{"price":"$0.99"},"1002":{"price":"$1.99"}})");
}

void LumoSdk::getNotchScreenRect(TextAction listener) {
  constexpr float kTallScreenRatio = 2, kTallScreenMargin = 88;
  notchScreenCallback = std::move(listener);
  const auto screen = Engine::Screen::Size();
  const auto& safe = Engine::Screen::Settings().SafeArea;
  const float bottom = screen.Y / screen.X >= kTallScreenRatio ? kTallScreenMargin : screen.Y - (safe.Y + safe.Height);
  CallIfSet(notchScreenCallback, R"({"left":0,"right":0,"top":0,"bottom":)" + ToText(bottom) + "}");
}

void LumoSdk::onCallBack(int32_t code, const std::string& msg) {
  Engine::EngineLog::Info("sdkCallback = " + ToText(code) + " | " + LengthInPlaceOf(msg));
  for (const auto& [known, line, callback] : kLumoResults) {
    if (known != code) continue;
    if (!line.empty()) Engine::EngineLog::Info(std::string(line) + (line.ends_with(' ') ? LengthInPlaceOf(msg) : ""));
    if (callback) CallIfSet(this->*callback, msg);
  }
}

}  // namespace QuarnCore::Client
