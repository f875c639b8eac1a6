/*
 * Registers the two ways to displace a unit, a push over time and an instant blink, and builds
 * their texts. In StartMove the upward speed alone decides between a push along the ground and a
 * knock-up, and with it which of the other fields apply.
 */
#include "zone/data/records/moves.h"

#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_RECORD(StartMove) {
  using Self = StartMove;
  d.Class("QuarnCore.GameData.Zone.StartMove", Base<ISNData>, IO::MessageTypeAttribute(0x400E),
          DescAttribute("移动距离"));
  QUARN_FIELD(SpeedSEC, DescAttribute("速度(距离/每秒)"));
  QUARN_FIELD(SpeedAdd, DescAttribute("加速度(距离/每秒)(最终速度=速度+加速度)"));
  QUARN_FIELD(SpeedAcc, DescAttribute("阻力(每秒递减速度百分比)"));
  QUARN_FIELD(ZSpeedSEC, DescAttribute("被击飞的向上速度(距离/每秒)"));
  // HasFly is true when ZSpeedSEC is not 0. A ZSpeedSEC of 8 makes this field count and KeepTimeMS
  // drop out, as landing ends the move; at 0 it is the reverse, and the push lasts KeepTimeMS.
  QUARN_FIELD(OverrideGravity, DescAttribute("重设重力（非0有效）"), DependOnPropertyAttribute("HasFly", true));
  QUARN_FIELD(Direction, DescAttribute("起始移动方向修正"));
  QUARN_FIELD(IsNoneTouch, DescAttribute("移动过程中是否忽略碰撞"));
  QUARN_FIELD(RotateSpeedSEC, DescAttribute("自身转动速度(距离/每秒)"));
  QUARN_FIELD(KeepTimeMS,
              DescAttribute("持续时间(毫秒)，如果是击飞此处无效，击飞时间按落地时间计算，运动时间不计算在DamageTime内"),
              DependOnPropertyAttribute("HasFly", false));
  QUARN_FIELD(ArgsFactor, OnlyKeptAttribute());
  // HasFly is computed from ZSpeedSEC and registered so that the conditions above can find it by
  // this name.
  d.Property("HasFly", &Self::HasFly);
}

// The first two values move relative to the unit itself; the other three need the target position
// or target unit of the skill.
QUARN_DESCRIBE_ENUM(BlinkMove::BlinkMoveType) {
  d.Enum("QuarnCore.GameData.Zone.BlinkMove+BlinkMoveType");
  QUARN_VALUE(MoveToForward, DescAttribute("向身前移动"));
  QUARN_VALUE(MoveToBackward, DescAttribute("向身后移动"));
  QUARN_VALUE(MoveToTargetPos, DescAttribute("向技能释放目标点移动"));
  QUARN_VALUE(MoveToTargetUnitFace, DescAttribute("向技能释放目标单位移动(面前)"));
  QUARN_VALUE(MoveToTargetUnitBack, DescAttribute("向技能释放目标单位移动(背后)"));
}

QUARN_DESCRIBE_RECORD(BlinkMove) {
  d.Class("QuarnCore.GameData.Zone.BlinkMove", Base<ISNData>, IO::MessageTypeAttribute(0x4016),
          DescAttribute("闪现移动"));
  QUARN_FIELD(Distance, DescAttribute("移动距离"));
  QUARN_FIELD(DirectionOffset, DescAttribute("角度偏移"));
  QUARN_FIELD(MType, DescAttribute("移动方式"));
  QUARN_FIELD(NoneTouchMap, DescAttribute("忽略地形"));
  QUARN_FIELD(NoneTouchObj, DescAttribute("忽略单位"));
  QUARN_FIELD(BeginEffect, DescAttribute("闪现起始点特效"));
  QUARN_FIELD(TargetEffect, DescAttribute("闪现目标点特效"));
}

std::string StartMove::ToString() const {
  return FormatText("移动速度:{0}(每秒) 持续:{1}(毫秒)", SpeedSEC, KeepTimeMS);
}

std::string BlinkMove::ToString() const {
  return "闪现移动";
}

}  // namespace QuarnCore::GameData::Zone
