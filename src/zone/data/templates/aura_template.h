#pragma once

#include "core/collections/array_list.h"
#include "zone/data/templates/skill_template.h"
#include "zone/data/templates/template_data.h"

namespace QuarnCore::GameData::Zone {

// A range around a unit, within which its targets have the bound buffs.
struct AuraTemplate : ITemplateData {
  int32_t ID = 0;
  Text Name;
  float Range = 10;
  SkillTemplate::CastTarget ExpectTarget = SkillTemplate::CastTarget::Alias;  // units the aura affects
  int32_t LifeTimeMS = 0;                                                     // life time in ms, 0 = unlimited
  bool RemoveOnSkillDeactivated = false;  // removed when the skill that opened it is deactivated
  // Buffs given to the units in range.
  Ref<ArrayList<Ref<LaunchBuff>>> BindingBuffs = New<ArrayList<Ref<LaunchBuff>>>();
  Text IconName;
  Text ResourceFileName;            // only kept: the aura's model or scene template
  bool IsCycAnim = true;            // only kept
  Ref<IAuraProperties> Properties;  // the game's own

  AuraTemplate();
  int32_t TemplateID() const override { return ID; }
  Text TemplateName() const override { return Name; }

  QUARN_RECORD(AuraTemplate);
};

}  // namespace QuarnCore::GameData::Zone
