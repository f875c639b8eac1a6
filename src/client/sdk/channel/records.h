#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "reflection/any.h"
#include "reflection/described.h"

// What travels between the client and the channel SDK, as JSON objects whose keys are the fields' names.
namespace QuarnCore::Client::tolvaGame {

struct ErrorMsg : Object {
  Text errMsg;

  QUARN_DESCRIBED(ErrorMsg);
};

struct UserInfo : ErrorMsg {
  Text uid, userName, token, channelCode;

  QUARN_DESCRIBED(UserInfo);
};

struct PayResult : Object {
  Text orderId, cpOrderId, extraParam;

  QUARN_DESCRIBED(PayResult);
};

struct OrderInfo : Object {
  Text goodsID, goodsName, goodsDesc, quantifier, cpOrderID, callbackUrl, extrasParams;
  double price = 0;
  double amount = 0;
  int32_t count = 0;

  QUARN_DESCRIBED(OrderInfo);
};

struct GameRoleInfo : Object {
  Text serverName, serverID, gameRoleName, gameRoleID, gameRoleBalance, vipLevel, gameRoleLevel, partyName;
  Text roleCreateTime, fightPower, profession, gameRoleGender, gameRolePower, partyId, professionId;
  Text partyRoleId, partyRoleName, friendlist;

  QUARN_DESCRIBED(GameRoleInfo);
};

struct ShareInfo : Object {
  Text title, content, imgPath, imgUrl, url, type, shareTo, extenal;

  QUARN_DESCRIBED(ShareInfo);
};

// The packaged resource "TolvaSdkBuild".
struct PackageConfig : Object {
  bool enabled = false;
  bool testPackage = false;
  Text channelCode;

  QUARN_DESCRIBED(PackageConfig);
};

enum class FuncType : int32_t {
  TOLVA_SDK_FUNC_TYPE_UNDEFINED = 0,
  TOLVA_SDK_FUNC_TYPE_ENTER_BBS = 101,
  TOLVA_SDK_FUNC_TYPE_ENTER_USER_CENTER = 102,
  TOLVA_SDK_FUNC_TYPE_SHOW_TOOLBAR = 103,
  TOLVA_SDK_FUNC_TYPE_HIDE_TOOLBAR = 104,
  TOLVA_SDK_FUNC_TYPE_REAL_NAME_REGISTER = 105,
  TOLVA_SDK_FUNC_TYPE_ANTI_ADDICTION_QUERY = 106,
  TOLVA_SDK_FUNC_TYPE_PAUSED_GAME = 107,
  TOLVA_SDK_FUNC_TYPE_ENTER_CUSTOMER_CENTER = 108,
  TOLVA_SDK_FUNC_TYPE_QUERY_GOODS_INFO = 109,
  TOLVA_SDK_FUNC_TYPE_GET_DEVICE_ID = 112,
};

enum class ToolbarPlace : int32_t {
  TOLVA_SDK_TOOLBAR_TOP_LEFT = 1,
  TOLVA_SDK_TOOLBAR_TOP_RIGHT = 2,
  TOLVA_SDK_TOOLBAR_MID_LEFT = 3,
  TOLVA_SDK_TOOLBAR_MID_RIGHT = 4,
  TOLVA_SDK_TOOLBAR_BOT_LEFT = 5,
  TOLVA_SDK_TOOLBAR_BOT_RIGHT = 6,
};

// Sets the fields that the JSON object names; a number may stand for a text. False for an empty text and for "null", a
// FormatError, which quotes nothing of the text, for anything else that is no such object.
bool FillFromJson(Object& record, std::string_view json);
std::string ToJson(const Object& record);

template <class T>
Ref<T> FromJson(std::string_view json) {
  const Ref<T> record = New<T>();
  return FillFromJson(*record, json) ? record : nullptr;
}

}  // namespace QuarnCore::Client::tolvaGame
