/*
 * Describes the fields of Config to the reflection system, with a label and a group name for each.
 * The defaults are not here but in the member initializers of the struct, and nothing in this
 * description checks a range or the order of paired limits, so whoever edits the values has to
 * keep them consistent.
 */
#include "zone/data/settings/config.h"

#include "io/serializable.h"
#include "reflection/desc_attributes.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE(Config) {
  d.Class("QuarnCore.GameData.Zone.Config", Base<Object>, IO::MessageTypeAttribute(0x4000), Mark::Data);
  QUARN_FIELD(SYSTEM_FPS, DescAttribute("系统帧率（服务端）", "系统"));
  QUARN_FIELD(GLOBAL_GRAVITY, DescAttribute("全局重力", "全局"));
  QUARN_FIELD(GLOBAL_MOVE_IMPACT_DEPTH, DescAttribute("全局挤开移动最大递归深度", "全局"));
  // The two ranges work as a pair: at the defaults an error of 1 is tolerated and one of 21 snaps
  // the position at once. The minimum has to stay below the maximum.
  QUARN_FIELD(CLIENT_UNIT_MOVE_MODIFY_MIN_RANGE, DescAttribute("在此范围内，可允许误差", "客户端"));
  QUARN_FIELD(CLIENT_UNIT_MOVE_MODIFY_MAX_RANGE, DescAttribute("超出此同步范围，立即将坐标修正", "客户端"));
  // The gap between entering and leaving prevents flicker at the edge. At the defaults of 20 and
  // 25, a unit at distance 22 stays in view if it was seen before, but does not newly enter.
  QUARN_FIELD(CLIENT_SYNC_UNIT_MIN_RANGE, DescAttribute("单位进视野范围", "AOI"));
  QUARN_FIELD(CLIENT_SYNC_UNIT_MAX_RANGE, DescAttribute("单位出视野范围", "AOI"));
  QUARN_FIELD(OBJECT_MOVE_TO_MIN_STEP_SEC, DescAttribute("单位移动最慢速度(低于最慢速度表示不能移动)", "移动"));
  QUARN_FIELD(OBJECT_ATTACK_RANGE_INCLUDE_BODYSIZE, DescAttribute("单位攻击范围是否包含身体半径", "战斗"));
  // This angle is in degrees, whereas UNIT_TURN_SPEED_SEC below is in radians per second, where
  // the default 3.14 is about half a turn each second.
  QUARN_FIELD(OBJECT_MOVE_BLOCK_ELASTIC_ANGLE, DescAttribute("单位被单位阻挡，多少角度开始挤开（角度）", "移动"));
  QUARN_FIELD(OBJECT_NONE_TOUCH, DescAttribute("单位间无碰撞总开关", "战斗"));
  QUARN_FIELD(PLAYER_NONE_TOUCH, DescAttribute("玩家无碰撞", "战斗"));
  // The three distances must rise in this order. At 2, 5 and 15, a pet at distance 3 does not
  // start to follow, but one already following keeps going; at 16 it is moved straight to its
  // master.
  QUARN_FIELD(PET_FOLLOW_DISTANCE_MIN, DescAttribute("宠物跟随距离（靠近主人多少停止）", "战斗"));
  QUARN_FIELD(PET_FOLLOW_DISTANCE_MAX, DescAttribute("宠物跟随距离（离主人多远时跟随）", "战斗"));
  QUARN_FIELD(PET_FOLLOW_DISTANCE_LIMIT, DescAttribute("宠物强制跟随距离（距离太远，直接瞬移到主人）", "战斗"));
  QUARN_FIELD(UNIT_TURN_SPEED_SEC, DescAttribute("单位默认转身速度（弧度/秒）", "战斗"));
  QUARN_FIELD(UNIT_CAN_WHIPLASH_BODY, OnlyKeptAttribute(), DescAttribute("单位允许被鞭尸", "战斗"));
  QUARN_FIELD(OBJECT_DAMAGE_FLY_ZSPEED_SEC, DescAttribute("单位被击飞向上速度", "受击"));
  QUARN_FIELD(OBJECT_DAMAGE_FLY_SPEED_SEC, DescAttribute("单位被击飞速度(距离/秒)", "受击"));
  QUARN_FIELD(OBJECT_DAMAGE_FLY_SPEED_ADD, DescAttribute("单位被击飞加速度(距离/秒) => (速度=速度+加速度)", "受击"));
  QUARN_FIELD(OBJECT_DAMAGE_FLY_SPEED_ACC, DescAttribute("单位被击飞阻力(每秒递减速度百分比)", "受击"));
  QUARN_FIELD(OBJECT_DAMAGE_FLY_ARGS_FACTOR_PCT, OnlyKeptAttribute(),
              DescAttribute("单位被击飞各项参数浮动值百分比", "受击"));
  QUARN_FIELD(OBJECT_DAMAGE_TIME_MS, DescAttribute("单位受击时间(毫秒)", "受击"));
  QUARN_FIELD(UNIT_AI_INTERVAL_MS, OnlyKeptAttribute(), DescAttribute("单位AI更新时间(毫秒)，0表示每帧更新", "AI"));
  QUARN_FIELD(AI_FOLLOW_AND_ATTACK_HOLD_TIME_MS, DescAttribute("每隔一段时间检测一下是否要追(防止抖动)", "AI"));
  QUARN_FIELD(AI_FOLLOW_AND_ATTACK_ADJUST_ESCAPE_PCT, DescAttribute("尝试追击过程中，调整射击范围(逃离)的比率", "AI"));
  QUARN_FIELD(AI_VIEW_TRIGGER_CHECK_TIME_MS, DescAttribute("观察一定范围的触发器，固定时间固定检测周围变化", "AI"));
  QUARN_FIELD(AI_MOVE_AI_HOLD_TIME_MS, DescAttribute("移动过程中每次AI变化的停顿时间", "AI"));
  QUARN_FIELD(AI_NPC_CHECK_IN_GUARD_LIMIT_TIME_MS, DescAttribute("NPC每隔多长毫秒检测一次最大警戒距离", "AI"));
  // Percentages are on a scale of 100, so the default 25 means one time in four and 0.25 would be
  // a quarter of one percent.
  QUARN_FIELD(AI_NPC_ATTACK_IDLE_SCATTER_PCT,
              DescAttribute("NPC攻击间歇时，有多少几率检测旁边有人，并散开，防止堆积在一个点。（百分比）", "AI"));
  QUARN_FIELD(AI_FIND_PATH_STEP_LIMIT, DescAttribute("寻路步长限制", "AI"));
  QUARN_FIELD(AI_MOVE_NOWAY_HOLD_TIME_MS, DescAttribute("移动过程中走不动时等待时间", "AI"));
  QUARN_FIELD(AI_HATE_SYSTEM_CAPACITY_MS, DescAttribute("仇恨列表上限", "AI"));
  QUARN_FIELD(AI_HATE_SYSTEM_ENTER_VIEW_HATE_VALUE, DescAttribute("视野仇恨值", "AI"));
  // The default -1 switches the override off, and 0 and 1 do the same; 2 is the first whole size
  // that takes effect.
  QUARN_FIELD(SPACE_OVERRIDE_SPACE_DIV_SIZE, DescAttribute("覆盖场景空间分割尺寸（>1有效）", "空间"));
  QUARN_FIELD(SPACE_UPDATE_NEAR_PLAYER_RANGE, OnlyKeptAttribute(), DescAttribute("更新附近玩家距离", "空间"));
  QUARN_FIELD(SPACE_UPDATE_NEAR_PLAYER_INTERVAL, DescAttribute("更新附近玩家间隔", "空间"));
}

}  // namespace QuarnCore::GameData::Zone
