/*
 * Makes the server types known to reflection and reads the server list from JSON. `FromJson`
 * parses the text and has `ReadServer` fill one item for each entry. That goes by the fields
 * described here, so their names are the JSON members' names, and a field left out of the
 * description is not read.
 */
#include "client/account/server_data.h"

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "io/json/mini_json.h"
#include "reflection/access/conversions.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(ServerItem) {
  d.Class("ServerItem", Base<Object>);
  QUARN_FIELD(id);
  QUARN_FIELD(name);
  QUARN_FIELD(address);
  QUARN_FIELD(state);
  QUARN_FIELD(serverid);
  QUARN_FIELD(note);
}

QUARN_DESCRIBE(ServerData) {
  d.Class("ServerData", Base<Object>);
  QUARN_FIELD(servers);
}

QUARN_DESCRIBE(ServerInfo) {
  d.Class("ServerInfo", Base<Object>);
  QUARN_FIELD(id);
  QUARN_FIELD(name);
  QUARN_FIELD(address);
  QUARN_FIELD(realm);
  QUARN_FIELD(state);
  QUARN_FIELD(state_text);
  QUARN_FIELD(group);
  QUARN_FIELD(nodes);
  QUARN_FIELD(type);
  QUARN_FIELD(is_open);
  QUARN_FIELD(icon);
  QUARN_FIELD(view_index);
  QUARN_FIELD(view_realm_index);
  QUARN_FIELD(view_realm_name);
  QUARN_FIELD(view_rgba);
  QUARN_FIELD(isForceQueueUp);
  QUARN_FIELD(open_at);
}

namespace {

Ref<ServerItem> ReadServer(const HashMap<std::string, Any>& members) {
  // One such entry throws away the whole list, including the servers read before it.
  if (members.ContainsKey("errcode")) throw FormatError("The server list reports an error");
  const auto server = New<ServerItem>();
  for (const FieldInfo& field : TypeOf<ServerItem>().OwnFields()) {
    const Any value = members.Get(field.Name);
    // A missing or null member keeps the default: {"id": 7} gives id 7, an empty name and state 0.
    if (value) field.SetValue(server.get(), CUtils::ConvertTo(value, field.FieldType()));
  }
  return server;
}

}  // namespace

ServerData::ServerData() : servers(New<Array<Ref<ServerItem>>>(3)) {
  for (Ref<ServerItem>& server : *servers) server = New<ServerItem>();
}

Ref<ServerData> ServerData::FromJson(const std::string& json) {
  Ref<ArrayList<Any>> entries;
  // The second test catches a reference that is null although its type fits.
  if (!Hollen3D::MiniJSON::Json::Deserialize(json).TryGet(entries) || !entries) {
    throw FormatError("The server list is no JSON array");
  }
  const auto list = New<ServerData>();
  // Replaces the constructor's three blanks, so an empty JSON array gives no servers.
  list->servers = New<Array<Ref<ServerItem>>>(entries->Count());
  for (int32_t i = 0; i < entries->Count(); ++i) {
    (*list->servers)[i] = ReadServer(*(*entries)[i].As<Ref<HashMap<std::string, Any>>>());
  }
  return list;
}

}  // namespace QuarnCore::Client
