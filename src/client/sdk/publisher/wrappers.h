#pragma once

#include <cstdint>
#include <string_view>

// The keys and codes of the publisher's platform.
namespace QuarnCore::Client::HBSdk {

struct PaymentWrapper {
  static constexpr std::string_view ARG_CP_ORDER_ID = "order_id";
  static constexpr std::string_view ARG_PRODUCT_ID = "product_id";
  static constexpr std::string_view ARG_PRODUCT_NAME = "product_name";
  static constexpr std::string_view ARG_PRODUCT_PRICE = "product_price";
  static constexpr std::string_view ARG_PRODUCT_COUNT = "product_count";
  static constexpr std::string_view ARG_ROLE_ID = "role_id";
  static constexpr std::string_view ARG_ROLE_NAME = "role_name";
  static constexpr std::string_view ARG_ROLE_GRADE = "role_grade";
  static constexpr std::string_view ARG_ROLE_BALANCE = "role_balance";
  static constexpr std::string_view ARG_SERVER_ID = "server_id";
  static constexpr std::string_view ARG_EXT = "ext";
  static constexpr std::string_view ARG_NOTIFY_URL = "notify_url";
  static constexpr std::string_view ARG_TRADE_CODE = "trade_code";
  static constexpr std::string_view ARG_CLIENT_CALLBACK = "client_callback";
  static constexpr std::string_view ARG_THIRDPARTY_CALLBACK = "platform_callback";
  static constexpr std::string_view ARG_PLATFORM_NOTIFY_URL = "platform_notify_url";

  static constexpr int32_t PAYRESULT_SUCCESS = 200;
  static constexpr int32_t PAYRESULT_FAIL = 201;
  static constexpr int32_t PAYRESULT_CANCEL = 202;
  static constexpr int32_t PAYRESULT_NETWORK_ERROR = 203;
  static constexpr int32_t PAYRESULT_PRODUCTIONINFOR_INCOMPLETE = 204;
  static constexpr int32_t PAYRESULT_INIT_SUCCESS = 205;
  static constexpr int32_t PAYRESULT_INIT_FAIL = 206;
  static constexpr int32_t PAYRESULT_NOW_PAYING = 207;
};

struct UserWrapper {
  static constexpr int32_t ACTION_RET_INIT_SUCCESS = 100;
  static constexpr int32_t ACTION_RET_INIT_FAIL = 101;
  static constexpr int32_t ACTION_RET_LOGIN_SUCCESS = 102;
  static constexpr int32_t ACTION_RET_LOGIN_TIMEOUT = 103;
  static constexpr int32_t ACTION_RET_LOGIN_NO_NEED = 104;
  static constexpr int32_t ACTION_RET_LOGIN_FAIL = 105;
  static constexpr int32_t ACTION_RET_LOGIN_CANCEL = 106;
  static constexpr int32_t ACTION_RET_LOGOUT_SUCCESS = 107;
  static constexpr int32_t ACTION_RET_LOGOUT_FAIL = 108;
  static constexpr int32_t ACTION_RET_PLATFORM_ENTER = 109;
  static constexpr int32_t ACTION_RET_PLATFORM_BACK = 110;
  static constexpr int32_t ACTION_RET_PAUSE_PAGE = 111;
  static constexpr int32_t ACTION_RET_EXIT_PAGE = 112;
  static constexpr int32_t ACTION_RET_ANTIADDICTIONQUERY = 113;
  static constexpr int32_t ACTION_RET_REALNAMEREGISTER = 114;
  static constexpr int32_t ACTION_RET_ACCOUNTSWITCH_SUCCESS = 115;
  static constexpr int32_t ACTION_RET_ACCOUNTSWITCH_FAIL = 116;

  static constexpr std::string_view LOGIN_SUC_RS_THIRDPARTY = "thirdparty";
  static constexpr std::string_view LOGIN_SUC_RS_UID = "uid";
  static constexpr std::string_view LOGIN_SUC_RS_UNAME = "uname";
  static constexpr std::string_view LOGIN_SUC_RS_NICKNAME = "nickName";
  static constexpr std::string_view LOGIN_SUC_RS_SESSION = "session";
  static constexpr std::string_view LOGIN_SUC_RS_EXT = "ext";
};

struct NotchScreenWrapper {
  static constexpr int32_t NOTCH_GET_SCREEN_RECT = 13000;
};

}  // namespace QuarnCore::Client::HBSdk
