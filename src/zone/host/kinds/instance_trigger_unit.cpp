/*
 * Makes an idle unit with skills cast on its AI step: it first offers its skills to the units
 * around it, and launches a random one if that comes to nothing.
 */
#include "zone/host/kinds/instance_trigger_unit.h"

#include "zone/host/kinds/skill_targets.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceTriggerUnit) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceTriggerUnit", Base<InstanceUnit>);
}

void InstanceTriggerUnit::onUpdateAI() {
  if (IsPaused() || IsNoneSkill() || !States().CurrentIs(StateKind::Idle)) return;
  if (!doSomething2()) launchRandomSkillForAll({});
}

bool InstanceTriggerUnit::doSomething2() {
  const auto launch = [&](SkillState& skill, InstanceUnit& target) { return tryAutoLaunch(skill, target); };
  // With a GuardRange of 0 no unit is looked for, and the random launch follows.
  return Info()->GuardRange > 0 && OfferSkillTargets(*this, false, launch);
}

bool InstanceTriggerUnit::tryAutoLaunch(SkillState& skill, InstanceUnit& target) {
  return Caster().launchSkill(skill.ID(), LaunchSkillParam(target.ID(), target.Position())) != nullptr;
}

}  // namespace QuarnCore::Game3D::Host
