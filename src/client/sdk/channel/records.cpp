/*
 * Describes the channel records to reflection and moves them to and from JSON. Each QUARN_DESCRIBE
 * block lists a record's fields, and both converters walk the runtime type's field list, so a
 * field that isn't described there is neither read nor written. Because the field's name serves as
 * the JSON key, renaming a member changes what is exchanged with the SDK.
 */
#include "client/sdk/channel/records.h"

#include "core/collections/hash_map.h"
#include "core/text/text_utils.h"
#include "io/json/mini_json.h"
#include "reflection/access/conversions.h"
#include "reflection/access/property_util.h"

namespace QuarnCore::Client::tolvaGame {

QUARN_DESCRIBE(ErrorMsg) {
  d.Class("tolvaGame.ErrorMsg", Base<Object>);
  QUARN_FIELD(errMsg);
}

QUARN_DESCRIBE(UserInfo) {
  d.Class("tolvaGame.UserInfo", Base<ErrorMsg>);
  QUARN_FIELD(uid);
  QUARN_FIELD(userName);
  QUARN_FIELD(token, Mark::Secret);
  QUARN_FIELD(channelCode);
}

QUARN_DESCRIBE(PayResult) {
  d.Class("tolvaGame.PayResult", Base<Object>);
  QUARN_FIELD(orderId);
  QUARN_FIELD(cpOrderId);
  QUARN_FIELD(extraParam);
}

QUARN_DESCRIBE(OrderInfo) {
  d.Class("tolvaGame.OrderInfo", Base<Object>);
  QUARN_FIELD(goodsID);
  QUARN_FIELD(goodsName);
  QUARN_FIELD(goodsDesc);
  QUARN_FIELD(quantifier);
  QUARN_FIELD(cpOrderID);
  QUARN_FIELD(callbackUrl);
  QUARN_FIELD(extrasParams);
  QUARN_FIELD(price);
  QUARN_FIELD(amount);
  QUARN_FIELD(count);
}

QUARN_DESCRIBE(GameRoleInfo) {
  d.Class("tolvaGame.GameRoleInfo", Base<Object>);
  QUARN_FIELD(serverName);
  QUARN_FIELD(serverID);
  QUARN_FIELD(gameRoleName);
  QUARN_FIELD(gameRoleID);
  QUARN_FIELD(gameRoleBalance);
  QUARN_FIELD(vipLevel);
  QUARN_FIELD(gameRoleLevel);
  QUARN_FIELD(partyName);
  QUARN_FIELD(roleCreateTime);
  QUARN_FIELD(fightPower);
  QUARN_FIELD(profession);
  QUARN_FIELD(gameRoleGender);
  QUARN_FIELD(gameRolePower);
  QUARN_FIELD(partyId);
  QUARN_FIELD(professionId);
  QUARN_FIELD(partyRoleId);
  QUARN_FIELD(partyRoleName);
  QUARN_FIELD(friendlist);
}

QUARN_DESCRIBE(ShareInfo) {
  d.Class("tolvaGame.ShareInfo", Base<Object>);
  QUARN_FIELD(title);
  QUARN_FIELD(content);
  QUARN_FIELD(imgPath);
  QUARN_FIELD(imgUrl);
  QUARN_FIELD(url);
  QUARN_FIELD(type);
  QUARN_FIELD(shareTo);
  QUARN_FIELD(extenal);
}

QUARN_DESCRIBE(PackageConfig) {
  // The reflected name places the type inside TolvaSDKMgr, unlike the other records here, although
  // the C++ struct lives in tolvaGame.
  d.Class("TolvaSDKMgr+PackageConfig", Base<Object>);
  QUARN_FIELD(enabled);
  QUARN_FIELD(testPackage);
  QUARN_FIELD(channelCode);
}

namespace {

using JsonMembers = HashMap<std::string, Any>;

}  // namespace

// Fields are set one after another, so a conversion that throws leaves the earlier ones already
// changed. Callers that must not see a half-filled record pass a fresh one, as FromJson does.
bool FillFromJson(Object& record, std::string_view json) {
  if (CUtils::Trim(json).empty()) return false;
  const Type& type = record.RuntimeType();
  try {
    const auto members = Hollen3D::MiniJSON::Json::Deserialize(std::string(json)).As<Ref<JsonMembers>>();
    if (!members) return false;
    for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(type, true)) {
      const Any value = members->Get(field->Name);
      // An empty value leaves the field as it was: an OrderInfo read without "count" keeps its 0.
      // ConvertTo brings the JSON value to the field's own type first.
      if (value) field->SetValue(&record, CUtils::ConvertTo(value, field->FieldType()));
    }
    return true;
  } catch (const Exception&) {  // the cause may quote a token
    throw FormatError("The text is no JSON object of a " + type.FullName());
  }
}

// The runtime type decides which fields are written, so a derived record passed as Object keeps
// its own fields.
std::string ToJson(const Object& record) {
  const auto members = New<JsonMembers>();
  for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(record.RuntimeType(), true)) {
    members->Put(std::string(field->Name), field->GetValue(&record));
  }
  return Hollen3D::MiniJSON::Json::Serialize(members);
}

}  // namespace QuarnCore::Client::tolvaGame
