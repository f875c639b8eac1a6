#include "zone/host/kinds/instance_building.h"

#include "zone/host/combat/collider.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceBuilding) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceBuilding", Base<InstanceUnit>);
}

InstanceBuilding::InstanceBuilding(InstanceZone& zone, const Host::AddUnit& add)
    : InstanceUnit(zone, add, add.info->BodySize > 0), mViewTrigger(zone, add.pos, add.info->GuardRange) {
  mViewTrigger.SetListener(this);
}

void InstanceBuilding::Init(const Host::AddUnit& add) {
  InstanceUnit::Init(add);
  mViewTrigger.SetEnable(!IsNoneSkill());
}

bool InstanceBuilding::Select(ViewTrigger&, InstanceUnit& unit) {
  return unit.Force() != Force() &&
         Parent().IsAttackable(*this, unit, CastTarget::Enemy, AttackReason::Look, Info().get());
}

void InstanceBuilding::OnObjectEnterView(ViewTrigger&, InstanceUnit& unit) {
  if (mTracingTarget && mTracingTarget->IsActive()) return;
  mTracingTarget = Hold(unit);
  mViewTrigger.SetEnable(false);
}

void InstanceBuilding::onUpdateAI() {
  if (mTracingTarget) ShootAt(*mTracingTarget);
  mViewTrigger.LookUpdate(Position());
}

void InstanceBuilding::ShootAt(InstanceUnit& target) {
  if (!target.IsActive() || !Collider::Sphere_Touch_HitBody(target, BoundingSphere(Position(), Info()->GuardRange))) {
    ForgetTarget();
  } else if (!States().CurrentIs(StateKind::Skill)) {
    FaceTo(target.X(), target.Y());
    launchRandomSkill(CastTarget::Enemy, LaunchSkillParam(target.ID(), target.Position()));
  }
}

void InstanceBuilding::ForgetTarget() {
  if (!mTracingTarget) return;
  mTracingTarget = nullptr;
  mViewTrigger.SetEnable(true);
}

void InstanceBuilding::OnResetAI() {
  ForgetTarget();
  DoSomething();
}

void InstanceBuilding::ReleaseReferences() {
  mViewTrigger.Dispose();
  mTracingTarget = nullptr;
  InstanceUnit::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
