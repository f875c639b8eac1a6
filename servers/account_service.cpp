#include "servers/account_service.h"

#include "core/collections/hash_map.h"
#include "core/text/encoding.h"
#include "core/text/md5.h"
#include "io/json/mini_json.h"
#include "reflection/type.h"

namespace Support {
namespace {

using namespace QuarnCore;
using Hollen3D::MiniJSON::Json;
using JsonMembers = HashMap<std::string, Any>;

HttpServer::Reply ReplyWith(JsonMembers members) {
  return HttpServer::Reply::Ok(Json::Serialize(New<JsonMembers>(std::move(members))));
}

bool IsSigned(const HttpServer::Request& request, const std::string& json, const std::string& key) {
  const std::string timestamp = request.query.substr(request.query.rfind('=') + 1);
  return request.method == "POST" &&
         request.query == "sign=" + CMD5::CalculateMD5(json + key + timestamp) + "&timestamp=" + timestamp;
}

}  // namespace

void AccountService::Serve(HttpServer& server, const std::string& signingKey, const std::string& serverList) {
  server.Handle("/account/login", [signingKey](const HttpServer::Request& request) {
    const std::string json = CUtils::FromBase64(request.body);
    if (!IsSigned(request, json, signingKey)) return ReplyWith({{"s2c_code", 403}});
    const auto asked = Json::Deserialize(json).As<Ref<JsonMembers>>();
    const Any uuid = asked->Get("c2s_accountUUID");
    const std::string account = "account-" + (uuid ? uuid : asked->Get("c2s_account")).ToString();
    return ReplyWith({{"s2c_code", 200}, {"s2c_accountUUID", account}, {"s2c_token", TokenOf(account)}});
  });
  server.Handle("/account/bind", [signingKey](const HttpServer::Request& request) {
    return ReplyWith({{"s2c_code", IsSigned(request, request.body, signingKey) ? 200 : 403}});
  });
  server.Handle("/account/getserverlist", [serverList](const auto&) { return HttpServer::Reply::Ok(serverList); });
}

std::string AccountService::ServerList(const std::string& name, const std::string& address) {
  const JsonMembers server{{"id", 1},    {"name", name},  {"address", address},
                           {"state", 1}, {"serverid", 1}, {"note", ""}};
  return "[" + Json::Serialize(New<JsonMembers>(server)) + "]";
}

}  // namespace Support
