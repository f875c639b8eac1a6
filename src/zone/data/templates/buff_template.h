#pragma once

#include "core/collections/array_list.h"
#include "zone/data/records/attack_prop.h"
#include "zone/data/records/items.h"
#include "zone/data/templates/template_data.h"

namespace QuarnCore::GameData::Zone {

// Something that lasts on a unit: key frames, forced states, another model and other skills.
struct BuffTemplate : ITemplateData {
  // FrameMS counts from the start of the buff.
  struct KeyFrame : BaseKeyFrame {
    Ref<LaunchEffect> Effect;
    Ref<LaunchSpell> Spell;
    Ref<AttackProp> Attack;
    Ref<UseItem> Item;  // an item used at once

    QUARN_RECORD(KeyFrame);
  };

  int32_t ID = 0;
  Text Name;
  Text IconName;
  bool ClientVisible = true;    // the buff is synchronised to the client
  int32_t LifeTimeMS = 30000;   // life time in ms
  int32_t HitIntervalMS = 0;    // the hit key frame fires every so many ms
  bool FirstTimeEnable = true;  // the hit key frame also fires at time 0
  Ref<KeyFrame> HitKeyFrame;    // the frame fired at every interval
  Ref<ArrayList<Ref<KeyFrame>>> KeyFrames = New<ArrayList<Ref<KeyFrame>>>();  // all timed key frames
  Ref<KeyFrame> EndKeyFrame;                                                  // the frame fired when the buff ends
  bool IsHarmful = false;                   // only kept: harmful (debuff), else beneficial
  bool IsCancelBySelf = false;              // the owner may cancel it
  bool IsDuplicating = false;               // several instances from several senders may coexist
  bool IsRemoveOnSenderRemoved = false;     // removed when the sender dies
  bool IsRemoveOnOwnerDead = true;          // removed when the owner dies
  bool IsRemoveOnSkillDeactivated = false;  // removed when the skill that gave it is deactivated
  bool IsEquip = false;
  // Animation the unit is forced into for the buff's duration, not interrupted by other actions.
  Text LockStateAction;      // only kept
  bool IsNoneBlock = false;  // only kept: the unit cannot be interrupted
  bool IsInvisible = false;
  bool IsInvincible = false;
  bool IsSilent = false;  // silenced, only the base skill can be cast
  bool MakeStun = false;
  bool MakeAvatar = false;           // only kept: changes the unit's model
  Text UnitFileName;                 // only kept: model during the change
  float BodyScale = 1;               // only kept: model scale during the change
  float BodyHitSize = 0;             // hit-test size during the change, used when > 0
  float BodySize = 0;                // collision size during the change, used when > 0
  bool UnitChangeSkills = false;     // the buff replaces the unit's skills
  Ref<LaunchSkill> UnitBaseSkillID;  // base attack skill during the change
  // All skills during the change.
  Ref<ArrayList<Ref<LaunchSkill>>> UnitSkills = New<ArrayList<Ref<LaunchSkill>>>();
  // The skills that stay when the others are replaced.
  Ref<ArrayList<int32_t>> UnitKeepSkillsID = New<ArrayList<int32_t>>();
  bool IsOverlay = false;
  uint8_t MaxOverlay = 1;
  bool IsPassive = false;           // passive, not shown on the panel
  Ref<LaunchEffect> BindingEffect;  // only kept: effect bound to the unit while the buff lasts
  Ref<ArrayList<Ref<LaunchEffect>>> BindingEffectList = New<ArrayList<Ref<LaunchEffect>>>();  // only kept
  // One effect per layer.
  Ref<ArrayList<Ref<LaunchEffect>>> OverlayBindingEffect = New<ArrayList<Ref<LaunchEffect>>>();  // only kept
  int32_t ExclusiveCatgory = 0;     // two buffs of one category, other than 0, exclude each other
  int32_t ExclusivePriority = 0;    // exclusion priority; on equal priority the new buff replaces the old
  bool ExclusiveLevel = false;      // exclusion by level: a higher-level buff overrides a lower one
  Ref<IBuffProperties> Properties;  // the game's own
  Ref<Array<Text>> Attributes;

  BuffTemplate();
  int32_t TemplateID() const override { return ID; }
  Text TemplateName() const override { return Name; }

  QUARN_RECORD(BuffTemplate);
};

}  // namespace QuarnCore::GameData::Zone
