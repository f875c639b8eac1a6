/*
 * Describes five enums to the reflection layer. Each block gives an enum its dotted full name and
 * then lists its values, in three of the blocks with Chinese labels. The numbers themselves stand
 * in the headers, so a value added there needs its own line here to be described.
 */
#include "reflection/desc_attributes.h"
#include "zone/data/state/attack_kinds.h"
#include "zone/data/state/skill_active_state.h"
#include "zone/data/state/unit_action_status.h"
#include "zone/data/state/variables.h"

namespace QuarnCore::GameData::Data {

// ClientCustom carries the label of a great qinggong leap, which its name does not show; NA has no
// label.
QUARN_DESCRIBE_ENUM(UnitActionStatus) {
  d.Enum("QuarnCore.GameData.Data.UnitActionStatus");
  QUARN_VALUE(Pause, DescAttribute("暂停"));
  QUARN_VALUE(Idle, DescAttribute("休闲"));
  QUARN_VALUE(Move, DescAttribute("移动"));
  QUARN_VALUE(Skill, DescAttribute("技能"));
  QUARN_VALUE(Damage, DescAttribute("受伤"));
  QUARN_VALUE(Dead, DescAttribute("死亡"));
  QUARN_VALUE(Stun, DescAttribute("昏迷"));
  QUARN_VALUE(Pick, DescAttribute("拾取"));
  QUARN_VALUE(Chaos, DescAttribute("混乱"));
  QUARN_VALUE(Escape, DescAttribute("逃跑"));
  QUARN_VALUE(Ride, DescAttribute("骑乘"));
  QUARN_VALUE(Jump, DescAttribute("跳跃"));
  QUARN_VALUE(Spawn, DescAttribute("出生"));
  QUARN_VALUE(Rebirth, DescAttribute("复活"));
  QUARN_VALUE(ClientCustom, DescAttribute("大轻功"));
  QUARN_VALUE(NA);
}

// The labels tell close shapes apart: Strip and its rays are capsules, while the Rect ones have
// square ends. Round is a full circle, Circle a ring with an empty middle. Both Line shapes join
// two points, LineToTarget like a laser tower and LineToStart like a hook thrown out.
QUARN_DESCRIBE_ENUM(AttackShape) {
  d.Enum("QuarnCore.GameData.Data.AttackShape");
  QUARN_VALUE(Round, DescAttribute("圆形"));
  QUARN_VALUE(Fan, DescAttribute("扇形"));
  QUARN_VALUE(Strip, DescAttribute("胶囊条状"));
  QUARN_VALUE(StripRay, DescAttribute("胶囊射线（以原点出去）"));
  QUARN_VALUE(StripRayTouchEnd, DescAttribute("胶囊射线，接触到最近"));
  QUARN_VALUE(LineToTarget, DescAttribute("连线类型，比如激光塔持续造成伤害"));
  QUARN_VALUE(Circle, DescAttribute("圆环，中间是空的"));
  QUARN_VALUE(LineToStart, DescAttribute("连线类型，比如伸出去的钩子"));
  QUARN_VALUE(RectStrip, DescAttribute("方形条状"));
  QUARN_VALUE(RectStripRay, DescAttribute("方形射线（以原点出去）"));
  QUARN_VALUE(WideStrip, DescAttribute("横向胶囊条状"));
  QUARN_VALUE(Single, DescAttribute("单体"));
}

QUARN_DESCRIBE_ENUM(AttackReason) {
  d.Enum("QuarnCore.GameData.Data.AttackReason");
  QUARN_VALUE(Attack, DescAttribute("范围攻击或者技能攻击"));
  QUARN_VALUE(Look, DescAttribute("搜索范围内可攻击目标"));
  QUARN_VALUE(Damaged, DescAttribute("被攻击后反击"));
  QUARN_VALUE(MoveBlocked, DescAttribute("移动被阻挡后攻击"));
  QUARN_VALUE(Tracing, DescAttribute("检测仇恨目标"));
}

QUARN_DESCRIBE_ENUM(SkillActiveState) {
  d.Enum("QuarnCore.GameData.Data.SkillActiveState");
  QUARN_VALUE(Active);
  QUARN_VALUE(Deactive);
  QUARN_VALUE(DeactiveAndPause);
  QUARN_VALUE(Hide);
  QUARN_VALUE(ActiveAndHide);
}

QUARN_DESCRIBE_ENUM(QuestState) {
  d.Enum("QuarnCore.GameData.Data.QuestState");
  QUARN_VALUE(Uncharted);
  QUARN_VALUE(Accepted);
  // Spelt as the enumerator in variables.h is, so the two must change together.
  QUARN_VALUE(Commited);
}

}  // namespace QuarnCore::GameData::Data
