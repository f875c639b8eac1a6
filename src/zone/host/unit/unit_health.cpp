/*
 * Takes a unit from a hit through death to its return. HP are lost in two ways: doHitAttack asks
 * the zone's formula and reports each stage, while ReduceHP takes the amount as it is given. When
 * either kills, BookDeath announces the death and then a dead or damage state is requested. If
 * that state is refused, the state machine's CheckDeath forces the dead one on a later update.
 * doRebirth refills the values and makes the next death bookable again.
 */
#include "zone/host/unit/unit_health.h"

#include "geometry/cmath_random.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/unit_field_events.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/combat/formula.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/states/life_states.h"
#include "zone/host/states/state_damage.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/unit_statistic.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void InstanceUnit::doHitAttack(InstanceUnit& attacker, AttackSource& source) {
  health_.doHitAttack(attacker, source);
}

bool InstanceUnit::StartRebirth(int32_t hp, int32_t mp) {
  // False for a living unit, and also when the state machine refuses the state.
  return IsDead() && changeState(New<StateRebirth>(*this, hp, mp));
}

UnitHealth::UnitHealth(InstanceUnit& unit) : unit_(unit), mDropItems(unit.Info()->DropItemsSet) {}

// ---- Hits ----

void UnitHealth::doHitAttack(InstanceUnit& attacker, const AttackSource& source) {
  try {
    AttackSource hit = source.GenAttackSource(source.Attack);
    LandHit(attacker, hit);
  } catch (...) {
    // A hit that throws still has its buff and spell. The regular call stands outside the try
    // block, so a throw from the end effect itself does not run it twice.
    doHitAttackEndEffect(attacker, source);
    throw;
  }
  doHitAttackEndEffect(attacker, source);
}

void UnitHealth::LandHit(InstanceUnit& attacker, AttackSource& hit) {
  InstanceZone& zone = unit_.Parent();
  const auto report = [&](int32_t reduceHP, DamageState stage) {
    zone.Reports().cb_unitDamageCallBack(unit_, attacker, reduceHP, hit, stage);
  };
  // Noted before the hit, because a corpse may be struck again: that reports a kill once more but
  // must not book another death.
  const bool wasDead = unit_.IsDead();
  hit.Begin(unit_);
  report(0, DamageState::Prepare);
  const int32_t reduceHP = zone.Formula().OnHit(attacker, hit, unit_);
  zone.Formula().OnHitEnd(attacker, hit, unit_);
  report(reduceHP, DamageState::Calculation);
  // A spared unit has had its Prepare and Calculation reports, but loses no HP and enters no
  // state.
  if (IsSpared(hit, reduceHP)) return;

  TakeHP(attacker, hit, reduceHP);
  if (reduceHP > 0) {
    unit_.onDamaged(attacker, hit, reduceHP);
    report(reduceHP, DamageState::Hurt);
    if (unit_.IsDead()) {
      if (!wasDead) BookDeath(attacker, hit.OutIsCrush);
      report(reduceHP, DamageState::Kill);
      return FallDead(attacker, hit);
    }
  }
  // Reached by hits that did not kill, even those that took no HP, so a hit for 0 can still make
  // the unit reel.
  if (hit.OutIsDamage && unit_.Moveable()) unit_.changeState(New<StateDamage>(unit_, hit, attacker));
}

bool UnitHealth::IsSpared(const AttackSource& hit, int32_t reduceHP) const {
  if (unit_.IsDead() && !hit.OutCanWhiplashDeadBody) return true;
  const auto* reeling = unit_.States().CurrentAs<StateDamage>();
  // The protection of a reeling unit holds only against a loss of HP; hits for 0 or less pass.
  return reduceHP > 0 && reeling && reeling->IsDamageProtect();
}

void UnitHealth::TakeHP(InstanceUnit& attacker, AttackSource& hit, int32_t reduceHP) {
  const int32_t before = unit_.CurrentHP();
  unit_.AddHP(ClampToInt(-int64_t{reduceHP}));
  // The change that really took place, negative for a loss: from 100 HP to 70 it is -30, and the
  // statistics are given 30. The event below carries the formula's reduceHP instead.
  hit.OutReducedHP = unit_.CurrentHP() - before;
  unit_.BattleStatistic().LogDamage(attacker.BattleStatistic(), -hit.OutReducedHP);
  // HP and statistics are already settled here, so a hit without an event still counts.
  if (!hit.OutSendEvent) return;
  auto evt = New<Zone::UnitHitEvent>();
  evt->SetIsCritical(hit.OutIsCritical);
  evt->SetEffect(hit.OutHitEffect);
  evt->SetSourceAttack(hit.Attack);
  evt->client_state = hit.OutClientState;
  PostHit(std::move(evt), attacker, reduceHP);
}

void UnitHealth::PostHit(Ref<Zone::UnitHitEvent> evt, InstanceUnit& attacker, int32_t reduceHP) {
  evt->SetAttacker(Hold(attacker));
  evt->hp = reduceHP;
  // Read after the HP have changed, so the event of a deadly hit already says that the unit is
  // dead.
  evt->SetIsDead(unit_.IsDead());
  unit_.PostEvent(std::move(evt));
}

// A body that is thrown or knocked down flies first; its damage state ends in the dead one.
void UnitHealth::FallDead(InstanceUnit& attacker, const AttackSource& hit) {
  if (hit.OutIsCrush) {
    unit_.Parent().PostEffect(unit_.ID(), unit_.Position(), unit_.Direction(), hit.Attack->CrushEffect);
  } else if (unit_.Moveable() && (hit.OutHasKnockDown || hit.OutHasFly)) {
    // If the flight is refused, the unit goes on to the dead state below.
    if (unit_.changeState(New<StateDamage>(unit_, hit, attacker))) return;
  }
  unit_.changeState(New<StateDead>(unit_, attacker, hit.OutIsCrush));
}

void UnitHealth::doHitAttackEndEffect(InstanceUnit& attacker, const AttackSource& source) {
  // A corpse that returns is given nothing more.
  if (!unit_.IsDead() || !unit_.States().CurrentIs(StateKind::Rebirth)) unit_.Buffs().AddBuff(source, attacker);
  if (source.Attack->Spell) unit_.Parent().Spells().attackLaunchSpell(attacker, unit_, source);
}

void UnitHealth::ReduceHP(int32_t amount, InstanceUnit* attacker, bool sendHit, Ref<Zone::UnitHitEvent> hit) {
  // Nothing is logged or posted for a unit that is dead or not enabled, so killing a dead one
  // again has no effect.
  if (unit_.IsDead() || !unit_.Enable()) return;
  InstanceUnit& from = attacker ? *attacker : unit_;
  unit_.AddHP(ClampToInt(-int64_t{amount}));
  unit_.BattleStatistic().LogDamage(from.BattleStatistic(), amount);
  if (sendHit) PostHit(hit ? std::move(hit) : New<Zone::UnitHitEvent>(), from, amount);
  if (!unit_.IsDead()) return;
  BookDeath(from, false);
  unit_.changeState(New<StateDead>(unit_, from, false));
}

void UnitHealth::Kill(InstanceUnit* killer, bool sendHit, Ref<Zone::UnitHitEvent> hit) {
  ReduceHP(unit_.CurrentHP(), killer, sendHit, std::move(hit));
}

void UnitHealth::EndLife() {
  // Set before the kill, because BookDeath reads the rebirth time for its event while Kill is
  // still running.
  life_over_ = true;
  Kill(nullptr, true);
}

// ---- Death and rebirth ----

void UnitHealth::BookDeath(InstanceUnit& killer, bool crushed) {
  // The flag is set before anyone is told, so a handler that leads back here can't book the same
  // death twice.
  if (std::exchange(death_booked_, true)) return;
  mDeadTime = unit_.Parent().PassTimeMS();
  unit_.onDead(killer);
  unit_.Parent().Reports().cb_unitDeadCallBack(unit_, &killer);
  unit_.PostEvent(New<Zone::UnitDeadEvent>(unit_.ID(), killer.ID(), crushed, unit_.RebirthTimeMS()));
}

void UnitHealth::doDead(InstanceUnit& killer) {
  unit_.BattleStatistic().LogDead(killer.BattleStatistic());
  unit_.mIntersectObj = false;
  unit_.Buffs().ClearBuffs(BuffState::EndResult_ByDead);
  unit_.ClearAura();
  unit_.Skills().ClearAllSkillCD();
  unit_.ResetAI();
}

void UnitHealth::deadDropItems(uint8_t force) {
  InstanceZone& zone = unit_.Parent();
  for (const auto& [item, drop] : mDropItems.Drop(*zone.Templates(), zone.RandomN())) {
    // Each item is scattered on its own around the body. Only X and Y are drawn anew; the rest of
    // the position stays that of the unit.
    Vector3 pos = unit_.Position();
    CMath::RandomPosInRound(zone.RandomN(), unit_.X(), unit_.Y(), drop->DropPosRange, pos.X, pos.Y);
    const float direction = CMath::RandomRadians(zone.RandomN());
    zone.Objects().AddItem(item, item->Name, pos, direction, force, &unit_);
  }
}

void UnitHealth::doRebirth(int32_t hp, int32_t mp) {
  unit_.Buffs().ClearBuffs(BuffState::EndResult_ByDead, true);  // whom their end strikes is still dead
  unit_.RestoreCollisions();
  UnitValues& values = unit_.values_;
  values.HP.SetValue(hp != 0 ? hp : unit_.MaxHP());
  values.MP.SetValue(mp != 0 ? mp : unit_.MaxMP());
  values.Mark(true, Zone::UnitFieldChangedEvent::MASK_HP | Zone::UnitFieldChangedEvent::MASK_MP);
  // Made bookable again only if the unit really lives now; otherwise the old death would be booked
  // a second time.
  if (!unit_.IsDead()) death_booked_ = false;
  unit_.Parent().Reports().cb_unitRebirthCallBack(unit_);
  unit_.PostEvent(New<Zone::UnitRebirthEvent>(unit_.ID()));
  // doDead has cleared the auras; they are regained last, when HP and MP are already set.
  unit_.Auras().Regain();
}

}  // namespace QuarnCore::Game3D::Host
