/*
 * Feeds a guard's hatred from three sources, namely sight, damage and the alarm of neighbours, and
 * lets the most hated enemy be chased. Sight runs through a view trigger that updateView switches
 * on only while the guard is free to watch; newcomers pass Select and arrive in OnObjectEnterView.
 * The functions at the end deal with bodies in the way: attacking a blocker, stepping aside for a
 * friend, and spreading out around a target.
 */
#include "zone/data/settings/config.h"
#include "zone/host/combat/collider.h"
#include "zone/host/kinds/guard/instance_guard.h"
#include "zone/host/kinds/guard/state_move_away.h"
#include "zone/host/space/view_shapes.h"
#include "zone/host/states/basic_states.h"
#include "zone/host/states/follow/state_follow_and_attack.h"
#include "zone/host/unit/movement/detours.h"
#include "zone/host/zone/instance_zone.h"

// How a guard learns of enemies, and makes room for its neighbours.
namespace QuarnCore::Game3D::Host {

// ---- Sight ----

std::unique_ptr<ViewTrigger> InstanceGuard::CreateViewTrigger(InstanceZone& zone) {
  const float range = Info()->GuardRange;
  if (range > 0) return std::make_unique<ViewTriggerCylinderBody>(zone, Position(), range, BodyHeight());
  // A guard without a range still gets a trigger, one that sees nobody, so later steps need no
  // case of their own for it.
  return std::make_unique<ViewTriggerBlind>(zone);
}

void InstanceGuard::onUnitActivated() {
  // Activation may happen more than once, and the former trigger is disposed of before it is
  // replaced.
  if (mViewTrigger) mViewTrigger->Dispose();
  mViewTrigger = CreateViewTrigger(Parent());
  mViewTrigger->SetListener(this);
}

void InstanceGuard::SetEnableView(bool enable) {
  if (mViewTrigger) mViewTrigger->SetEnable(enable);
}

// A chase and a skill are finished first, also when their enemy is gone.
bool InstanceGuard::IsWatching() const {
  if (!IsActive() || IsNature() || IsNoneSkill() || pursuit_.Tracing() || IsReturning()) return false;
  const State* const state = StateToCome();
  // Judged by the state to come rather than the current one, so a chase already ordered stops the
  // watching at once. No state at all counts as watching.
  return !state || !(state->Is(StateKind::Chase) || state->Is(StateKind::Skill));
}

// Nobody is left of those for whom it idled.
bool InstanceGuard::IsAtALoss() {
  return States().CurrentIs(StateKind::Idle) && !States().NextState() && !pursuit_.MostHated();
}

void InstanceGuard::updateView() {
  if (!mViewTrigger) return;
  // Whom it still hates comes before whom it has yet to see.
  if (IsWatching() && !ChaseMostHated(AttackReason::Tracing) && IsAtALoss()) guard();
  // Asked a second time because the lines above may have started a chase or sent the guard back to
  // its post.
  SetEnableView(IsWatching());
  mViewTrigger->LookUpdate(Position());
}

// Before a closed gate its own enemy would keep it from whoever strikes it there, and from whom it has yet to see.
void InstanceGuard::LookWhileHeldUp(const StateFollowAndAttack& chase) {
  if (chase.IsShutIn() && mViewTrigger) {
    // During a chase IsWatching is false and sight is off, so it is switched on by hand and
    // checked at once. The next updateView sets it back by the usual rule.
    SetEnableView(true);
    mViewTrigger->Check();
  }
  pursuit_.OnHeldUp(chase);
  InstanceUnit* const enemy = pursuit_.Reach().FindAtHand(
      [this](const InstanceUnit& unit) { return !unit.IsNature() && pursuit_.MayAttack(unit, AttackReason::Look); });
  // An enemy at hand replaces the chased one only if OnEnemyAdded agrees; otherwise the chase is
  // given up when its target cannot be got at.
  if (enemy && OnEnemyAdded(*this, *enemy)) {
    FollowAndAttack(enemy, AttackReason::Look);
  } else if (!pursuit_.Reach().CanGetAt(chase.TargetUnit())) {
    DoSomething();  // at once, while it still hates all whom it has just seen
  }
}

void InstanceGuard::ForgetEnemies() {
  pursuit_.Clear();
  if (mViewTrigger) mViewTrigger->ClearViewd();
}

bool InstanceGuard::Select(ViewTrigger&, InstanceUnit& unit) {
  return &unit != this && !unit.IsNature() && pursuit_.MayAttack(unit, AttackReason::Look);
}

void InstanceGuard::OnObjectEnterView(ViewTrigger&, InstanceUnit& unit) {
  onAddHateLook(unit);
  // Raised whether or not this guard took up the enemy itself.
  onAddHateGroup(unit);
}

// ---- Threat ----

bool InstanceGuard::onAddHateLook(InstanceUnit& enemy) {
  if (!OnEnemyAdded(*this, enemy)) return false;
  Hate().Add(enemy, AttackReason::Look, Parent().CFG().AI_HATE_SYSTEM_ENTER_VIEW_HATE_VALUE);
  pursuit_.Reach().Notice(enemy);
  // Comes after the hatred is entered, so that the newcomer is weighed along with the others; the
  // enemy chased may still be an older one.
  ChaseMostHated(AttackReason::Look);
  return true;
}

bool InstanceGuard::onAddHateDamage(InstanceUnit& attacker, AttackSource& attack, int32_t reduceHP) {
  if (!OnEnemyAdded(*this, attacker)) return false;
  Hate().OnHitted(attacker, attack, reduceHP);
  pursuit_.Reach().Notice(attacker);
  ChaseMostHated(AttackReason::Damaged);
  return true;
}

void InstanceGuard::onDamaged(InstanceUnit& attacker, AttackSource& attack, int32_t reduceHP) {
  // A guard without skills neither hates its attacker nor alarms its neighbours.
  if (IsNoneSkill()) return;
  onAddHateDamage(attacker, attack, reduceHP);
  onAddHateGroup(attacker);
}

void InstanceGuard::onAddHateGroup(InstanceUnit& enemy) {
  const float range = Info()->GuardRangeGroup;
  if (!(range > 0)) return;
  const uint8_t force = Force();
  // Neighbours get onAddHateLook, which raises no alarm itself, so the call travels one hop: A
  // tells B, but B does not pass it on to C.
  Parent().Space().ForEachNearObjects<InstanceGuard>(X(), Y(), range, [&](InstanceGuard& neighbour) {
    if (&neighbour != this && neighbour.Force() == force && neighbour.HearsAlarm(*this, enemy))
      neighbour.onAddHateLook(enemy);
    return false;
  });
}

bool InstanceGuard::HearsAlarm(const InstanceGuard& alarmed, const InstanceUnit& enemy) const {
  // A limit of exactly 0 means that the guard's own group range applies: limit 0 and group range
  // 12 give 12, limit 30 gives 30. The distance to the alarmed guard is measured by that guard's
  // group range instead.
  const float reach = Info()->GuardRangeLimit == 0 ? Info()->GuardRangeGroup : Info()->GuardRangeLimit;
  return IsActive() && Collider::Intersects(*this, alarmed, alarmed.Info()->GuardRangeGroup) &&
         Collider::Intersects(*this, enemy, reach) && pursuit_.MayAttack(enemy, AttackReason::Look);
}

// ---- Bodies ----

void InstanceGuard::onMoveBlockWithObject(InstanceUnit& other) {
  if (!pursuit_.StrikeFromHere()) FollowAndAttack(&other, AttackReason::MoveBlocked);
}

bool InstanceGuard::onGetaway(InstanceUnit& mover) {
  if (MoveSpeedSEC() == 0) return false;
  // Already moving counts as making way, whichever force the mover has. An idle guard steps aside
  // only for its own force, and in any other status it stays.
  if (CurrentActionStatus() == UnitActionStatus::Move) return true;
  if (CurrentActionStatus() != UnitActionStatus::Idle || mover.Force() != Force()) return false;
  return changeState(New<StateMoveAway>(*this, mover));
}

bool InstanceGuard::tryMoveScatterTarget(const InstanceUnit& target) {
  // The overlap flag is asked first, so no random number is drawn when it already rules the move
  // out.
  if (IntersectObj() || !CUtils::RandomPercent(RandomN(), Parent().CFG().AI_NPC_ATTACK_IDLE_SCATTER_PCT)) return false;
  const InstanceUnit* const overlapped = Parent().Space().Find<InstanceUnit>(
      ZoneSpace::Around{X(), Y()}, [&](const InstanceUnit& other) { return ZoneSpace::TouchObject2(*this, other); });
  if (!overlapped) return false;
  // The sidestep is as long as both bodies' block sizes together: 0.5 and 0.7 give 1.2.
  const Vector2 aside = NearerSide(Vector2(Position()), DirectionTo(*this, target),
                                   BodyBlockSize() + overlapped->BodyBlockSize(), Vector2(target.Position()));
  changeState(New<StateMove>(*this, Vector3(aside, Z())));
  return true;
}

}  // namespace QuarnCore::Game3D::Host
