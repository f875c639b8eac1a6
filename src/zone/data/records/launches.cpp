/*
 * Registers the records that start something else: a skill, spell, buff, aura or summoned unit.
 * Each refers to its target by template id, with an attribute that names the template type the id
 * belongs to. LaunchSpell is the involved one: its wire order is listed apart from its
 * descriptions, and two of its settings decide whether groups of other fields apply. The ToString
 * methods give a short text with the id, and a count for spells and summons.
 */
#include "zone/data/records/launches.h"

#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"
#include "zone/data/templates/aura_template.h"
#include "zone/data/templates/buff_template.h"
#include "zone/data/templates/skill_template.h"
#include "zone/data/templates/spell_template.h"
#include "zone/data/templates/unit_info.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_RECORD(LaunchSkill) {
  d.Class("QuarnCore.GameData.Zone.LaunchSkill", Base<ISNData>, IO::MessageTypeAttribute(0x400A),
          DescAttribute("释技能"));
  QUARN_FIELD(SkillID, DescAttribute("SkillID"), TemplateIDAttribute(&TypeOf<SkillTemplate>));
  QUARN_FIELD(Priority, OnlyKeptAttribute(), DescAttribute("释放技能权值"));
  QUARN_FIELD(AutoLaunch, DescAttribute("AI自动释放技能"));
}

// The registered name places the enum inside SpellTemplate, although it is declared here at
// namespace level. The last three values search like the first three but pass over units that are
// already in the chain.
QUARN_DESCRIBE_ENUM(SeekingExpect) {
  d.Enum("QuarnCore.GameData.Zone.SpellTemplate+SeekingExpect");
  QUARN_VALUE(Random, DescAttribute("搜索随机单位"));
  QUARN_VALUE(Nearest, DescAttribute("搜索最近单位"));
  QUARN_VALUE(Farthest, DescAttribute("搜索最远单位"));
  QUARN_VALUE(RandomIgnoreInChain, DescAttribute("搜索随机单位(忽略链中)"));
  QUARN_VALUE(NearestIgnoreInChain, DescAttribute("搜索最近单位(忽略链中)"));
  QUARN_VALUE(FarthestIgnoreInChain, DescAttribute("搜索最远单位(忽略链中)"));
}

// Only POS_TYPE_DEFAULT_SINGLE makes MultiLaunch false; a value added here counts as a launch of
// several unless MultiLaunch is changed too.
QUARN_DESCRIBE_ENUM(LaunchSpell::PosType) {
  d.Enum("QuarnCore.GameData.Zone.LaunchSpell+PosType");
  QUARN_VALUE(POS_TYPE_DEFAULT_SINGLE);
  QUARN_VALUE(POS_TYPE_RANDOM_FOR_SPELL);
  QUARN_VALUE(POS_TYPE_CYCLE);
  QUARN_VALUE(POS_TYPE_FAN);
  QUARN_VALUE(POS_TYPE_RANDOM_DIRECTION);
}

// DamagedUnit has a meaning only for a spell launched by an attack, since only there is a unit
// being hit.
QUARN_DESCRIBE_ENUM(LaunchSpell::LaunchSpllSenderUnit) {
  d.Enum("QuarnCore.GameData.Zone.LaunchSpell+LaunchSpllSenderUnit");
  QUARN_VALUE(Sender, DescAttribute("默认"));
  QUARN_VALUE(Launcher, DescAttribute("强制为施法者"));
  QUARN_VALUE(DamagedUnit, DescAttribute("强制为被攻击者（只在Attack Launch Spell有效）"));
}

QUARN_DESCRIBE_RECORD(LaunchSpell) {
  using Self = LaunchSpell;
  // WireOrder lists the same 15 fields as the descriptions below, but in another sequence.
  // SenderUnit is seventh below and twelfth on the wire, and the radius goes before the launch
  // angle there but after it below. The descriptions can't stand in for the wire order, and
  // changing WireOrder changes the layout that peers must agree on.
  d.Class("QuarnCore.GameData.Zone.LaunchSpell", Base<ISNData>, IO::MessageTypeAttribute(0x400B),
          DescAttribute("释放法术或者飞行道具"),
          IO::WireOrder(&Self::SpellID, &Self::LaunchPercent, &Self::PType, &Self::Count, &Self::Angle,
                        &Self::StartAngle, &Self::FromUnitBody, &Self::LaunchSpellHeight, &Self::LaunchSpellRadius,
                        &Self::LaunchSpellAngle, &Self::ChainLevel, &Self::SenderUnit, &Self::IsAutoSeekingTarget,
                        &Self::SeekingTargetRange, &Self::SeekingTargetExpect));
  QUARN_FIELD(SpellID, DescAttribute("触发新的法术"), TemplateIDAttribute(&TypeOf<SpellTemplate>));
  QUARN_FIELD(LaunchPercent, DescAttribute("触发百分比"));
  QUARN_FIELD(PType, DescAttribute("触发新的法术运行方式"));
  // Count, Angle and StartAngle apply only when MultiLaunch is true. With PType at POS_TYPE_FAN, a
  // Count of 5 and an Angle of 60 describe five spells over a fan of 60; with
  // POS_TYPE_DEFAULT_SINGLE the three have no say.
  QUARN_FIELD(Count, DescAttribute("触发新的法术数量"), DependOnPropertyAttribute("MultiLaunch", true));
  QUARN_FIELD(Angle, DescAttribute("如果触发为扇形，则定义扇形范围"), DependOnPropertyAttribute("MultiLaunch", true));
  QUARN_FIELD(StartAngle, DescAttribute("发射初始角度"), DependOnPropertyAttribute("MultiLaunch", true));
  QUARN_FIELD(SenderUnit, DescAttribute("发射者"));
  QUARN_FIELD(FromUnitBody, DescAttribute("填True，下面无效，发射口是否以单位炮口作为参考"));
  // This condition is turned round: height, angle and radius apply when FromUnitBody is false. As
  // it is true by default, setting them alone changes nothing.
  QUARN_FIELD(LaunchSpellHeight, DescAttribute("法术发射高度（炮口高度）"),
              DependOnPropertyAttribute("FromUnitBody", false));
  QUARN_FIELD(LaunchSpellAngle, DescAttribute("法术发射角度（炮口角度）"),
              DependOnPropertyAttribute("FromUnitBody", false));
  QUARN_FIELD(LaunchSpellRadius, DescAttribute("法术发射半径（炮口半径）"),
              DependOnPropertyAttribute("FromUnitBody", false));
  // The level is handed on only while the launched spell has the same id as the spell that
  // launches it; a different id ends the passing on.
  QUARN_FIELD(
      ChainLevel,
      DescAttribute("连锁等级，只在技能中LaunchSpell有效（闪电链类数量，如果Spell launch spell ID一致，则传递此值）"));
  QUARN_FIELD(IsAutoSeekingTarget, DescAttribute("自动锁定范围内目标"));
  QUARN_FIELD(SeekingTargetRange, DescAttribute("自动锁定范围内目标（范围）"));
  QUARN_FIELD(SeekingTargetExpect, DescAttribute("自动锁定范围内目标（方式）"));
  // MultiLaunch is worked out from PType and has no storage, so it is registered as a property and
  // left out of WireOrder. The string must match the one in the conditions above, which find it by
  // name.
  d.Property("MultiLaunch", &Self::MultiLaunch);
}

QUARN_DESCRIBE_RECORD(LaunchBuff) {
  d.Class("QuarnCore.GameData.Zone.LaunchBuff", Base<ISNData>, IO::MessageTypeAttribute(0x400C),
          DescAttribute("发起BUFF"));
  QUARN_FIELD(BuffID, DescAttribute("Buff模板ID"), TemplateIDAttribute(&TypeOf<BuffTemplate>));
  QUARN_FIELD(BuffLevel, DescAttribute("Buff等级"));
  QUARN_FIELD(LaunchPercent, DescAttribute("触发百分比"));
}

QUARN_DESCRIBE_RECORD(LaunchAura) {
  d.Class("QuarnCore.GameData.Zone.LaunchAura", Base<ISNData>, IO::MessageTypeAttribute(0x4011),
          DescAttribute("开启光环"));
  QUARN_FIELD(AuraID, DescAttribute("光环模板ID"), TemplateIDAttribute(&TypeOf<AuraTemplate>));
  QUARN_FIELD(AuraLevel, DescAttribute("光环等级"));
  QUARN_FIELD(LaunchPercent, DescAttribute("触发百分比"));
}

QUARN_DESCRIBE_RECORD(SummonUnit) {
  d.Class("QuarnCore.GameData.Zone.SummonUnit", Base<ISNData>, IO::MessageTypeAttribute(0x400D),
          DescAttribute("召唤单位"));
  QUARN_FIELD(UnitTemplateID, DescAttribute("召唤单位模板"), TemplateIDAttribute(&TypeOf<UnitInfo>));
  QUARN_FIELD(UnitLevel, DescAttribute("召唤单位等级"), TemplateLevelAttribute());
  QUARN_FIELD(Count, DescAttribute("召唤处产生数量"));
  // Effect starts out null, so a summon without an effect is a normal case that readers of this
  // field must allow for.
  QUARN_FIELD(Effect, DescAttribute("召唤处产生特效"));
}

std::string LaunchSkill::ToString() const {
  return FormatText("触发技能:{0}", SkillID);
}

// Count is printed as stored, without a look at PType.
std::string LaunchSpell::ToString() const {
  return FormatText("触发法术:{0} 数量:{1}", SpellID, Count);
}

std::string LaunchBuff::ToString() const {
  return FormatText("触发BUFF:{0}", BuffID);
}

std::string LaunchAura::ToString() const {
  return FormatText("开启光环:{0}", AuraID);
}

std::string SummonUnit::ToString() const {
  return FormatText("召唤单位:{0} 数量:{1}", UnitTemplateID, Count);
}

}  // namespace QuarnCore::GameData::Zone
