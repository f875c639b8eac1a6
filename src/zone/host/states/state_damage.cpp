/*
 * Keeps a unit reeling from a hit. The constructor settles the direction of the push, onStart
 * starts the move and tells the clients, and onUpdate waits for the move to end before
 * damageExpire begins to count. Then the unit dies, stays stunned or is asked what to do next.
 * Until then onBlock weighs newer hits against this one, and a state that takes control from the
 * player is remembered for onStop.
 */
#include "zone/host/states/state_damage.h"

#include "zone/data/messages/events/combat_events.h"
#include "zone/data/settings/config.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/states/life_states.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/movement/move_ai.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {
// The hit's knock-down time goes first, then the unit's own, then the zone's default. Zero or less
// counts as not given.
int32_t ReelingTimeMS(const InstanceUnit& unit, const AttackSource& hit) {
  if (hit.OutKnockDownTimeMS > 0) return hit.OutKnockDownTimeMS;
  return unit.Info()->DamageTimeMS > 0 ? unit.Info()->DamageTimeMS : unit.Parent().CFG().OBJECT_DAMAGE_TIME_MS;
}
}  // namespace

StateDamage::StateDamage(InstanceUnit& owner, const AttackSource& hit, InstanceUnit& from)
    : State(owner), source(hit), attacker(Hold(from)), damageExpire(ReelingTimeMS(owner, hit)) {
  MarkKind(StateKind::Damage);
  MarkKind(StateKind::NoneControllable);
  // The thrown body must not strike itself.
  if (source.Attack->HitMoveBodyAttack) sweep_.Spare(owner);
  const InstanceZonePosition* thrower = HitMoveSource();
  // With nobody to be pushed away from, the unit goes backwards, half a turn from its facing.
  startDirection = thrower ? MoveAI::CalculateHitMoveDirection(owner, *thrower, source.Attack->HitMoveMType)
                           : owner.Direction() + CMath::PI_F;
  if (const auto& move = source.OutHitMove) {
    startDirection += move->Direction;
    rotateSpeedSEC = zone.RandomN().Next(2) == 1 ? move->RotateSpeedSEC : -move->RotateSpeedSEC;
  }
}

// A spell pushes from its own unit unless the attack names the launcher. The result may be null,
// so callers test it.
InstanceZonePosition* StateDamage::HitMoveSource() const {
  if (source.FromSpell && !source.Attack->HitMoveBySpellLauncher) return source.FromSpellUnit.get();
  return attacker.get();
}

bool StateDamage::IsFallingDown() const {
  return hitMoveSpeed && hitMoveSpeed->IsFly() && unit.Z() > 0;
}

bool StateDamage::onBlock(State& newState) {
  if (isEnd || newState.Is(StateKind::Dead)) return true;
  if (const auto* other = newState.AsKind<StateDamage>()) return onBlockNewDamage(*other);
  // Remembered even when the answer is no, so that it can follow this state. The latest one
  // replaces any before it.
  if (newState.Is(StateKind::NoneControllable)) nextState = newState.shared_from_this();
  return !unit.IsDead() && newState.IsCounterSkill();
}

// A unit in the air yields only to a hit that makes it fly, and a knocked-down one only to a hit
// that does both. Without a running move any other hit takes over.
bool StateDamage::onBlockNewDamage(const StateDamage& other) const {
  const AttackSource& hit = other.source;
  if (IsFallingDown() && !hit.OutHasFly) return false;
  if (IsKnockDown() && !(hit.OutHasFly && hit.OutHasKnockDown)) return false;
  if (!hitMoveSpeed) return true;
  const bool moves = hit.OutHasFly || hit.OutHasKnockDown || hit.OutHitMove;
  // Against a running weight of 5, a hit that moves the unit needs 5, a plain one needs 6.
  return moves ? hit.OutWeight >= source.OutWeight : hit.OutWeight > source.OutWeight;
}

void StateDamage::onStart() {
  // First, because the event reports the time of the move and whether the unit has really gained
  // vertical speed.
  StartHitMove();
  const bool flies = source.OutHasFly && unit.ZSpeedSEC() != 0;
  unit.PostEvent(New<Zone::UnitDamageEvent>(unit.ID(), DamageTimeMS(), hitMoveSpeed ? hitMoveSpeed->TotalTimeMS() : 0,
                                            flies, IsKnockDown(), source.Attack));
  unit.SetActionStatus(UnitActionStatus::Damage);
}

void StateDamage::StartHitMove() {
  if (const auto& move = source.OutHitMove) {
    hitMoveSpeed = unit.StartHitMove({startDirection, rotateSpeedSEC, move->KeepTimeMS, move->SpeedSEC, move->SpeedAdd,
                                      move->SpeedAcc, move->IsNoneTouch});
    if (source.OutHasFly) hitMoveSpeed->SetFly(move->ZSpeedSEC, move->OverrideGravity);
  } else if (source.OutHasFly) {
    // A hit that makes the unit fly without a move of its own takes its speeds from the zone's
    // settings.
    const Zone::Config& cfg = zone.CFG();
    hitMoveSpeed = unit.StartHitMove({.direction = startDirection,
                                      .speedSEC = cfg.OBJECT_DAMAGE_FLY_SPEED_SEC,
                                      .speedAdd = cfg.OBJECT_DAMAGE_FLY_SPEED_ADD,
                                      .speedAccPercent = cfg.OBJECT_DAMAGE_FLY_SPEED_ACC});
    hitMoveSpeed->SetFly(cfg.OBJECT_DAMAGE_FLY_ZSPEED_SEC, 0);
  }
  using enum Zone::AttackProp::HitMoveType;
  const auto type = source.Attack->HitMoveMType;
  // These two types pull the unit to the source, so the move gets it as its goal.
  if (hitMoveSpeed && HitMoveSource() && (type == ToSenderBodySize || type == ToSenderCenter)) {
    hitMoveSpeed->SetMoveTarget(*HitMoveSource(), type == ToSenderBodySize, 0);
  }
}

void StateDamage::onUpdate() {
  // The countdown is touched only without a move, so the two times add up: a move of 400 ms and a
  // damage time of 300 ms take about 700.
  if (!hitMoveSpeed) {
    if (damageExpire.Update(zone.UpdateIntervalMS())) end();
  } else if (hitMoveSpeed->IsEnd()) {
    Land();
  } else if (source.Attack->HitMoveBodyAttack) {
    doBodyAttack();
  }
}

void StateDamage::doBodyAttack() {
  AttackSource attack = source.GenAttackSource(source.Attack->HitMoveBodyAttack);
  // The thrown body's own size plus what the attack adds: 1 and 0.5 strike within 1.5.
  const float radius = unit.BodyBlockSize() + source.Attack->HitMoveBodyAttackSize;
  sweep_.Strike(unit, hitMoveSpeed->PrevPos(), radius, *attacker, attack, source.FromExpectTarget());
}

void StateDamage::Land() {
  const bool flew = hitMoveSpeed->IsFly();
  if (const auto& impact = source.Attack->FlyFallenDownAttack) {
    if (flew) unit.OnFallDown(unit);
    AttackSource attack = source.GenAttackSource(impact);
    unit.doHitAttack(*attacker, attack);
  }
  // A flight with no damage time ends on landing; otherwise clearing the move lets the countdown
  // begin on the next update.
  if (flew && DamageTimeMS() == 0) end();
  hitMoveSpeed = nullptr;
}

void StateDamage::end() {
  if (unit.IsDead()) {
    // Set before the change, so that onBlock lets the next state in.
    isEnd = true;
    unit.changeState(New<StateDead>(unit, *attacker, false));
  } else if (unit.IsStun()) {
    // isEnd stays false: the stunned unit remains in this state, and onBlock goes on judging what
    // may replace it.
    unit.SetActionStatus(UnitActionStatus::Stun);
  } else {
    isEnd = true;
    unit.DoSomething();
  }
}

void StateDamage::onStop() {
  // A stun that is still running goes before the remembered state, which is then not offered.
  if (unit.IsStun()) {
    unit.changeState(New<StateStun>(unit));
  } else if (nextState) {
    unit.changeState(nextState);
  }
}

}  // namespace QuarnCore::Game3D::Host
