/*
 * Copies a role record into two other shapes: the client's own role data and a snap of it. Both
 * methods make a new object and leave the role unchanged. They differ in more than the set of
 * fields, since the client data takes HighestPower, while the snap takes TotalCombatValue as its
 * NowPower.
 */
#include "protocol/orm/role.h"

#include "protocol/data/role.h"

namespace Tabrine::Core::ORM {

// The two records share the chapter map.
Ref<Data::ClientRoleData> RoleData::ToClientRoleData() const {
  auto data = New<Data::ClientRoleData>();
  data->RoleUUID = RoleUUID;
  data->NumberId = NumberId;
  data->AccountUUID = AccountUUID;
  data->Name = Name;
  data->Level = Level;
  data->Exp = Exp;
  data->VipLevel = VipLevel;
  data->VipExp = VipExp;
  data->Icon = Icon;
  data->Gender = Gender;
  data->AccumulativeCount = AccumulativeCount;
  data->Coin = Coin;
  data->Diamond = Diamond;
  data->FreeDiamond = FreeDiamond;
  data->FriendPoint = FriendPoint;
  data->HeroExp = HeroExp;
  data->HighestPower = HighestPower;
  data->GuildUuid = GuildUuid;
  data->IconBox = IconBox;
  data->ChapterMap = ChapterMap;
  return data;
}

Ref<RoleSnap> RoleData::GetRoleSnap() const {
  auto snap = New<RoleSnap>();
  snap->RoleUUID = RoleUUID;
  snap->ServerID = ServerID;
  snap->Name = Name;
  snap->Level = Level;
  snap->AccountUUID = AccountUUID;
  snap->NumberId = NumberId;
  snap->GuildUuid = GuildUuid;
  snap->Icon = Icon;
  snap->Gender = Gender;
  snap->IconBox = IconBox;
  snap->Sign = Sign;
  snap->GuildName = "";
  snap->NowPower = TotalCombatValue;
  // The entries go one by one into the map the snap already holds, so a chapter put into the
  // role's map later doesn't show in the snap. A role without a map adds none.
  if (ChapterMap) {
    for (const auto& chapter : *ChapterMap) snap->ChapterMap->Put(chapter.Key, chapter.Value);
  }
  return snap;
}

}  // namespace Tabrine::Core::ORM
