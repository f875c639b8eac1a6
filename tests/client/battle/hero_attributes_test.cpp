/*
 * Checks how a hero's attributes and power are computed, first on plain maps and then through the
 * functions that Lua scripts call. The last case goes the other way and turns a script's formation
 * tables into client objects. The script cases need a StageWorld to run their Lua.
 */
#include <gtest/gtest.h>

#include "client/battle/heroes/hero_att_helper.h"
#include "client/battle/heroes/hero_att_helper_client.h"
#include "protocol/orm/hero.h"
#include "protocol/orm/inventory.h"
#include "support/client/stage_world.h"

namespace QuarnCore::Client::Battles {
namespace {

// ATK weighs 3.7 and CRIT 74: 370 + 7.4 = 377.4. SPEED has no weight, and the negative HP is left
// out, not subtracted.
TEST(HeroAttributes, OnlyWeightedValuesAboveZeroArePower) {
  EXPECT_DOUBLE_EQ(HeroAttHelper::HeroPower({{"ATK", 100}, {"CRIT", 0.1}, {"SPEED", 50}, {"HP", -9}}), 377.4);
}

TEST(HeroAttributes, BonusesAreSharesOfTheBaseWhereTheySaySo) {
  const AttMap base{{"ATK", 200}, {"HP", 1000}};
  // ATK gets 200 * 0.1 + 5 = 25. A share of DEF, which the base lacks, is 0.
  const AttMap special = HeroAttHelper::GetSpAtt(base, {{{1, "ATKPER", 0.1}, {2, "ATK", 5}, {3, "DEFPER", 0.1}}});
  EXPECT_EQ(special.At("ATK"), 25);
  EXPECT_EQ(special.At("DEF"), 0);
  // A last field of 1 marks ten-thousandths of the base: 1000 * 500 / 10000 = 50. With 0 the value
  // counts as it is, and so does DEF, for want of a base.
  const AttMap artifacts =
      HeroAttHelper::GetArifactAtt(base, {{{1, "HP", 500, 1}, {2, "ATK", 500, 0}, {3, "DEF", 500, 1}}});
  EXPECT_EQ(artifacts.At("HP"), 50);
  EXPECT_EQ(artifacts.At("ATK"), 500);
  EXPECT_EQ(artifacts.At("DEF"), 500);
}

TEST(HeroAttributes, AScriptGetsItsHeroBack) {
  Support::StageWorld world;
  // ATK is 2 * (10 * 1.5 + 4) = 38 for the power; an UpValue of 0 keeps DEF and HP out. The power
  // is 214.6 * 1.5 + 100 + 3 = 424.9. A missing field or a table of the wrong shape raises a Lua
  // error, hence the three false.
  world.Run(R"(
    local base = {HP = 1000}
    for _, key in ipairs {"ATK", "DEF", "HP"} do
      base[key .. "UpValue"], base[key .. "lvInit"], base[key .. "Ratio"], base[key .. "rankInit"] = 0, 10, 1.5, 4
    end
    base.ATKUpValue = 2
    local given = {configId = 7, uuid = "u", Model = "m", critInit = 1, baseinfo = base, PromotePower = 5000, BasePower = 3,
      spInfo = {{id = 1, name = "ATKPER", value = 0.5}}, equipAtt = {{id = 2, name = "HPPER", value = 0.5}},
      artifactAtt = {{id = 3, name = "ATK", value = 100, isRatio = 0}}}
    local hero = HeroAttHelperClient.GetBattleDataHero(given)
    note(hero.configId, hero.uuid, hero.Model, hero.Attrs.ATK, hero.Attrs.HP, ("%.1f"):format(hero.Attrs.POWER))
    base.HPRatio = nil
    note((pcall(HeroAttHelperClient.GetBattleDataHero, given)), (pcall(HeroAttHelperClient.GetAttDictionary, {1})),
         (pcall(HeroAttHelperClient.GetAttDictionary, {a = "1"})), HeroAttHelperClient.GetHeroesByArrangement().Count))");
  // The base is 38 ATK and 1 CRIT: 214.6, and half of that again. 500 HP add 100, the artifact nothing.
  EXPECT_EQ(world.TakeNotes(), "7 u m 100.0 500.0 424.9; false false false 0");
}

TEST(HeroAttributes, FormationsComeFromTheScripts) {
  Support::StageWorld world;
  // Before a script defines formationCtrl the result is an empty list, not an error.
  EXPECT_EQ(GenderFormationDataByType(4).Count(), 0);
  world.Run(R"(formationCtrl = {GetFormationDataByType = function(kind)
    return {{Name = kind, IsHot = true, Heroes = {
      {HeroId = 1, HeroUuid = "u", SlotId = 2, SkinId = 3, Quality = 4, Level = 5.0, IsTimeLimit = true}}}}
  end})");
  const auto formation = GenderFormationDataByType(4)[0];
  // The script returns the number it was given, which arrives as text; likewise the Level of 5.0
  // arrives as the integer 5.
  EXPECT_EQ(formation->Name, "4");
  const auto hero = (*formation->Heroes)[0];
  EXPECT_EQ(std::tuple(hero->HeroId, hero->SlotId, hero->SkinId, hero->Quality, hero->Level),
            std::tuple(1, 2, 3, 4, 5));
  EXPECT_TRUE(formation->IsHot && hero->IsTimeLimit && hero->HeroUuid == "u");
}

}  // namespace
}  // namespace QuarnCore::Client::Battles
