/*
 * Turns lists of bonuses into sums by attribute key and weighs such sums into a single power
 * figure. GetSpAtt and GetArifactAtt resolve shares against a base map, the totals merge several
 * results, and GetBattleDataHero joins the finished maps of a Sources into one hero. Nothing is
 * remembered between calls, so a result depends on the arguments alone.
 */
#include "client/battle/heroes/hero_att_helper.h"

#include "core/text/text_utils.h"

namespace QuarnCore::Client::Battles {
namespace {

template <class Map>
double WeightedSum(const Map& map) {
  static const AttMap mapRatio{{"HP", 0.2},  {"ATK", 3.7}, {"DEF", 4.6}, {"HIT", 3.8}, {"DODGE", 3.8}, {"CRIT", 74},
                               {"PIMU", 45}, {"MIMU", 45}, {"HPR", 48},  {"MSPD", 3},  {"VAMPIRE", 45}};
  double power = 0;
  for (const auto& [key, value] : map) {
    // A key without a weight adds nothing. ATK 100 and DEF 50 give 370 + 230 = 600.
    if (const double* weight = mapRatio.Find(key); weight && value > 0) power += value * *weight;
  }
  return power;
}

void AddTo(AttMap& sums, const std::string& key, double amount) {
  sums.Put(key, sums.Get(key) + amount);
}

void AddTo(AttMap& sums, const AttMap& more) {
  for (const auto& [key, amount] : more) AddTo(sums, key, amount);
}

}  // namespace

HeroDataTmp HeroAttHelper::GetBattleDataHero(int32_t configId, Text Uuid, Text Model, const Sources& sources) {
  HeroDataTmp hero;
  hero.configId = configId;
  hero.uuid = std::move(Uuid);
  hero.Model = std::move(Model);

  const double base = HeroPower(sources.baseinfo);
  // With a base of 1000, a PromotePower of 500 and a BasePower of 20, this starts at 50 + 20 +
  // 1000 = 1070.
  double power = base * sources.PromotePower / 10000 + sources.BasePower + base;
  for (const AttMap* source : {&sources.spAtt, &sources.equipAtt, &sources.aritifactAtt, &sources.fatesAtt,
                               &sources.aymdAtt, &sources.furnitureAtt, &sources.treeAtt}) {
    AddTo(hero.Attrs.attMap, *source);
    // The artifact map is recognised by its address, not by its contents.
    if (source != &sources.aritifactAtt) power += HeroPower(*source);
  }
  // This has to follow the loop, or a source's own "POWER" would be added on top of it.
  hero.Attrs.attMap.Put("POWER", power);
  return hero;
}

AttMap HeroAttHelper::GetBaseAtt(const AttMap& info, int32_t critInit) {
  AttMap base;
  base.Add("CRIT", critInit);
  for (const std::string key : {"ATK", "DEF", "HP"}) {
    // An UpValue of 10, lvInit 5, Ratio 2 and rankInit 3 give 10 * 5 * 2 + 10 * 3 = 130.
    base.Add(key, HeroATK(info.At(key + "UpValue"), info.At(key + "lvInit"), info.At(key + "Ratio"),
                          info.At(key + "rankInit")));
  }
  return base;
}

double HeroAttHelper::HeroPower(const AttMap& map) {
  return WeightedSum(map);
}

double HeroAttHelper::EquipPower(const HashMap<std::string, float>& map) {
  return WeightedSum(map);
}

double HeroAttHelper::GetAttByPercentage(const AttMap& baseMap, const std::string& key, double value) {
  return baseMap.ContainsKey(key) ? baseMap.At(key) * value : 0;
}

AttMap HeroAttHelper::GetSpAtt(const AttMap& baseMap, std::span<const AttData> list) {
  AttMap sums;
  for (const AttData& entry : list) {
    const std::string key = CUtils::ReplaceAll(entry.name, "PER", "");
    // A name that the replacement leaves unchanged is a flat bonus. "ATKPER" with 0.1 on a base
    // ATK of 200 adds 20 to "ATK"; without a base ATK it adds 0.
    AddTo(sums, key, key == entry.name ? entry.value : GetAttByPercentage(baseMap, key, entry.value));
  }
  return sums;
}

AttMap HeroAttHelper::GetArifactAtt(const AttMap& baseMap, std::span<const AttData> list) {
  AttMap sums;
  for (const AttData& entry : list) {
    const double* base = entry.isRatio == 1 ? baseMap.Find(entry.name) : nullptr;
    // A share of 500 on a base of 200 adds 10. A ratio whose name the base map lacks is added as a
    // flat value.
    AddTo(sums, entry.name, base ? entry.value / 10000 * *base : entry.value);
  }
  return sums;
}

AttMap HeroAttHelper::GetEquipAttTotal(const AttMap& baseMap, std::span<const std::vector<AttData>> lists) {
  AttMap sums;
  // Each list takes its shares of the same base map, so they add up and do not compound: 0.1 in
  // two lists is 0.2 of the base.
  for (const std::vector<AttData>& list : lists) AddTo(sums, GetEquipAtt(baseMap, list));
  return sums;
}

AttMap HeroAttHelper::GetEquipAttTotal(std::span<const AttMap> maps) {
  AttMap sums;
  for (const AttMap& map : maps) AddTo(sums, map);
  return sums;
}

}  // namespace QuarnCore::Client::Battles
