/*
 * Collects the text of the storage keys in one place as compile-time views of string literals,
 * next to one server id that can be assigned at run time. A key is finished by appending an id to
 * a beginning or by filling in a format. The texts are part of the stored data: once a text is
 * changed, records written under the old key are no longer found by the new one. Identifiers can
 * be renamed freely, the literals can't.
 */
#pragma once

#include <string>
#include <string_view>

namespace Tabrine::Core::ORM {

// The keys under which the server stores its records. Most are beginnings that an id follows; those with {0} and {1}
// are formats.
struct PersistenceConstants {
  // Nothing here is kept per object, so the type can't be constructed.
  PersistenceConstants() = delete;

  // Set by whoever runs a server.
  inline static std::string TYPE_SERVER_ID;

  // Account, server and role records.
  static constexpr std::string_view TYPE_ACCOUNT_DATA = "Account:";
  // The colon belongs to the text and separates it from the id. It also keeps "Account:" from
  // being a prefix of "AccountCount:", so a search by prefix tells them apart.
  static constexpr std::string_view TYPE_ACCOUNT_COUNT_DATA = "AccountCount:";
  static constexpr std::string_view TYPE_STOP_SERVER_DATA = "StopServer:";
  // With an id of 42 the key reads "Role:42". A search for "Role:" doesn't match "RoleExt:42",
  // because the colon comes earlier.
  static constexpr std::string_view TYPE_ROLE_DATA = "Role:";
  static constexpr std::string_view TYPE_ROLEEXT_DATA = "RoleExt:";
  static constexpr std::string_view TYPE_ROLE_ID_SNAP_DATA = "RoleIDSnap:";
  static constexpr std::string_view TYPE_ROLEHERO_DATA = "RoleHero:";
  static constexpr std::string_view TYPE_ROLEITEM_DATA = "RoleItem:";
  static constexpr std::string_view TYPE_ROLEDROP_DATA = "RoleDrop:";
  static constexpr std::string_view TYPE_ROLEEQUIP_DATA = "RoleEquip:";
  static constexpr std::string_view TYPE_ROLECOPY_DATA = "RoleCopy:";
  static constexpr std::string_view TYPE_FIGHT_RANDOM_DATA = "FightRandomData:";
  static constexpr std::string_view TYPE_ROLE_ACTIVITY_DATA = "RoleActivity:";
  // The text begins with "Role" though the identifier doesn't, as in the next two. Texts can't be
  // derived from identifiers.
  static constexpr std::string_view TYPE_TOWER_DATA = "RoleTower:";
  static constexpr std::string_view TYPE_TASK_DATA = "RoleTask:";
  // The colon separates this from "RoleFormationRecommend:", which TYPE_FORMATION_RECOMMEND_DATA
  // holds further down.
  static constexpr std::string_view TYPE_FORMATION_DATA = "RoleFormation:";
  static constexpr std::string_view TYPE_LLLUSTRATED_BOOK_DATA = "LllustratedBook:";
  static constexpr std::string_view TYPE_HISTORICAL_ARCHIVES_DATA = "HistoricalArchives:";
  static constexpr std::string_view TYPE_HISTORICAL_ENABLE_SELECT_DATA = "HistoricalEnableSelectHero:";
  static constexpr std::string_view TYPE_LIFE_TREE_DATA = "LifeTree:";
  static constexpr std::string_view TYPE_ATLANTIS_ACTIVITY_DATA = "AtlantisActivity:";
  static constexpr std::string_view TYPE_TIME_LIMITED_ACTIVITY_DATA = "TimeLimitedActivity:";
  // The literal stands on its own line for its length alone; it is still a single beginning with a
  // trailing colon.
  static constexpr std::string_view TYPE_BOSS_CHALLENGE_ACTIVITY_PUBLIC_SERVICE_DATA =
      "BossChallengeActivityPublicService:";
  static constexpr std::string_view TYPE_RED_DOT_DATA = "RedDot:";
  static constexpr std::string_view TYPE_SHOP_DATA = "ShopData:";
  static constexpr std::string_view TYPE_MARKET_DATA = "MarketData:";
  // This one has no trailing colon. Appending an id directly would run the two together.
  static constexpr std::string_view TYPE_ROLE_UUID_LIST = "RoleUuidList";
  static constexpr std::string_view TYPE_ROLE_SNAP = "RoleSnap:";
  static constexpr std::string_view TYPE_ROLEGUILD_DATA = "RoleGuild:";
  static constexpr std::string_view TYPE_ROLE_STRANGER_GROUP = "RoleStrangerGroup:";
  // The next key also starts with "WhiteList", so a prefix search must include the colon.
  static constexpr std::string_view TYPE_ACCOUNT_WHITE_LIST = "WhiteList:";
  static constexpr std::string_view TYPE_ACCOUNT_WHITE_LIST_ACCOUNT_DATA = "WhiteListAccountData:";

  // Rankings, guide, sign-in, codes and further role records.
  static constexpr std::string_view TYPE_RANK_HERO_QUALITY_DATA = "RankHeroQualityData";
  static constexpr std::string_view TYPE_RANK_PLAYER_DATA = "RankPlayerData:";
  // A short, general word without a colon or the "Rank" beginning of its neighbours; search for
  // the constant, not the text, when tracing its use.
  static constexpr std::string_view TYPE_RANK_PLAYERACHIEVE_DATA = "Achieve";
  // A format, not a beginning: {0} has to be replaced, so an argument of 3 gives
  // "RankSortedData:3". Appending to it would leave the braces in the key.
  static constexpr std::string_view TYPE_RANK_SORTED_DATA = "RankSortedData:{0}";
  // The text speaks of a fresh time, although the identifier says entire data. The following
  // constant holds "LastFreshTime", so take care not to swap the two.
  static constexpr std::string_view TYPE_RANK_ENTIRE_DATA = "RankFreshTime:";
  static constexpr std::string_view TYPE_RANK_FRESH_DATA = "LastFreshTime";
  static constexpr std::string_view TYPE_LOWEST_MARK_RANK = "RankLowestScore";
  static constexpr std::string_view TYPE_GUIDE_PROGRESS = "GuideProgress:";
  // The stored text is "SevenDaySign:", which shares no word but "Sign" with the identifier.
  static constexpr std::string_view TYPE_LOGINSIGN = "SevenDaySign:";
  static constexpr std::string_view TYPE_CDK_DATA = "CDKData:";
  static constexpr std::string_view TYPE_CRYSTAL_DATA = "Crystal:";
  static constexpr std::string_view TYPE_SUMMON_DATA = "RoleSummon:";
  static constexpr std::string_view TYPE_MAIL_DATA = "RoleMail:";
  // This and the token key below both start with "Account" but not with "Account:", so they stay
  // outside a prefix search for account records.
  static constexpr std::string_view TYPE_ACCOUNT_UUID_DATA = "AccountUuid:";
  static constexpr std::string_view TYPE_ACCOUNT_TOKEN = "AccountToken:";
  static constexpr std::string_view TYPE_MAZE_DATA = "RoleMaze:";
  static constexpr std::string_view TYPE_ROLE_BAG_HERO = "RoleBagHero:";
  static constexpr std::string_view TYPE_ROLE_BOUNTY = "RoleBounty:";
  static constexpr std::string_view TYPE_ROLE_CHAT_DATA = "RoleChat:";
  static constexpr std::string_view TYPE_ROLE_ADS = "RoleAds:";
  static constexpr std::string_view TYPE_ROLE_POPUP_DATA = "RolePopup:";

  // Flags, open time and guild.
  static constexpr std::string_view TYPE_FLAG_ROLE_DATA = "Flag:Role:";
  // The flag keys have two levels: the common "Flag:" and then the scope, which is Role, Guild or
  // Global. A search for "Flag:" covers all three scopes.
  static constexpr std::string_view TYPE_FLAG_GUILD_DATA = "Flag:Guild:";
  static constexpr std::string_view TYPE_FLAG_GLOBAL_DATA = "Flag:Global:";
  static constexpr std::string_view TYPE_LOGIC_OPEN_SERVER_TIME = "OpenServerTime:";
  // Several further keys begin with this text, such as "Guild:GuildHunter:". A prefix search for
  // guild records therefore finds those too and has to filter them out.
  static constexpr std::string_view TYPE_GUILD_DATA = "Guild:";
  static constexpr std::string_view TYPE_GUILDROLE_DATA = "GuildRole:";
  static constexpr std::string_view TYPE_GUILDLIST_DATA = "GuildList:";
  // The mapping keys for guild names and serials have no trailing colon and no placeholder, unlike
  // the player lookups further down, which end in one.
  static constexpr std::string_view TYPE_GUILDNAMETOID_DATA = "Mapping:GuildNameToId";
  static constexpr std::string_view TYPE_GUILDHUNTER_DATA = "Guild:GuildHunter:";
  static constexpr std::string_view TYPE_GUILDSERIALTOID_DATA = "Mapping:GuildSerialToId";
  static constexpr std::string_view TYPE_GUILD_GLOBALDATA = "GuildGlobal";
  static constexpr std::string_view TYPE_GUILD_ACTIVITY_SORT = "GuildActivitySort";
  // Differs from the next key in the last word alone, "Sort" against "Time", and from the previous
  // one by "7Day".
  static constexpr std::string_view TYPE_GUILD_7_DAY_ACTIVITY_SORT = "Guild7DayActivitySort";
  static constexpr std::string_view TYPE_GUILD_7_DAY_ACTIVITY_TIME = "Guild7DayActivityTime";
  static constexpr std::string_view TYPE_GUILDSECRETCAVE_DATA = "Guild:GuildSecretCave:";
  // {0} takes the layer, so layer 5 gives "Guild:GuildSecretCaveRank:Layer_5". The word "Rank"
  // before the colon separates it from the plain secret cave key above.
  static constexpr std::string_view TYPE_GUILDSECRETCAVERANK_DATA = "Guild:GuildSecretCaveRank:Layer_{0}";
  static constexpr std::string_view TYPE_GUILDWARRIORTREASURE_DATA = "Guild:GuildWarriorTreasure:";

  // Region players, player lookups and world channel.
  static constexpr std::string_view TYPE_REGION_PLAYER_DATA = "RegionPlayerData:";
  // The "Ext" in the middle keeps these records apart from "RegionPlayerData:", as it does for the
  // role keys.
  static constexpr std::string_view TYPE_REGION_PLAYER_EXT_DATA = "RegionPlayerExtData:";
  static constexpr std::string_view TYPE_PLAYER_INCRE_ID = "PlayerIncreId:";
  // This and the next key lead to the same kind of value, a uuid, from a name or from a number. A
  // name that changes needs its entry here changed as well.
  static constexpr std::string_view TYPE_PLAYER_NAME_TO_UUID_DATA = "PlayerNameToUuid:";
  static constexpr std::string_view TYPE_PLAYER_NUMBER_TO_UUID_DATA = "PlayerNumberToUuid:";
  static constexpr std::string_view TYPE_PLAYER_APPLY_LIST_DATA = "PlayerApplyList:";
  // Apply and lend are separate keys with a common beginning, so a prefix search has to go beyond
  // "PlayerTempHero".
  static constexpr std::string_view TYPE_PLAYER_TEMP_HERO_APPLY = "PlayerTempHeroApply:";
  static constexpr std::string_view TYPE_PLAYER_TEMP_HERO_LEND = "PlayerTempHeroLend:";
  static constexpr std::string_view TYPE_ACTIVITY_PLAYER_UUID = "ActivityPlayerUuid:";
  static constexpr std::string_view TYPE_PLAYER_HERO_DATA = "PlayerHeroData:";
  static constexpr std::string_view TYPE_PLAYER_MAZE_HELP_DATA = "PlayerMazeHelpData:";
  static constexpr std::string_view TYPE_PLAYER_TOWER_RECORD_DATA = "PlayerTowerRecordData:";
  static constexpr std::string_view TYPE_TOWER_RECORD_DATA = "TowerRecordData:";
  // The three world channel keys share their beginning and end in a colon; the rest of the text
  // decides which record is meant.
  static constexpr std::string_view TYPE_WORLD_CHANNEL_INCRE_ID = "WorldChannelIncreId:";
  static constexpr std::string_view TYPE_WORLD_CHANNEL_PLAYER_COUNT = "WorldChannelPlayerCount:";
  static constexpr std::string_view TYPE_WORLD_CHANNEL_PLAYER_UUID_LIST = "WorldChannelPlayerUuidList:";

  // Arena, history stages and expatriate heroes.
  static constexpr std::string_view TYPE_ARENA_MANAGER = "ArenaManagerData:";
  static constexpr std::string_view TYPE_ROLE_ARENA = "RoleArena:";
  // This key and the next have no trailing colon, unlike most arena keys around them.
  static constexpr std::string_view TYPE_ARENA_ROBOT_INIT = "ArenaRobotInit";
  static constexpr std::string_view TYPE_ARENA_VALOR_ID = "ArenaValorID";
  static constexpr std::string_view TYPE_ARENA_VALOR_DATA = "ArenaValorData:";
  // The text ends in "RoleDatas:", while the matching highend key ends in "RoleData:". The endings
  // must be kept exactly as written.
  static constexpr std::string_view TYPE_ARENA_VALOR_ROLE_DATA = "ArenaValorRoleDatas:";
  static constexpr std::string_view TYPE_ARENA_VALOR_RANK_LIST = "ArenaValorRankList:";
  static constexpr std::string_view TYPE_ARENA_HIGHEND_TIER = "ArenaHighendTier";
  static constexpr std::string_view TYPE_ARENA_HIGHEND_DATA = "ArenaHighendData:";
  static constexpr std::string_view TYPE_ARENA_HIGHEND_ROLE_DATA = "ArenaHighendRoleData:";
  // Tier and score have rank lists of their own, and the texts differ in that one word.
  static constexpr std::string_view TYPE_ARENA_HIGHEND_TIER_RANK_LIST = "ArenaHighendTierRankList:";
  static constexpr std::string_view TYPE_ARENA_HIGHEND_SCORE_RANK_LIST = "ArenaHighendScoreRankList:";
  static constexpr std::string_view TYPE_SERVER_ARENA_PINNACLE_DATA = "ServerArenaPinnacleData:";
  static constexpr std::string_view TYPE_SERVER_ARENA_PINNACLE_PREPARE_START_TIME =
      "ServerArenaPinnaclePrepareStartTime:";
  static constexpr std::string_view TYPE_ARENA_PINNACLE_ROLE_DATA = "ArenaPinnacleRoleData:";
  static constexpr std::string_view TYPE_ARENA_PINNACLE_REGION_DATA = "ArenaPinnacleRegionData:";
  static constexpr std::string_view TYPE_ARENA_PINNACLE_GLORY_RANK_LIST = "ArenaPinnacleGloryRankList:";
  static constexpr std::string_view TYPE_ARENA_PINNACLE_COMPETITION_RESULT_RANK_LIST =
      "ArenaPinnacleCompetitionResultRankList:";
  static constexpr std::string_view TYPE_ARENA_PINNACLE_QUIZ_DATA = "ArenaPinnacleQuizData:";
  // The origin time has no trailing colon, but the offset key after it does, so the two are not
  // completed in the same way.
  static constexpr std::string_view TYPE_ARENA_PUBLIC_ORIGIN_TIME = "ArenaPublicOriginTime";
  static constexpr std::string_view TYPE_ARENA_PINNACLE_TIME_OFFSET = "ArenaPinnacleTimeOffset:";
  static constexpr std::string_view TYPE_PUBLIC_HISTORY_STAGE = "PublicHistoryStage:";
  static constexpr std::string_view TYPE_CHAPTER_PROGRESS_DATA = "ChapterProgress:";
  // The one constant here without TYPE_ in front, so a search for that prefix misses it.
  static constexpr std::string_view EXPATRIATE_HERO_USAGE_DATA = "ExpatriateHeroUsageData:";

  // Battle history, maze, power, hot ranks, wish lists, switches, mutes, fight checks, stage ranks and later records.
  static constexpr std::string_view TYPE_BATTLE_HISTORY_RECORDS_DATA = "BattleHistoryRecordsData:";
  static constexpr std::string_view TYPE_MAZE_SYSTEM_INFO = "MazeSystemInfo:";
  static constexpr std::string_view TYPE_POWER_DATA = "Power:";
  static constexpr std::string_view TYPE_VOID_GUEST_DATA = "VoidGuestData:";
  static constexpr std::string_view TYPE_HOT_DATA = "HotData:";
  // The one format with two placeholders. With 2 and 1 it becomes "HotRank:HotType_2:RankType_1";
  // swapping the arguments gives another well-formed key, so the mistake would go unnoticed.
  static constexpr std::string_view TYPE_HOTRANK_DATA = "HotRank:HotType_{0}:RankType_{1}";
  static constexpr std::string_view TYPE_PUBLIC_ARTIFACT_DATA = "PublicArtifactData:";
  static constexpr std::string_view TYPE_WISH_LIST_RECOMMEND_DATA = "WishListRecommendData:";
  static constexpr std::string_view TYPE_WISH_LIST_HERO_DATA = "WishListHeroData:";
  static constexpr std::string_view TYPE_SWITCHPROTOCAL_DATA = "SwitchProtocal:";
  static constexpr std::string_view TYPE_MUTE_DATA = "MuteData:";
  // The texts of the three fight check keys are "FightSuccess:", "FightResultErr:" and
  // "FightDataErr:", without the "Check" and "IncreId" that their identifiers suggest.
  static constexpr std::string_view TYPE_FIGHT_CHECK_SUCCESS_INCRE_ID = "FightSuccess:";
  static constexpr std::string_view TYPE_FIGHT_CHECK_RESULT_INCRE_ID = "FightResultErr:";
  static constexpr std::string_view TYPE_FIGHT_CHECK_DARTA_INCRE_ID = "FightDataErr:";
  static constexpr std::string_view TYPE_HEROWAY_DATA = "HeroWay:";
  static constexpr std::string_view TYPE_STAGE_RANK_LIST = "StageRankList:";
  static constexpr std::string_view TYPE_STAGE_RANK_Info = "StageRankInfo:";
  static constexpr std::string_view TYPE_FEEDBACK_LIST = "Feedback:";
  static constexpr std::string_view TYPE_DIGDATA = "DigData:";
  // A different key from "ArenaPinnacleTimeOffset:" above, although that text ends with this one.
  // Matching by ending would confuse them.
  static constexpr std::string_view TYPE_TIME_OFFSET = "TimeOffset:";
  static constexpr std::string_view TYPE_WISH_SUMMON_ACTIVITY_DATA = "WishSummonActivity:";
  // The rank key is a format and needs {0} filled in, whereas the activity key before it and the
  // center service key after it are beginnings.
  static constexpr std::string_view TYPE_WISH_SUMMON_ACTIVITY_BOSS_CHALLENGE_RANK =
      "WishSummonActivityBossChallengeRank:{0}";
  static constexpr std::string_view TYPE_WISH_SUMMON_ACTIVITY_CENTER_SERVICE_DATA =
      "WishSummonActivityCenterServiceData:";
  static constexpr std::string_view TYPE_CHARGE_BY_TICKET_RECORD = "ChargeByTicket:";
  // Starts with "Role", while the record key after it starts with "Formation", so no common prefix
  // finds both.
  static constexpr std::string_view TYPE_FORMATION_RECOMMEND_DATA = "RoleFormationRecommend:";
  static constexpr std::string_view TYPE_FORMATION_RECOMMEND_RECORD = "FormationRecommendRecord:";
  static constexpr std::string_view TYPE_NEW_GUILD_BOSS_DATA = "NewGuildBoss:";
};

}  // namespace Tabrine::Core::ORM
