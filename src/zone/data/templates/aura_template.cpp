/*
 * Describes AuraTemplate for reflection and messages, and fills its Properties whenever one is
 * built. WireOrder sets the sequence of fields in a message, while the QUARN_FIELD lines give each
 * field its marks and label.
 */
#include "zone/data/templates/aura_template.h"

#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_RECORD(AuraTemplate) {
  using Self = AuraTemplate;
  // LifeTimeMS comes before ExpectTarget on the wire but after it in the list below, so neither
  // order can be taken from the other.
  d.Class("QuarnCore.GameData.Zone.AuraTemplate", Base<ITemplateData>, IO::MessageTypeAttribute(0x4010),
          DescAttribute("光环"),
          IO::WireOrder(&Self::ID, &Self::Name, &Self::Range, &Self::LifeTimeMS, &Self::ExpectTarget,
                        &Self::RemoveOnSkillDeactivated, &Self::BindingBuffs, &Self::IconName, &Self::ResourceFileName,
                        &Self::IsCycAnim, IO::In(IO::WireAs::InPlace(), &Self::Properties)));
  QUARN_FIELD(ID, DescAttribute("ID"));
  QUARN_FIELD(Name, DescAttribute("光环名字"), LocalizationTextAttribute());
  QUARN_FIELD(Range, DescAttribute("范围"));
  QUARN_FIELD(ExpectTarget, DescAttribute("光环期望作用目标"));
  QUARN_FIELD(LifeTimeMS, DescAttribute("生命周期(毫秒)，0表示无限"));
  QUARN_FIELD(RemoveOnSkillDeactivated, DescAttribute("当技能停用时移除光环"));
  QUARN_FIELD(BindingBuffs, DescAttribute("绑定BUFF"));
  QUARN_FIELD(IconName, DescAttribute("技能图标"));
  // Only kept, yet still part of the wire order, as is IsCycAnim.
  QUARN_FIELD(ResourceFileName, OnlyKeptAttribute(), ResourceIDAttribute());
  QUARN_FIELD(IsCycAnim, OnlyKeptAttribute(), DescAttribute("是否循环播放动画"));
  QUARN_FIELD(Properties, DescAttribute("扩展属性"), IO::WireAs::InPlace());
}

// The factory must be ready before the first aura is made.
AuraTemplate::AuraTemplate() : Properties(ZoneDataFactory::Factory().CreateAuraProperties()) {}

}  // namespace QuarnCore::GameData::Zone
