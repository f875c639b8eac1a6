/*
 * Creates two server-wide guild records with an empty map already in ServerData, so entries can be
 * added to the result without allocating the map first.
 */
#include "protocol/orm/mail.h"

namespace Tabrine::Core::ORM {

Ref<ServerGuildHunterData> ServerGuildHunterData::Create() {
  auto data = New<ServerGuildHunterData>();
  data->ServerData = New<HashMap<std::string, Ref<GuildHunterBossData>>>();
  return data;
}

Ref<ServerGuildWarriorTreasureData> ServerGuildWarriorTreasureData::Create() {
  auto data = New<ServerGuildWarriorTreasureData>();
  data->ServerData = New<HashMap<std::string, Ref<GuildWarriorTreasureData>>>();
  return data;
}

}  // namespace Tabrine::Core::ORM
