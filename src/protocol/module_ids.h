/*
 * Lays out the starting numbers from which the protocol and data classes count their type ids, and
 * the two states of a module. The space up to the next start in either class limits how far a
 * block can grow. Moving a start shifts the id of every class counted from it, so both ends of a
 * connection must agree on these values.
 */
#pragma once

#include <cstdint>

// The plan of type ids: a module takes a block that begins at its constant, and its classes count up from there, a
// response taking the id after its request's. The two classes share one number space.

namespace Tabrine::Core::Protocol {

// A class of the same name exists in the Data namespace, so code that sees both must qualify it.
// The deleted constructor leaves it as a mere holder of constants.
struct Constants {
  Constants() = delete;
  // The connection block has 0x1000, or 4096, ids before the session block begins.
  static constexpr int32_t CONNECT_START = 0x32000;
  static constexpr int32_t SESSION_START = 0x33000;
  // Most logic blocks from here on are 0x100 apart, which leaves room for 256 ids, or 128 pairs of
  // request and response.
  static constexpr int32_t LOGIC_COMMON_START = 0x35000;
  static constexpr int32_t LOGIC_PACKAGE_START = 0x35100;
  static constexpr int32_t LOGIC_FIGHT_START = 0x35200;
  // This block is much smaller than its neighbours: the hero block begins 0x10 later, so it has 16
  // ids, enough for eight request and response pairs.
  static constexpr int32_t LOGIC_ROLE_START = 0x35300;
  // Ends where the activity block starts, which leaves 0xF0, or 240, ids.
  static constexpr int32_t LOGIC_HERO_START = 0x35310;
  static constexpr int32_t LOGIC_ACTIVITY_START = 0x35400;
  static constexpr int32_t LOGIC_TASK_START = 0x35500;
  static constexpr int32_t LOGIC_TOWER_START = 0x35600;
  static constexpr int32_t LOGIC_FORMATION_START = 0x35700;
  static constexpr int32_t LOGIC_SHOP_START = 0x35800;
  // The next start is 0x36000, not 0x35A00: the steps count in decimal-looking digits, so the
  // numbers from 0x35A00 to 0x35FFF begin no block.
  static constexpr int32_t LOGIC_GUILD_START = 0x35900;
  static constexpr int32_t LOGIC_LLLUSTRATED_BOOK_START = 0x36000;
  static constexpr int32_t LOGIC_HISTORICAL_ARCHIVES_START = 0x36100;
  static constexpr int32_t LOGIC_EQUIP_START = 0x36200;
  static constexpr int32_t LOGIC_COPY_START = 0x36300;
  static constexpr int32_t LOGIC_ARTIFACT_START = 0x36400;
  static constexpr int32_t LOGIC_PAY_START = 0x36500;
  static constexpr int32_t LOGIC_SUMMON_START = 0x37000;
  static constexpr int32_t LOGIC_CRYSTAL_START = 0x37100;
  static constexpr int32_t LOGIC_GUILD_HUNTER_START = 0x37200;
  static constexpr int32_t LOGIC_MAIL_START = 0x37300;
  static constexpr int32_t LOGIC_BOUNTY_START = 0x37400;
  static constexpr int32_t LOGIC_LIFE_TREE_START = 0x37500;
  static constexpr int32_t LOGIC_ATLANTIS_ACTIVITY__START = 0x37600;
  static constexpr int32_t LOGIC_GUILD_SECRETCAVE_START = 0x37700;
  static constexpr int32_t LOGIC_RED_DOT_START = 0x37800;
  static constexpr int32_t LOGIC_MAZE_START = 0x37900;
  static constexpr int32_t LOGIC_FRIEND_START = 0x38000;
  static constexpr int32_t LOGIC_TIMEREWARD_START = 0x38100;
  static constexpr int32_t LOGIC_WORLD_MAP_START = 0x38200;
  static constexpr int32_t LOGIC_CHAT_START = 0x38300;
  static constexpr int32_t LOGIC_HOT_START = 0x38400;
  // A name without START still marks a beginning on the same grid, as do several of the later
  // ones.
  static constexpr int32_t LOGIC_LOGIN_POPUP = 0x38500;
  static constexpr int32_t LOGIC_ARENA_START = 0x39000;
  static constexpr int32_t LOGIC_MARKET_START = 0x40000;
  static constexpr int32_t LOGIC_ADS_START = 0x40100;
  // The next start in this class is 0x50000, but Data::Constants places ADMIN_DATA at 0x40300, so
  // 256 ids are free here.
  static constexpr int32_t LOGIC_TIME_LIMITED_ACTIVITY_START = 0x40200;
  static constexpr int32_t LOGIC_HONOUR_RANK = 0x50000;
  static constexpr int32_t LOGIC_ROLE_LEVEL = 0x50100;
  static constexpr int32_t LOGIC_CHECK_ROLE_INFO = 0x50200;
  static constexpr int32_t LOGIC_CDK = 0x50300;
  static constexpr int32_t LOGIC_ROLE_INFOMATION = 0x50400;
  static constexpr int32_t LOGIC_LOGIN_SIGN = 0x50500;
  static constexpr int32_t LOGIC_NEWER_GUIDE = 0x50600;
  static constexpr int32_t LOGIC_VOID_GUEST_START = 0x50700;
  static constexpr int32_t LOGIC_HERO_WAY_START = 0x50800;
  static constexpr int32_t LOGIC_STAGE_RANK_START = 0x50900;
  static constexpr int32_t LOGIC_FEEDBACK_START = 0x51000;
  static constexpr int32_t LOGIC_WISH_SUMMON_ACTIVITY_START = 0x52000;
  static constexpr int32_t LOGIC_LACK_OF_RESOURCE_STRAT = 0x53000;
  static constexpr int32_t LOGIC_NEW_GUILD_BOSS = 0x54000;
  static constexpr int32_t LOGIC_ACCUMULATIVE_LOGIN_DAYS = 0x55000;
};

// The two states of a game module.
struct MODULESTATUS {
  // Zero means closed, so a zero-initialized status reads as closed.
  static constexpr int32_t STATUS_CLOSE = 0;
  static constexpr int32_t STATUS_OPEN = 1;
};

}  // namespace Tabrine::Core::Protocol

namespace Tabrine::Core::Data {

struct Constants {
  Constants() = delete;
  static constexpr int32_t ROLE_START = 0x22000;
  static constexpr int32_t ITEM_START = 0x22100;
  static constexpr int32_t MAIL_START = 0x22200;
  static constexpr int32_t TASK_START = 0x22300;
  static constexpr int32_t TEAM_START = 0x22400;
  // Only 0x80, or 128, ids fit here before GUILD_CORRELATION_START, which has another 128 before
  // the shop block.
  static constexpr int32_t GUILD_START = 0x22500;
  static constexpr int32_t GUILD_CORRELATION_START = 0x22580;
  static constexpr int32_t SHOP_START = 0x22600;
  static constexpr int32_t FRIEND_START = 0x22700;
  static constexpr int32_t RANK_DATA = 0x22800;
  static constexpr int32_t FIGHT_DATA = 0x22900;
  static constexpr int32_t HISTORICAL_ARCHIVES_DATA = 0x23000;
  static constexpr int32_t CHECK_ROLE_INFO = 0x23100;
  // The following start skips 0x23300, so this block has 512 ids before it.
  static constexpr int32_t LIFE_TREE_START = 0x23200;
  static constexpr int32_t HONOUR_RANK_DATA = 0x23400;
  static constexpr int32_t PAY_DATA = 0x23500;
  static constexpr int32_t ATLANTIS_ACTIVITY = 0x23600;
  static constexpr int32_t COPY_START = 0x23700;
  static constexpr int32_t ARENA_DATA = 0x23800;
  static constexpr int32_t MARKET_START = 0x23900;
  static constexpr int32_t CHAT_START = 0x24000;
  static constexpr int32_t VOID_GUEST_START = 0x24100;
  static constexpr int32_t SUMMON_START = 0x25000;
  static constexpr int32_t HOT_START = 0x25100;
  static constexpr int32_t TIME_LIMITED_ACTIVITY_START = 0x26000;
  static constexpr int32_t POWER = 0x37900;
  // This start and the two after it lie in the 0x40000 range, directly behind blocks of
  // Protocol::Constants. Check both classes before adding a number there.
  static constexpr int32_t ADMIN_DATA = 0x40300;
  static constexpr int32_t DIG_DATA = 0x40400;
  static constexpr int32_t ACTIVITY_WISH_SUMMON_ACTIVITY = 0x40500;
};

}  // namespace Tabrine::Core::Data
