#pragma once

#include <functional>

#include "zone/host/unit/skills/skill_state.h"

namespace QuarnCore::Game3D::Host {

class StateMove;

// Launches a unit's skills, and knows how far they reach. A launch gives the state that was accepted, or none.
class SkillCaster {
 public:
  // The distances between centres at which a chaser stops, and at which it sets out again.
  struct FollowRange {
    float min;
    float max;
  };

  explicit SkillCaster(InstanceUnit& unit) : unit_(unit) {}

  // While a skill runs that is switched off by hand, launching it again does that, and nothing else launches.
  StateSkill* launchSkill(SkillState* skill, const LaunchSkillParam& param);
  StateSkill* launchSkill(int32_t skillID, const LaunchSkillParam& param);
  StateSkill* launchDefaultSkill(const LaunchSkillParam& param);
  // Steps back from a target that is nearer than the skill likes.
  bool StartAdjustLaunchSkill(const SkillTemplate& skill, const InstanceUnit& target,
                              std::function<bool(StateMove&)> onEnd);
  const Ref<InstanceUnit>& LastTarget() const { return lastLaunchSkillTarget; }

  // ---- Reach ----

  float GetSkillAttackRange(float range) const;
  float GetSkillAttackRange(const SkillTemplate& skill) const { return GetSkillAttackRange(skill.AttackRange); }
  // All around, and within the skill's angle.
  VoxelCylinder ReachOf(const SkillTemplate& skill) const;
  bool IsTargetInSkillRange(const SkillTemplate& skill, const InstanceUnit& target) const;
  // How near a target must be for the unit to head straight for it.
  float GetKeepRange(const InstanceUnit& target) const;
  void getSkillAttackableTargets(const SkillTemplate& skill, UnitList& list, AttackReason reason) const;
  // The first within the skill's angle; else the nearest, and the unit would have to turn.
  InstanceUnit* getSkillAttackableFirstTarget(const SkillTemplate& skill, AttackReason reason, bool& mustTurn) const;
  // The active units whose waist is within the template's guard range, shuffled.
  void GetShuffledNeighbours(UnitList& list) const;

  void ReleaseReferences();

 private:
  // What the unit lets its kinds replace.
  friend class InstanceUnit;
  void overLaunchSkill(const SkillState& skill);
  StateSkill* launchRandomSkill(CastTarget expectTarget, const LaunchSkillParam& param);
  StateSkill* launchRandomSkillForAll(const LaunchSkillParam& param);
  bool tryLaunchRandomSkillAndCancelCurrentSkill(InstanceUnit& target, bool autoFocus);
  bool tryFollowAndLaunchRandomSkillToTargetInRange(bool autoLaunchOnly);
  FollowRange GetFollowRange(const InstanceUnit& target, const SkillTemplate* skill) const;

  StateSkill* LaunchRandom(const LaunchSkillParam& param, FunctionRef<bool(const SkillTemplate&)> suits);

  InstanceUnit& unit_;
  Ref<InstanceUnit> lastLaunchSkillTarget;
};

}  // namespace QuarnCore::Game3D::Host
