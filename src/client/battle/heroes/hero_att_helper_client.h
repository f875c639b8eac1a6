#pragma once

#include "client/battle/battle_zone.h"
#include "client/battle/heroes/hero_records.h"

namespace Tabrine::Core::ORM {
struct FormationData;
}

namespace QuarnCore::Client::Battles {

// Heroes as scripts describe them. A value of the wrong kind fails the call; a script function that gives no table
// gives an empty list.
struct HeroAttHelperClient {
  // From {configId, uuid, Model, critInit, baseinfo, spInfo, equipAtt, artifactAtt, PromotePower, BasePower}, a new
  // table {configId, uuid, Model, Attrs}. Shares are taken of `baseinfo` as it is given, not of the grown values.
  static Any GetBattleDataHero(const Any& table);
  static Ref<AttMap> GetAttDictionary(const Any& table);

  static Ref<BattleZone::Slots> GetMonstersByStageId(int32_t stageId);
  static Ref<BattleZone::Slots> GetHeroesByArrangement();
};

// From the script function "formationCtrl.GetFormationDataByType".
ArrayList<Ref<Tabrine::Core::ORM::FormationData>> GenderFormationDataByType(int32_t formationType);

}  // namespace QuarnCore::Client::Battles
