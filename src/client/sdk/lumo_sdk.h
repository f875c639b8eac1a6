#pragma once

#include <string>
#include <vector>

#include "client/sdk/platform_values.h"
#include "client/sdk/publisher/platform_sdk_listener.h"

namespace QuarnCore::Client {

struct LumoPayProduct {
  Text order_id, product_id, product_name, product_price, product_count;
  Text role_id, role_name, role_grade, role_balance;
  Text server_id, server_name, ext, notify_url;
};

struct LumoPayResultInfo {
  Text order_id, sku;
};

struct LumoLoginResultInfo {
  Text session;
};

// The stand-alone SDK, which has no other side: its requests answer at once. The game logs in and pays elsewhere.
class LumoSdk final : public HBSdk::PlatformSdkListener {
 public:
  static const Ref<LumoSdk>& Instance();

  TextAction loginCallback, loginErrCallback, logoutCallback, logoutErrCallback;
  TextAction payCallback, payErrCallback, payCancelCallback, productInfoCallback;
  TextAction appleLoginCallback, appleLoginErrCallback, notchScreenCallback;
  bool isInited = false;
  bool isIniting = false;

  void init() {}
  void platformLogin(const std::string& platformName, TextAction listener, TextAction errListener);
  void platformPay(const std::string& orderId, const std::string& productId, const std::string& notifyUrl,
                   const std::string& productName, const std::string& price, TextAction listener,
                   TextAction errListener, TextAction cancelListener);
  void getProductInfo(const std::vector<std::string>& skus, TextAction listener);
  // Answers with the margins of the screen as JSON.
  void getNotchScreenRect(TextAction listener);

  // Hands a result of the publisher's platform to the callback that its code belongs to.
  void onCallBack(int32_t code, const std::string& msg) override;
};

}  // namespace QuarnCore::Client
