#pragma once

#include "core/collections/array.h"
#include "core/time/date_time.h"
#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// One server of the account service's list, whose members have the fields' names.
struct ServerItem : Object {
  int32_t id = 0;
  Text name = "";
  Text address = "";
  int32_t state = 0;
  int32_t serverid = 0;
  Text note = "";

  QUARN_DESCRIBED(ServerItem);
};

struct ServerData : Object {
  // With three blank servers.
  ServerData();
  // From an array of servers. Any other text is an error, and so is an entry that reports an "errcode".
  static Ref<ServerData> FromJson(const std::string& json);

  Ref<Array<Ref<ServerItem>>> servers;

  QUARN_DESCRIBED(ServerData);
};

// A game server as the account's and the role's data keep it.
struct ServerInfo : Object {
  Text id, name, address, realm, state, state_text, group;
  Ref<Array<Text>> nodes;
  Text type;
  bool is_open = false;
  Text icon;
  int32_t view_index = 0;
  int32_t view_realm_index = 0;
  Text view_realm_name;
  int32_t view_rgba = 0;
  bool isForceQueueUp = false;
  DateTime open_at;

  QUARN_DESCRIBED(ServerInfo);
};

}  // namespace QuarnCore::Client
