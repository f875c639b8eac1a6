/*
 * Describes BuffTemplate and its nested KeyFrame for reflection and messages, and creates the
 * Properties of each new buff. Each description has two parts that must be kept in step: WireOrder
 * lists the fields in message order, and the QUARN_FIELD lines attach labels and marks. A new
 * field that is to travel in messages needs an entry in both. The code here only describes the
 * data; it does not run a buff.
 */
#include "zone/data/templates/buff_template.h"

#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"
#include "zone/data/templates/skill_template.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_RECORD(BuffTemplate::KeyFrame) {
  using Self = BuffTemplate::KeyFrame;
  // The "+" in the name marks a nested type, as .NET reflection writes it. Spell goes before
  // Effect on the wire, the reverse of the list below.
  d.Class("QuarnCore.GameData.Zone.BuffTemplate+KeyFrame", Base<BaseKeyFrame>, IO::MessageTypeAttribute(0x4106),
          DescAttribute("BUFF伤害或特效关键帧"),
          IO::WireOrder(&Self::Spell, &Self::Effect, &Self::Attack, &Self::Item));
  QUARN_FIELD(Effect, DescAttribute("触发的特效"));
  QUARN_FIELD(Spell, DescAttribute("触发新的法术"));
  QUARN_FIELD(Attack, DescAttribute("攻击伤害"));
  QUARN_FIELD(Item, DescAttribute("直接使用道具"));
}

QUARN_DESCRIBE_RECORD(BuffTemplate) {
  using Self = BuffTemplate;
  // The order of the wire differs from the list below in several places: LifeTimeMS precedes
  // ClientVisible, and LockStateAction and the forced states precede the three removal flags.
  // Moving a member pointer here changes the message layout, so both ends must change with it.
  d.Class("QuarnCore.GameData.Zone.BuffTemplate", Base<ITemplateData>, IO::MessageTypeAttribute(0x4006),
          DescAttribute("BUFF类数据结构"),
          IO::WireOrder(&Self::ID, &Self::Name, &Self::IconName, &Self::LifeTimeMS, &Self::ClientVisible,
                        &Self::HitIntervalMS, &Self::FirstTimeEnable, &Self::HitKeyFrame, &Self::KeyFrames,
                        &Self::EndKeyFrame, &Self::IsHarmful, &Self::IsCancelBySelf, &Self::IsDuplicating,
                        &Self::LockStateAction, &Self::IsNoneBlock, &Self::IsInvisible, &Self::IsInvincible,
                        &Self::IsSilent, &Self::MakeStun, &Self::IsRemoveOnSenderRemoved, &Self::IsRemoveOnOwnerDead,
                        &Self::IsRemoveOnSkillDeactivated, &Self::IsEquip, &Self::MakeAvatar, &Self::UnitFileName,
                        &Self::BodyScale, &Self::BodyHitSize, &Self::BodySize, &Self::UnitChangeSkills,
                        &Self::UnitBaseSkillID, &Self::UnitSkills, &Self::UnitKeepSkillsID, &Self::IsOverlay,
                        &Self::MaxOverlay, &Self::IsPassive, &Self::BindingEffect, &Self::BindingEffectList,
                        &Self::OverlayBindingEffect, &Self::ExclusiveCatgory, &Self::ExclusivePriority,
                        &Self::ExclusiveLevel, IO::In(IO::WireAs::InPlace(), &Self::Properties), &Self::Attributes));
  QUARN_FIELD(ID, DescAttribute("ID"));
  QUARN_FIELD(Name, DescAttribute("Buff名字"), LocalizationTextAttribute());
  QUARN_FIELD(IconName, DescAttribute("技能图标"));
  QUARN_FIELD(ClientVisible, DescAttribute("需要同步客户端"));
  QUARN_FIELD(LifeTimeMS, DescAttribute("生命周期(毫秒)"));
  // By these labels an interval of 1000 makes HitKeyFrame due at 1000, 2000 and so on, and at 0 as
  // well when FirstTimeEnable is set.
  QUARN_FIELD(HitIntervalMS, DescAttribute("每间隔多少毫秒就触发一次"));
  QUARN_FIELD(FirstTimeEnable, DescAttribute("第0帧是否有效"));
  QUARN_FIELD(HitKeyFrame, DescAttribute("每间隔时间触发一次的时候起效"));
  QUARN_FIELD(KeyFrames, DescAttribute("所有关键帧"));
  QUARN_FIELD(EndKeyFrame, DescAttribute("Buff结束关键帧"));
  QUARN_FIELD(IsHarmful, OnlyKeptAttribute(), DescAttribute("是否有害(Debuff)，否则为有益(Buff)"));
  QUARN_FIELD(IsCancelBySelf, DescAttribute("Buff是否可以主动取消"));
  QUARN_FIELD(IsDuplicating, DescAttribute("Buff是否允许多个多人实例"));
  QUARN_FIELD(IsRemoveOnSenderRemoved, DescAttribute("Buff施放者死亡立即移除"));
  QUARN_FIELD(IsRemoveOnOwnerDead, DescAttribute("Buff宿主死亡立即移除"));
  QUARN_FIELD(IsRemoveOnSkillDeactivated, DescAttribute("Buff来源技能停用立即移除"));
  // The label calls this a permanent buff, which the field name does not tell.
  QUARN_FIELD(IsEquip, DescAttribute("是否为永久Buff"));
  QUARN_FIELD(LockStateAction, OnlyKeptAttribute(),
              DescAttribute("BUFF期间，强制单位进入BUFF特殊动作（即不会被其他动作打断）"));
  // Marked as only kept, unlike the four states that follow it.
  QUARN_FIELD(IsNoneBlock, OnlyKeptAttribute(), DescAttribute("是否进入霸体状态，不会被打断"));
  QUARN_FIELD(IsInvisible, DescAttribute("是否隐身"));
  QUARN_FIELD(IsInvincible, DescAttribute("是否无敌"));
  QUARN_FIELD(IsSilent, DescAttribute("是否沉默（只能释放BaseSkill）"));
  QUARN_FIELD(MakeStun, DescAttribute("产生眩晕"));
  QUARN_FIELD(MakeAvatar, OnlyKeptAttribute(), DescAttribute("允许变身"));
  // The condition names its field by a string, which the compiler does not check against the
  // struct, so renaming MakeAvatar means changing it here too.
  QUARN_FIELD(UnitFileName, OnlyKeptAttribute(), DescAttribute("单位变身的模型文件名"), ResourceIDAttribute(),
              DependOnPropertyAttribute("MakeAvatar", true));
  QUARN_FIELD(BodyScale, OnlyKeptAttribute(), DescAttribute("变身大小(客户端用)"));
  // Both sizes start at 0, which by their labels means that they have no effect.
  QUARN_FIELD(BodyHitSize, DescAttribute("伤害判定大小(大于0有效)"));
  QUARN_FIELD(BodySize, DescAttribute("碰撞判定大小(大于0有效)"));
  // Switches the three skill fields below, each of which depends on it being true.
  QUARN_FIELD(UnitChangeSkills, DescAttribute("允许改变技能"));
  QUARN_FIELD(UnitBaseSkillID, DescAttribute("此单位变身普通攻击技能"),
              DependOnPropertyAttribute("UnitChangeSkills", true));
  QUARN_FIELD(UnitSkills, DescAttribute("此单位变身绑定的所有技能ID"),
              DependOnPropertyAttribute("UnitChangeSkills", true));
  // The IDs refer to SkillTemplate, and this mark is what needs skill_template.h in this file.
  QUARN_FIELD(UnitKeepSkillsID, DescAttribute("变身改变技能时，保留的技能ID"),
              TemplatesIDAttribute(&TypeOf<SkillTemplate>), DependOnPropertyAttribute("UnitChangeSkills", true));
  QUARN_FIELD(IsOverlay, DescAttribute("是否可堆叠层数"));
  // Held in a uint8_t, so 255 layers are the most that can be asked for.
  QUARN_FIELD(MaxOverlay, DescAttribute("最高可堆叠层数"), DependOnPropertyAttribute("IsOverlay", true));
  QUARN_FIELD(IsPassive, DescAttribute("是否为被动系，则不显示在面板"));
  QUARN_FIELD(BindingEffect, OnlyKeptAttribute(), DescAttribute("BUFF期间绑定特效（客户端用）"));
  QUARN_FIELD(BindingEffectList, OnlyKeptAttribute(), DescAttribute("BUFF期间绑定特效集合（客户端用）"));
  QUARN_FIELD(OverlayBindingEffect, OnlyKeptAttribute(),
              DescAttribute("BUFF期间每层绑定特效（每层对应一个特效，客户端用）"),
              DependOnPropertyAttribute("IsOverlay", true));
  // The default of 0 leaves a buff out of exclusion, so the priority and the level flag matter
  // only once a category is set.
  QUARN_FIELD(ExclusiveCatgory, DescAttribute("互斥类型，同类型不能出现两个(非0有效)"));
  QUARN_FIELD(ExclusivePriority, DescAttribute("互斥优先级，如果优先级相等，则替换"));
  QUARN_FIELD(ExclusiveLevel, DescAttribute("等级互斥，如果为True，则高等级BUFF覆盖低等级BUFF"));
  // InPlace is given here and again in WireOrder; keep the two alike.
  QUARN_FIELD(Properties, DescAttribute("Buff用户自定义扩展属性"), IO::WireAs::InPlace());
  // Starts without an array, unlike the list fields of this template, which start as empty lists.
  QUARN_FIELD(Attributes, DescAttribute("自定义字段"));
}

// Runs for each new buff, so the factory must be ready before the first one. The factory picks the
// concrete type of Properties.
BuffTemplate::BuffTemplate() : Properties(ZoneDataFactory::Factory().CreateBuffProperties()) {}

}  // namespace QuarnCore::GameData::Zone
