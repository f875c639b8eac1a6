#pragma once

#include "zone/host/unit/skills/skill_state.h"

namespace QuarnCore::Game3D::Host {

// Launches a unit's skills, and knows how far they reach. A launch gives the state that was accepted, or none.
class SkillCaster {
 public:
  explicit SkillCaster(InstanceUnit& unit) : unit_(unit) {}

  StateSkill* launchSkill(SkillState* skill, const LaunchSkillParam& param);
  StateSkill* launchSkill(int32_t skillID, const LaunchSkillParam& param);
  StateSkill* launchDefaultSkill(const LaunchSkillParam& param);
  // One of those that launch by themselves; one draw.
  StateSkill* launchRandomSkill(CastTarget expectTarget, const LaunchSkillParam& param);
  StateSkill* launchRandomSkillForAll(const LaunchSkillParam& param);
  bool tryLaunchRandomSkillAndCancelCurrentSkill(InstanceUnit& target, bool autoFocus);

  // How near a target must be for the unit to head straight for it.
  float GetKeepRange(const InstanceUnit& target) const;

 private:
  InstanceUnit& unit_;
};

}  // namespace QuarnCore::Game3D::Host
