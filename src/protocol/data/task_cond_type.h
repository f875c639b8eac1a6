/*
 * Names the task conditions as strings and declares a lookup that passes such a name to a
 * callback. The strings are inline statics, so the whole program shares one copy of each and an
 * assignment is seen everywhere. Nothing synchronizes them, so a rename has to be finished before
 * other threads read them.
 */
#pragma once

#include <functional>
#include <string>

#include "reflection/any.h"

namespace Tabrine::Core::Data {

// The names of the kinds of task condition. They are variables: a game may rename a condition.
struct TaskCondType {
  inline static std::string TASK_CONDTYPE_DEFAULT;
  // The text differs from the identifier: this is "ChallengeLeader", while "PassDungeon" belongs
  // to TASK_CONDTYPE_FINISH_DUNGEON. Use the variable instead of deriving the text from its name.
  inline static std::string TASK_CONDTYPE_CHALLENGE_DUNGEON = "ChallengeLeader";
  // Easily confused with TASK_CONDTYPE_UPGRADE_HERO, whose text is "UpgradeHero" without "Level".
  inline static std::string TASK_CONDTYPE_UPLEVEL_HERO = "UpgradeHeroLevel";
  // Distinct from TASK_CONDTYPE_HUNG_UP_REWARD, whose text lacks the "Times" ending.
  inline static std::string TASK_CONDTYPE_HUNG_UP_TIMES = "HungUpRewardTimes";
  inline static std::string TASK_CONDTYPE_STRENGTHEN_EQUIP = "StrengthEquip";
  // TASK_SEND_FRIEND_REWARD_NUM has the same text with "Num" added, so comparisons must use the
  // whole string, not a prefix.
  inline static std::string TASK_CONDTYPE_SEND_FRIENDSHIP = "SendFriendReward";
  inline static std::string TASK_CONDTYPE_QUICK_HANGUP = "QuickHungUpReward";
  inline static std::string TASK_CONDTYPE_RECRUIT_HERO = "RecruitHero";
  // This text is the beginning of the next one, "ClimbTowerTimes"; a prefix test would match both.
  inline static std::string TASK_CONDTYPE_CLIMB_TOWER = "ClimbTower";
  inline static std::string TASK_CONDTYPE_CLIMB_TOWER_TIMES = "ClimbTowerTimes";
  inline static std::string TASK_CONDTYPE_UNION_HUNTING = "UnionHunting";
  inline static std::string TASK_CONDTYPE_CHALLENGE_ARENA = "ChallengeArena";
  inline static std::string TASK_CONDTYPE_ACCEPT_OFFER = "AcceptBounty";
  inline static std::string TASK_CONDTYPE_UPGRADE_HERO = "UpgradeHero";
  inline static std::string TASK_CONDTYPE_SHOP_SHOPPING = "Shopping";
  inline static std::string TASK_CONDTYPE_CHALLENGE_MAZE = "ChallengeMaze";
  inline static std::string TASK_CONDTYPE_PASS_MAZE = "PassMaze";
  inline static std::string TASK_CONDTYPE_FINISH_DUNGEON = "PassDungeon";
  inline static std::string TASK_CONDTYPE_FINISH_CHAPTER = "PassChapter";
  inline static std::string TASK_CONDTYPE_GAIN_HERO = "GainHero";
  inline static std::string TASK_CONDTYPE_CRYSTAL_LEVEL_TO = "CrystalUpgradeLevel";
  inline static std::string TASK_CONDTYPE_BIND_MOBILE = "BindMobile";
  inline static std::string TASK_CONDTYPE_JOIN_UNION = "JoinUnion";
  inline static std::string TASK_CONDTYPE_TEAM_LEVEL_TO = "TeamUpgradeLevel";
  inline static std::string TASK_CONDTYPE_HUNG_UP_REWARD = "HungUpReward";
  inline static std::string TASK_CONDTYPE_OPEN_HERO_SLOT = "CrystalOpenSlot";
  inline static std::string TASK_CONDTYPE_ADD_ARENA_SCORE = "GainArenaScore";
  // From here through TASK_TOP_ARENA_GUESS the identifiers leave out CONDTYPE, but they are
  // condition names like the rest.
  inline static std::string TASK_GAIN_SPECIFIC_HERO = "GainSpecificHero";
  inline static std::string TASK_LEND_MERCENARIES = "LendMercenaries";
  inline static std::string TASK_TOTAL_LOGIN = "TotalLogin";
  inline static std::string TASK_SEND_FRIEND_REWARD_NUM = "SendFriendRewardNum";
  inline static std::string TASK_TOTAL_POWER = "TotalPower";
  inline static std::string TASK_TOP_ARENA_GUESS = "TopArenaGuess";
  inline static std::string TASK_CONDTYPE_ADD_EQUIP = "AddEquip";
  inline static std::string TASK_CONDTYPE_ARTIFACT_LEVEL_TO = "ArtifactUpgradeLevel";
  inline static std::string TASK_CONDTYPE_COPY_PROGRESS = "CopyProgress";
  // Extends the text of TASK_CONDTYPE_UPLEVEL_HERO by "Count"; the two are separate conditions.
  inline static std::string TASK_CONDTYPE_UPLEVEL_HERO_COUNT = "UpgradeHeroLevelCount";
  inline static std::string TASK_CONDTYPE_JOIN_COMMUNITY = "JoinCommunity";
  inline static std::string TASK_CONDTYPE_CHALLENGE_MULTI_TOWER = "ChallengeMultiTower";
  inline static std::string TASK_CONDTYPE_FIGHT_COUNT = "FightOfCount";
  inline static std::string TASK_CONDTYPE_FIGHT_RACES = "FightOfRaces";
  inline static std::string TASK_CONDTYPE_EXIST_AFTER_FIGHT = "ExistAfterFight";
  inline static std::string TASK_CONDTYPE_FIGHT_CAUSE_DAMAGE = "FightCauseDamage";
  inline static std::string TASK_CONDTYPE_SUMMON = "Summon";
  inline static std::string TASK_CONDTYPE_COST_DIAMOND = "CostDiamond";
  inline static std::string TASK_CONDTYPE_FIGHT_USE_HERO = "FightUseHero";

  // What `getcb` gives for the condition.
  static QuarnCore::Any GetTaskByCondType(const std::string& condType,
                                          const std::function<QuarnCore::Any(const std::string&)>& getcb);
};

}  // namespace Tabrine::Core::Data
