/*
 * Describes SkillTemplate and its two enums for reflection and messages, tests whether a target
 * suits a skill, and works out times. CastRelation::Fits turns the flags of a relation into a yes
 * or no for one CastTarget. The methods over ActionQueue walk the list on each call and store
 * nothing, so they follow later changes to it. They dereference the list and its actions without a
 * test, so neither may be null.
 */
#include "zone/data/templates/skill_template.h"

#include <algorithm>

#include "core/numbers/numbers.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_ENUM(SkillTemplate::CastTarget) {
  d.Enum("QuarnCore.GameData.Zone.SkillTemplate+CastTarget");
  QUARN_VALUE(Enemy, DescAttribute("敌人"));
  QUARN_VALUE(Alias, DescAttribute("友军"));
  QUARN_VALUE(Self, DescAttribute("自己"));
  QUARN_VALUE(PetForMaster, DescAttribute("宠物为主人"));
  QUARN_VALUE(EveryOne, DescAttribute("任何单位"));
  QUARN_VALUE(NA, DescAttribute("无类型"));
  QUARN_VALUE(AlliesExcludeSelf, DescAttribute("除自己之外友军"));
  QUARN_VALUE(AlliesIncludeSelf, DescAttribute("包括自己友军"));
  QUARN_VALUE(EveryOneExcludeSelf, DescAttribute("除自己之外所有"));
  QUARN_VALUE(Enemy_Monster, DescAttribute("敌对怪物"));
  QUARN_VALUE(Enemy_Player, DescAttribute("敌对玩家"));
  QUARN_VALUE(SummonUnit, DescAttribute("召唤单位"));
}

QUARN_DESCRIBE_ENUM(SkillTemplate::SelectRange) {
  d.Enum("QuarnCore.GameData.Zone.SkillTemplate+SelectRange");
  QUARN_VALUE(NA, DescAttribute("无"));
  QUARN_VALUE(Round, DescAttribute("圆形区域"));
  QUARN_VALUE(Line, DescAttribute("直线"));
  QUARN_VALUE(Rect, DescAttribute("矩形区域"));
  QUARN_VALUE(Fan, DescAttribute("扇形区域"));
}

QUARN_DESCRIBE_RECORD(SkillTemplate) {
  using Self = SkillTemplate;
  // This order is the message layout and differs from the list below, where CoolDownMS, for one,
  // comes third. ActionQueueTimeMS is absent because it is computed.
  d.Class("QuarnCore.GameData.Zone.SkillTemplate", Base<ITemplateData>, IO::MessageTypeAttribute(0x4003),
          DescAttribute("技能模板"),
          IO::WireOrder(&Self::ID, &Self::Name, &Self::IconName, &Self::ActionQueue, &Self::IsSingleAction,
                        &Self::SingleActionCoolDownMS, &Self::IsCoolDownWithAction, &Self::IsCounter,
                        &Self::ActionPriority, &Self::CoolDownMS, &Self::ActionSpeedRate, &Self::IsManuallyCancelable,
                        &Self::BodyScale, &Self::AttackRange, &Self::AttackAngle, &Self::AttackMustBeInRange,
                        &Self::AttackKeepRange, &Self::AttackFollowRange, &Self::AttackBodyTouchRange,
                        &Self::IsLaunchBody, &Self::ChantTimeMS, &Self::IsSelectRange, &Self::SelectRangeType,
                        &Self::SelectRangeSize, &Self::CostHP, &Self::CostMP, &Self::CostHP_Pct, &Self::CostMP_Pct,
                        &Self::ExpectTarget, IO::In(IO::WireAs::InPlace(), &Self::Properties)));
  QUARN_FIELD(ID, DescAttribute("ID"));
  QUARN_FIELD(Name, DescAttribute("技能名字"), LocalizationTextAttribute());
  // Counts only while IsCoolDownWithAction is false; otherwise, by that field's label, the time of
  // the action serves as the cooldown.
  QUARN_FIELD(CoolDownMS, DescAttribute("技能冷却时间(毫秒)"),
              DependOnPropertyAttribute("IsCoolDownWithAction", false));
  QUARN_FIELD(IconName, DescAttribute("技能图标"));
  QUARN_FIELD(ActionQueue, DescAttribute("攻击动作序列"));
  QUARN_FIELD(IsCoolDownWithAction, DescAttribute("以动作时间作为冷却时间"));
  QUARN_FIELD(IsCounter, DescAttribute("可以打断其他技能和受击状态，受身技能"));
  QUARN_FIELD(ActionPriority, DescAttribute("技能优先级，高优先级可打断低优先级"));
  QUARN_FIELD(ActionSpeedRate, DescAttribute("动作播放速率"));
  QUARN_FIELD(BodyScale, OnlyKeptAttribute(), DescAttribute("技能释放期间，模型缩放（仅客户端有效）"));
  QUARN_FIELD(IsManuallyCancelable, DescAttribute("技能释放期间，可手动撤销"));
  QUARN_FIELD(IsSingleAction, DescAttribute("每次释放只做一个动作，多段攻击"));
  QUARN_FIELD(SingleActionCoolDownMS, DescAttribute("多段攻击间隔有效时间"),
              DependOnPropertyAttribute("IsSingleAction", true));
  QUARN_FIELD(AttackRange, DescAttribute("攻击距离"));
  // In radians, so a half circle is about 3.14. The added note says that 0 makes it a
  // single-target attack.
  QUARN_FIELD(AttackAngle, DescAttribute("攻击角度范围（弧度）", "", true, "如果角度为0，则为单体攻击"));
  QUARN_FIELD(AttackBodyTouchRange, DescAttribute("攻击碰撞保持距离"));
  QUARN_FIELD(AttackMustBeInRange, DescAttribute("单体攻击，只在目标处于攻击范围才产生伤害"));
  QUARN_FIELD(AttackKeepRange, DescAttribute("保持攻击距离（NPC会保持一段距离再攻击）大于0启效"));
  // The label sets a rule for the data: this distance must be smaller than the skill's attack
  // range, and it takes effect only above 0.
  QUARN_FIELD(AttackFollowRange, DescAttribute("追踪状态单位开始攻击距离(必须小于技能攻击范围)，大于0起效"));
  QUARN_FIELD(IsLaunchBody, DescAttribute("法术是否从自己身上发出"));
  QUARN_FIELD(ChantTimeMS, DescAttribute("吟唱时间（毫秒）大于0启效"));
  QUARN_FIELD(ExpectTarget, DescAttribute("技能期望作用目标"));
  QUARN_FIELD(IsSelectRange, OnlyKeptAttribute(), DescAttribute("释放时是否选择方向"));
  QUARN_FIELD(SelectRangeType, OnlyKeptAttribute(), DescAttribute("选择方向类型"),
              DependOnPropertyAttribute("IsSelectRange", true));
  QUARN_FIELD(SelectRangeSize, OnlyKeptAttribute(), DescAttribute("选择方向尺寸"),
              DependOnPropertyAttribute("IsSelectRange", true));
  QUARN_FIELD(CostHP, DescAttribute("释放消耗血量"));
  QUARN_FIELD(CostMP, DescAttribute("释放消耗法力"));
  QUARN_FIELD(CostHP_Pct, DescAttribute("技能消耗血量百分比"));
  QUARN_FIELD(CostMP_Pct, DescAttribute("技能消耗法力百分比"));
  QUARN_FIELD(Properties, DescAttribute("扩展属性"), IO::WireAs::InPlace());
  // Registered with its getter, as there is no stored field behind it.
  d.Property("ActionQueueTimeMS", &Self::ActionQueueTimeMS);
}

bool CastRelation::Fits(SkillTemplate::CastTarget expected) const {
  using enum SkillTemplate::CastTarget;
  switch (expected) {
    case Enemy:
      // Whatever is not allied counts as an enemy; there is no neutral case.
      return !allied;
    case Alias:
    case AlliesExcludeSelf:
      // Alias shuts out the unit itself, just as AlliesExcludeSelf does. With allied and self both
      // true, these two fail while AlliesIncludeSelf and Self fit.
      return allied && !self;
    case AlliesIncludeSelf:
      // Does not look at self, so the unit itself fits only if allied is set for it as well.
      return allied;
    case Self:
      return self;
    case PetForMaster:
      return master;
    case EveryOne:
      return true;
    case EveryOneExcludeSelf:
      return !self;
    default:
      // NA, Enemy_Monster, Enemy_Player and SummonUnit end up here and fit no relation.
      return false;
  }
}

// Needs the factory to be ready, as the templates of buffs, auras and items do.
SkillTemplate::SkillTemplate() : Properties(ZoneDataFactory::Factory().CreateSkillProperties()) {}

// Searches in queue order, so the first of several actions with the same name wins. Gives null if
// none matches, which the caller must test for.
Ref<UnitActionData> SkillTemplate::GetActionByName(const Text& name) const {
  for (const auto& action : *ActionQueue) {
    if (action->ActionName == name) return action;
  }
  return nullptr;
}

int32_t SkillTemplate::ToUnitSkillTotalTime(float fastCastRate) const {
  // A rate of 0.25 on a cooldown of 8000 gives 0.75 * 8000 = 6000. The max stops a rate above 1
  // from giving a negative time: 1.5 yields 0. A negative rate lengthens the time, so -0.5 yields
  // 12000.
  return TruncateToInt(std::max(1 - fastCastRate, 0.0f) * static_cast<float>(CoolDownMS));
}

int32_t SkillTemplate::ActionQueueTimeMS() const {
  // Summed in 64 bits, since two actions of 2000000000 ms already exceed an int32_t; the clamp
  // comes only after the whole sum. An empty queue gives 0.
  int64_t total = 0;
  for (const auto& action : *ActionQueue) total += action->TotalTimeMS;
  return ClampToInt(total);
}

Ref<Array<int32_t>> SkillTemplate::ActionQueueTimeArray() const {
  // Sized in advance because transform writes through begin() and cannot grow the array. Entry i
  // belongs to action i, and each call makes a new array.
  auto times = New<Array<int32_t>>(ActionQueue->Count());
  std::ranges::transform(*ActionQueue, times->begin(), [](const auto& action) { return action->TotalTimeMS; });
  return times;
}

}  // namespace QuarnCore::GameData::Zone
