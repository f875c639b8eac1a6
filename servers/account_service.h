#pragma once

#include <string>

#include "servers/http_server.h"

namespace Support {

// The account service, below "/account/" of a web server. It checks signatures itself, with none of the client's code.
//
//   login          Base64 of JSON   {"s2c_code":200,"s2c_accountUUID":"account-<uuid or account>","s2c_token":...}
//   bind           plain JSON       {"s2c_code":200}
//   getserverlist                   the given text
//
// A wrong signature is answered with {"s2c_code":403}.
struct AccountService {
  static void Serve(HttpServer& server, const std::string& signingKey, const std::string& serverList);

  // A list of one server.
  static std::string ServerList(const std::string& name, const std::string& address);
  // What a login hands out, for a game server to check.
  static std::string TokenOf(const std::string& accountUUID) { return "token-of-" + accountUUID; }
};

}  // namespace Support
