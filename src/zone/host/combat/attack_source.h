#pragma once

#include "zone/host/zone/add_records.h"

namespace QuarnCore::Game3D::Host {

// One attack: where it comes from, which is exactly one of a skill, a buff and a spell, and what the preparation and
// the combat rules have decided about it. It is a value; a state that needs it later keeps a copy.
class AttackSource {
 public:
  AttackSource(SkillState& skill, Ref<Zone::AttackProp> attack);
  AttackSource(BuffState& buff, Ref<Zone::AttackProp> attack);
  AttackSource(InstanceSpell& spell, Ref<Zone::AttackProp> attack);

  // A fresh source of the same origin.
  AttackSource GenAttackSource(Ref<Zone::AttackProp> attack) const;
  // Fills the Out fields for that target; one draw.
  void Begin(InstanceUnit& target);
  Host::Weapon Weapon() const;
  CastTarget FromExpectTarget() const;
  // Of what it launches and gives.
  Host::Origin Origin() const;

  Ref<Zone::AttackProp> Attack;
  Ref<SkillTemplate> FromSkill;
  Ref<SpellTemplate> FromSpell;
  Ref<BuffTemplate> FromBuff;
  Ref<SkillState> FromSkillState;
  Ref<BuffState> FromBuffState;
  Ref<InstanceSpell> FromSpellUnit;

  bool OutSendEvent = true;
  bool OutHitted = false;
  bool OutIsDamage = false;  // the target reacts with its damage state
  bool OutIsCrush = false;
  bool OutIsCritical = false;
  bool OutHasFly = false;
  bool OutHasKnockDown = false;
  int32_t OutKnockDownTimeMS = 0;
  bool OutCanWhiplashDeadBody = false;  // the hit applies to a dead target too
  Ref<Zone::LaunchEffect> OutHitEffect;
  float OutWeight = 0;  // the attack's less the target's
  Ref<Zone::StartMove> OutHitMove;
  int32_t OutReducedHP = 0;  // new less old: negative for damage
  Text OutClientState;
  Any OutExtendsResult;  // free for the combat rules
};

}  // namespace QuarnCore::Game3D::Host
