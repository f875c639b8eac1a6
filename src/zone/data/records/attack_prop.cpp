/*
 * Describes the attack record to reflection, the editor and the codec, and builds its default
 * state. The class line fixes the order on the wire, while the field lines attach descriptions and
 * marks to each member. A new field has to be entered in both places. The game's own properties
 * come from the zone data factory when an attack is constructed.
 */
#include "zone/data/records/attack_prop.h"

#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_ENUM(AttackProp::HitMoveType) {
  d.Enum("QuarnCore.GameData.Zone.AttackProp+HitMoveType");
  QUARN_VALUE(BySenderPosition, DescAttribute("根据攻击者位置（台球碰撞）"));
  QUARN_VALUE(BySenderDirection, DescAttribute("根据攻击者朝向（单向）"));
  QUARN_VALUE(BySenderLeftRight, DescAttribute("根据攻击者朝向的左右边（摩西分海）"));
  QUARN_VALUE(ToSenderCenter, DescAttribute("位移至攻击者中心（向里吸）"));
  QUARN_VALUE(ToSenderBodySize, DescAttribute("位移至攻击者身边（向里吸）"));
}

QUARN_DESCRIBE_RECORD(AttackProp) {
  using Self = AttackProp;
  // This list, not the order of the field lines below, sets the wire layout: IsDamageProtect goes
  // before DamageActionName here, for instance, but after it below. Moving an entry breaks the
  // exchange with peers and data that use the old order.
  d.Class("QuarnCore.GameData.Zone.AttackProp", Base<ISNData>, IO::MessageTypeAttribute(0x4008),
          DescAttribute("技能或者法术产生的攻击属性"),
          IO::WireOrder(&Self::Attack, &Self::MaskDamage, &Self::MaskHitFly, &Self::MaskKnockDown, &Self::MaskMustHit,
                        &Self::MaskMustCritical, &Self::Weight, &Self::KnockOutTimeMS, &Self::IsDamageProtect,
                        &Self::DamageActionName, &Self::Effect, &Self::Buff, &Self::Spell, &Self::HitMove,
                        &Self::HitMoveMType, &Self::HitMoveBodyAttack, &Self::HitMoveBodyAttackSize,
                        &Self::FlyFallenDownAttack, &Self::HitMoveBySpellLauncher, &Self::StopFrameMS,
                        &Self::StopFrameAction, &Self::CrushPercent, &Self::CrushEffect,
                        IO::In(IO::WireAs::InPlace(), &Self::Properties)));
  QUARN_FIELD(Attack, DescAttribute("攻击力"));
  QUARN_FIELD(MaskDamage, DescAttribute("产生受击"));
  // The dependency names its field by string, so a rename of MaskDamage must be carried over here
  // and in the next line. It is a mark on the description and doesn't tie the flags together in
  // code: IsDamage() is true for MaskHitFly alone.
  QUARN_FIELD(MaskHitFly, DescAttribute("产生击飞"), DependOnPropertyAttribute("MaskDamage", true));
  QUARN_FIELD(MaskKnockDown, DescAttribute("产生击倒"), DependOnPropertyAttribute("MaskDamage", true));
  QUARN_FIELD(MaskMustHit, OnlyKeptAttribute(), DescAttribute("此次攻击必命中，即使命中为0"));
  QUARN_FIELD(MaskMustCritical, DescAttribute("此次攻击必暴击，即使暴击为0"));
  QUARN_FIELD(Weight, DescAttribute("击中后影响体重(使目标受击必须大于体重)"));
  QUARN_FIELD(KnockOutTimeMS);
  QUARN_FIELD(DamageActionName, DescAttribute("受击动作名"));
  QUARN_FIELD(IsDamageProtect, DescAttribute("受击时，不再遭受其他攻击"));
  QUARN_FIELD(HitMove, DescAttribute("被击中后向后移动距离(包括击飞控制)"));
  QUARN_FIELD(HitMoveMType, DescAttribute("受击位移计算方式"));
  QUARN_FIELD(HitMoveBySpellLauncher, DescAttribute("受击位移根据Spell施法者计算"));
  // An attack may hold further attacks, here and in FlyFallenDownAttack. Both start as null;
  // creating them in the constructor would recurse without end.
  QUARN_FIELD(HitMoveBodyAttack, DescAttribute("受击位移时对其他单位产生伤害"));
  QUARN_FIELD(HitMoveBodyAttackSize, DescAttribute("基于被攻击者身体范围的增加范围"));
  QUARN_FIELD(FlyFallenDownAttack, DescAttribute("被击飞落地后产生伤害，或者位移结束产生伤害"));
  QUARN_FIELD(Effect, DescAttribute("被击中特效"));
  QUARN_FIELD(Buff, DescAttribute("被击中触发一个BUFF"));
  QUARN_FIELD(Spell, DescAttribute("被击中触发一个Spell"));
  QUARN_FIELD(CrushPercent, DescAttribute("百分比概率击碎目标"));
  QUARN_FIELD(CrushEffect, DescAttribute("击碎目标效果"));
  QUARN_FIELD(StopFrameMS, OnlyKeptAttribute(), DescAttribute("定帧时长"));
  QUARN_FIELD(StopFrameAction, OnlyKeptAttribute(), DescAttribute("定帧类型"));
  // The form is also given in the WireOrder entry for Properties, so keep the two the same.
  QUARN_FIELD(Properties, DescAttribute("用户自定义扩展属性"), IO::WireAs::InPlace());
  // Computed from two fields and given no setter: a HitMove without MaskDamage yields false.
  d.Property("IsHitMove", &Self::IsHitMove);
}

// Each construction asks the factory, nested attacks included, so the factory must be ready before
// the first AttackProp is made.
AttackProp::AttackProp() : Properties(ZoneDataFactory::Factory().CreateAttackProperties()) {}

std::string AttackProp::ToString() const {
  return "攻击";
}

}  // namespace QuarnCore::GameData::Zone
