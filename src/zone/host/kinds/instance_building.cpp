/*
 * Lets a building shoot at one held target at a time. The view trigger watches only while there is
 * no target; a unit that enters and can be hurt becomes the target, and each step then shoots at
 * it until it can't be hurt or leaves the range. UpdateWatch ties the two together and must follow
 * a change of target.
 */
#include "zone/host/kinds/instance_building.h"

#include "zone/host/combat/collider.h"
#include "zone/host/kinds/skill_targets.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceBuilding) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceBuilding", Base<InstanceUnit>);
}

InstanceBuilding::InstanceBuilding(InstanceZone& zone, const Host::AddUnit& add)
    : InstanceUnit(zone, add, add.info->BodySize > 0), mViewTrigger(zone, add.pos, add.info->GuardRange) {
  mViewTrigger.SetListener(this);
}

bool InstanceBuilding::CanHurt(const InstanceUnit& unit, AttackReason reason) const {
  return unit.Force() != Force() && Parent().IsAttackable(*this, unit, CastTarget::Enemy, reason, Info().get()) &&
         HasSkillInReach(*this, unit, Position());
}

bool InstanceBuilding::Select(ViewTrigger&, InstanceUnit& unit) {
  return CanHurt(unit, AttackReason::Look);
}

void InstanceBuilding::OnObjectEnterView(ViewTrigger&, InstanceUnit& unit) {
  // The first to enter is kept; later ones don't replace it.
  if (mTracingTarget) return;
  mTracingTarget = Hold(unit);
  UpdateWatch();
}

void InstanceBuilding::UpdateWatch() {
  mViewTrigger.SetEnable(IsActive() && !IsNoneSkill() && !mTracingTarget);
}

void InstanceBuilding::onUpdateAI() {
  // Shooting comes first, so that a target dropped here turns the watch on again and the look
  // follows in the same step.
  if (mTracingTarget) ShootAt(*mTracingTarget);
  UpdateWatch();
  mViewTrigger.LookUpdate(Position());
}

bool InstanceBuilding::IsInRange(const InstanceUnit& unit) const {
  return Collider::Sphere_Touch_HitBody(unit, BoundingSphere(Position(), Info()->GuardRange));
}

void InstanceBuilding::ShootAt(InstanceUnit& target) {
  if (!CanHurt(target, AttackReason::Tracing) || !IsInRange(target)) {
    // The parameter refers to what mTracingTarget holds, so it must not be used after this.
    mTracingTarget = nullptr;
  } else if (!States().CurrentIs(StateKind::Skill)) {
    FaceTo(target.X(), target.Y());
    if (launchRandomSkill(CastTarget::Enemy, LaunchSkillParam(target.ID(), target.Position()))) return;
    if (HasSkillInReach(*this, target, Position(), true)) return;
    // Reached only when the launch and the second reach check have both failed. If nobody else is
    // found, the present target stays.
    if (InstanceUnit* const other = FindWhomItCanHurtNow()) mTracingTarget = Hold(*other);
  }
}

InstanceUnit* InstanceBuilding::FindWhomItCanHurtNow() const {
  // Without an available skill nobody could be hurt, so the search is spared.
  if (!Skills().getAvailableSkill(CastTarget::Enemy)) return nullptr;
  const ZoneSpace::Around here{X(), Y(), Info()->GuardRange};
  return Parent().Space().Find<InstanceUnit>(here, [this](const InstanceUnit& unit) {
    return IsInRange(unit) && HasSkillInReach(*this, unit, Position(), true) && CanHurt(unit, AttackReason::Look);
  });
}

void InstanceBuilding::OnResetAI() {
  // The next step's UpdateWatch turns the watch on again.
  mTracingTarget = nullptr;
  DoSomething();
}

void InstanceBuilding::ReleaseReferences() {
  mViewTrigger.Dispose();
  mTracingTarget = nullptr;
  InstanceUnit::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
