/*
 * Makes the login functions and the account, server and role records reachable from Lua.
 * BindAccount is the one entry and registers everything with the binder it is given. The strings
 * are the names that scripts use, so they must stay as they are, odd spellings included, even when
 * the C++ side is renamed. Most entries pass straight to a C++ function, and small adapters stand
 * where the script's arguments differ from it.
 */
#include "client/account/data_mgr.h"
#include "client/account/login_mgr.h"
#include "client/bindings/script_classes.h"
#include "lua/binder.h"
#include "net/messages/message.h"
#include "protocol/data/role.h"

namespace QuarnCore::Client {
namespace {

// Scripts also pass the party's name, the VIP level and the diamonds, which no SDK is told.
template <void (*kReport)(const LoginMgr::Role&)>
void ReportRoleForScript(const Text& roleId, int32_t roleLevel, const Text& roleName, const Text& serverId, const Any&,
                         const Any&, const Any&, const Text& version) {
  // Five of the eight script arguments go on. The order here must match the fields of
  // LoginMgr::Role, since the aggregate is filled by position: two swapped texts would still
  // compile. The target is a template argument, so each instance is a plain function that can be
  // bound like any other.
  kReport({roleId, roleLevel, roleName, serverId, version});
}

void BindLoginMgr(Lua::Binder& binder) {
  // A property with a second function can be written by scripts: `login_url` goes through
  // SetLoginUrl and so gets its ending put right, and writing `waitResUpdateFun` does the same as
  // calling WaitResUpdate. GetGPProductInfo takes `Any` in C++, so its adapter names the list of
  // strings that is expected from the script. UpdateRoleInfo and SendLoginEvent are bound to empty
  // functions, so that scripts which call them find something to call.
  binder.Class<LoginMgr>("LoginMgr")
      .StaticProperty("Instance", &LoginMgr::Instance)
      .StaticProperty("isDebug", &LoginMgr::isDebug, &LoginMgr::SetIsDebug)
      .StaticProperty("SdkModeConfigured", &LoginMgr::SdkModeConfigured)
      .StaticProperty("login_url", &LoginMgr::login_url, &LoginMgr::SetLoginUrl)
      .StaticProperty("secretKey", &LoginMgr::secretKey, &LoginMgr::SetSecretKey)
      .StaticProperty("waitResUpdateFun", &LoginMgr::waitResUpdateFun, &LoginMgr::WaitResUpdate)
      .Static("AccountLoginRequest", &LoginMgr::AccountLoginRequest)
      .Static("AutoLoginRequest", &LoginMgr::AutoLoginRequest)
      .Static("GuestLogin", &LoginMgr::GuestLogin)
      .Static("PlatformLoginRequest", &LoginMgr::PlatformLoginRequest)
      .Static("BindAccountRequest", &LoginMgr::BindAccountRequest)
      .Static("GetServerUrl", &LoginMgr::GetServerUrl)
      .Static("EnterServerRequest", &LoginMgr::EnterServerRequest)
      .Static("EnterGameRequest", &LoginMgr::EnterGameRequest)
      .Static("QuickLogin", &LoginMgr::QuickLogin)
      .Static("DisConnertor", &LoginMgr::DisConnertor)
      .Static("ThirdPlatformLogin", &LoginMgr::ThirdPlatformLogin)
      .Static("ThirdPlatformPay", &LoginMgr::ThirdPlatformPay)
      .Static("LogOut", &LoginMgr::LogOut)
      .Static("LogChange", &LoginMgr::LogChange)
      .Static("GetGPProductInfo", [](const Ref<ArrayList<std::string>>& skus,
                                     const LuaFunction& callback) { LoginMgr::GetGPProductInfo(skus, callback); })
      .Static("eventTrack", &LoginMgr::eventTrack)
      .Static("queryPendingTransaction", &LoginMgr::queryPendingTransaction)
      .Static("appReview", &ReportRoleForScript<&LoginMgr::appReview>)
      .Static("bugInfoSdk", &ReportRoleForScript<&LoginMgr::bugInfoSdk>)
      .Static("UpdateRoleInfoSdk", &ReportRoleForScript<&LoginMgr::UpdateRoleInfoSdk>)
      .Static("SaveAccountData", &ReportRoleForScript<&LoginMgr::SaveAccountData>)
      .Static("UpdateRoleInfo", [](const Lua::Rest&) {})  // no SDK of this build wants these two
      .Static("SendLoginEvent", [](const Lua::Rest&) {})
      .Static("WaitResUpdate", &LoginMgr::WaitResUpdate)
      .Static("QuitGame", &LoginMgr::QuitGame)
      .Static("OpenUrl", &LoginMgr::OpenUrl)
      .Static("RestartGame", &LoginMgr::RestartGame);
}

// The role's attributes, their observers and the constants that scripts use with them.
void BindUserData(Lua::Binder& binder) {
  binder.Enum<UserData::NotiFyStatus>();
  // GetAttribute is bound twice under one name, by status and by key. Each needs a lambda with its
  // parameter type spelled out, because a bare pointer to an overloaded method is ambiguous.
  // Writes to OverFlowExp go through SetOverFlowExp, not straight to a field. TitleID is read-only
  // here, and scripts have SetTitleID beside it.
  binder.Described<UserData>()
      .Constant("COPPER", UserData::COPPER)
      .Constant("SILVER", UserData::SILVER)
      .Constant("DIAMOND", UserData::DIAMOND)
      .Constant("EXP", UserData::EXP)
      .ReadOnly("FuncOpen", &UserData::FuncOpen)
      .ReadOnly("TitleID", &UserData::TitleID)
      .ReadOnly("LastUpdate", &UserData::LastUpdate)
      .Property("Level", &UserData::Level)
      .Property("VipLv", &UserData::VipLv)
      .Property("VipCurExp", &UserData::VipCurExp)
      .Property("OverFlowExp", &UserData::OverFlowExp, &UserData::SetOverFlowExp)
      .Method("InitNetWork", &UserData::InitNetWork)
      .Method("ReadRoleData", &UserData::ReadRoleData)
      .Method("SetAttribute", &UserData::SetAttribute)
      .Method("GetAttribute", [](UserData& it, UserData::NotiFyStatus status) { return it.GetAttribute(status); })
      .Method("GetAttribute", [](UserData& it, std::string_view key) { return it.GetAttribute(key); })
      .Method("TryGetIntAttribute", &UserData::TryGetIntAttribute)
      .Method("TryGetLongAttribute", &UserData::TryGetLongAttribute)
      .Method("StatusToKey", &UserData::StatusToKey)
      .Method("Key2Status", &UserData::Key2Status)
      .Method("ContainsKey", &UserData::ContainsKey)
      .Method("AttachObserver", &UserData::AttachObserver)
      .Method("DetachObserver", &UserData::DetachObserver)
      .Method("AttachLuaObserver", &UserData::AttachLuaObserver)
      .Method("DetachLuaObserver", &UserData::DetachLuaObserver)
      .Method("Notify", &UserData::Notify)
      .Method("IsFuncOpen", &UserData::IsFuncOpen)
      .Method("SetTitleID", &UserData::SetTitleID)
      .Method("SetTitleExt", &UserData::SetTitleExt)
      .Method("PushGetItemMsg2SysChat", &UserData::PushGetItemMsg2SysChat)
      .Method("Clear", &UserData::Clear);
}

}  // namespace

// The order of the calls is only grouping as far as the C++ side goes: each registers types of its
// own with the same binder.
void BindAccount(Lua::Binder& binder) {
  BindLoginMgr(binder);
  BindUserData(binder);
  binder.Enum<UseSourceState>();
  // Reading AccountData, LoginData or UserData from a script makes the record if there is none
  // yet. After a Clear for a new login, UserData therefore gives a fresh record, and one that a
  // script has held on to is no longer the current one.
  binder.Class<DataMgr>("DataMgr")
      .StaticProperty("Instance", &DataMgr::Instance)
      .Static("AbbreviationUseSourceState", &DataMgr::AbbreviationUseSourceState)
      .Field("UseSource", &DataMgr::UseSource)
      .Property("AccountData", &DataMgr::AccountData)
      .Property("LoginData", &DataMgr::LoginData)
      .Property("UserData", &DataMgr::UserData)
      .Method("InitNetWork", &DataMgr::InitNetWork)
      .Method("Update", &DataMgr::Update)
      .Method("Clear", &DataMgr::Clear);
  // Holds the role as the server's own message type, apart from the attributes in UserData.
  binder.Class<PlayerData>("PlayerData")
      .StaticProperty("Instance", &PlayerData::Instance)
      .Field("s2c_role", &PlayerData::s2c_role);
  // LoginMgr's GetServerUrl hands a ServerData to its callback, so scripts need these records to
  // read the answer.
  binder.Described<ServerData>();
  binder.Described<ServerItem>();
  binder.Described<ServerInfo>();
}

}  // namespace QuarnCore::Client
