/*
 * Keeps a unit's threat table together with the one chase built from it. Admit decides whether a
 * target may be chased, and Start then hands the chase state to the unit. Update advances the
 * timer that LooksAgain reads, and a true answer there is the owner's cue to call OnHeldUp. Init
 * must come before the calls that use hate.
 */
#include "zone/host/kinds/guard/pursuit.h"

#include "zone/data/settings/config.h"
#include "zone/host/kinds/skill_targets.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/states/follow/state_follow_and_attack.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

Pursuit::Pursuit(InstanceUnit& unit)
    : unit_(unit), reach_(unit), look_again_(unit.Parent().CFG().AI_VIEW_TRIGGER_CHECK_TIME_MS) {}

void Pursuit::Init() {
  mHateSystem = ZoneHostFactory::Factory().CreateHateSystem(unit_);
}

InstanceUnit* Pursuit::Target() const {
  return mTracing ? &mTracing->TargetUnit() : nullptr;
}

bool Pursuit::MayAttack(const InstanceUnit& enemy, AttackReason reason) const {
  return unit_.Parent().IsAttackable(unit_, enemy, CastTarget::Enemy, reason, unit_.Info().get());
}

InstanceUnit* Pursuit::MostHated() {
  InstanceUnit* best = nullptr;
  int64_t least = 0;
  mHateSystem->FindHated([&](InstanceUnit& enemy) {
    if (!reach_.CanGetAt(enemy)) return false;
    const int64_t failed = reach_.FailedMS(enemy);
    // Accepts only kNever outright and otherwise keeps the smallest time. The strict comparison
    // leaves the earlier enemy on a tie: of 500, 200 and 200 the second wins.
    if (!best || failed < least) best = &enemy, least = failed;
    return failed == Host::Reach::kNever;
  });
  return best;
}

bool Pursuit::Admit(InstanceUnit* target, AttackReason reason) {
  if (!target || unit_.IsDead() || unit_.IsNoneSkill()) return false;
  if (!MayAttack(*target, reason)) {
    mHateSystem->Remove(*target);
    return false;
  }
  // Hate is added before reach is checked, so a refused target can still be hated and come up
  // later in MostHated.
  mHateSystem->Add(*target, reason, 0);
  return reach_.CanGetAt(*target);
}

void Pursuit::Start(InstanceUnit& target) {
  // The same target keeps its state object; mTracing is set before the change, so callbacks
  // already see the new chase.
  if (Target() != &target) mTracing = New<StateFollowAndAttack>(unit_, target, CastTarget::Enemy, false);
  unit_.changeState(mTracing);
}

void Pursuit::Update() {
  look_again_.Update(unit_.Parent().UpdateIntervalMS());
}

bool Pursuit::LooksAgain() {
  const bool isChasing = mTracing && unit_.States().CurrentState() == mTracing.get();
  if (!look_again_.IsEnd() || !isChasing || !(mTracing->IsHeldUp() || mTracing->IsNoWay())) return false;
  if (HasSkillInReach(unit_, mTracing->TargetUnit(), unit_.Position())) return false;
  // Reset only on a true answer, so a chase that gets held up after the time has run out is looked
  // at without a new wait.
  look_again_.Reset();
  return true;
}

// Where nothing leads to its enemy, it first tries to jump; others may have had their turns between the looks. Bodies
// on the way will leave, so it lets him alone only for another, or when it is busy: once its side has had time to come
// up to him, and strikes nobody there.
void Pursuit::OnHeldUp(const StateFollowAndAttack& chase) {
  constexpr int32_t kLooks = 3, kLooksAtBodies = 10;
  const InstanceUnit& target = chase.TargetUnit();
  const auto isOther = [&](const InstanceUnit& enemy) { return &enemy != &target && reach_.CanGetAt(enemy); };
  const bool leads = reach_.LeadsTo(target);
  // With no way, the third look in a row lets go; with a way, the tenth, and only looks while busy
  // with no side fighting there count. Both share one counter: five looks at bodies and then one
  // without a way make 6, which is past 3.
  looks_in_vain_ = leads && (!reach_.IsBusy() || IsSideFightingAround(target)) ? 0 : looks_in_vain_ + 1;
  const bool isInVain = looks_in_vain_ >= (leads ? kLooksAtBodies : kLooks);
  if (!isInVain && !(chase.IsShutIn() && mHateSystem->FindHated(isOther))) return;
  looks_in_vain_ = 0;
  reach_.LetGo(target, leads);
}

bool Pursuit::IsSideFightingAround(const InstanceUnit& enemy) const {
  const ZoneSpace::Around around{enemy.X(), enemy.Y(), unit_.Info()->GuardRange};
  return unit_.Parent().Space().Find<InstanceUnit>(around, [this](const InstanceUnit& other) {
    const InstanceUnit* const victim = unit_.Parent().Objects().GetUnit(other.CurrentTargetID());
    // The victim may be any active unit of another force, not just this enemy.
    return other.Force() == unit_.Force() && other.IsActive() && victim && victim->Force() != unit_.Force() &&
           victim->IsActive() && HasSkillInReach(other, *victim, other.Position());
  });
}

bool Pursuit::StrikeFromHere() {
  if (!mTracing || unit_.States().CurrentState() != mTracing.get() || !mTracing->CheckTargetInMaxRange()) return false;
  // Launches nothing while another state waits, but still answers true, so the caller doesn't
  // chase the blocker.
  if (unit_.States().NextState()) return true;
  InstanceUnit& target = mTracing->TargetUnit();
  unit_.FaceTo(target.Position());
  unit_.launchRandomSkill(CastTarget::Enemy, LaunchSkillParam(target.ID()));
  return true;
}

void Pursuit::Clear() {
  ForgetChase();
  // The table is null until Init.
  if (mHateSystem) mHateSystem->Clear();
}

void Pursuit::ReleaseReferences() {
  ForgetChase();
  if (mHateSystem) mHateSystem->ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
