/*
 * Ties an attack to its origin and decides how a target reacts to it. The constructor called fixes
 * the origin, a skill, buff or spell, by setting both its template and its live object. Begin then
 * fills the Out fields for one target, and the remaining methods answer from whichever origin is
 * set.
 */
#include "zone/host/combat/attack_source.h"

#include "core/numbers/random_utils.h"
#include "zone/data/records/attack_prop.h"
#include "zone/data/state/spell_chain.h"
#include "zone/data/templates/buff_template.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// The state must already be owned by a shared pointer, or shared_from_this fails.
AttackSource::AttackSource(SkillState& skill, Ref<Zone::AttackProp> attack)
    : Attack(std::move(attack)), FromSkill(skill.Data()), FromSkillState(skill.shared_from_this()) {}

AttackSource::AttackSource(BuffState& buff, Ref<Zone::AttackProp> attack)
    : Attack(std::move(attack)), FromBuff(buff.Data()), FromBuffState(buff.shared_from_this()) {}

AttackSource::AttackSource(InstanceSpell& spell, Ref<Zone::AttackProp> attack)
    : Attack(std::move(attack)), FromSpell(spell.Info()), FromSpellUnit(Hold(spell)) {}

AttackSource AttackSource::GenAttackSource(Ref<Zone::AttackProp> attack) const {
  if (FromSkillState) return {*FromSkillState, std::move(attack)};
  if (FromBuffState) return {*FromBuffState, std::move(attack)};
  // Neither skill nor buff leaves the spell, which is therefore set.
  return {*FromSpellUnit, std::move(attack)};
}

void AttackSource::Begin(InstanceUnit& target) {
  const Zone::AttackProp& attack = *Attack;
  OutHitted = true;
  OutIsCrush = CUtils::RandomPercent(target.RandomN(), attack.CrushPercent);
  OutIsCritical = attack.MaskMustCritical;
  OutHitEffect = attack.Effect;
  // An attack of weight 5 on a target of weight 7 gives -2 and causes no damage reaction; equal
  // weights give 0, which still does.
  OutWeight = static_cast<float>(attack.Weight) - target.Weight();

  // Decided before the flight, knock-down and move below, which all depend on it. The hit itself
  // stands either way, as OutHitted is already true.
  OutIsDamage = OutWeight >= 0 && attack.MaskDamage && !target.IsNoneBlock();
  OutHasFly = OutIsDamage && attack.MaskHitFly;
  OutHasKnockDown = OutIsDamage && attack.MaskKnockDown;
  OutKnockDownTimeMS = OutIsDamage ? attack.KnockOutTimeMS : 0;
  OutHitMove = OutIsDamage ? attack.HitMove : nullptr;

  // Records the target in the spell's chain, if it has one.
  if (FromSpellUnit && FromSpellUnit->ChainInfo()) FromSpellUnit->ChainInfo()->AddTarget(Hold(target));
}

Host::Weapon AttackSource::Weapon() const {
  if (FromSkill) return FromSkill.get();
  if (FromSpell) return FromSpell.get();
  return FromBuff.get();
}

CastTarget AttackSource::FromExpectTarget() const {
  return FromSkill ? FromSkill->ExpectTarget : FromSpell ? FromSpell->ExpectTarget : CastTarget::NA;
}

Host::Origin AttackSource::Origin() const {
  if (FromSpellUnit) return FromSpellUnit->Origin();
  // An attack from a buff has the origin 0.
  return FromSkill ? FromSkill->ID : 0;
}

}  // namespace QuarnCore::Game3D::Host
