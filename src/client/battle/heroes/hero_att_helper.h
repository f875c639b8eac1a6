#pragma once

#include <span>
#include <vector>

#include "client/battle/heroes/hero_records.h"

namespace QuarnCore::Client::Battles {

// The formulas of a hero's attributes and combat power.
struct HeroAttHelper {
  // What a hero is made of.
  struct Sources {
    AttMap baseinfo = {};  // counts for the power only
    AttMap spAtt = {};
    AttMap equipAtt = {};
    double PromotePower = 0;  // in ten-thousandths of the base's power
    double BasePower = 0;
    AttMap aritifactAtt = {};  // counts for the attributes only
    AttMap fatesAtt = {};
    AttMap aymdAtt = {};
    AttMap furnitureAtt = {};
    AttMap treeAtt = {};
  };

  // Its attributes are the sums, and "POWER", which replaces a sum of that name.
  static HeroDataTmp GetBattleDataHero(int32_t configId, Text Uuid, Text Model, const Sources& sources);

  // ---- Growth, which is the same for all three ----

  static double HeroATK(double upValue, double lvInitValue, double rankRatio, double rankInitValue) {
    return upValue * lvInitValue * rankRatio + upValue * rankInitValue;
  }
  static constexpr auto HeroDEF = &HeroATK;
  static constexpr auto HeroHP = &HeroATK;
  // From "ATKUpValue", "ATKlvInit", "ATKRatio" and "ATKrankInit", and the same of DEF and HP. A missing one is a
  // KeyNotFoundError.
  static AttMap GetBaseAtt(const AttMap& info, int32_t critInit);

  // ---- Power: the weighted sum of the values above 0 ----

  static double HeroPower(const AttMap& map);
  static double EquipPower(const HashMap<std::string, float>& map);
  static double GetBasePower(const AttMap& info, int32_t critInit) { return HeroPower(GetBaseAtt(info, critInit)); }

  // ---- Bonuses, summed by key ----

  static double GetAttByPercentage(const AttMap& baseMap, const std::string& key, double value);
  static AttMap GetSpAtt(const AttMap& baseMap, std::span<const AttData> list);
  static AttMap GetEquipAtt(const AttMap& baseMap, std::span<const AttData> list) { return GetSpAtt(baseMap, list); }
  static AttMap GetArifactAtt(const AttMap& baseMap, std::span<const AttData> list);
  static AttMap GetEquipAttTotal(const AttMap& baseMap, std::span<const std::vector<AttData>> lists);
  static AttMap GetEquipAttTotal(std::span<const AttMap> maps);
};

}  // namespace QuarnCore::Client::Battles
