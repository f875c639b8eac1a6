#include "zone/host/kinds/guard/pursuit.h"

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
  return unit_.Parent().IsAttackable(unit_, enemy, CastTarget::Enemy, reason, unit_.Info().get());
}

InstanceUnit* Pursuit::MostHated() {
  return mHateSystem->FindHated([this](const InstanceUnit& enemy) { return reach_.CanGetAt(enemy); });
}

bool Pursuit::Admit(InstanceUnit* target, AttackReason reason) {
  if (!target || unit_.IsDead() || unit_.IsNoneSkill()) return false;
  if (!MayAttack(*target, reason)) {
    mHateSystem->Remove(*target);
    return false;
  }
  mHateSystem->Add(*target, reason, 0);
  return reach_.CanGetAt(*target);
}

void Pursuit::Start(InstanceUnit& target) {
  if (Target() != &target) {
    mTracing = New<StateFollowAndAttack>(unit_, target, CastTarget::Enemy, false);
    mTracing->SetNoWayAction([this, chase = mTracing.get()](InstanceUnit&, InstanceZonePosition&) { OnNoWay(*chase); });
    waits_ = 0;
  }
  unit_.changeState(mTracing);
}

// Bodies that shut it in will leave, so it lets its enemy alone only for another. Where no way leads, it first tries to
// jump.
void Pursuit::OnNoWay(const StateFollowAndAttack& chase) {
  const InstanceUnit& target = chase.TargetUnit();
  const auto isOther = [&](const InstanceUnit& enemy) { return &enemy != &target && reach_.CanGetAt(enemy); };
  if (LookAround) LookAround();
  const bool letsGo =
      chase.IsShutIn() ? mHateSystem->FindHated(isOther) != nullptr : !reach_.HasWayTo(target) && ++waits_ > 1;
  if (letsGo) reach_.LetGo(target);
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
