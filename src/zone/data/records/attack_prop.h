#pragma once

#include "zone/data/records/launches.h"
#include "zone/data/records/moves.h"

namespace QuarnCore::GameData::Zone {

// An attack, and what it does to the unit that it hits.
struct AttackProp : ISNData {
  enum class HitMoveType : uint8_t {
    BySenderPosition = 0,   // away from the attacker's position, like colliding balls
    BySenderDirection = 1,  // along the attacker's facing
    BySenderLeftRight = 2,  // to the left or right of the attacker's facing
    ToSenderCenter = 3,     // pulled to the attacker's centre
    ToSenderBodySize = 4,   // pulled to the attacker's side
  };

  int32_t Attack = 1;
  bool MaskDamage = false;        // the hit causes a hit reaction
  bool MaskHitFly = false;        // the hit knocks the target up
  bool MaskKnockDown = false;     // the hit knocks the target down
  bool MaskMustHit = false;       // only kept: always hits, even at hit rate 0
  bool MaskMustCritical = false;  // always critical, even at critical rate 0
  int32_t Weight = 1;             // the target reacts to the hit only if this exceeds its weight
  // Of the hit reaction, behind the motion; for 0 the unit's DamageTimeMS, else OBJECT_DAMAGE_TIME_MS.
  int32_t KnockOutTimeMS = 0;
  Text DamageActionName;                                     // name of the hit-reaction animation
  bool IsDamageProtect = false;                              // while reacting, the target takes no other attack
  Ref<StartMove> HitMove;                                    // motion of the hit unit, knock-up included
  HitMoveType HitMoveMType = HitMoveType::BySenderPosition;  // how the hit motion's direction is found
  // For a spell's attack, the hit motion is computed from the spell's launcher.
  bool HitMoveBySpellLauncher = false;
  Ref<AttackProp> HitMoveBodyAttack;    // attack dealt to other units that the moving unit touches
  float HitMoveBodyAttackSize = 1;      // range added to the moving unit's body for that attack
  Ref<AttackProp> FlyFallenDownAttack;  // attack dealt when the knocked-up unit lands or the motion ends
  Ref<LaunchEffect> Effect;             // effect on the hit unit
  Ref<LaunchBuff> Buff;                 // buff given to the hit unit
  Ref<LaunchSpell> Spell;               // spell launched on hit
  float CrushPercent = 0;               // percent chance to crush the target
  Ref<LaunchEffect> CrushEffect;        // effect of a crush
  int32_t StopFrameMS = 0;              // only kept
  Text StopFrameAction;                 // only kept
  Ref<IAttackProperties> Properties;    // the game's own

  AttackProp();
  bool IsHitMove() const { return MaskDamage && HitMove; }
  bool IsDamage() const { return MaskDamage || MaskHitFly || MaskKnockDown; }
  std::string ToString() const override;

  QUARN_RECORD(AttackProp);
};
QUARN_DESCRIBED_ENUM(AttackProp::HitMoveType);

}  // namespace QuarnCore::GameData::Zone
