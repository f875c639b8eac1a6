/*
 * Describes a skill's action and the records nested in it for reading, writing and display. An
 * action carries a list of key frames, and a key frame may carry a status change with new flags
 * for the rest of the action; an attack shape can replace the skill's own area. Conditions between
 * fields are plain strings that name another field or a computed property, so a rename in the
 * header has to be repeated here by hand. The remaining code gives a key frame its game-specific
 * properties and builds short texts.
 */
#include "zone/data/templates/unit_action_data.h"

#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

// Chooses the end point of a charge or jump, which TargetOffset then shifts.
QUARN_DESCRIBE_ENUM(UnitActionData::TargetPosEnum) {
  d.Enum("QuarnCore.GameData.Zone.UnitActionData+TargetPosEnum");
  QUARN_VALUE(Body, DescAttribute("目标重合"));
  QUARN_VALUE(Face, DescAttribute("目标前面"));
}

QUARN_DESCRIBE_RECORD(UnitActionData) {
  using Self = UnitActionData;
  // The wire order is listed apart from the descriptions below and differs from them: TargetPos
  // and TargetOffset come after BodyBlockOnAttackRange in it. Moving a QUARN_FIELD line does not
  // touch that list, while reordering the list changes the layout that reader and writer must
  // share.
  d.Class("QuarnCore.GameData.Zone.UnitActionData", Base<FuncRecord>, IO::MessageTypeAttribute(0x4004),
          DescAttribute("单位动作"),
          IO::WireOrder(&Self::TotalTimeMS, &Self::ActionName, &Self::ActionEffectFileName, &Self::ActionLayer,
                        &Self::IsCycAction, &Self::IsCancelable, &Self::IsCancelableBySkill, &Self::IsNoneBlock,
                        &Self::IsNoneTouch, &Self::IsFaceToTarget, &Self::IsInvisible, &Self::IsControlMoveable,
                        &Self::IsControlFaceable, &Self::TurnSpeedSEC, &Self::OverrideAttackShape, &Self::KeyFrames,
                        &Self::BodyHit, &Self::BodyHitSize, &Self::BodyHitNextAction, &Self::IsMoveToTarget,
                        &Self::MoveToTargetSpeedSEC, &Self::IsJumpToTarget, &Self::JumpToTargetHeightZ,
                        &Self::BodyBlockOnAttackRange, &Self::TargetPos, &Self::TargetOffset, &Self::IsTrackToTarget,
                        &Self::TrackTimeMS, &Self::TrackMaxRange));
  QUARN_FIELD(TotalTimeMS, DescAttribute("总动作时间(毫秒)"));
  QUARN_FIELD(ActionName, DescAttribute("动作名字"));
  QUARN_FIELD(ActionEffectFileName, DescAttribute("动作对应的特效，通常用作刀光"), ResourceIDAttribute());
  QUARN_FIELD(ActionLayer, OnlyKeptAttribute(), DescAttribute("动作分层"));
  QUARN_FIELD(IsCycAction, OnlyKeptAttribute(), DescAttribute("动作是否循环"));
  QUARN_FIELD(IsCancelable, DescAttribute("移动可取消动作"));
  QUARN_FIELD(IsCancelableBySkill, DescAttribute("技能可取消动作"));
  QUARN_FIELD(IsNoneBlock, DescAttribute("是否进入霸体状态，不会被打断"));
  QUARN_FIELD(IsNoneTouch, DescAttribute("动作期间是否无碰撞"));
  QUARN_FIELD(IsFaceToTarget, DescAttribute("动作中是否面向目标"));
  QUARN_FIELD(IsInvisible, OnlyKeptAttribute(), DescAttribute("动作是否隐身"));
  QUARN_FIELD(IsControlMoveable, DescAttribute("动作中是否可以控制移动"));
  QUARN_FIELD(IsControlFaceable, DescAttribute("动作中可以控制转向"));
  // In radians, so 3.14 makes a half turn take about one second.
  QUARN_FIELD(TurnSpeedSEC, DescAttribute("转身速度（弧度/秒）"), DependOnPropertyAttribute("IsFaceToTarget", true));
  QUARN_FIELD(OverrideAttackShape, DescAttribute("攻击范围改变"));
  QUARN_FIELD(KeyFrames, DescAttribute("所有关键帧"));
  // Applies only to an action that neither charges nor jumps.
  QUARN_FIELD(BodyHit, DescAttribute("身体攻击判定"), DependOnPropertyAttribute("IsMoveToTarget", false),
              DependOnPropertyAttribute("IsJumpToTarget", false));
  // Tied to the computed IsBodyHit, not to BodyHit itself: once IsMoveToTarget or IsJumpToTarget
  // is set, the size no longer counts, even if a BodyHit record is still there.
  QUARN_FIELD(BodyHitSize, DescAttribute("身体攻击判定范围"), DependOnPropertyAttribute("IsBodyHit", true));
  QUARN_FIELD(BodyHitNextAction, DescAttribute("身体攻击后立即切换动作"), DependOnPropertyAttribute("IsBodyHit", true));
  QUARN_FIELD(IsMoveToTarget, DescAttribute("移动到目标"));
  QUARN_FIELD(MoveToTargetSpeedSEC, DescAttribute("移动到目标速度"), DependOnPropertyAttribute("IsMoveToTarget", true));
  QUARN_FIELD(TargetPos, DescAttribute("位移到目标位置"));
  QUARN_FIELD(TargetOffset, DescAttribute("位移到目标位偏移量"));
  // Gives way to IsMoveToTarget. The speed comes from distance and action time, not from
  // MoveToTargetSpeedSEC: a target 6 away with a TotalTimeMS of 500 asks for 12 per second.
  QUARN_FIELD(IsJumpToTarget, DescAttribute("移动到目标根据(距离/动作时间)来算速度，如果目标在原地，则原地跳跃。"),
              DependOnPropertyAttribute("IsMoveToTarget", false));
  QUARN_FIELD(JumpToTargetHeightZ, DescAttribute("跳跃高度"));
  QUARN_FIELD(BodyBlockOnAttackRange, DescAttribute("在攻击范围内，如果位移则挤开目标"));
  QUARN_FIELD(IsTrackToTarget, DescAttribute("是否自动冲向目标"));
  QUARN_FIELD(TrackTimeMS, DescAttribute("冲向目标时间(毫秒)"), DependOnPropertyAttribute("IsTrackToTarget", true));
  // Both ends of the range are included. With an AttackRange of 2 and 8 here, a target at distance
  // 5 is dashed to, but not one at 1 or 9.
  QUARN_FIELD(TrackMaxRange, DescAttribute("冲向目标距离上限,与目标距离在[AttackRange,TrackMaxRange]范围时冲向目标"));
  // Registered under this string because the conditions of BodyHitSize and BodyHitNextAction refer
  // to it. It is computed from three fields, so it has no place in the wire order.
  d.Property("IsBodyHit", &Self::IsBodyHit);
}

QUARN_DESCRIBE_RECORD(UnitActionData::KeyFrame) {
  d.Class("QuarnCore.GameData.Zone.UnitActionData+KeyFrame", Base<BaseKeyFrame>, IO::MessageTypeAttribute(0x4104),
          DescAttribute("动作关键帧数据"));
  QUARN_FIELD(Spell, DescAttribute("关键帧产生的法术或远程道具单位模板ID"));
  QUARN_FIELD(Effect, DescAttribute("当前关键帧特效ID"));
  QUARN_FIELD(Attack, DescAttribute("攻击属性ID"));
  QUARN_FIELD(SelfBuff, DescAttribute("对自己产生BUFF"));
  QUARN_FIELD(SelfAura, DescAttribute("开启光环"));
  QUARN_FIELD(Move, DescAttribute("此动作关键帧产生的位移"));
  QUARN_FIELD(Blink, DescAttribute("闪现位移"));
  QUARN_FIELD(ChangeStatus, DescAttribute("动作状态改变"));
  // The constructor has already put the factory's object here, so the concrete class is the game's
  // choice.
  QUARN_FIELD(Properties, DescAttribute("扩展属性"), IO::WireAs::InPlace());
  QUARN_FIELD(ChangeTarget, DescAttribute("改变目标"));
}

QUARN_DESCRIBE_RECORD(UnitActionData::StatusChange) {
  // The flags are plain booleans that start as false. A flag left alone therefore reads as off;
  // the record cannot say "keep the action's value".
  d.Class("QuarnCore.GameData.Zone.UnitActionData+StatusChange", Base<FuncRecord>, IO::MessageTypeAttribute(0x4107),
          DescAttribute("动作关键帧数据"));
  QUARN_FIELD(IsCancelable, DescAttribute("移动可取消动作"));
  QUARN_FIELD(IsCancelableBySkill, DescAttribute("技能可取消动作"));
  QUARN_FIELD(IsNoneBlock, DescAttribute("是否进入霸体状态，不会被打断"));
  QUARN_FIELD(IsNoneTouch, DescAttribute("动作期间是否无碰撞"));
  QUARN_FIELD(IsFaceToTarget, DescAttribute("动作中是否面向目标"));
  // Unlike the flag of the same name on the action, this one is not marked as only kept.
  QUARN_FIELD(IsInvisible, DescAttribute("动作是否隐身"));
  QUARN_FIELD(IsControlMoveable, DescAttribute("动作中是否可以控制移动"));
  QUARN_FIELD(IsControlFaceable, DescAttribute("动作中可以控制转向"));
}

QUARN_DESCRIBE_ENUM(UnitActionData::AttackShape::Shape) {
  // The numbers stand in the header and have gaps, such as 6 for Circle and 12 for RectStrip, so a
  // position in this list says nothing about a value.
  d.Enum("QuarnCore.GameData.Zone.UnitActionData+AttackShape+Shape");
  QUARN_VALUE(Single, DescAttribute("单体"));
  QUARN_VALUE(Round, DescAttribute("圆形"));
  QUARN_VALUE(Fan, DescAttribute("扇形"));
  QUARN_VALUE(Strip, DescAttribute("胶囊条状"));
  QUARN_VALUE(StripRay, DescAttribute("胶囊射线（以原点出去）"));
  QUARN_VALUE(StripRayTouchEnd, DescAttribute("胶囊射线，接触到最近"));
  QUARN_VALUE(Circle, DescAttribute("圆环，中间是空的"));
  QUARN_VALUE(RectStrip, DescAttribute("方形条状"));
  QUARN_VALUE(RectStripRay, DescAttribute("方形射线（以原点出去）"));
  QUARN_VALUE(WideStrip, DescAttribute("横向胶囊条状"));
}

QUARN_DESCRIBE_RECORD(UnitActionData::AttackShape) {
  using Self = UnitActionData::AttackShape;
  d.Class("QuarnCore.GameData.Zone.UnitActionData+AttackShape", Base<FuncRecord>, IO::MessageTypeAttribute(0x4108),
          DescAttribute("动作攻击范围"));
  QUARN_FIELD(AShape, DescAttribute("攻击范围类型"));
  QUARN_FIELD(AttackRange, DescAttribute("半径（Round, Fan, Circle）长度(Strip, StripRay，StripRayTouchEnd, RectStrip, "
                                         "RectStripRay, LineToTarget, WideStrip)"));
  QUARN_FIELD(AttackAngle, DescAttribute("角度（Fan）"), DependOnPropertyAttribute("IsShapeFan", true));
  QUARN_FIELD(StripWide,
              DescAttribute(
                  "宽度，粗度(Strip, StripRay，StripRayTouchEnd，RectStrip, RectStripRay, WideStrip)，环粗度(Circle)"),
              DependOnPropertyAttribute("IsShapeStrip", true));
  QUARN_FIELD(OffsetRadius, DescAttribute("初始点偏移"));
  d.Property("IsSingle", &Self::IsSingle);
  d.Property("IsShapeFan", &Self::IsShapeFan);
  // Lets the condition on StripWide cover seven shapes with one name.
  d.Property("IsShapeStrip", &Self::IsShapeStrip);
}

QUARN_DESCRIBE_RECORD(UnitActionData::ThrowTarget) {
  // Has no fields of its own; the type alone is the information.
  d.Class("QuarnCore.GameData.Zone.UnitActionData+ThrowTarget", Base<FuncRecord>, IO::MessageTypeAttribute(0x4109),
          DescAttribute("动作攻击范围"));
}

std::string UnitActionData::ToString() const {
  return FormatText("动作: {0} ({1}(毫秒))", ActionName, TotalTimeMS);
}

// Asks the factory for new properties for each key frame, so the game's factory must be in place
// before the first key frame is constructed, also when loading data.
UnitActionData::KeyFrame::KeyFrame() : Properties(ZoneDataFactory::Factory().CreateSkillProperties()) {}

// Each flag that is set adds its label and a comma, the last one included. IsCancelable with
// IsNoneBlock gives "移动可取消,霸体,", and no flag at all gives an empty text.
std::string UnitActionData::StatusChange::ToString() const {
  std::string text;
  if (IsCancelable) text += "移动可取消,";
  if (IsCancelableBySkill) text += "技能可取消,";
  if (IsNoneBlock) text += "霸体,";
  if (IsNoneTouch) text += "无碰撞,";
  if (IsFaceToTarget) text += "面向目标,";
  if (IsInvisible) text += "隐身,";
  if (IsControlMoveable) text += "可控制移动,";
  if (IsControlFaceable) text += "可控制转向,";
  return text;
}

// True for the shapes that have a width. Circle belongs here too, since its StripWide is the
// thickness of the ring; Single, Round and Fan do not.
bool UnitActionData::AttackShape::IsShapeStrip() const {
  using enum Shape;
  return IsOneOf(AShape, {Strip, StripRay, StripRayTouchEnd, Circle, RectStrip, RectStripRay, WideStrip});
}

// Shows only the kind of shape, so two areas that differ just in range or width give the same
// text.
std::string UnitActionData::AttackShape::ToString() const {
  return "重定向攻击范围:" + MemberName(AShape);
}

}  // namespace QuarnCore::GameData::Zone
