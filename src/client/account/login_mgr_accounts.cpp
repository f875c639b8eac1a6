/*
 * Talks to the account service over HTTP: logins, binding an account and the list of game servers.
 * The login variants all end in AccountLoginRequest, which builds the members and posts them
 * signed through PostToAccounts, as binding does. Those replies come later and pass through one
 * handler, which calls the script or fires the disconnect event. The server list is different: it
 * is fetched while the caller waits. A login counter shared with the game server logins decides
 * whether a reply is still wanted.
 */
#include <functional>

#include "client/account/login_mgr.h"
#include "client/account/server_data.h"
#include "client/account/signed_post.h"
#include "client/config/app_version.h"
#include "client/events/event_manager.h"
#include "client/sdk/channel/tolva_sdk_mgr.h"
#include "client/sdk/service_sdks.h"
#include "core/text/text_utils.h"
#include "engine/frame_loop.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "engine/platform/device.h"
#include "engine/web/web_request.h"
#include "io/json/mini_json.h"
#include "reflection/type.h"

namespace QuarnCore::Client {
namespace {

using JsonObject = HashMap<std::string, Any>;
using Hollen3D::MiniJSON::Json;

constexpr int32_t kServerListSeconds = 10;

std::string AccountUrl(std::string_view path) {
  return LoginMgr::login_url().value_or("").append(path);
}

std::string DeviceIdForAccounts() {
  // Test mode asks no SDK, so the engine's own id is used.
  return LoginMgr::isDebug() ? Engine::Device::UniqueId() : AnalyticsSdk::GetDeviceId();
}

// Null for a failed transport, for text that isn't JSON and for JSON that isn't an object, so
// callers have one case to check.
Ref<JsonObject> ReplyObjectOf(const HttpRequest::ResponseData& response) {
  Ref<JsonObject> reply;
  if (response.Result != HttpRequest::ResultType::Success) return nullptr;
  try {
    Json::Deserialize(WithoutByteOrderMarks(response.Content)).TryGet(reply);
  } catch (const FormatError&) {  // its text may quote a token
  }
  return reply;
}

void LogChannelReply(HttpRequest::ResultType transport, const Ref<JsonObject>& reply) {
  // Indexed by the transport result, so the order must follow that enum.
  constexpr const char* kResults[] = {"Success", "TimeOut", "Error"};
  const Any* code = reply ? reply->Find("s2c_code") : nullptr;
  Engine::EngineLog::Info(FormatText("TolvaSDK account response: transport={0}; code={1}",
                                     kResults[static_cast<int32_t>(transport)],
                                     code ? code->ToString() : "unavailable"));
  if (const Any* platforms = reply ? reply->Find("s2c_platform") : nullptr) {
    // Only the type is logged, not the content. The key may be there with a null value, which is
    // told apart from a missing key.
    const std::string kind = *platforms ? platforms->GetType()->FullName() : "null";
    Engine::EngineLog::Info("TolvaSDK account platform collection: " + kind);
  }
}

// The end of what has been replaced by then reaches nobody.
void PostToAccounts(std::string_view path, JsonObject members, SignedBody body, const LuaFunction& callBack,
                    const std::function<bool()>& isReplaced = nullptr) {
  const auto answered = [callBack, isReplaced](const HttpRequest::ResponseData& response) {
    // Comes first, so a replaced login neither calls the script nor fires the event.
    if (isReplaced && isReplaced()) return;
    const Ref<JsonObject> reply = ReplyObjectOf(response);
    const bool throughChannel = TolvaSDKMgr::isTolvaSDK();
    if (throughChannel) LogChannelReply(response.Result, reply);
    if (!reply) return EventManager::Fire(GameEvent::SYS_NOTWORK_DISCONNECTED, {EventManager::defaultParam()});
    const bool delivered = CallScript(callBack, {reply});
    if (throughChannel) Engine::EngineLog::Info(FormatText("TolvaSDK account Lua callback delivered={0}", delivered));
  };
  // The members are turned into text once, here, and that text is what gets signed.
  PostSigned(AccountUrl(path), Json::Serialize(New<JsonObject>(std::move(members))), body,
             static_cast<int32_t>(HttpRequest::UserCenterMsgID::Login), answered);
}

std::string FetchServerList() {
  const auto request = Engine::WebRequest::Post(AccountUrl("getserverlist"), "");
  request->TimeoutSeconds = kServerListSeconds;
  // Blocks the caller until the reply, the timeout or the application's end.
  request->Send()->Wait([] { return Engine::FrameLoop::Current().IsQuitting(); });
  if (request->Failed()) throw IOError(request->Error());
  return WithoutByteOrderMarks(request->BodyText());
}

}  // namespace

// Brings an address to the form that AccountUrl can append to: "host" and "host/" become
// "host/account/", and "host/Account//" becomes "host/Account/".
std::string LoginMgr::AccountBase(std::string url) {
  constexpr std::string_view kLast = "/account";
  // With nothing but slashes the search gives npos, and npos + 1 is 0, so the whole text is erased
  // and the result is "/account/".
  url.erase(url.find_last_not_of('/') + 1);
  // The minimum keeps the start from wrapping below zero when the address is shorter than the
  // ending.
  const std::string_view end = std::string_view(url).substr(url.size() - std::min(url.size(), kLast.size()));
  return url + (CUtils::StringEqualsIgnoreCase(end, kLast) ? "/" : "/account/");
}

// The order of the members is signed.
void LoginMgr::AccountLoginRequest(const Text& platform, const Text& uuid, const Text& account, const Text& token,
                                   const LuaFunction& callBack, const Text& serverId) {
  // These four are sent even when empty, and the ones below only when they hold something. A new
  // member changes the signed text, so its place matters.
  JsonObject members{{"c2s_platform", platform},
                     {"c2s_deviceID", DeviceIdForAccounts()},
                     {"c2s_account", account},
                     {"c2s_binVersion", App::GetAppVersion()}};
  const auto addUnlessEmpty = [&](const char* name, const Text& value) {
    if (value && !value->empty()) members.Add(name, value);
  };
  addUnlessEmpty("c2s_token", token);
  addUnlessEmpty("c2s_serverID", serverId);
  addUnlessEmpty("c2s_accountUUID", uuid);
  // Takes a number now and compares it when the reply comes. If this login is 5 and a QuickLogin
  // then makes the counter 6, 5 is no longer current and its reply is dropped.
  const auto isReplaced = [number = ++Instance().logins_] { return number != Instance().logins_; };
  PostToAccounts("login", std::move(members), SignedBody::Base64, callBack, isReplaced);
}

void LoginMgr::AutoLoginRequest(const Text& platform, const Text& uuid, const LuaFunction& callBack,
                                const Text& serverId) {
  // The empty account is still sent, while the empty token is left out.
  AccountLoginRequest(platform, uuid, "", "", callBack, serverId);
}

void LoginMgr::GuestLogin(const Text& uuid, const LuaFunction& callBack, const Text& serverId) {
  AutoLoginRequest("0", uuid, callBack, serverId);
}

void LoginMgr::PlatformLoginRequest(const Text& platform, const Text& account, const Text& token,
                                    const LuaFunction& callBack, const Text& serverId) {
  AccountLoginRequest(platform, "", account, token, callBack, serverId);
}

void LoginMgr::BindAccountRequest(const Text& uuid, const Text& platform, const Text& account, const Text& token,
                                  const LuaFunction& callBack) {
  // Sends all five members, empty or not. It doesn't touch the login counter, so it neither
  // replaces a login nor is replaced by one.
  JsonObject members{{"c2s_accountUUID", uuid},
                     {"c2s_platform", platform},
                     {"c2s_account", account},
                     {"c2s_deviceID", DeviceIdForAccounts()},
                     {"c2s_token", token}};
  PostToAccounts("bind", std::move(members), SignedBody::Plain, callBack);
}

void LoginMgr::GetServerUrl(bool, const LuaFunction& callBack) {
  RequireArgument(callBack, "callBack");
  // Declared outside the `try`, so that the handler can look at what had arrived. After a failed
  // fetch it is still empty, and the callback is called with nothing.
  std::string reply;
  try {
    reply = FetchServerList();
    CallScript(callBack, {ServerData::FromJson(reply)});
  } catch (const Exception& error) {
    if (reply.find("errcode") != std::string::npos) return;  // only now: a server's name may hold the word
    CallScript(callBack);
    Hollen3D::Debugger::LogError(error.Message());
  }
}

}  // namespace QuarnCore::Client
