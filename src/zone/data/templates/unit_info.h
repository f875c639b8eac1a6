#pragma once

#include "core/collections/array_list.h"
#include "zone/data/records/items.h"
#include "zone/data/records/launches.h"
#include "zone/data/templates/template_data.h"

namespace QuarnCore::GameData::Zone {

// The template of everything that fights or stands in a zone. UType decides which kind of unit is made from it.
struct UnitInfo : ITemplateData {
  enum class UnitType : uint8_t {
    TYPE_NA = 0,
    TYPE_PLAYER = 1,
    TYPE_NPC = 2,
    TYPE_MONSTER = 3,
    TYPE_PET = 4,
    TYPE_SUMMON = 5,
    TYPE_BUILDING = 6,
    TYPE_MANUAL = 7,
    TYPE_TRIGGER = 8,
    TYPE_NEUTRALITY = 9,  // neutral, not hostile
    TYPE_FOLLOW_UNIT = 10,
    TYPE_PICK_ITEM = 11,
    TYPE_DROP_ITEM = 12,
    TYPE_VEHICLE = 100,
    TYPE_PLAYERMIRROR = 101,  // mirror image of a player
    TYPE_LOCAL_NPC = 103,
  };

  UnitType UType = UnitType::TYPE_MONSTER;
  int32_t ID = 0;
  Text Name;
  bool IsElite = false;  // only kept
  Text FileName;
  Ref<LaunchEffect> SpawnEffect;    // effect when the unit spawns
  Ref<LaunchEffect> DeadEffect;     // effect when it dies
  Ref<LaunchEffect> RemovedEffect;  // effect when its corpse is removed
  Ref<LaunchEffect> CrushEffect;    // effect when it is crushed
  Ref<LaunchEffect> DamageEffect;   // effect when it is hit
  Ref<LaunchEffect> LevelUpEffect;  // effect when it levels up
  float BodyScale = 1;
  float BodyHeight = 1.8f;
  float BodySize = 1;     // body radius for collision
  float BodyHitSize = 1;  // body radius for being hit
  float GuardRange = 5;
  float GuardRangeLimit = 20;         // no pursuit beyond this range, 0 = unlimited
  float GuardRangeGroup = 5;          // entering combat alarms the neighbours within it; 0 for none
  int32_t RecoveryIntervalMS = 1000;  // interval of recovery out of combat
  int32_t HealthRecoveryPoint = 0;    // health recovered per second
  int32_t ManaRecoveryPoint = 0;      // mana recovered per second
  int32_t Weight = 1;                 // it reacts only to attacks of a greater Weight
  bool IsMoveable = true;
  bool IsTurnable = true;
  float MoveSpeedSEC = 6;        // move speed, distance per second
  float TurnSpeedSEC = kNotSet;  // radians; when not set, the mirror takes UNIT_TURN_SPEED_SEC
  int32_t DamageTimeMS = 10;     // duration of the hit reaction
  float JumpZSpeed = 6;          // initial upward speed of a jump
  float JumpMoveSpeed = 6;       // only kept: horizontal speed of a jump
  Ref<LaunchSkill> BaseSkillID;
  Ref<ArrayList<Ref<LaunchSkill>>> Skills = New<ArrayList<Ref<LaunchSkill>>>();
  float LaunchSpellHeight = 0;  // muzzle height for launched spells
  float LaunchSpellAngle = 0;
  float LaunchSpellRadius = 0;
  Ref<LaunchSpell> DeadLaunchSpell;  // spell launched on death (self-destruct)
  int32_t HealthPoint = 100;
  int32_t ManaPoint = 100;
  int32_t StaminaPoint = 100;
  int32_t GenExp = 0;  // only kept
  // Drops; each list yields at most one item.
  Ref<ArrayList<Ref<DropItemList>>> DropItemsSet = New<ArrayList<Ref<DropItemList>>>();
  int32_t DropMoney = 0;  // gold given to the killer
  int32_t InventorySize = 1;
  // Items carried into battle, such as potions.
  Ref<ArrayList<Ref<InventoryItem>>> InventoryList = New<ArrayList<Ref<InventoryItem>>>();
  int32_t LifeTimeMS = 0;     // life time of a summoned unit
  int32_t SpawnTimeMS = 0;    // spawn delay, usually the birth animation
  int32_t DeadTimeMS = 0;     // how long the corpse stays and can still be hit
  int32_t RebirthTimeMS = 0;  // rebirth delay, 0 = no rebirth
  Text UserTag;               // free tag for scripts
  bool IsDynamic = false;     // only kept: created dynamically, for example for PvP or by player level
  Ref<ArrayList<int32_t>> Events = New<ArrayList<int32_t>>();  // ids of UnitEventTemplates
  Ref<IUnitProperties> Properties;                             // the game's own
  Ref<Array<Text>> Attributes;

  UnitInfo();
  int32_t TemplateID() const override { return ID; }
  Text TemplateName() const override { return Name; }
  int32_t UTypeAsInt() const { return static_cast<int32_t>(UType); }
  bool IdleRecover() const { return RecoveryIntervalMS > 0; }
  // The base skill, else the first of Skills, with that id; or none.
  Ref<LaunchSkill> GetSkillByID(int32_t skillID) const;

  QUARN_RECORD(UnitInfo);
};
QUARN_DESCRIBED_ENUM(UnitInfo::UnitType);

}  // namespace QuarnCore::GameData::Zone
