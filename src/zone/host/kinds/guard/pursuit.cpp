#include "zone/host/kinds/guard/pursuit.h"

#include "zone/host/kinds/skill_targets.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/states/follow/state_follow_and_attack.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void Pursuit::Init() {
  mHateSystem = ZoneHostFactory::Factory().CreateHateSystem(unit_);
}

InstanceUnit* Pursuit::Target() const {
  return mTracing ? &mTracing->TargetUnit() : nullptr;
}

bool Pursuit::MayAttack(const InstanceUnit& enemy, AttackReason reason) const {
  return unit_.Parent().IsAttackable(unit_, enemy, CastTarget::Enemy, reason, unit_.Info().get()) &&
         (unit_.MoveSpeedSEC() != 0 || HasSkillInReach(unit_, enemy));
}

bool Pursuit::Admit(InstanceUnit* target, AttackReason reason) {
  if (!target || unit_.IsDead() || unit_.IsNoneSkill()) return false;
  if (MayAttack(*target, reason)) return true;
  mHateSystem->Remove(*target);
  return false;
}

void Pursuit::Start(InstanceUnit& target, AttackReason reason) {
  mHateSystem->Add(target, reason, 0);
  if (Target() != &target) {
    mTracing = New<StateFollowAndAttack>(unit_, target, CastTarget::Enemy, false);
    mTracing->SetNoWayAction([this](InstanceUnit&, InstanceZonePosition&) { TryNext(); });
  }
  unit_.changeState(mTracing);
}

void Pursuit::TryNext() {
  if (mTracing && mHateSystem->Count() > 1) mHateSystem->Remove(mTracing->TargetUnit());
  unit_.DoSomething();
}

bool Pursuit::StrikeFromHere() {
  if (!mTracing || unit_.States().CurrentState() != mTracing.get() || !mTracing->CheckTargetInMaxRange()) return false;
  if (unit_.States().NextState()) return true;
  InstanceUnit& target = mTracing->TargetUnit();
  unit_.FaceTo(target.Position());
  unit_.launchRandomSkill(CastTarget::Enemy, LaunchSkillParam(target.ID()));
  return true;
}

void Pursuit::Clear() {
  ForgetChase();
  if (mHateSystem) mHateSystem->Clear();
}

void Pursuit::ReleaseReferences() {
  ForgetChase();
  if (mHateSystem) mHateSystem->ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
