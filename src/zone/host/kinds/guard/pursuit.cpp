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
  return unit_.Parent().IsAttackable(unit_, enemy, CastTarget::Enemy, reason, unit_.Info().get());
}

bool Pursuit::HasWayTo(const InstanceUnit& enemy) const {
  return unit_.Parent().Terrain().FindPathByLayer(unit_, enemy.CurrentLayer()) != nullptr;
}

bool Pursuit::CanGetAt(const InstanceUnit& enemy) {
  if (unit_.MoveSpeedSEC() == 0 && !HasSkillInReach(unit_, enemy)) return false;
  const auto passed = passed_over_.find(enemy.ID());
  if (passed == passed_over_.end()) return true;
  if (unit_.Parent().PassTimeMS() < passed->second) return false;
  passed_over_.erase(passed);
  if (HasSkillInReach(unit_, enemy) || HasWayTo(enemy)) return true;
  PassOver(enemy);
  return false;
}

void Pursuit::TryAgain(const InstanceUnit& enemy) {
  passed_over_.erase(enemy.ID());
}

InstanceUnit* Pursuit::MostHated() {
  return mHateSystem->FindHated([this](const InstanceUnit& enemy) { return CanGetAt(enemy); });
}

bool Pursuit::Admit(InstanceUnit* target, AttackReason reason) {
  if (!target || unit_.IsDead() || unit_.IsNoneSkill()) return false;
  if (!MayAttack(*target, reason)) {
    mHateSystem->Remove(*target);
    return false;
  }
  mHateSystem->Add(*target, reason, 0);
  return CanGetAt(*target);
}

void Pursuit::Start(InstanceUnit& target) {
  if (Target() != &target) {
    mTracing = New<StateFollowAndAttack>(unit_, target, CastTarget::Enemy, false);
    mTracing->SetNoWayAction(
        [this](InstanceUnit&, InstanceZonePosition& enemy) { OnNoWay(static_cast<InstanceUnit&>(enemy)); });
    waits_ = 0;
  }
  unit_.changeState(mTracing);
}

// Bodies that shut it in will leave, so it lets its enemy alone only for another. Where no way leads, it first tries to
// jump.
void Pursuit::OnNoWay(const InstanceUnit& target) {
  const auto isOther = [&](const InstanceUnit& enemy) { return &enemy != &target && CanGetAt(enemy); };
  if (LookAround) LookAround();
  if (HasWayTo(target) ? mHateSystem->FindHated(isOther) != nullptr : ++waits_ > 1) PassOver(target);
  unit_.DoSomething();
}

void Pursuit::PassOver(const InstanceUnit& enemy) {
  constexpr int32_t kPauseMS = 5000;
  std::erase_if(passed_over_, [this](const auto& passed) { return !unit_.Parent().Objects().GetUnit(passed.first); });
  passed_over_[enemy.ID()] = unit_.Parent().PassTimeMS() + kPauseMS;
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
