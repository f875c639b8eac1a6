#pragma once

#include "core/collections/array_list.h"
#include "zone/data/templates/template_data.h"
#include "zone/data/templates/unit_action_data.h"

namespace QuarnCore::GameData::Zone {

// A skill is a timeline: its actions play one after another, behind the chant.
struct SkillTemplate : ITemplateData {
  // `Alias` are the allies.
  enum class CastTarget : uint8_t {
    Enemy = 0,
    Alias = 1,
    Self = 2,
    PetForMaster = 3,  // a pet for its master
    EveryOne = 4,
    NA = 5,
    AlliesExcludeSelf = 6,
    AlliesIncludeSelf = 7,
    EveryOneExcludeSelf = 8,
    Enemy_Monster = 9,
    Enemy_Player = 10,
    SummonUnit = 11,
  };
  enum class SelectRange : uint8_t { NA, Round, Line, Rect, Fan };

  int32_t ID = 0;
  Text Name;
  int32_t CoolDownMS = 30;
  Text IconName;
  // The actions in play order.
  Ref<ArrayList<Ref<UnitActionData>>> ActionQueue = New<ArrayList<Ref<UnitActionData>>>();
  bool IsCoolDownWithAction = false;     // the actions' total time is the cooldown
  bool IsCounter = false;                // may interrupt other skills and the hit reaction (a counter skill)
  int32_t ActionPriority = 0;            // higher priority interrupts lower
  float ActionSpeedRate = 1;             // play rate of the actions
  float BodyScale = 1;                   // only kept: model scale while casting
  bool IsManuallyCancelable = false;     // the player may cancel the cast
  bool IsSingleAction = false;           // each cast plays one action only (multi-stage attack)
  int32_t SingleActionCoolDownMS = 500;  // time within which the next stage counts
  float AttackRange = 3;
  float AttackAngle = 0;            // attack angle in radians; 0 = single-target attack
  float AttackBodyTouchRange = 0;   // distance kept when the caster's motion touches the target
  bool AttackMustBeInRange = true;  // a single-target attack only hurts a target inside the range
  float AttackKeepRange = 0;        // distance an NPC keeps before attacking, used when > 0
  // Distance at which a chasing unit starts to attack, below AttackRange, used when > 0.
  float AttackFollowRange = 0;
  bool IsLaunchBody = true;  // spells start from the caster (else from the target point)
  int32_t ChantTimeMS = 0;   // chant time in ms, used when > 0
  CastTarget ExpectTarget = CastTarget::Enemy;
  bool IsSelectRange = false;                     // only kept: the player picks a direction when casting
  SelectRange SelectRangeType = SelectRange::NA;  // only kept: shape of that pick
  float SelectRangeSize = 0;                      // only kept: size of that pick
  int32_t CostHP = 0;
  int32_t CostMP = 0;
  float CostHP_Pct = 0;              // health cost in percent
  float CostMP_Pct = 0;              // mana cost in percent
  Ref<ISkillProperties> Properties;  // the game's own

  SkillTemplate();
  explicit SkillTemplate(int32_t id) : SkillTemplate() { ID = id; }
  int32_t TemplateID() const override { return ID; }
  Text TemplateName() const override { return Name; }

  // The first of exactly that name, or none.
  Ref<UnitActionData> GetActionByName(const Text& name) const;
  // The cooldown of a unit that casts faster by that share.
  int32_t ToUnitSkillTotalTime(float fastCastRate) const;
  int32_t ActionQueueTimeMS() const;
  Ref<Array<int32_t>> ActionQueueTimeArray() const;

  QUARN_RECORD(SkillTemplate);
};
QUARN_DESCRIBED_ENUM(SkillTemplate::CastTarget);
QUARN_DESCRIBED_ENUM(SkillTemplate::SelectRange);

// What a target is to the one who casts.
struct CastRelation {
  bool self = false;
  bool allied = false;  // of one force, as everybody is with itself
  bool master = false;  // the caster is its pet

  bool Fits(SkillTemplate::CastTarget expected) const;
};

}  // namespace QuarnCore::GameData::Zone
