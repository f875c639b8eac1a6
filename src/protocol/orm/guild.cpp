/*
 * Derives smaller views of a guild, lists its protectors, and creates boss records and guild
 * events. The views are new objects filled field by field, so a field added to a view must also be
 * copied here.
 */
#include "protocol/orm/guild.h"

#include "protocol/data/enums.h"

namespace Tabrine::Core::ORM {

Ref<ArrayList<Text>> GuildData::Protectors() const {
  auto protectors = New<ArrayList<Text>>();
  if (!Members) return protectors;
  for (const auto& member : *Members) {
    // The member map's key goes into the list; null members are passed over.
    if (member.Value && member.Value->IsProtector) protectors->Add(member.Key);
  }
  return protectors;
}

// The base view shares the member map.
Ref<GuildBaseData> GuildData::ToBaseData() const {
  auto data = New<GuildBaseData>();
  data->Uuid = Uuid;
  data->SerialNumber = SerialNumber;
  data->Name = Name;
  data->Icon = Icon;
  data->Level = Level;
  data->Exp = Exp;
  data->ActivityValue = ActivityValue;
  data->Notice = Notice;
  data->Language = Language;
  data->MinJoinLevel = MinJoinLevel;
  data->JoinCheckType = JoinCheckType;
  data->Members = Members;
  data->JoinNotice = JoinNotice;
  return data;
}

Ref<GuildListData> GuildData::ToGuildListData() const {
  auto data = New<GuildListData>();
  data->Uuid = Uuid;
  data->Name = Name;
  data->Icon = Icon;
  data->Level = Level;
  data->ActivityValue = ActivityValue;
  // The list view carries a count in place of the members, with 0 for a missing map.
  data->MemberCount = Members ? Members->Count() : 0;
  return data;
}

Ref<GuildHunterBossData> GuildHunterBossData::Create() {
  auto data = New<GuildHunterBossData>();
  // Both entries are allocated here, so a record from Create has neither of them null.
  data->LowBossEntry = New<GuildHunterBossEntry>();
  data->HighBossEntry = New<GuildHunterBossEntry>();
  return data;
}

// The default constructor runs first through delegation, and the given values then replace its
// defaults.
GuildEventData::GuildEventData(Data::GuildEventType eventType, Text operatorName, Text targetName,
                               Ref<ArrayList<int32_t>> Params)
    : GuildEventData() {
  EventType = static_cast<int32_t>(eventType);
  OperatorName = std::move(operatorName);
  TargetName = std::move(targetName);
  // The parameter hides the member of the same name, hence this->. A null argument leaves the
  // member as the default constructor set it.
  if (Params) this->Params = std::move(Params);
}

}  // namespace Tabrine::Core::ORM
